using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions.Statuses;

/// <summary>Statuses that count charges and last until these are used.</summary>
public abstract class StatusChargedData : StatusData
{
    private const int UsualStacks = 3;

    protected StatusChargedData(StatusType type, StatusType flipTarget) : base(type, StatusEffectType.Positive, flipTarget) => Normalize();

    public int MaxStacks { get; set; } = UsualStacks;

    public int ClampStacks(int stacks) => Math.Clamp(stacks, 1, Math.Max(1, MaxStacks));

    public override int GetValue() => Math.Max(1, UseCount);

    public override int GetValue(float upgradeAmount) => GetValue();

    protected sealed override void Normalize()
    {
        Value = 1;
        IsCumulative = true;
        if (MaxStacks <= 0) MaxStacks = UsualStacks;
    }
}

/// <summary>Statuses whose strength the rules fix, so that players can learn it by heart.</summary>
public abstract class StatusFixedData : StatusData
{
    protected StatusFixedData(StatusType type, StatusEffectType effectType, StatusType flipTarget, int fixedValue)
        : base(type, effectType, flipTarget)
    {
        FixedValue = fixedValue;
        Value = fixedValue;
    }

    [JsonIgnore] public int FixedValue { get; }
    [JsonIgnore] public string? MigrationError => GetMigrationError();
    [JsonIgnore] public bool NeedsReview => MigrationError is not null;

    /// <summary>Why the written values fit no strength that the rules know.</summary>
    public virtual string? GetMigrationError() => Value == FixedValue ? null : $"Expected {FixedValue}%, found {Value}%";

    public void NormalizeFixedValue() => Value = FixedValue;

    public override int GetValue() => GetMigrationError() is { } error
        ? throw new InvalidOperationException($"{Type} requires designer review: {error}")
        : FixedValue;

    public override int GetValue(float upgradeAmount) => GetValue();
}

/// <summary>Fixed statuses that change two values at once, both by the same share.</summary>
public abstract class StatusPairData(StatusType type, StatusEffectType effectType, StatusType flipTarget, int fixedValue)
    : StatusFixedData(type, effectType, flipTarget, fixedValue)
{
    /// <summary>The share of damage first, that of focus or resistance second.</summary>
    [JsonIgnore] public abstract (int First, int Second) Parameters { get; set; }

    public sealed override string? GetMigrationError() => Parameters == (FixedValue, FixedValue)
        ? null
        : $"Expected {FixedValue}% for both parameters, found {Parameters.First}%/{Parameters.Second}%";
}
