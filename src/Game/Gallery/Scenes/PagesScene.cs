/*
 * Builds the full home scene, navigates to the settings popup and shows it with a sample name;
 * only "settings-account" sets mayLeave. The popup is looked up below the place, so the navigation
 * has to come first.
 */
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Profile;

namespace Cowbell.Game.Gallery;

/// <summary>Popups over the home street.</summary>
internal sealed class PagesScene : GalleryScene
{
    public override string Name => "pages";

    public override IReadOnlyList<string> Variants => ["settings", "settings-account"];

    public override void Build(SceneObject place, string variant)
    {
        new HomeScene().Build(place, "full");
        NavigationController.Instance.NavigateToView(UIViewName.SettingsPopUp);
        place.Below<SettingsPopUp>()!.Show("reza1404", mayLeave: variant == "settings-account");
    }
}
