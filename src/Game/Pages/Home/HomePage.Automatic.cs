using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Lessons;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Pages.Home;

// What home shows by itself while the player only stands there, once at a visit: the day's gifts, or a door that he hasn't been led to yet.
public sealed partial class HomePage
{
    private const int FirstLevelWithGifts = 6;
    private const double LookEvery = 0.25, Glance = 0.4;

    /// <summary>Noted once the player has been down the street.</summary>
    public const string StreetShown = "StreetShown";

    private bool _isAutomaticActionRunning;
    private double _nextLook;

    /// <summary>Whether the day's gifts are about to be shown; whoever else wants to show something waits.</summary>
    public static bool HasPendingAutomaticDailyRewards
    {
        get
        {
            var gifts = GiftsShown.Instance;
            return gifts.DailyRewardsOpenedOn != Today && CurrentCampaignLevel >= FirstLevelWithGifts && !(gifts.DailyRewardsDeferredAtLevel >= CurrentCampaignLevel)
                && WaitingGift.IsThere;
        }
    }

    private static DateTime Today => DateTimePro.ZoneNow.Date;

    /// <summary>Whether the player is at home and nothing else wants him.</summary>
    public bool IsReadyForAutomaticPopup =>
        Active && !_isAutomaticActionRunning && IsFullyVisible && _visit.IsFree
        && UserProfile.Instance.State >= StorageObjectState.Loaded && UserWallet.Instance.State >= StorageObjectState.Loaded
        && NavigationController.Instance is { NavigationAvailable: true, IsNavigatingBack: false, RequestedViewName: UIViewName.None } navigation && navigation.CurrentView == this
        && !NoticePopUp.Instance.IsActive && DialogController.TryGetInstance is not { IsDialogActive: true } && !OverlayScreen.Instance.IsBlockingActive && !SocketManager.IsLineLost;

    /// <summary>The gifts wait until the player has won another level: something else is more important today.</summary>
    public static void DeferDailyRewardsUntilNextLevel() => GiftsShown.Instance.DailyRewardsDeferredAtLevel = CurrentCampaignLevel;

    protected override void Update()
    {
        base.Update();
        // Two arrows to different things would help nobody.
        _nextStep.Object.Shown = HandController.TryGetInstance is not { IsPointing: true };
        if (Clock.Frame.Time < _nextLook) return;
        _nextLook = Clock.Frame.Time + LookEvery;
        if (!IsReadyForAutomaticPopup) return;
        if (HasPendingAutomaticDailyRewards)
        {
            if (_visit.TryTake()) ShowDailyRewardsAutomaticallyAsync().Go();
        }
        // What he has earned comes first.
        else if (DailyMissionController.ClaimableCount < 1 && HomeTours.Due is { } tour)
        {
            if (_visit.TryTake(isTour: true)) TutorialController.Instance.ExecuteFeatureTutorialAsync(tour, CancellationToken.None).Go();
        }
    }

    /// <summary>Half of the village lies out of sight. The first time that something calls there he comes home past it: he sees it, may go in, and else the street goes on to the gate. Meanwhile nothing answers, or he would tap on what has just come there.</summary>
    private async Task ComePastFirstMark(CancellationToken showing)
    {
        await Frames.Next(showing);
        var comesPast = _scrollPanel.IsAtGate && !Preferences.Instance.GetBool(StreetShown) && _scrollPanel.TryStandByNews();
        var start = Stage.Root.All<MainSceneManager>().FirstOrDefault();
        await Frames.Until(() => IsFullyVisible && NavigationController.Instance.CurrentView == this && start is not { IsCovering: true }, showing);
        // Whoever walks along it by himself needn't be shown the way.
        if (!_scrollPanel.IsAtGate) Preferences.Instance.Set(StreetShown, true);
        if (!comesPast) return;
        await Clock.Frame.Delay(Glance, showing);
        using var goes = OverlayScreen.Instance.Block(showing);
        await _scrollPanel.WalkToGate(showing);
    }

    private async Task ShowDailyRewardsAutomaticallyAsync()
    {
        GiftsShown.Instance.DailyRewardsOpenedOn = Today;
        _isAutomaticActionRunning = true;
        try { await NavigationController.Instance.NavigateToViewAsync(UIViewName.DailyRewardsPopUp, true); }
        finally { _isAutomaticActionRunning = false; }
    }

    /// <summary>What is remembered of the day's gifts for as long as the game runs, also when the page is made anew.</summary>
    private sealed class GiftsShown : SceneSingleton<GiftsShown>
    {
        public DateTime? DailyRewardsOpenedOn { get; set; }

        public int? DailyRewardsDeferredAtLevel { get; set; }
    }
}
