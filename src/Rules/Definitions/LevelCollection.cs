using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The campaigns with their levels, and the very first battle.</summary>
[Kept("Levels belong to tales, which count their own.", nameof(Levels), nameof(GetMaxLevel))]
public sealed class LevelCollection : DefinitionObject
{
    public static LevelCollection Instance => Catalogue.Instance.LevelCollection;

    public override string ObjectName => "level_collection";

    /// <summary>A flat list of levels; only its length counts.</summary>
    [JsonProperty("_levels")] public List<LevelData>? Levels { get; set; }

    /// <summary>Played where a campaign's level index is negative.</summary>
    public LevelData? TutorialLevel { get; set; }

    [JsonProperty("_campaigns")] public List<CampaignData>? Campaigns { get; set; }

    public CampaignData? GetCampaign(string? id) => Campaigns?.Find(campaign => campaign.Id == id);
    public CampaignData? GetCampaign(int index) => Campaigns.At(index);
    public LevelData? GetLevel(string? campaignId, int level) => GetCampaign(campaignId)?.GetLevel(level);
    public int GetMaxLevel() => Levels?.Count ?? 0;

    /// <summary>Every level that can still give the item.</summary>
    public List<ShortcutCampaignData> FindItemInCampaign(string itemId)
    {
        var found = new List<ShortcutCampaignData>();
        foreach (var campaign in Campaigns ?? [])
        {
            var reached = UserWallet.Instance.GetCampaignLevel(campaign.LevelId);
            var isOpen = !campaign.IsPreview && campaign.IsUnlocked();
            for (var i = 0; i < campaign.Levels?.Count; i++)
            {
                var level = campaign.Levels[i];
                if (!level.IsRewardExist(itemId, excludeFirstTimeRewards: i < reached)) continue;
                found.Add(new ShortcutCampaignData(campaign.Id, i, isOpen && reached >= i && level.IsUnlocked() && !campaign.AwaitsCommander(i)));
            }
        }
        return found;
    }
}

/// <summary>A level where an item can be won.</summary>
public sealed record ShortcutCampaignData(string? CampaignId, int Level, bool IsUnlocked);

/// <summary>The challenges of the week.</summary>
public sealed class ChallengeCollection : DefinitionObject
{
    public static ChallengeCollection Instance => Catalogue.Instance.ChallengeCollection;

    public override string ObjectName => "challenge_collection";

    public int UnlockLevel { get; set; }

    /// <summary>How often each challenge may be played a day.</summary>
    public int ChallengePerDay { get; set; }

    [JsonProperty("_challenges")] public List<ChallengeData>? Challenges { get; set; }

    public bool IsUnlocked() => ProfileLevel.Reaches(UnlockLevel);

    public int GetPlayableChallengesCount() => IsUnlocked() ? Challenges?.Count(challenge => challenge.CanPlayMore()) ?? 0 : 0;

    /// <summary>Every challenge with a level that gives the item and that the player has won, or that comes next.</summary>
    public List<ChallengeData> FindItemInChallenges(string itemId) => Challenges?.FindAll(challenge => challenge.FindLevelWith(itemId) is not null) ?? [];
}

/// <summary>The events, season by season.</summary>
public sealed class EventLevelCollection : DefinitionObject
{
    public static EventLevelCollection Instance => Catalogue.Instance.EventLevelCollection;

    public override string ObjectName => "event_level_collection";

    public List<EventSeasonData> Seasons { get; set; } = [];
    public int UnlockLevel { get; set; } = 1;

    public bool IsUnlocked() => ProfileLevel.Reaches(UnlockLevel);

    /// <summary>Those whose weeks these are.</summary>
    [JsonIgnore] public IEnumerable<EventSeasonData> Running => Seasons.Where(static season => season.IsRunning);

    /// <summary>The next one to begin.</summary>
    [JsonIgnore] public EventSeasonData? Next => Seasons.Where(static season => !season.IsRunning).MinBy(static season => season.Start);

    public EventSeasonData? GetSeason(string? id) => Seasons.Find(season => season.Id == id);
}
