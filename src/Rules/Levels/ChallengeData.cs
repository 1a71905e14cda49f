using Cowbell.Rules.Texts;
using Newtonsoft.Json;

namespace Cowbell.Rules.Levels;

/// <summary>Battles that stand open on some days of the week.</summary>
public sealed class ChallengeData
{
    public string Id { get; set; } = "";
    public List<DayOfWeek>? ActiveDays { get; set; }
    public ImageAsset? Icon { get; set; }
    public ImageAsset? ShortcutIcon { get; set; }
    [JsonProperty("_levels")] public List<ChallengeLevelData>? Levels { get; set; }

    /// <summary>The wallet's entry that counts how far the player has come.</summary>
    public string LevelId => $"{Id}_Level";

    public string Title => DynamicTexts.GetText<ChallengeData>(Id, "$_Title");
    public string Description => DynamicTexts.GetText<ChallengeData>(Id, "$_Desc");

    public ChallengeLevelData? GetLevel(int level) => Levels.At(level);

    /// <summary>The level to fight for an item, of those that the player has won and the one that comes next: where it is sure, then where there is most of it. Null where none gives it.</summary>
    public int? FindLevelWith(string itemId)
    {
        var reached = UserWallet.Instance.GetCampaignLevel(LevelId);
        return (from entry in (Levels ?? []).Index()
                let isWon = entry.Index < reached
                where (isWon || entry.Index == reached && entry.Item.IsUnlocked()) && entry.Item.IsRewardExist(itemId, excludeFirstTimeRewards: isWon)
                orderby entry.Item.IsLeftToChance(itemId, isWon), entry.Item.GetAggregatedPrizes(isWon).Find(prize => prize.Id == itemId)?.Value descending
                select (int?)entry.Index).FirstOrDefault();
    }

    public bool IsChallengeActive() => ActiveDays?.Contains(DateTimePro.ZoneNow.DayOfWeek) == true;

    /// <summary>The next day after today on which it stands open, null where there is none.</summary>
    public DayOfWeek? FindNextDay()
    {
        var today = DateTimePro.ZoneNow.Date;
        for (var days = 1; days <= 7; days++)
            if (ActiveDays?.Contains(today.AddDays(days).DayOfWeek) == true) return today.AddDays(days).DayOfWeek;
        return null;
    }

    /// <summary>How often it can still be played today.</summary>
    public int GetChallengeEnergy() => ChallengeCollection.Instance.ChallengePerDay - UserProfile.Instance.GetChallengePlayCount(Id);

    public bool ExistChallengeEnergy() => GetChallengeEnergy() > 0;

    public bool CanPlayMore()
    {
        if (!IsChallengeActive() || !ExistChallengeEnergy()) return false;
        var reached = UserWallet.Instance.GetCampaignLevel(LevelId);
        // Only the first level may be locked; whoever got past it stays in.
        return reached > 0 || GetLevel(reached)?.IsUnlocked() == true;
    }

    /// <summary>Whether a level can be fought today that the player has never won.</summary>
    public bool HasNewLevel() => CanPlayMore() && GetLevel(UserWallet.Instance.GetCampaignLevel(LevelId))?.IsUnlocked() == true;

    /// <summary>When it can be played again, where that isn't now.</summary>
    public string? DescribeReturn() => !IsChallengeActive() ? GetActiveDaysDesc()
        : ExistChallengeEnergy() ? null
        // Tomorrow it may be shut.
        : FindNextDay() is not { } day || day == DateTimePro.ZoneNow.AddDays(1).DayOfWeek ? DynamicTexts.GetText("NoChallengeAttemptsLeftError")
        : DynamicTexts.GetText("NoChallengeAttemptsLeftUntil").WithParam(DynamicTexts.GetText<DayOfWeek>(day, "$"));

    public string GetActiveDaysDesc() => DynamicTexts.GetText("ChallengeActiveDay_Desc").WithParam(
        string.Join(DynamicTexts.GetText("Comma"), (ActiveDays ?? []).Select(static day => DynamicTexts.GetText<DayOfWeek>(day, "$"))));
}

/// <summary>One battle of a challenge.</summary>
public sealed class ChallengeLevelData : LevelData;

/// <summary>A challenge that was chosen to be played.</summary>
public sealed record ChallengeMission(ChallengeData Challenge, int Level)
{
    public string ChallengeId => Challenge.Id;
    public ChallengeLevelData? LevelData => Challenge.GetLevel(Level);
}
