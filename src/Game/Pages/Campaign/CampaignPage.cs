using Cowbell.Game.Economy.Energy;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign;

/// <summary>All tales, each on a banner of its own.</summary>
public sealed class CampaignPage : UIView
{
    private Row _campaignLayout = null!;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static CampaignPage? Instance => NavigationController.FindOpen<CampaignPage>();

    /// <summary>The banner of the first tale.</summary>
    public CampaignItem? FirstCampaignItem => _campaignLayout.Object.Below<CampaignItem>();

    public override void Init()
    {
        _campaignLayout.Fill<CampaignItem, CampaignData>(LevelCollection.Instance.Campaigns ?? [], static (item, campaign) => item.SetItemData(campaign));
        CampaignEnergyController.Instance.RefreshAsync(login: false).Go();
    }
}
