using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Policies;

namespace Cowbell.Rules.Definitions;

public enum CardBadgeInfoType { None = 0, DamageSum = 1 }

/// <summary>A card: when and on whom it may be played, and what it does at each of its levels.</summary>
[Kept("Pages show cards at the level of whoever holds them, who may be somebody else.", nameof(Description), nameof(GetEffectValue))]
public sealed partial class CardData
{
    public string Id { get; set; } = "";

    /// <summary>The picture it shows, where several animals have the card and each one his own picture of it.</summary>
    public string? Drawing { get; set; }

    public int UnlockGearLevel { get; set; }
    public ConditionData[] TriggerConditions { get; set; } = [];
    public ConditionData[] TargetConditions { get; set; } = [];
    public CardLevelData[] Levels { get; set; } = [];
    public CardPolicyData[]? UsagePolicies { get; set; }
    public CardBadgeInfoType BadgeInfoType { get; set; }

    /// <summary>The level's data; a level beyond the last is the last.</summary>
    public CardLevelData? GetLevelData(int level) =>
        Levels is { Length: > 0 } ? Levels[Math.Min(level, Levels.Length - 1)] : null;

    public AbilityChainData[]? GetAbilityChains(int level) => GetLevelData(level)?.AbilityChains;

    /// <summary>Whether it is meant for somebody of a side: it strikes opponents or lies before them, or helps its own.</summary>
    public bool Reaches(bool isOwn, int level) => (GetAbilityChains(level) ?? []).SelectMany(static chain => chain.Abilities)
        .Any(ability => isOwn ? ability is { IsForOwnSide: true, Gives: true } : !ability.IsForOwnSide || ability.IsTrap);
}

/// <summary>A card at one level. Index 0 is the first level; texts count from 1.</summary>
public sealed class CardLevelData
{
    public int UnlockLevel { get; set; }
    public int RequiredMana { get; set; }
    public int StartMana { get; set; }
    public AbilityChainData[] AbilityChains { get; set; } = [];
}
