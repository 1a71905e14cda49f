using Cowbell.Game.App;
using Cowbell.Game.Economy;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Pages.Home;

// What home shows by itself while the player only stands there: the day's gifts, and tours of what has opened. Never two at once.
public sealed partial class HomePage
{
    private const int FirstLevelWithGifts = 6;
    private const double LookEvery = 0.25;

    private readonly HashSet<int> _triedTours = [];
    private bool _isAutomaticActionRunning, _isArenaTutorialEligible;
    private double _nextLook;

    /// <summary>Whether the day's gifts are about to be shown; whoever else wants to show something waits.</summary>
    public static bool HasPendingAutomaticDailyRewards
    {
        get
        {
            var gifts = GiftsShown.Instance;
            return !gifts.DailyRewardsOpenedAutomatically && CurrentCampaignLevel >= FirstLevelWithGifts && !(gifts.DailyRewardsDeferredAtLevel >= CurrentCampaignLevel)
                && NavigationController.Instance.CanOpen(UIViewName.DailyRewardsPopUp) && UserProfile.Instance.HasUnclaimedDailyRewards();
        }
    }

    /// <summary>Whether the player is at home and nothing else wants him.</summary>
    public bool IsReadyForAutomaticPopup =>
        Active && !_isAutomaticActionRunning && IsFullyVisible
        && UserProfile.Instance.State >= StorageObjectState.Loaded && UserWallet.Instance.State >= StorageObjectState.Loaded
        && NavigationController.Instance is { NavigationAvailable: true, IsNavigatingBack: false, RequestedViewName: UIViewName.None } navigation && navigation.CurrentView == this
        && !NoticePopUp.Instance.IsActive && DialogController.TryGetInstance is not { IsDialogActive: true } && !OverlayScreen.Instance.IsBlockingActive;

    /// <summary>The gifts wait until the player has won another level: something else is more important today.</summary>
    public static void DeferDailyRewardsUntilNextLevel() => GiftsShown.Instance.DailyRewardsDeferredAtLevel = CurrentCampaignLevel;

    /// <summary>Asked by whoever wants to show something at home.</summary>
    public bool CanShowAutomaticReward(bool waitForDailyRewards) =>
        IsReadyForAutomaticPopup && Current.Find<ITutorials>() is not { IsBusy: true } && !(waitForDailyRewards && HasPendingAutomaticDailyRewards);

    protected override void Update()
    {
        base.Update();
        if (Clock.Frame.Time < _nextLook) return;
        _nextLook = Clock.Frame.Time + LookEvery;
        if (!IsReadyForAutomaticPopup) return;
        if (HasPendingAutomaticDailyRewards) Run(ShowDailyRewardsAutomaticallyAsync).Go();
        else if (Current.Find<ITutorials>() is { IsBusy: false, AreToursGiven: true } tours && NextTour() is { } tour) Run(tour == TutorialType.ProfileTutorial ? () => ShowProfileTutorialAsync(tours) : () => tours.ShowTourAsync(tour, this, Lifetime)).Go();
    }

    private void BeginVisit()
    {
        if (_isAutomaticActionRunning) return;
        _triedTours.Clear();
        // Who has just unlocked it is told of that first.
        _isArenaTutorialEligible = Door.To(UIViewName.ArenaHomePage).IsOpen;
    }

    /// <summary>The first tour that is due and wasn't tried during this visit.</summary>
    private int? NextTour()
    {
        var level = ProfileController.Instance.Self?.Profile?.ProfileLevel;
        (int Id, bool IsDue)[] tours =
        [
            (TutorialType.ProfileTutorial, level >= ProfileDefinition.Instance.TutorialLevel),
            (TutorialType.BlitzTutorial, Door.To(UIViewName.BlitzHomePage).IsOpen),
            (TutorialType.ArenaTutorial, Door.To(UIViewName.ArenaHomePage).IsOpen && _isArenaTutorialEligible),
        ];
        foreach (var (id, isDue) in tours)
            if (isDue && !UserProfile.Instance.IsTutorialViewed(id) && _triedTours.Add(id)) return id;
        return null;
    }

    private async Task Run(Func<Task> action)
    {
        _isAutomaticActionRunning = true;
        try { await action(); }
        finally { _isAutomaticActionRunning = false; }
    }

    private static async Task ShowDailyRewardsAutomaticallyAsync()
    {
        GiftsShown.Instance.DailyRewardsOpenedAutomatically = true;
        await NavigationController.Instance.NavigateToViewAsync(UIViewName.DailyRewardsPopUp, true);
    }

    /// <summary>Whoever has already given himself a name knows his profile.</summary>
    private async Task ShowProfileTutorialAsync(ITutorials tours)
    {
        var profile = ProfileController.Instance;
        if (profile.TryBeginTutorial()) await tours.ShowTourAsync(TutorialType.ProfileTutorial, this, Lifetime);
        else if (profile.Self?.RenameCount > 0) await profile.CompleteTutorialAsync(Lifetime);
    }

    /// <summary>What is remembered of the day's gifts for as long as the game runs, also when the page is made anew.</summary>
    private sealed class GiftsShown : SceneSingleton<GiftsShown>
    {
        public bool DailyRewardsOpenedAutomatically { get; set; }

        public int? DailyRewardsDeferredAtLevel { get; set; }
    }
}
