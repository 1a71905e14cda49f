using Cowbell.Game.Economy.Energy;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign;

/// <summary>All tales, each on a banner of its own.</summary>
public sealed class CampaignPage : UIView
{
    private Row _campaignLayout = null!;
    private Button _btnNext = null!;
    private int _next;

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
        _btnNext.Tapped += () => Door.To(_next).Enter();
    }

    /// <summary>Whoever has won all tales is led to where there is something new, or reads when there will be.</summary>
    private void ShowWhatIsNext()
    {
        var (wallet, events) = (UserWallet.Instance, EventLevelCollection.Instance);
        var isOver = (LevelCollection.Instance.Campaigns ?? []).TrueForAll(tale => tale.IsPreview || wallet.GetCampaignLevel(tale.LevelId) >= tale.Levels?.Count);
        (_next, var text) =
            events.Running.FirstOrDefault(static season => season.CanContinue()) is { } season ? (UIViewName.EventHomePage, DynamicTexts.GetText("TalesGoOn_Event").WithParam(season.Title))
            : ChallengeCollection.Instance.Challenges?.Find(static challenge => challenge.HasNewLevel()) is { } challenge ? (UIViewName.ChallengePage, DynamicTexts.GetText("TalesGoOn_Challenge").WithParam(challenge.Title))
            : events.Next is { Start: { } start } next ? (UIViewName.EventHomePage, TellStart(next, start))
            : (0, null);
        _btnNext.Object.Shown = isOver && text is not null && Door.To(_next).IsOpen;
        if (text is not null) _btnNext.Text = text;

        static string TellStart(EventSeasonData season, DateTimeOffset start)
        {
            var (day, month) = DateTimeUtility.SayDay(start);
            return DynamicTexts.GetText("TalesGoOn_Next").WithParams(season.Title, day, month);
        }
    }
}
