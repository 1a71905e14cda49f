using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// For live matches, where somebody may come in at any moment.
public sealed partial class BattleLogic
{
    /// <summary>The battle as it stands now, as one tree that builds it: whoever shows only that, goes on like those who saw all of it.</summary>
    public CreateBattleChange DescribeBoard()
    {
        using var scope = Enter();
        var root = new CreateBattleChange(Battle.Players[1].GetTotalCharacters());
        foreach (var side in Battle.Players)
        {
            root.AddPlayer(side.GetCreatePlayerData());
            root.Add(new AngerChange { PlayerId = side.Id, Anger = side.Anger });
        }
        foreach (var character in Battle.Characters)
            foreach (var type in character.Statuses.Select(static status => status.Data.Type).Distinct())
            {
                var status = new StatusChange(character.Id, type, 0).WithEntries(character);
                if (type == StatusType.LockCard) foreach (var card in character.Cards.Where(card => character.HasStatus(type, card.GetCardStatusScope()))) status.Add(new LockCardChange(card.Id, true));
                root.Add(status);
            }
        if (IsBattleFinished() || Battle.ActiveCharacter is not { } active) return root;

        var (turn, _) = AnnounceTurn(active);
        turn.Add(Battle.GenerateUpdateSpeedChange());
        turn.Add(Battle.GenerateTurnsChange(TurnsPreviewCount));
        root.Add(turn);
        return root;
    }
}
