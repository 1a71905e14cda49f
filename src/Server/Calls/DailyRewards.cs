namespace Cowbell.Server.Calls;

/// <summary>The calendars of gifts: one gift a day from each, in its order.</summary>
internal static class DailyRewards
{
    /// <summary>A month's gifts can still be taken in the month after; by next year they begin anew.</summary>
    private const long MonthlyRun = 100 * 24 * 60 * 60;

    public static void AddTo(CallTable calls) => calls.Change(RemoteCalls.ClaimDailyRewardPrize, Claim);

    public static DailyRewardResponse Claim(Player player, ClaimDailyRewardRequest request)
    {
        var profile = player.Profile;
        if (profile.GetActiveDailyRewards().Find(calendar => calendar.Id == request.Id) is not { } calendar || !profile.IsDailyRewardUnclaimed(calendar))
            throw Refusal.Field("Id", "a calendar with a gift for today", request.Id);
        var count = MissionCollection.Instance.GetDailyRewardCount(calendar);
        var (step, _) = profile.GetDailyRewardState(calendar.Id, calendar.IsConsecutive, calendar.ResetAfterLastPrize, count);

        var gift = Growth.MakeUseful(calendar.Rewards![step]);
        player.Ledger.Give(gift);
        var progress = new UserDailyReward { Step = step, LastStepTS = DateTimePro.UnixNow, EndTS = EndOf(calendar) };
        profile.UpdateDailyReward(calendar.Id, progress);
        return new DailyRewardResponse { Rewards = [gift], DailyReward = progress };
    }

    private static long EndOf(DailyReward calendar) =>
        MissionCollection.TryGetMonthlyRewardMonth(calendar.Id, out _) ? DateTimePro.UnixNow + MonthlyRun
        : calendar.EndTS > 0 ? calendar.EndTS : long.MaxValue;
}
