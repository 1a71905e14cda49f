using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Texts;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>One animal as the game's authors define it: its values, how it grows, and its cards.</summary>
[Kept("Whoever improves a card has it in hand, and counts its levels there.", nameof(GetCardMaxUpgradeLevel))]
public sealed class CharacterData : DefinitionObject
{
    /// <summary>Shown for a character that is newer than the running build.</summary>
    public const string FallbackVisualId = "GhostDonkey";

    public override string ObjectName => "character_data";
    public override string Key => Id;
    public string Id { get; set; } = "";

    /// <summary>The smallest build that has this character's own looks; 0 means every build.</summary>
    public int MinimumVersion { get; set; }

    public bool IsBotOnly { get; set; }
    public bool IsLocked { get; set; }
    public int RequiredShard { get; set; }
    public int InitialRank { get; set; } = 1;
    public int UnlockPrice { get; set; }
    public List<CharacterDialogModel>? Dialogs { get; set; }
    public List<TagData>? Tags { get; set; }
    public string SkinName { get; set; } = "default";
    public CharacterStat BaseStats { get; set; } = new();
    public List<CharacterXPUpgrade>? XPUpgrades { get; set; }
    public List<CharacterRankUpgrade>? RankUpgrades { get; set; }
    public List<CharacterGearUpgrade>? GearUpgrades { get; set; }
    public CardData[] Cards { get; set; } = [];
    public CardData? ReactionCard { get; set; }

    [JsonIgnore] public string ShardId => $"{Id}_Shard";
    [JsonIgnore] public string Name => DynamicTexts.GetText<CharacterData>(Id, "$_Name");
    [JsonIgnore] public string Description => DynamicTexts.GetText<CharacterData>(Id, "$_Description");

    /// <summary>The running build is too old to show this character as it is.</summary>
    [JsonIgnore] public bool RequiresVisualUpdate => MinimumVersion >= 1 && Catalogue.Instance.GameVersion < MinimumVersion;

    /// <summary>At home in front, where the blows land.</summary>
    [JsonIgnore] public bool IsProtector => Tags?.Exists(static tag => tag is RoleTag { Tag: "Protector" }) == true;

    [JsonIgnore] public string VisualSkinName => RequiresVisualUpdate ? "default" : SkinName;

    public CardData? GetCard(string cardId) => Array.Find(Cards, card => card.Id == cardId);

    public int GetCardMaxUpgradeLevel(string cardId) => GetCard(cardId)?.Levels.Length ?? 0;

    public CharacterGearUpgrade? GetGearUpgrade(int level) =>
        GearUpgrades is not null && level >= 0 && level < GearUpgrades.Count ? GearUpgrades[level] : null;

    public bool HasTag(TagData tag)
    {
        if (Tags is null) return false;
        foreach (var own in Tags)
            if (own.IsEqual(tag)) return true;
        return false;
    }

    /// <summary>Whether one of the tags fits; nobody is kept out when none is asked for.</summary>
    public bool HasAnyTag(IReadOnlyList<TagData>? tags)
    {
        if (tags is null || tags.Count == 0) return true;
        foreach (var tag in tags)
            if (HasTag(tag)) return true;
        return false;
    }
}
