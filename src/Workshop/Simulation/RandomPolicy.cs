/*
 * Shuffles all characters of the battle, of both sides, with the turn's own dice, and plays a
 * random card on the first that any card can be aimed at.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>Plays any card on anybody.</summary>
public sealed class RandomPolicy : IMovePolicy
{
    public CardId? Choose(SimulatedTurn turn)
    {
        var candidates = turn.Logic.Battle.Characters.ToList();
        turn.Choice.Shuffle(candidates);
        foreach (var candidate in candidates)
            if (turn.Aim(candidate) is { Count: > 0 } cards) return cards[turn.Choice.Next(cards.Count)];
        return null;
    }
}
