/*
 * Describes achievements as plain data and keeps no progress itself. The definition is reached
 * through the catalogue and lists the achievements, each with one metric and its own tiers.
 * Rewards can hang on an achievement as well as on a tier, and both lists are null unless the data
 * names them.
 */
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The honours that players collect over the years.</summary>
public sealed class AchievementDefinition : DefinitionObject
{
    public static AchievementDefinition Instance => Catalogue.Instance.AchievementDefinition;

    public override string ObjectName => "achievement_definition";

    /// <summary>
    /// The data's key is set here, so the property can be renamed freely, but another key would no
    /// longer find the existing list.
    /// </summary>
    [JsonProperty("_achievements")] public List<AchievementData> Achievements { get; set; } = [];
}

public sealed class AchievementData
{
    public string Id { get; set; } = "";
    public AchievementMetric Metric { get; set; }
    public string? CurrencyId { get; set; }
    public List<TagData>? CharacterTags { get; set; }
    public bool ResetOnClaim { get; set; }
    public bool Disabled { get; set; }
    public List<BankItem>? Rewards { get; set; }
    public List<AchievementTierData> Tiers { get; set; } = [];
}

public sealed class AchievementTierData
{
    public long Target { get; set; }
    public List<BankItem>? Rewards { get; set; }
}

/// <summary>What an achievement counts.</summary>
public enum AchievementMetric
{
    /// <summary>
    /// An achievement whose data names no metric gets this one.
    /// </summary>
    None = 0,
    SpendCurrency = 1,
    EquipGear = 2,
    RankUpCharacter = 3,
    LoginDays = 4,
    ConsecutiveLoginDays = 5,
    ReachProfileLevel = 6,
    CollectCharacters = 7,
    SupplyPurchases = 8,
    WinBlitzBattles = 9,
    CompleteArenaMatches = 10,
    CompleteCampaignMissions = 11,
    CompleteCampaignChapters = 12,
    WinCampaignBattles = 13,
    WinOrAutoWinCampaignBattles = 14,
    AutoWinCampaignBattles = 15,
    WinChallengeBattles = 16,
    WinOrAutoWinChallengeBattles = 17,
    AutoWinChallengeBattles = 18,
    WinCampaign3Battles = 19,
    WinOrAutoWinCampaign3Battles = 20,
    AutoWinCampaign3Battles = 21,
    OrbsOpened = 22,
}
