using Cowbell.Rules.Json;
using Cowbell.Rules.Texts;
using Newtonsoft.Json;

namespace Cowbell.Rules.Levels;

public enum LockType { ProfileLevel = 0, CampaignLevel = 1, Tag = 2, EventLevel = 5, TagWithStar = 9 }

/// <summary>One condition that keeps a campaign, a level or an event closed.</summary>
[JsonConverter(typeof(LockConverter))]
public abstract class LockData
{
    public abstract LockType Type { get; }
    public abstract bool IsUnlocked();

    /// <summary>What the player has to do, whether or not he has done it.</summary>
    public abstract string GetLockDescription();

    protected string Text => DynamicTexts.GetText<LockType>(Type, "$Lock_Desc");
}

/// <summary>Opens at a player's level.</summary>
public sealed class ProfileLevelLock : LockData
{
    public override LockType Type => LockType.ProfileLevel;
    public int Level { get; set; }

    public override bool IsUnlocked() => ProfileLevel.Reaches(Level);
    public override string GetLockDescription() => Text.WithParam(Level);
}

/// <summary>Opens when a campaign has been played far enough.</summary>
public sealed class CampaignLevelLock : LockData
{
    public override LockType Type => LockType.CampaignLevel;
    public string CampaignId { get; set; } = "";
    public int Level { get; set; }

    public override bool IsUnlocked() =>
        LevelCollection.Instance.GetCampaign(CampaignId) is { } campaign && UserWallet.Instance.GetCampaignLevel(campaign.LevelId) >= Level;

    public override string GetLockDescription() =>
        Text.WithParams(StringUtility.GetCampaignLevel(Level - 1), DynamicTexts.GetText<CampaignData>(CampaignId, "$_ShortTitle"));
}

/// <summary>Opens when the player owns enough characters of a kind.</summary>
public sealed class TagLock : LockData
{
    public override LockType Type => LockType.Tag;
    public TagData? Tag { get; set; }
    public int Count { get; set; } = 1;

    /// <summary>At least one has to fit, whatever the count says.</summary>
    public override bool IsUnlocked() => Tag is not null
        && UserCharacterCollection.Instance.FindCharacters(Tag).Count >= Math.Max(1, Count);

    public override string GetLockDescription() => Text.WithParams($"{Count}", Tag?.TagName);
}

/// <summary>Opens when an event's season has been played far enough.</summary>
public sealed class EventLevelLock : LockData
{
    public override LockType Type => LockType.EventLevel;
    public string SeasonId { get; set; } = "";
    public int Level { get; set; }

    public override bool IsUnlocked() =>
        Level >= 0 && EventLevelCollection.Instance.GetSeason(SeasonId) is { } season && season.CurrentLevel >= Level;

    public override string GetLockDescription()
    {
        var title = EventLevelCollection.Instance.GetSeason(SeasonId)?.Title;
        return Text.WithParams($"{Level}", string.IsNullOrEmpty(title) ? SeasonId : title);
    }
}

/// <summary>Opens when the player owns enough characters of some kinds, each with enough stars.</summary>
public sealed class TagWithStarLock : LockData
{
    public override LockType Type => LockType.TagWithStar;
    public List<TagData?>? Tags { get; set; } = [];
    public int Count { get; set; } = 1;
    public int StarCount { get; set; }

    public override bool IsUnlocked()
    {
        if (Count <= 0 || StarCount < 0 || Tags is not { Count: > 0 } || Tags.Exists(tag => string.IsNullOrWhiteSpace(tag?.Tag))) return false;
        return UserCharacterCollection.Instance.Characters?
            .Where(character => MatchesCharacter(character.GetCharacterData(), character))
            .DistinctBy(character => character.Id).Count() >= Count;
    }

    public bool MatchesCharacter(CharacterData? data, CharacterDynamicData? character) =>
        data is not null && character is not null && Tags is { Count: > 0 }
        && data.HasAnyTag([.. Tags.OfType<TagData>()]) && (StarCount == 0 || character.RankLevel >= StarCount);

    public override string GetLockDescription() =>
        Text.WithParams($"{Count}", string.Join(" / ", (Tags ?? []).Select(tag => tag?.TagName)), $"{StarCount}");
}

public sealed class LockConverter : KindConverter<LockData, LockType>
{
    protected override string MemberName => "LockType";

    protected override LockData Create(LockType kind) => kind switch
    {
        LockType.ProfileLevel => new ProfileLevelLock(),
        LockType.CampaignLevel => new CampaignLevelLock(),
        LockType.Tag => new TagLock(),
        LockType.EventLevel => new EventLevelLock(),
        LockType.TagWithStar => new TagWithStarLock(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No lock has this kind."),
    };
}

/// <summary>Several locks on one door.</summary>
public static class Locks
{
    /// <summary>No locks, no door. An entry that isn't there can't be opened.</summary>
    public static bool AreOpen(this List<LockData?>? locks) => locks is null || locks.TrueForAll(entry => entry?.IsUnlocked() == true);

    /// <summary>One line for each lock, open or not.</summary>
    public static string Describe(this List<LockData?>? locks) =>
        string.Concat((locks ?? []).Select(entry => (entry?.GetLockDescription() ?? DynamicTexts.GetText("ClosedForNow")) + "\n"));
}
