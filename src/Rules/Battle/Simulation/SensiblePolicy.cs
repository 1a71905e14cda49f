using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Simulation;

/// <summary>Plays as a decent beginner: strikes whoever is weakest, with the strongest card that fits.</summary>
public sealed class SensiblePolicy : IMovePolicy
{
    private readonly List<BattleCharacter> _targets = [];

    public CardId? Choose(SimulatedTurn turn)
    {
        turn.Logic.Battle.GetNextPlayer(turn.Actor.Owner).GetSelectableTargetCharacters(_targets);
        _targets.Sort(static (one, other) => one.HP != other.HP ? one.HP.CompareTo(other.HP) : one.SlotId.CompareTo(other.SlotId));
        foreach (var target in _targets.ToArray())
            if (turn.Aim(target) is { Count: > 0 } cards) return cards[^1];
        return null;
    }
}
