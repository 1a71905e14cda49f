/*
 * Fills the offer of EnergyOfferPopUp for one level: the price and the remaining refreshes come
 * from that level's energy node, and Buy orders the refresh for the same campaign and level.
 */
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;

namespace Cowbell.Game.Pages.Energy;

/// <summary>Sells the day's tries at a level anew, or says when they come back by themselves. It is opened with the level's <see cref="CampaignMission"/>.</summary>
public sealed class AttemptRefreshPopUp : EnergyOfferPopUp
{
    private SceneObject _refreshesRoot = null!, _availableRoot = null!;
    private Label _descriptionText = null!;

    /// <summary>
    /// Whoever opens this must hand over a CampaignMission; other data makes the cast throw.
    /// </summary>
    private CampaignMission Mission => (CampaignMission)Data!;

    /// <summary>
    /// Looked up at each use, so Render and Price see the node as it is then.
    /// </summary>
    private CampaignEnergyNodeStatus? Node => Energy.GetNode(Mission.CampaignId, Mission.Level);

    protected override CampaignEnergyQuote? Price => Node?.Refresh;

    protected override string? CampaignId => Mission.CampaignId;

    protected override void Render()
    {
        // Without a node nothing is redrawn.
        if (Node is not { } node) return;
        var isSoldOut = CampaignEnergyRules.IsRefreshLimitReached(node);
        ShowOffer(CampaignEnergyRules.GetRemainingRefreshes(node), isSoldOut);
        _refreshesRoot.Shown = CampaignEnergyRules.HasRefreshLimit(node);
        _availableRoot.Shown = !isSoldOut;
        if (Price?.Currency is { } currency) _descriptionText.Text = DynamicTexts.GetText("AttemptRefresh_CurrencyDesc").WithParam(NameOf(currency));
    }

    protected override async Task<ApiResponse> Buy() => await Energy.RefreshAttemptsAsync(Mission.CampaignId, Mission.Level);
}
