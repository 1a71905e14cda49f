using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Effects;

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

/// <summary>What an ability does to a target at once: damage, healing, anger and the like.</summary>
[JsonConverter(typeof(EffectConverter))]
public abstract class EffectData
{
    public abstract EffectType Type { get; }

    /// <summary>The name by which a card's text asks for <see cref="Value"/>.</summary>
    public string? DescParamKey { get; set; }

    public int Value { get; set; }

    /// <summary>Does it, and answers what changed; null when nothing did.</summary>
    public abstract Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target);

    /// <summary>What it would do, if luck stays out of it. Nothing happens; null where there is nothing to foretell.</summary>
    public virtual PreviewChange? Preview(BattleCharacter caster, Card? card, BattleCharacter target) => null;

    /// <summary>Whether the kind reads <see cref="Value"/>; elsewhere an author writes it in vain.</summary>
    [JsonIgnore] public bool ShowValue => Type is not
        (EffectType.Summon or EffectType.StealStatus or EffectType.RandomStatus or EffectType.FlipStatuses);

    public virtual int GetParameterValue(string key) => DescParamKey == key ? Value : -1;

    public virtual string? GetParameterText(string key) => null;
}

public sealed class EffectConverter : KindConverter<EffectData, EffectType>
{
    protected override string MemberName => "EffectType";

    protected override EffectData Create(EffectType kind) => kind switch
    {
        EffectType.Damage => new EffectDamage(),
        EffectType.Heal => new EffectHeal(),
        EffectType.Resurrect => new EffectResurrect(),
        EffectType.Anger => new EffectAnger(),
        EffectType.Summon => new EffectSummon(),
        EffectType.GenerateAbilityEnergy => new EffectGenerateAbilityEnergy(),
        EffectType.UpdateSpeed => new EffectUpdateSpeed(),
        EffectType.ClearStatus => new EffectClearStatus(),
        EffectType.StealStatus => new EffectStealStatus(),
        EffectType.RandomStatus => new EffectRandomStatus(),
        EffectType.Drain => new EffectDrain(),
        EffectType.FlipStatuses => new EffectFlipStatuses(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No effect has this kind."),
    };
}
