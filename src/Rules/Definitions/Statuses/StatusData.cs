using System.Runtime.Serialization;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions.Statuses;

/// <summary>A lasting mark on a character or on its cards, as a card's author defines it.</summary>
[JsonConverter(typeof(StatusConverter))]
public abstract class StatusData
{
    private StatusDuration _duration;
    private StatusExpiryTiming _expiryTiming;

    protected StatusData(StatusType type, StatusEffectType effectType, StatusType flipTarget)
    {
        Type = type;
        EffectType = effectType;
        FlipTarget = flipTarget;
        AllowMultiple = StatusRules.IsIndependent(type);
        Duration = StatusDuration.Persistent;
        ExpiryTiming = StatusRules.DefaultExpiry(type);
    }

    public StatusType Type { get; }
    [JsonProperty] public StatusEffectType EffectType { get; }

    /// <summary>What a flip turns it into; <see cref="StatusType.None"/> can't be flipped.</summary>
    [JsonProperty] public StatusType FlipTarget { get; }

    public StatusScope Scope { get; set; } = StatusScope.Character;

    /// <summary>The name by which a card's text asks for the value.</summary>
    public string? DescParamKey { get; set; }

    public int Value { get; set; }
    public bool IsCumulative { get; set; }

    /// <summary>How long it lasts. Most kinds have their own rule, whatever is written here.</summary>
    public StatusDuration Duration
    {
        get => _duration;
        set => _duration = StatusRules.FixedDuration(Type) ?? value;
    }

    public int UseCount { get; set; } = 1;

    /// <summary>When it loses a turn. Most kinds have their own rule, whatever is written here.</summary>
    public StatusExpiryTiming ExpiryTiming
    {
        get => _expiryTiming;
        set => _expiryTiming = StatusRules.FixedExpiryTiming(Type) ?? value;
    }

    public int TurnCount { get; set; } = 1;

    /// <summary>Whether each application stands beside the others instead of changing the first.</summary>
    [JsonIgnore] public bool AllowMultiple { get; protected init; }

    /// <summary>Whether only one character of a side can hold it.</summary>
    [JsonIgnore] public bool Singleton { get; protected init; }

    [JsonIgnore] public bool WorkIfCasterDead { get; protected init; }

    /// <summary>Whether the kind reads <see cref="Scope"/>; the others are always on the whole character.</summary>
    [JsonIgnore] public bool ShowScope => Type is
        StatusType.AttackPower or StatusType.SteppedAttackPower or StatusType.OffenseDown or StatusType.MinorOffenseDown or
        StatusType.LockCard or StatusType.Shock;

    /// <summary>Whether the kind reads <see cref="Value"/>; the others have their strength from elsewhere.</summary>
    [JsonIgnore] public bool ShowValue => Type is StatusType.Shield or StatusType.AttackPower or StatusType.Trap or StatusType.ExtraFocus;

    /// <summary>Whether the kind lets its author say if values add up.</summary>
    [JsonIgnore] public bool ShowLegacyCumulative =>
        !StatusRules.ExtendsDuration(Type) && !StatusRules.IsIndependent(Type) && !StatusRules.IsCharged(Type);

    public virtual int GetValue() => Value;

    public virtual int GetValue(float upgradeAmount) => Value + (int)MathF.Ceiling(Value * upgradeAmount);

    /// <summary>The value that a card of some level gives it.</summary>
    public virtual int GetCardValue(int cardLevel) => GetValue(0f);

    /// <summary>Fills what a definition left out.</summary>
    public void ApplyLifecycleDefaults()
    {
        ExpiryTiming = StatusRules.DefaultExpiry(Type);
        TurnCount = Math.Max(1, TurnCount);
        UseCount = Math.Max(1, UseCount);
        if (StatusRules.IsIndependent(Type) || StatusRules.ExtendsDuration(Type)) IsCumulative = false;
        if (Type is StatusType.SpeedUp or StatusType.SpeedDown) Value = 50;
    }

    /// <summary>Takes over the settings of the status that a flip turns into this one.</summary>
    public StatusData ForFlip(StatusData source, int remainingTurns)
    {
        var isCharged = this is StatusChargedData;
        Scope = source.Scope;
        IsCumulative = !StatusRules.IsIndependent(Type) && (source.IsCumulative || isCharged);
        ExpiryTiming = source.ExpiryTiming;
        if (isCharged) return this;

        Duration = source.Duration;
        TurnCount = remainingTurns;
        if (this is not StatusFixedData) Value = source.Value;
        return this;
    }

    /// <summary>Puts right what a kind doesn't leave to its author.</summary>
    protected virtual void Normalize() { }

    [OnDeserialized]
    private void AfterReading(StreamingContext context) => Normalize();

    [OnSerializing]
    private void BeforeWriting(StreamingContext context) => Normalize();
}
