namespace Cowbell.Game.Services;

/// <summary>The prizes for the player's places in tournaments.</summary>
public sealed class BlitzRankingRewardController() : HomeNotices<BlitzRankingRewardController, BlitzRankingRewardNotification>(NotificationType.BlitzRankingReward, UIViewName.BlitzRewardPopUp)
{
    protected override bool IsValid(BlitzRankingRewardNotification notice) => notice is { Message: not null, EventID.Length: > 0 };
}
