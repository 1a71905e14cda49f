/*
 * Shows the old home page and the tower's list of levels at several points of the climb. Build
 * adds the five friends and then runs the action stored under the variant's name; the names of the
 * variants are the keys of that table. GoHome and GoIn both call Climb first, so that progress,
 * stars and team are set before a page opens.
 */
using Cowbell.Game.Pages.Tower;

namespace Cowbell.Workshop.Gallery;

/// <summary>The earlier home with its loom, and the tower behind it.</summary>
internal sealed class TowerScene : GalleryScene
{
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["home"] = static () => GoHome(4),
        ["home-forest"] = static () => GoHome(13),
        ["home-won"] = static () =>
        {
            // Levels count from zero, so with nine behind the player the one just won is 8. The
            // result is set before the page opens; "levels-won" pairs 3 with 4 in the same way.
            UserLevelResult.Instance.SetResult(8, 0, isReplay: false);
            GoHome(9);
        },
        ["levels"] = static () => GoIn(4),
        ["levels-first"] = static () => GoIn(0),
        ["levels-won"] = static () =>
        {
            UserLevelResult.Instance.SetResult(3, 0, isReplay: false);
            GoIn(4);
        },
        ["end"] = static () =>
        {
            GoIn(9);
            NavigationController.Instance.NavigateToView(UIViewName.FinishTowerPopUp, new FinishTowerPopUpData(23, 27));
        },
    };

    public override string Name => "tower";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 4;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        UserWallet.Instance[BankItemId.ViewedProfileLevel] = 99;
        foreach (var friend in (string[])["Onagar", "Dog", "Goat", "Fox", "Sheep"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
        _scenes[variant]();
    }

    /// <param name="won">How many levels are behind the player.</param>
    private static void Climb(int won)
    {
        UserWallet.Instance[TowerTrack.Campaign.LevelId] = won;
        // Stars go round as 2, 3, 1, so that each count appears once three levels are won. With
        // won = 4, levels 0 to 3 get 2, 3, 1 and 2; with 0 the loop does nothing.
        for (var level = 0; level < won; level++) UserProfile.Instance.SetLevelStarCount(TowerTrack.Campaign.Id, level, 1 + (level + 1) % 3);
        UserProfile.Instance.SetCharacters("", [.. ((string[])["Onagar", "Dog", "Goat", "Fox", "Sheep"]).Select(static (id, place) => new CharacterPointerId { SlotId = place + 1, CharacterId = id })]);
    }

    private static void GoHome(int won)
    {
        Climb(won);
        // Binds the home page's name to the old page, and so has to come before the navigation
        // that asks for this name.
        NavigationController.Instance.UICollection.Add(new(UIViewName.HomePage, nameof(HomePageOld), ViewType.Page));
        NavigationController.Instance.NavigateToView(UIViewName.HomePage, clearStack: true);
    }

    private static void GoIn(int won)
    {
        Climb(won);
        NavigationController.Instance.NavigateToView(UIViewName.SelectLevelPage, won);
    }
}
