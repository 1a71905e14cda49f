using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>Plays as people do in their first hour, by their records: without a thought he taps the card at the right, the first one, and leaves the aim where it is. Every fourth time he does something else.</summary>
public sealed class NewcomerPolicy : IMovePolicy
{
    private const int Thoughts = 4;

    private readonly List<BattleCharacter> _targets = [];

    public CardId? Choose(SimulatedTurn turn)
    {
        IReadOnlyList<CardId> cards = turn.Logic.GetBotTurn(turn.Actor.Owner.Id)?.GetSubChangesOfType<SelectTargetChange>(recursive: false).FirstOrDefault()?.PlayableCards ?? [];
        if (cards.Count == 0 || turn.Choice.Next(Thoughts) == 0) cards = AimAtWeakest(turn);
        if (cards.Count == 0) return null;
        return cards[turn.Choice.Next(Thoughts) == 0 ? turn.Choice.Next(cards.Count) : 0];
    }

    private IReadOnlyList<CardId> AimAtWeakest(SimulatedTurn turn)
    {
        turn.Logic.Battle.GetNextPlayer(turn.Actor.Owner).GetSelectableTargetCharacters(_targets);
        foreach (var target in _targets.OrderBy(static one => one.HP).ToArray())
            if (turn.Aim(target) is { Count: > 0 } cards) return cards;
        return [];
    }
}
