using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>
/// Plays as people do in their first hours, by their records: he taps the card that shines because it fells somebody, and where none does the one at the right,
/// the first one. He leaves the aim where the screen puts it. Every fourth time that nothing shines he plays any card.
/// </summary>
public sealed class NewcomerPolicy : IMovePolicy
{
    private const int Thoughts = 4;

    private readonly List<BattleCharacter> _targets = [];
    private BattleLogic? _battle;
    private FirstAim _aim = new();

    public CardId? Choose(SimulatedTurn turn)
    {
        var (logic, side) = (turn.Logic, turn.Actor.Owner);
        if (_battle != logic) (_battle, _aim) = (logic, new FirstAim());
        var suggested = logic.GetBotTurn(side.Id)?.GetSubChangesOfType<SelectTargetChange>(recursive: false).FirstOrDefault();
        IReadOnlyList<CardId> cards = suggested?.PlayableCards ?? [];
        logic.Battle.GetNextPlayer(side).GetSelectableTargetCharacters(_targets);
        if (cards.Count > 0)
        {
            var aim = _aim.Choose(suggested!.TargetId, _targets.Select(static one => one.Id), cards, logic.Foretell, logic.GetCharacterStats);
            if (aim != suggested.TargetId) cards = turn.Aim(logic.Battle.FindCharacter(aim)!);
        }
        foreach (var target in _targets.ToArray())
            if (cards.Count == 0) cards = turn.Aim(target);
        if (cards.Count == 0) return null;

        var shining = cards.MaxBy(CountFallen);
        return CountFallen(shining) > 0 ? shining : cards[turn.Choice.Next(Thoughts) == 0 ? turn.Choice.Next(cards.Count) : 0];

        int CountFallen(CardId card) => side.TargetedCharacter is { } aim && logic.Foretell(card, aim.Id) is { } blow
            ? (blow.Damage >= aim.HP ? 1 : 0) + (blow.Beside?.Count(one => one.Damage >= logic.Battle.FindCharacter(one.Target)!.HP) ?? 0)
            : 0;
    }
}
