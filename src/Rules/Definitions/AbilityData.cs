using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Definitions;

/// <summary>Abilities that happen together, or not at all: one chance for the whole chain.</summary>
public sealed partial class AbilityChainData
{
    public int Chance { get; set; } = 100;
    public AbilityData[] Abilities { get; set; } = [];
}

/// <summary>One thing that a card does: to whom, when, with which statuses and effects.</summary>
public sealed partial class AbilityData
{
    public ConditionData[] TargetConditions { get; set; } = [];
    public FilterData[] TargetFilters { get; set; } = [];
    public ExecutionData? ExecutionData { get; set; }
    public StatusData[] Statuses { get; set; } = [];
    public EffectData[] Effects { get; set; } = [];

    /// <summary>Whether whoever it reaches gets something, besides blows and anger.</summary>
    internal bool Gives => Statuses.Length > 0 || Effects.Any(static effect => effect.Type is not (EffectType.Anger or EffectType.Damage));

    /// <summary>Whether it lies in wait for the other side, whoever holds it.</summary>
    internal bool IsTrap => Statuses.Any(static status => status is StatusTrap);

    internal bool IsForOwnSide => TargetConditions.Any(static condition => condition is ConditionSelf { IsSelf: true } or ConditionAlly { IsAlly: true });
}
