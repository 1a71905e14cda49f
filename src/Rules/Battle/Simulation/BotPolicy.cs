using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Simulation;

/// <summary>Plays as the game's own opponent does: keeps the target that the turn suggests, and plays the last card that fits.</summary>
public sealed class BotPolicy : IMovePolicy
{
    public CardId? Choose(SimulatedTurn turn)
    {
        if (turn.Logic.GetBotTurn(turn.Actor.Owner.Id) is not { } announced) return null;
        var suggested = announced.GetSubChangesOfType<SelectTargetChange>(recursive: false).FirstOrDefault();
        if (suggested?.PlayableCards is { Length: > 0 } playable) return playable[^1];

        foreach (var target in announced.SelectableTargetIds!)
            if (turn.Aim(turn.Logic.Battle.FindCharacter(target)!) is { Count: > 0 } cards) return cards[^1];
        return null;
    }
}
