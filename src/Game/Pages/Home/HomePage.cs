using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Pages.Home;

/// <summary>Where the player is at home between his battles: a street with a door for everything that the game has.</summary>
public sealed partial class HomePage : UIView
{
    private HomePageScrollPanel _scrollPanel = null!;
    private FigureGroup _heroes = null!;
    private WaitingEgg _waitingEgg = null!;
    private HomeDoor _btnCampaign = null!, _btnOnlineBattle = null!, _btnBlitz = null!, _btnArena = null!, _btnEvent = null!, _btnChallenge = null!, _btnSupplies = null!, _btnTimedOrb = null!;
    private HomeDoor _btnDailyTasks = null!, _btnRooster = null!, _btnDailyRewards = null!, _btnAchievements = null!, _btnStore = null!;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static HomePage? Instance => NavigationController.FindOpen<HomePage>();

    /// <summary>How far the player has come in the first campaign.</summary>
    public static int CurrentCampaignLevel => LevelCollection.Instance.GetCampaign(0) is { } first ? UserWallet.Instance.GetCampaignLevel(first.LevelId) : 0;

    public Button CampaignButton => _btnCampaign.Button;
    public Button DailyTaskButton => _btnDailyTasks.Button;
    public Button RoosterButton => _btnRooster.Button;
    public Button AchievementButton => _btnAchievements.Button;

    /// <inheritdoc cref="HomePageScrollPanel.ScrollToItemAsync"/>
    public Task ScrollToItemAsync(HomePageItem item, bool animated, CancellationToken token) => _scrollPanel.ScrollToItemAsync(item, animated, token);

    public Element? GetItem(HomePageItem item) => _scrollPanel.GetItem(item);

    public override void Init()
    {
        SetNotifState();
        _heroes.Show(FigureGroup.Strongest);
        BeginVisit();
        CheckLevelUpAfterNavigationAsync(Showing).Go();
    }

    protected override void Created()
    {
        base.Created();
        _btnCampaign.LeadTo(UIViewName.CampaignPage);
        _btnOnlineBattle.LeadTo(UIViewName.OnlineBattleHomePage, OnlineBattleDefinition.Instance.IsUnlocked, OnlineBattleDefinition.Instance.UnlockLevel);
        _btnBlitz.LeadTo(UIViewName.BlitzHomePage, BlitzDefinition.Instance.IsUnlocked, BlitzDefinition.Instance.UnlockLevel);
        _btnArena.LeadTo(UIViewName.ArenaHomePage, ArenaDefinition.Instance.IsUnlocked, ArenaDefinition.Instance.UnlockLevel);
        _btnEvent.LeadTo(UIViewName.EventHomePage, EventLevelCollection.Instance.IsUnlocked, EventLevelCollection.Instance.UnlockLevel);
        _btnChallenge.LeadTo(UIViewName.ChallengePage, ChallengeCollection.Instance.IsUnlocked, ChallengeCollection.Instance.UnlockLevel);
        _btnSupplies.LeadTo(UIViewName.SupplyPage);
        _btnTimedOrb.LeadTo(UIViewName.OrbChamberPage, data: () => TimedOrbDefinition.Instance.OrbId,
            detour: () => Current.Find<IOrbs>() is { Timed.Charges: 0 } ? UIViewName.SupplyPage : null);
        _btnDailyTasks.LeadTo(UIViewName.DailyTaskPage);
        _btnRooster.LeadTo(UIViewName.CharactersPage);
        _btnDailyRewards.LeadTo(UIViewName.InboxPage);
        _btnAchievements.LeadTo(UIViewName.AchievementPage);
        _btnStore.LeadTo(UIViewName.OffersPage);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<NotifUpdated>(_ => SetNotifState());
        Listen<AchievementsUpdated>(_ => SetNotifState());
        Listen<TimedOrbUpdated>(_ => SetNotifState());
        Listen<StorageObjectUpdated>(UserWallet.Instance.ObjectName, _ => SetNotifState());
        DailyMissionController.Changed += SetNotifState;
        if (Current.Find<IHomeNews>() is { } news) news.Changed += SetNotifState;
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (DailyMissionController.TryGetInstance is not null) DailyMissionController.Changed -= SetNotifState;
        if (Current.Find<IHomeNews>() is { } news) news.Changed -= SetNotifState;
    }

    private void SetNotifState()
    {
        foreach (var door in Object.All<HomeDoor>()) door.RefreshLock();
        _waitingEgg.Refresh();
        _btnRooster.Badge.Set(UserCharacterCollection.Instance.IsUpgradeReadyForAnyCharacter());
        _btnDailyTasks.Badge.SetCount(DailyMissionController.ClaimableCount);
        _btnChallenge.Badge.SetCount(ChallengeCollection.Instance.GetPlayableChallengesCount());
        var news = Current.Find<IHomeNews>();
        _btnDailyRewards.Badge.SetCount(news?.UnreadLetters ?? 0);
        _btnBlitz.Badge.SetCount(news?.BlitzPrizes ?? 0);
        _btnAchievements.Badge.Set(news is { HasClaimableAchievement: true });
        _btnTimedOrb.Badge.SetCount(Current.Find<IOrbs>()?.Timed?.Charges ?? 0);
        _btnSupplies.Badge.Set(news is { HasOpenableOrb: true });
    }

    /// <summary>A battle may have brought a new level; its prizes come when the player is back and looks.</summary>
    private async Task CheckLevelUpAfterNavigationAsync(CancellationToken token)
    {
        await Frames.Until(() => IsFullyVisible, token);
        if (NavigationController.Instance.CurrentView == this) LevelUpController.ShowLevelUpPopUp();
    }
}
