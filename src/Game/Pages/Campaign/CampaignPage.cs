/*
 * Lists the tales as banners and, once they are all won, offers buttons to further stories. Init
 * fills the row and picks the stories, while the tap handlers from Created look up _aims when
 * tapped, so button and aim share one index.
 */
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign;

/// <summary>All tales, each on a banner of its own.</summary>
public sealed class CampaignPage : UIView
{
    private Row _campaignLayout = null!;
    private Button[] _stories = null!;
    private List<Aim> _aims = [];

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
        for (var i = 0; i < _stories.Length; i++)
        {
            // The handler needs its own copy: a for loop has one i for all rounds, and after the
            // loop it would point past the last button.
            var place = i;
            _stories[i].Tapped += () => _aims[place].Go();
        }
    }

    /// <summary>Whoever has won all tales hears where the story goes on.</summary>
    private void ShowWhatIsNext()
    {
        var wallet = UserWallet.Instance;
        // Previews can't be won, so they don't count. A tale without Levels counts as not won,
        // since a comparison with null is false.
        var isOver = (LevelCollection.Instance.Campaigns ?? []).TrueForAll(tale => tale.IsPreview || wallet.GetCampaignLevel(tale.LevelId) >= tale.Levels?.Count);
        _aims = isOver ? [.. Aim.FindStories()] : [];
        for (var i = 0; i < _stories.Length; i++)
        {
            // Buttons without an aim are hidden, which keeps a tap from reaching past the end of
            // _aims.
            _stories[i].Object.Shown = i < _aims.Count;
            if (i < _aims.Count) _stories[i].Text = _aims[i].Text;
        }
    }
}
