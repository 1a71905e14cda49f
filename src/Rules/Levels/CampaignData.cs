using Cowbell.Rules.Texts;
using Newtonsoft.Json;

namespace Cowbell.Rules.Levels;

/// <summary>One tale: its levels in order, and who may enter.</summary>
public sealed class CampaignData
{
    public const int LevelsPerChapter = 9;

    public string Id { get; set; } = "";

    /// <summary>Shown ahead of its release.</summary>
    public bool IsPreview { get; set; }

    /// <summary>The wallet's entry that counts how far the player has come.</summary>
    public string LevelId { get; set; } = "";

    public DailyTaskType TaskType { get; set; }
    public DailyTaskType PlayOrAutoWinTaskType { get; set; }
    public DailyTaskType AutoWinTaskType { get; set; }
    public List<LockData?>? Locks { get; set; }
    public List<TagData>? CharacterTags { get; set; }
    public int CharacterMinStarCount { get; set; }
    public ImageAsset? Icon { get; set; }
    public ImageAsset? ShortcutIcon { get; set; }
    [JsonProperty("_levels")] public List<LevelData>? Levels { get; set; }

    public string ShortTitle => DynamicTexts.GetText<CampaignData>(Id, "$_ShortTitle");

    public LevelData? GetLevel(int level) => Levels.At(level);
    public bool IsUnlocked() => Locks.AreOpen();
    public string GetLockDescription() => Locks.Describe();

    /// <summary>Whether a level still waits for a higher commander. Whoever has won it comes back as he likes, whatever it asks for by now.</summary>
    public bool AwaitsCommander(int level) => level >= UserWallet.Instance.GetCampaignLevel(LevelId) && !ProfileLevel.Reaches(GetLevel(level)?.RequiredLevel ?? 0);
}
