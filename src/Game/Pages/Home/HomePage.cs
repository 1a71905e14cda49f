using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Pages.PreBattle;
using Cowbell.Game.Services;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Pages.Home;

/// <summary>Where the player is at home between his battles: a street with a door for everything that the game has.</summary>
public sealed class HomePage : UIView
{
    private HomePageScrollPanel _scrollPanel = null!;
    private HomeDoor _btnCampaign = null!, _btnOnlineBattle = null!, _btnBlitz = null!, _btnArena = null!, _btnEvent = null!, _btnChallenge = null!, _btnSupplies = null!;
    private HomeDoor _btnDailyTasks = null!, _btnRooster = null!, _btnDailyRewards = null!, _btnStore = null!;

    public Button CampaignButton => _btnCampaign.Button;
    public Button DailyTaskButton => _btnDailyTasks.Button;
    public Button RoosterButton => _btnRooster.Button;

    /// <inheritdoc cref="HomePageScrollPanel.ScrollToItemAsync"/>
    public Task ScrollToItemAsync(HomePageItem item, bool animated, CancellationToken token) => _scrollPanel.ScrollToItemAsync(item, animated, token);

    public Element? GetItem(HomePageItem item) => _scrollPanel.GetItem(item);

    public override void Init() => SetNotifState();

    protected override void Created()
    {
        base.Created();
        // Until the tales have their map, the gate leads straight to the next battle.
        if (NavigationController.Instance.CanOpen(UIViewName.CampaignPage)) _btnCampaign.LeadTo(UIViewName.CampaignPage);
        else _btnCampaign.LeadTo(UIViewName.SelectTeamPage, data: NextLevel);
        _btnOnlineBattle.LeadTo(UIViewName.OnlineBattleHomePage, OnlineBattleDefinition.Instance.IsUnlocked, OnlineBattleDefinition.Instance.UnlockLevel);
        _btnBlitz.LeadTo(UIViewName.BlitzHomePage, BlitzDefinition.Instance.IsUnlocked, BlitzDefinition.Instance.UnlockLevel);
        _btnArena.LeadTo(UIViewName.ArenaHomePage, ArenaDefinition.Instance.IsUnlocked, ArenaDefinition.Instance.UnlockLevel);
        _btnEvent.LeadTo(UIViewName.EventHomePage, EventLevelCollection.Instance.IsUnlocked, EventLevelCollection.Instance.UnlockLevel);
        _btnChallenge.LeadTo(UIViewName.ChallengePage, ChallengeCollection.Instance.IsUnlocked, ChallengeCollection.Instance.UnlockLevel);
        _btnSupplies.LeadTo(UIViewName.SupplyPage);
        _btnDailyTasks.LeadTo(UIViewName.DailyTaskPage);
        _btnRooster.LeadTo(UIViewName.CharactersPage);
        _btnDailyRewards.LeadTo(UIViewName.InboxPage);
        _btnStore.LeadTo(UIViewName.OffersPage);
    }

    private static SelectTeamPageData NextLevel()
    {
        var campaign = LevelCollection.Instance.GetCampaign(0)!;
        var reached = UserWallet.Instance.GetCampaignLevel(campaign.LevelId);
        return new SelectTeamPageData { LevelType = LevelType.Campaign, Campaign = campaign, LevelId = Math.Min(reached, campaign.Levels!.Count - 1) };
    }

    private void SetNotifState()
    {
        foreach (var door in Object.All<HomeDoor>()) door.RefreshLock();
        _btnRooster.Badge.Set(UserCharacterCollection.Instance.IsUpgradeReadyForAnyCharacter());
        _btnDailyTasks.Badge.SetCount(DailyMissionController.ClaimableCount);
        _btnChallenge.Badge.SetCount(ChallengeCollection.Instance.GetPlayableChallengesCount());
    }
}
