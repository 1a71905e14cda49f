namespace Cowbell.Rules.Battle;

/// <summary>The part of a played card that waits for a later turn.</summary>
public sealed class DelayedAction(BattleCharacter caster, Card card, BattleCharacter? target, int startTurn, List<AbilityData> abilities)
{
    public BattleCharacter Caster { get; } = caster;
    public Card Card { get; } = card;

    /// <summary>At whom the card was played.</summary>
    public BattleCharacter? Target { get; } = target;

    public bool IsDone() => abilities.Count == 0;

    /// <summary>Takes out the abilities whose turn has come, in their order; null when there are none.</summary>
    public List<AbilityData>? GetDelayedAbilities(int turnNo)
    {
        List<AbilityData>? due = null;
        foreach (var ability in abilities)
            if (ability.ExecutionData is not DelayedExecution delayed || turnNo - startTurn >= delayed.DelayTurn) (due ??= []).Add(ability);
        if (due is not null) abilities.RemoveAll(due.Contains);
        return due;
    }
}
