/*
 * Fills one row for a reached campaign level: its stars, its prizes with the tracked one set
 * apart, and either the ways to play it or the reason to wait. SetItemData stores the mission, and
 * Update and both buttons work from it, so nothing happens before that call. DescribeReturn
 * decides between ways and reason, and IsOpen asks it too, so the page sorts blocked levels by the
 * same rule that the row shows.
 */
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Shop.Shortcut;

/// <summary>A level that gives it and that the player has reached; where he can't play it now, it says when he can.</summary>
public sealed class ChapterUnlockLevelItem : Component
{
    private const int MostStars = 3;

    private Label _txtSubTitle = null!, _txtReturn = null!;
    private Column _prizeLayout = null!;
    private Grid _otherPrizes = null!;
    private Row _starLayout = null!;
    private Button _btnGo = null!, _autoWinButton = null!;
    private SceneObject _ways = null!;
    private CampaignMission? _mission;

    /// <summary>Whether he can play it now, be it with energy or tries that he buys first.</summary>
    public static bool IsOpen(ShortcutCampaignData level) => DescribeReturn(level.CampaignId, level.Level) is null;

    public void SetItemData(ShortcutCampaignData data)
    {
        // An unknown campaign or level leaves the row as it was, with the earlier mission, if any,
        // still in force.
        if (LevelCollection.Instance.GetCampaign(data.CampaignId) is not { } campaign || campaign.GetLevel(data.Level) is not { } level) return;
        _mission = new CampaignMission(campaign, data.Level);
        _txtSubTitle.Text = ChapterLockLevelItem.NameOf(campaign, data.Level);
        var stars = UserProfile.Instance.GetLevelStarCount(campaign.Id, data.Level);
        // Places count from 0, so 2 stars light places 0 and 1 and leave place 2 dark.
        _starLayout.Fill<CharacterStarItem, int>(Enumerable.Range(0, MostStars), (star, index) =>
        {
            star.SetData(index < stars);
            Element.Of(star.Object)!.Width = 58;
        });
        var wanted = ShortcutPage.TrackingItem?.Id;
        // A lookup yields an empty sequence for a missing key, so both layouts can be filled even
        // when nothing is tracked or this level doesn't give it.
        var prizes = level.GetAggregatedPrizes(excludeFirstTimeRewards: stars > 0).ToLookup(prize => prize.Id == wanted);
        _prizeLayout.Fill<ShortcutPrizeItem, BankItem>(prizes[true], Show);
        _otherPrizes.Fill<ShortcutPrizeItem, BankItem>(prizes[false], Show);

        var energy = CampaignEnergyController.Instance;
        _autoWinButton.Object.Shown = energy.IsEnabled && NavigationController.Instance.CanOpen(UIViewName.AutoWinPopUp);
        CampaignEnergyNavigation.Show(_autoWinButton, energy.Status is { } status && CampaignEnergyRules.IsAutoWinUnlocked(data.IsUnlocked, stars, status.AutoWinRequiredStars));

        Update();

        // Chance is judged with the same exclusion as the list above; otherwise a prize could be
        // marked by rewards that are no longer counted.
        void Show(ShortcutPrizeItem item, BankItem prize) => item.SetItemData(prize, level.IsLeftToChance(prize.Id, excludeFirstTimeRewards: stars > 0));
    }

    /// <summary>Energy comes while he looks on.</summary>
    protected override void Update()
    {
        if (_mission is not { } mission) return;
        var when = DescribeReturn(mission.CampaignId, mission.Level);
        _txtReturn.Text = when ?? "";
        _ways.Shown = when is null;
    }

    private static string? DescribeReturn(string? campaign, int level)
    {
        var energy = CampaignEnergyController.Instance;
        var blocker = energy.GetStartBlocker(campaign, level);
        // Null means playable: nothing blocks, or the blocker can be lifted. Otherwise spent tries
        // get a fixed text, and any other blocker gets the time until the energy covers this
        // level's cost.
        return blocker == CampaignStartBlocker.None || energy.CanLift(blocker, campaign, level) ? null
            : blocker == CampaignStartBlocker.NoAttempts ? DynamicTexts.GetText("NoChallengeAttemptsLeftError")
            : DynamicTexts.GetText("LevelAwaitsEnergy").WithParam(CampaignEnergyFormat.Duration(energy.GetSecondsUntil(energy.GetCost(campaign, level))));
    }

    protected override void Created()
    {
        _btnGo.Tapped += () =>
        {
            if (_mission is { } mission) NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, CampaignMatch.Choose(mission.Campaign, mission.Level));
        };
        _autoWinButton.Tapped += () =>
        {
            if (_mission is not { } mission) return;
            // The blocker is asked for at the tap, since it may have changed since the row was
            // filled.
            if (CampaignEnergyController.Instance.GetStartBlocker(mission.Campaign.Id, mission.Level) == CampaignStartBlocker.NoAttempts) CampaignEnergyNavigation.OpenAttemptRefresh(mission);
            else CampaignEnergyNavigation.OpenAutoWin(mission);
        };
    }
}
