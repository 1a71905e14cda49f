using Cowbell.Rules.Levels;

namespace Cowbell.Game.Economy.Energy;

/// <summary>Opens what helps a player who lacks energy or attempts.</summary>
public static class CampaignEnergyNavigation
{
    private static NavigationController Navigation => NavigationController.Instance;

    public static void OpenPurchase()
    {
        if (Navigation.CurrentViewName != UIViewName.CampaignEnergyPurchasePopUp) Navigation.NavigateToView(UIViewName.CampaignEnergyPurchasePopUp);
    }

    public static void OpenAttemptRefresh(CampaignMission? mission)
    {
        if (mission is not null && Navigation.CurrentViewName != UIViewName.AttemptRefreshPopUp) Navigation.NavigateToView(UIViewName.AttemptRefreshPopUp, mission);
    }

    /// <summary>To the wins without a fight, or to the reason why there are none yet.</summary>
    public static void OpenAutoWin(CampaignMission mission) => OpenAutoWin(mission, mission.CampaignId, mission.Level);

    /// <inheritdoc cref="OpenAutoWin(CampaignMission)"/>
    public static void OpenAutoWin(ChallengeMission mission) => OpenAutoWin(mission, mission.ChallengeId, mission.Level);

    /// <summary>Grey where it isn't won well enough; it still answers, and says so.</summary>
    public static void Show(Button autoWin, bool isOpen) => autoWin.Tone = Stage.Current.Views.Style.Tones[isOpen ? "teal" : "ash"];

    private static void OpenAutoWin(object mission, string? group, int level)
    {
        var stars = UserProfile.Instance.GetLevelStarCount(group ?? "", level);
        // Only what was won can be won better.
        if (stars < CampaignEnergyDefinition.Instance.AutoWinRequiredStars) OverlayScreen.Instance.ShowError(stars > 0 ? DynamicTexts.GetText("AutoWinLockedError") : DynamicTexts.GetText("AutoWinNeverWonError"));
        else Navigation.NavigateToView(UIViewName.AutoWinPopUp, mission);
    }

    /// <returns>Whether there was something to open.</returns>
    public static bool TryOpenBlocker(CampaignStartBlocker blocker, CampaignMission? mission)
    {
        switch (blocker)
        {
            case CampaignStartBlocker.NotEnoughEnergy: OpenPurchase(); return true;
            case CampaignStartBlocker.NoAttempts: OpenAttemptRefresh(mission); return true;
            default: return false;
        }
    }

    public static void HandleError(string? errorKey, CampaignMission? mission) => TryOpenBlocker(errorKey switch
    {
        CampaignEnergyErrorKey.EnergyInsufficient => CampaignStartBlocker.NotEnoughEnergy,
        CampaignEnergyErrorKey.CampaignAttemptsExhausted => CampaignStartBlocker.NoAttempts,
        _ => CampaignStartBlocker.None,
    }, mission);

    /// <summary>Leads from a popup whose price can't be paid to the shop.</summary>
    public static async Task OpenResourceShortageAsync(int originatingView, CampaignEnergyQuote? price)
    {
        if (Navigation.CurrentViewName != originatingView) return;
        await Navigation.NavigateBack();
        if (Navigation.CurrentViewName != originatingView) await Navigation.NavigateToViewAsync(UIViewName.GotoShopPopUp, price?.Currency is { } currency ? new BankItem(currency, price.Price) : null);
    }
}
