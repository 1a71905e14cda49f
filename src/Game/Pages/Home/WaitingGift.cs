using Cowbell.Game.App.Timelines;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Game.Pages.Home;

/// <summary>The day's gift, for as long as it isn't taken. It lies in the street, also for those to whom home doesn't open it by itself.</summary>
public sealed class WaitingGift : Component, IBreathing
{
    private const double Rest = 4, Hop = 0.7;

    private Image _gift = null!;

    /// <summary>Whether a calendar has something for today.</summary>
    public static bool IsThere => NavigationController.Instance.CanOpen(UIViewName.DailyRewardsPopUp) && UserProfile.Instance.HasUnclaimedDailyRewards();

    public bool Breathes => true;

    protected override void Created() => Object.Get<Button>()!.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.DailyRewardsPopUp);

    protected override void Enabled()
    {
        base.Enabled();
        // Midnight brings the next one, with the game open.
        Door.Follow(this, () =>
        {
            // Whoever sees the village for the first time is on his way into the tale.
            var isShown = IsThere && HomePage.CurrentCampaignLevel > 0;
            Object.Get<Button>()!.Input = isShown;
            Object.Opacity = isShown ? 1 : 0;
        });
        HopNowAndThen(Showing).Go();
    }

    private async Task HopNowAndThen(CancellationToken token)
    {
        while (true)
        {
            await Clock.Frame.Delay(Rest, token);
            // Behind a lesson it doesn't answer, so it doesn't call either.
            if (HighlightController.TryGetInstance?.Bars(Object) != true) await new Sequence(this).PunchPosition(0, Hop, _gift.Object, new(0, -22), vibrato: 4).Play().With(token);
        }
    }
}
