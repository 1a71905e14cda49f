/*
 * Opens the home page on top of the HUD scene, either bare or with the later pages registered as
 * well.
 */
using Cowbell.Game.App;

namespace Cowbell.Game.Gallery;

/// <summary>Home, as a new player finds it and as it is when everything is there.</summary>
internal sealed class HomeScene : GalleryScene
{
    private static readonly int[] _laterPages =
    [
        UIViewName.CampaignPage, UIViewName.OnlineBattleHomePage, UIViewName.BlitzHomePage, UIViewName.ArenaHomePage, UIViewName.EventHomePage, UIViewName.ChallengePage,
        UIViewName.SupplyPage, UIViewName.DailyTaskPage, UIViewName.CharactersPage, UIViewName.InboxPage, UIViewName.OffersPage,
    ];

    public override string Name => "home";

    public override IReadOnlyList<string> Variants => ["new", "full", "full-west"];

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "home");
        var navigation = NavigationController.Instance;
        // Must come before the navigation, so that the pages are already registered when home is
        // built. Both full variants take this way.
        if (variant != "new")
            foreach (var page in _laterPages) navigation.UICollection.Add(new(page, nameof(TrialPage), ViewType.Page));
        navigation.StartingViewName = UIViewName.HomePage;
        navigation.NavigateToStart();
        // Only after the navigation can there be a scroll area below place to move; 1 is its far
        // end.
        if (variant == "full-west") place.Below<Scroll>()!.Share = 1;
    }
}
