namespace Cowbell.Game.Pages.Gifts;

/// <summary>The calendars of gifts. They are named while a gift of today, not yet taken, is what somebody looks for.</summary>
internal sealed class DailyRewardsDoor : Door
{
    public override int ViewName => UIViewName.DailyRewardsPopUp;

    public override string Picture => "daily-rewards/_rewardsLayout";

    public override bool Holds(string item) => UserProfile.Instance.GetActiveDailyRewards().Exists(calendar => FindGift(calendar)?.Id == item);

    private static BankItem? FindGift(DailyReward calendar)
    {
        var (step, state) = UserProfile.Instance.GetDailyRewardState(calendar.Id, calendar.IsConsecutive, calendar.ResetAfterLastPrize, MissionCollection.Instance.GetDailyRewardCount(calendar));
        return state == DailyRewardState.Claimable ? calendar.Rewards.At(step) : null;
    }
}
