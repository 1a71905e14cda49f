/*
 * Opens the settings or the rename popup over the full home street. For the rename variants Build
 * first puts a server answer with the price of the next renaming in place, then navigates. Sample
 * texts are written last, because their label and field are looked up by name and belong to the
 * opened popup.
 */
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Profile;

namespace Cowbell.Workshop.Gallery;

/// <summary>Popups over the home street.</summary>
internal sealed class PagesScene : GalleryScene
{
    public override string Name => "pages";

    public override IReadOnlyList<string> Variants => ["settings", "rename", "rename-price", "rename-blitz", "rename-required", "rename-long"];

    public override double PictureAfter => 1.5;

    public override void Build(SceneObject place, string variant)
    {
        new HomeScene().Build(place, "full");
        if (variant == "settings")
        {
            NavigationController.Instance.NavigateToView(UIViewName.SettingsPopUp);
            place.Find("_txtUserName")!.Get<Label>()!.Text = "a3f09c12bb47";
            return;
        }
        // The price is 200 for "rename-price" and "rename-long" and 0 for the other rename
        // variants.
        GameContext.Instance.Put<IConnection>(new SampleConnection(new ProfileSnapshot { Avatar = new(), Profile = new(), NextRenamePrice = new BankItem(BankItemId.PowerCore, variant is "rename-price" or "rename-long" ? 200 : 0) }));
        // The popup is given data of different types: a plain true, a record that demands a new
        // name, or null.
        NavigationController.Instance.NavigateToView(UIViewName.ChangeDisplayNamePopUp, variant switch
        {
            "rename-blitz" => true,
            "rename-required" => new ChangeDisplayNamePopUpData(RequiresNameChange: true),
            _ => null,
        });
        place.Find("_nameInput")!.Get<TextField>()!.Text = variant switch { "rename-long" => "بزن‌بهادرِ دشت‌های", "rename-required" => "", _ => "آقا رضا" };
    }
}
