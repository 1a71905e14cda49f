using System.Runtime.Serialization;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>A lasting mark on a character or on its cards, as a card's author defines it.</summary>
public abstract class StatusData
{
    protected StatusData()
    {
        ExpiryTiming = StatusRules.DefaultExpiry(Type);
        NormalizeDuration();
    }

    public abstract StatusType Type { get; }
    public abstract StatusEffectType EffectType { get; }

    /// <summary>What a flip turns it into; <see cref="StatusType.None"/> can't be flipped.</summary>
    public abstract StatusType FlipTarget { get; }

    public StatusScope Scope { get; set; } = StatusScope.Character;

    /// <summary>The name by which a card's text asks for the value.</summary>
    public string? DescParamKey { get; set; }

    public int Value { get; set; }
    public bool IsCumulative { get; set; }
    public StatusDuration Duration { get; set; }
    public int UseCount { get; set; } = 1;
    public StatusExpiryTiming ExpiryTiming { get; set; }
    public int TurnCount { get; set; } = 1;

    /// <summary>Whether each application stands beside the others instead of changing the first.</summary>
    [JsonIgnore] public virtual bool AllowMultiple => StatusRules.IsIndependent(Type);

    /// <summary>Whether only one character of a side can hold it.</summary>
    [JsonIgnore] public virtual bool Singleton => false;

    [JsonIgnore] public virtual bool WorkIfCasterDead => false;
    [JsonIgnore] public virtual bool ShowScope => false;
    [JsonIgnore] public virtual bool ShowValue => true;
    [JsonIgnore] public bool HasFixedDuration => StatusRules.FixedDuration(Type) is not null;

    [JsonIgnore] public bool ShowLegacyCumulative =>
        !StatusRules.ExtendsDuration(Type) && !StatusRules.IsIndependent(Type) && !StatusRules.IsCharged(Type);

    public virtual int GetValue() => Value;

    public virtual int GetValue(float upgradeAmount) => Value + (int)MathF.Ceiling(Value * upgradeAmount);

    /// <summary>Some kinds last as long as their rules say, whatever the card's author wrote.</summary>
    public void NormalizeDuration()
    {
        if (StatusRules.FixedDuration(Type) is { } duration) Duration = duration;
        if (StatusRules.FixedExpiryTiming(Type) is { } timing) ExpiryTiming = timing;
    }

    /// <summary>Fills what a definition left out.</summary>
    public void ApplyLifecycleDefaults()
    {
        ExpiryTiming = StatusRules.DefaultExpiry(Type);
        TurnCount = Math.Max(1, TurnCount);
        UseCount = Math.Max(1, UseCount);
        if (StatusRules.IsIndependent(Type) || StatusRules.ExtendsDuration(Type)) IsCumulative = false;
        if (Type is StatusType.SpeedUp or StatusType.SpeedDown) Value = 50;
        NormalizeDuration();
    }

    protected virtual void Normalize() => NormalizeDuration();

    [OnDeserialized]
    private void AfterReading(StreamingContext context) => Normalize();

    [OnSerializing]
    private void BeforeWriting(StreamingContext context) => Normalize();
}
