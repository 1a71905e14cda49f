/*
 * Holds the daily tasks and the gift calendars, and finds a calendar by its id. Calendars of a
 * month are told apart only by their id, a fixed prefix followed by the month's number; one method
 * builds that id and another reads it back. GetDailyRewardCount uses the reading side to decide
 * whether the length of the month limits the gifts. Tasks take their words from the text tables by
 * type.
 */
using System.Globalization;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Definitions;

/// <summary>The tasks of the day, and the calendars of gifts.</summary>
public sealed class MissionCollection : DefinitionObject
{
    /// <summary>
    /// Both building and reading a month's id rely on this prefix, so calendars in the data must be
    /// named with it.
    /// </summary>
    private const string MonthlyPrefix = "MonthlyReward_";

    public static MissionCollection Instance => Catalogue.Instance.MissionCollection;

    public override string ObjectName => "mission_collection";

    public List<DailyTask> DailyTasks { get; set; } = [];
    public List<DailyTask> Tutorial1Tasks { get; set; } = [];
    public List<DailyTask> Tutorial2Tasks { get; set; } = [];
    public List<DailyReward>? DailyRewards { get; set; }
    public int NewUserRewardExpireDays { get; set; } = 20;
    public CalendarType CalendarType { get; set; }

    public DailyReward? GetDailyReward(string id) => DailyRewards?.Find(reward => reward.Id == id);

    /// <summary>
    /// The number is written without a leading zero, so month 2 looks for "MonthlyReward_2"; null
    /// when there is no such calendar.
    /// </summary>
    public DailyReward? GetMonthlyReward(int month) => GetDailyReward(MonthlyPrefix + month.ToString(CultureInfo.InvariantCulture));

    /// <summary>
    /// "MonthlyReward_7" gives true and 7. Use the month only when the result is true:
    /// "MonthlyReward_13" gives false but leaves 13 in it.
    /// </summary>
    public static bool TryGetMonthlyRewardMonth(string? id, out int month)
    {
        month = 0;
        return id?.StartsWith(MonthlyPrefix, StringComparison.Ordinal) == true
            && int.TryParse(id.AsSpan(MonthlyPrefix.Length), NumberStyles.Integer, CultureInfo.InvariantCulture, out month)
            && month is >= 1 and <= 12;
    }

    /// <summary>How many gifts a calendar has; a month's has no more than the month has days.</summary>
    public int GetDailyRewardCount(DailyReward? dailyReward)
    {
        // A missing calendar or one without a list counts as 0; one that isn't a month's keeps its
        // full count.
        var count = dailyReward?.Rewards?.Count ?? 0;
        if (!TryGetMonthlyRewardMonth(dailyReward?.Id, out var month)) return count;

        var date = DateTimePro.ZoneNow;
        var registered = UserProfile.Instance.RegisteredTS;
        // The present date serves unless the calendar is for another month. A registration time of
        // 0 or less is no date to fall back on.
        if (DateTimeUtility.GetMonth(date) != month && registered > 0)
        {
            // Whoever joined late last month still has that month's calendar.
            var joined = DateTimePro.ToZoneTime(DateTimeOffset.FromUnixTimeSeconds(registered)).DateTime;
            if (DateTimeUtility.GetMonth(joined) == month) date = joined;
        }
        // With 31 gifts and a month of 30 days the count is 30; with 25 gifts it stays 25.
        return Math.Min(count, DateTimeUtility.GetDaysInMonth(date));
    }
}

/// <summary>One task of the day.</summary>
public sealed class DailyTask
{
    public DailyTaskType Type { get; set; }
    public int Value { get; set; }
    public List<BankItem> Rewards { get; set; } = [];

    public string Title => DynamicTexts.GetText<DailyTaskType>(Type, "$_Title");
    /// <summary>
    /// The task's Value is filled into the description, while the title is used as it stands.
    /// </summary>
    public string Description => DynamicTexts.GetText<DailyTaskType>(Type, "$_Desc").WithParam(Value);
}

/// <summary>A calendar: one gift a day.</summary>
public sealed class DailyReward
{
    public string Id { get; set; } = "";
    public List<BankItem>? Rewards { get; set; }

    /// <summary>A missed day starts it anew.</summary>
    public bool IsConsecutive { get; set; }

    public bool ResetAfterLastPrize { get; set; }
    public int UnlockLevel { get; set; }
    public long StartTS { get; set; }
    public long EndTS { get; set; }
}

/// <summary>What counts for a task of the day.</summary>
public enum DailyTaskType
{
    /// <summary>
    /// The numbers are set by hand and have gaps, so a new member can be added without shifting the
    /// others.
    /// </summary>
    PlayCampaign1 = 1,
    PlayCampaign2 = 2,
    PlayCampaign3 = 3,
    PlayCampaigns = 10,
    TrainCharacter = 11,
    OpenOrb = 12,
    PlayChallenge = 13,
    EquipGear = 14,
    PlayBlitz = 15,
    PlayArena = 16,
    SupplyPurchases = 17,
    PlayOrAutoWinCampaigns = 20,
    PlayOrAutoWinCampaign1 = 21,
    PlayOrAutoWinCampaign2 = 22,
    PlayOrAutoWinChallenges = 23,
    PlayOrAutoWinCampaign3 = 24,
    AutoWinCampaigns = 30,
    AutoWinCampaign1 = 31,
    AutoWinCampaign2 = 32,
    AutoWinChallenges = 33,
    AutoWinCampaign3 = 34,
    CompleteAllTasks = 100,
}
