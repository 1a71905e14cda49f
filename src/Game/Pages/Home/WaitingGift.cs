using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Home;

/// <summary>The day's gift, for as long as it isn't taken. It lies in the street, also for those to whom home doesn't open it by itself.</summary>
public sealed class WaitingGift : Component, IBreathing
{
    private const double LookEvery = 1, Hop = 0.7;
    private const int LooksBetweenHops = 4;

    private Image _gift = null!;

    /// <summary>Whether a calendar has something for today.</summary>
    public static bool IsThere => NavigationController.Instance.CanOpen(UIViewName.DailyRewardsPopUp) && UserProfile.Instance.HasUnclaimedDailyRewards();

    public bool Breathes => true;

    protected override void Created() => Object.Get<Button>()!.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.DailyRewardsPopUp);

    protected override void Enabled()
    {
        base.Enabled();
        Wait(Showing).Go();
    }

    // Midnight brings the next one, with the game open.
    private async Task Wait(CancellationToken token)
    {
        for (var look = 0; ; look++)
        {
            Object.Get<Button>()!.Input = IsThere;
            Object.Opacity = IsThere ? 1 : 0;
            if (look % LooksBetweenHops == LooksBetweenHops - 1) await new Sequence(this).PunchPosition(0, Hop, _gift.Object, new(0, -22), vibrato: 4).Play().With(token);
            await Clock.Frame.Delay(LookEvery, token);
        }
    }
}
