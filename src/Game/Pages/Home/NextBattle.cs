using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Home;

/// <summary>At the gate: which battle of the tales can be fought next, and the shortest way there.</summary>
public sealed class NextBattle : Component
{
    private Label _place = null!;
    private CampaignData? _tale;

    public void Refresh()
    {
        _tale = LevelCollection.Instance.Campaigns?.FindLast(static tale => !tale.IsPreview && tale.IsUnlocked() && tale.GetLevel(Reached(tale))?.CanEnter() == true);
        Object.Shown = _tale is not null;
        if (_tale is null) return;
        (_place.Text, Object.Get<Button>()!.Text) = (_tale.ShortTitle, DynamicTexts.GetText("LevelIndexTitle").WithParam(StringUtility.GetCampaignLevel(Reached(_tale))));
        // What it costs is known before he goes there.
        var energy = CampaignEnergyController.Instance;
        energy.SetActiveCampaign(_tale.Id);
        if (energy.GetNode(_tale.Id, Reached(_tale)) is null) energy.RefreshAsync(login: false).Go();
    }

    protected override void Created() => Object.Get<Button>()!.Tapped += GoThere;

    /// <summary>Where something is still in the way, the map shows what he can do instead.</summary>
    private void GoThere()
    {
        if (_tale is null) return;
        if (CampaignEnergyController.Instance.GetStartBlocker(_tale.Id, Reached(_tale)) == CampaignStartBlocker.None) NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, CampaignMatch.Choose(_tale, Reached(_tale)));
        else NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, _tale);
    }

    private static int Reached(CampaignData tale) => UserWallet.Instance.GetCampaignLevel(tale.LevelId);
}
