/*
 * Works out which gift calendars the player sees, which step waits in each and whether it can
 * still be taken today. GetActiveDailyRewards filters the definitions by registration age, level
 * and time window. GetDailyRewardState then turns the saved progress of one calendar into a
 * zero-based step and a state, on which the unclaimed check and tomorrow's preview build.
 * UpdateDailyReward only replaces the entry in memory and does not call Save.
 */
namespace Cowbell.Rules.Player;

/// <summary>
/// AlreadyClaimed covers two cases: today's gift is taken, or the calendar has run out and does not
/// start over.
/// </summary>
public enum DailyRewardState { Claimable = 0, AlreadyClaimed = 1 }

/// <summary>The calendars of gifts: which are shown, and what waits today.</summary>
public sealed partial class UserProfile
{
    private const string NewUserReward = "NewUserReward";
    private const int RegistrationMonthDays = 31;

    public UserDailyReward? GetDailyReward(string id) =>
        _dailyRewardProgress?.TryGetValue(id, out var reward) == true ? reward : null;

    public void UpdateDailyReward(string id, UserDailyReward reward) => (_dailyRewardProgress ??= [])[id] = reward;

    /// <summary>
    /// The calendars to show, in their order: last month's for those who joined then and still have gifts in it,
    /// this month's, and all others.
    /// </summary>
    public List<DailyReward> GetActiveDailyRewards()
    {
        var active = new List<DailyReward>();
        var missions = MissionCollection.Instance;
        if (missions.DailyRewards is null) return active;

        var month = DateTimeUtility.GetMonth(DateTimePro.ZoneNow);
        // January (1) looks back to December (12).
        var previousMonth = month == 1 ? 12 : month - 1;
        var registrationMonth = missions.GetMonthlyReward(previousMonth);
        if (CanShowRegistrationMonth(previousMonth) && !HasClaimedAllDailyRewards(registrationMonth)) AddActiveDailyReward(active, registrationMonth);
        AddActiveDailyReward(active, missions.GetMonthlyReward(month));

        foreach (var reward in missions.DailyRewards)
        {
            // The monthly calendars were chosen by month above; without this they would appear
            // twice, or in the wrong month.
            if (MissionCollection.TryGetMonthlyRewardMonth(reward.Id, out _)) continue;
            // Other calendars stay visible after their last gift; this one disappears.
            if (reward.Id == NewUserReward && (!CanShowNewUserReward() || HasClaimedAllDailyRewards(reward))) continue;
            AddActiveDailyReward(active, reward);
        }
        return active;
    }

    public void AddActiveDailyReward(List<DailyReward> list, DailyReward? reward)
    {
        if (reward is not null && CanShowDailyReward(reward)) list.Add(reward);
    }

    public static bool CanShowDailyReward(DailyReward? reward)
    {
        if (reward is null || !ProfileLevel.Reaches(reward.UnlockLevel)) return false;
        var now = DateTimePro.UnixNow;
        // The start counts as inside, the end as outside; 0 or less leaves that side open.
        return (reward.StartTS <= 0 || now >= reward.StartTS) && (reward.EndTS < 1 || now < reward.EndTS);
    }

    public bool HasUnclaimedDailyRewards() => GetActiveDailyRewards().Exists(IsDailyRewardUnclaimed);

    public bool IsDailyRewardUnclaimed(DailyReward reward)
    {
        var count = MissionCollection.Instance.GetDailyRewardCount(reward);
        return count > 0 && GetDailyRewardState(reward.Id, reward.IsConsecutive, reward.ResetAfterLastPrize, count).State == DailyRewardState.Claimable;
    }

    public bool HasClaimedAllDailyRewards(DailyReward? reward)
    {
        var count = MissionCollection.Instance.GetDailyRewardCount(reward);
        // Steps count from 0, so seven gifts are done at step 6. LastStepTS must be set, or
        // untouched progress at step 0 would finish a calendar of one gift.
        return count > 0 && GetDailyReward(reward!.Id) is { LastStepTS: >= 1 } progress && progress.Step >= count - 1;
    }

    /// <summary>The gift that waits, or the one that was taken today.</summary>
    public (int Step, DailyRewardState State) GetDailyRewardState(string id, bool isConsecutive, bool resetAfterLastPrize, int rewardCount)
    {
        var first = (0, DailyRewardState.Claimable);
        // Here an EndTS of 0 is long past, unlike in the calendar itself.
        if (GetDailyReward(id) is not { } progress || progress.EndTS < DateTimePro.UnixNow) return first;

        var last = DateTimeOffset.FromUnixTimeSeconds(progress.LastStepTS);
        // Today comes before the test for yesterday, which would otherwise send a consecutive
        // calendar back to its first gift. With step 2 of seven taken yesterday, step 3 waits;
        // taken two days ago, a consecutive calendar begins again at 0.
        if (DateTimeUtility.IsToday(last)) return (progress.Step, DailyRewardState.AlreadyClaimed);
        if (isConsecutive && !DateTimeUtility.IsYesterday(last)) return first;
        if (progress.Step + 1 < rewardCount) return (progress.Step + 1, DailyRewardState.Claimable);
        return resetAfterLastPrize ? first : (progress.Step, DailyRewardState.AlreadyClaimed);
    }

    /// <summary>What tomorrow brings in the calendars from which he has taken today's gift.</summary>
    public IEnumerable<BankItem> FindGiftsOfTomorrow()
    {
        var missions = MissionCollection.Instance;
        var tomorrow = DateTimePro.ZoneNow.AddDays(1);
        foreach (var calendar in GetActiveDailyRewards())
        {
            // With the month or the first weeks its calendar ends.
            if (MissionCollection.TryGetMonthlyRewardMonth(calendar.Id, out var month) && month != DateTimeUtility.GetMonth(tomorrow)) continue;
            // One day less than the limit asks whether the calendar will still show at this time
            // tomorrow.
            if (calendar.Id == NewUserReward && !IsNewerThan(missions.NewUserRewardExpireDays - 1)) continue;
            var count = missions.GetDailyRewardCount(calendar);
            var (step, state) = GetDailyRewardState(calendar.Id, calendar.IsConsecutive, calendar.ResetAfterLastPrize, count);
            // A finished calendar reports AlreadyClaimed too; the bound on the step leaves it out.
            if (state == DailyRewardState.AlreadyClaimed && step + 1 < count) yield return calendar.Rewards![step + 1];
        }
    }

    public bool CanShowNewUserReward() => IsNewerThan(MissionCollection.Instance.NewUserRewardExpireDays);

    /// <summary>
    /// Someone who joined on 20 March sees March's calendar in April until the 20th. The day limit
    /// rules out the same month of an earlier year.
    /// </summary>
    public bool CanShowRegistrationMonth(int previousMonth) => IsNewerThan(RegistrationMonthDays)
        && DateTimeUtility.GetMonth(DateTimePro.ToZoneTime(DateTimeOffset.FromUnixTimeSeconds(RegisteredTS)).DateTime) == previousMonth;

    /// <summary>
    /// An unknown registration date, or a limit of 0 days, makes nobody new.
    /// </summary>
    private bool IsNewerThan(int days) => RegisteredTS > 0 && days > 0
        && DateTimePro.UtcNowOffset < DateTimeOffset.FromUnixTimeSeconds(RegisteredTS).AddDays(days);
}
