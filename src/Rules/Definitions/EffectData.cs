using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum EffectType
{
    Damage = 0,
    Heal = 1,
    Resurrect = 2,
    Anger = 3,
    Summon = 4,
    GenerateAbilityEnergy = 5,
    UpdateSpeed = 6,
    ClearStatus = 7,
    StealStatus = 8,
    RandomStatus = 9,
    Drain = 10,
    FlipStatuses = 11,
}

/// <summary>What an ability does at once: damage, healing, anger and the like.</summary>
public abstract class EffectData
{
    public abstract EffectType Type { get; }

    /// <summary>The name by which a card's text asks for <see cref="Value"/>.</summary>
    public string? DescParamKey { get; set; }

    public int Value { get; set; }

    /// <summary>Whether the kind uses <see cref="Value"/>.</summary>
    [JsonIgnore] public virtual bool ShowValue => true;

    public virtual int GetParameterValue(string key) => DescParamKey == key ? Value : -1;

    public virtual string? GetParameterText(string key) => null;
}
