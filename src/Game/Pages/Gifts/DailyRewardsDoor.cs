namespace Cowbell.Game.Pages.Gifts;

/// <summary>The calendars of gifts. They are named where one of the next days brings what somebody looks for.</summary>
internal sealed class DailyRewardsDoor : Door
{
    private const int NearDays = 7;

    public override int ViewName => UIViewName.DailyRewardsPopUp;

    public override string Picture => "daily-rewards/_rewardsLayout";

    public override bool Gives(string item) => UserProfile.Instance.GetActiveDailyRewards().Exists(calendar => NextOf(calendar).Any(reward => reward.Id == item));

    /// <summary>What it still gives soon, today's gift first if it isn't taken.</summary>
    private static IEnumerable<BankItem> NextOf(DailyReward calendar)
    {
        var count = MissionCollection.Instance.GetDailyRewardCount(calendar);
        if (count == 0) return [];
        var (step, state) = UserProfile.Instance.GetDailyRewardState(calendar.Id, calendar.IsConsecutive, calendar.ResetAfterLastPrize, count);
        return (calendar.Rewards ?? []).Take(count).Skip(state == DailyRewardState.Claimable ? step : step + 1).Take(NearDays);
    }
}
