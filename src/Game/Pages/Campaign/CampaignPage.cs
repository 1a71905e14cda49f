using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign;

/// <summary>All tales, each on a banner of its own.</summary>
public sealed class CampaignPage : UIView
{
    private Row _campaignLayout = null!;
    private Button _btnNext = null!;
    private Aim? _aim;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static CampaignPage? Instance => NavigationController.FindOpen<CampaignPage>();

    /// <summary>The banner of the first tale.</summary>
    public CampaignItem? FirstCampaignItem => _campaignLayout.Object.Below<CampaignItem>();

    public override void Init()
    {
        _campaignLayout.Fill<CampaignItem, CampaignData>(LevelCollection.Instance.Campaigns ?? [], static (item, campaign) => item.SetItemData(campaign));
        ShowWhatIsNext();
        CampaignEnergyController.Instance.RefreshAsync(login: false).Go();
    }

    protected override void Created()
    {
        base.Created();
        _btnNext.Tapped += () => _aim?.Go();
    }

    /// <summary>Whoever has won all tales hears what is next.</summary>
    private void ShowWhatIsNext()
    {
        var wallet = UserWallet.Instance;
        var isOver = (LevelCollection.Instance.Campaigns ?? []).TrueForAll(tale => tale.IsPreview || wallet.GetCampaignLevel(tale.LevelId) >= tale.Levels?.Count);
        _aim = isOver ? Aim.Find() : null;
        _btnNext.Object.Shown = _aim is not null;
        _btnNext.Text = _aim?.Text ?? "";
    }
}
