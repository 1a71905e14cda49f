namespace Cowbell.Rules.Definitions.Statuses;

/// <summary>What every status of a kind has in common: how it stacks, how long it lasts, how hard it bleeds.</summary>
public static class StatusRules
{
    /// <summary>Percent of the caster's damage that a bleeding takes, by card level.</summary>
    public static readonly IReadOnlyList<int> BleedLevels = [45, 65, 80, 100, 115, 135, 150];

    /// <summary>Each application is a status of its own.</summary>
    public static bool IsIndependent(StatusType type) => type is
        StatusType.Bleeding or StatusType.Regeneration or StatusType.MinorBleeding or StatusType.MinorRegeneration;

    /// <summary>Its value counts charges, and it lasts until they are used.</summary>
    public static bool IsCharged(StatusType type) => type is
        StatusType.CounterAttack or StatusType.Deflect or StatusType.Evade or StatusType.DeathProof or StatusType.MinorDeflect;

    /// <summary>Another application adds its turns to those that remain.</summary>
    public static bool ExtendsDuration(StatusType type) => type is
        StatusType.OffenseUp or StatusType.OffenseDown or StatusType.DefenseDown or StatusType.DefenseUp or
        StatusType.LockCard or StatusType.Taunt or StatusType.Stun or StatusType.HealBlock or
        StatusType.SpeedUp or StatusType.SpeedDown or StatusType.Stealth or
        StatusType.MinorOffenseUp or StatusType.MinorOffenseDown or StatusType.MinorDefenseUp or StatusType.MinorDefenseDown;

    public static StatusDuration? FixedDuration(StatusType type) =>
        IsCharged(type) ? StatusDuration.Persistent
        : type is StatusType.Shield || IsIndependent(type) || ExtendsDuration(type) ? StatusDuration.Temporary
        : null;

    public static StatusExpiryTiming DefaultExpiry(StatusType type) =>
        IsIndependent(type) || type is StatusType.Taunt ? StatusExpiryTiming.TurnStart : StatusExpiryTiming.TurnEnd;

    public static StatusExpiryTiming? FixedExpiryTiming(StatusType type) =>
        FixedDuration(type) is null ? null : DefaultExpiry(type);

    public static float BleedPercent(StatusType type, int level) =>
        BleedLevels[Math.Clamp(level, 0, BleedLevels.Count - 1)] / (type is StatusType.MinorBleeding ? 2f : 1f);

    /// <summary>The entry of a step; the first is step 1, and the last goes on for ever.</summary>
    public static int GetStep(List<int>? steps, int step) =>
        steps is { Count: > 0 } ? steps[Math.Clamp(step - 1, 0, steps.Count - 1)] : 0;
}
