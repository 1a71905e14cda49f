/*
 * Makes the login page or the loading page on a canvas of its own and sets its parts by hand,
 * without running the entry itself. The first five variants belong to the login page and return
 * early; the others switch panels, texts and the slider of the loading page, found by their object
 * names. Renaming such an object in the view makes the lookup fail here.
 */
using Cowbell.Game.Pages.Entry;
using Cowbell.Game.Pages.Home;

namespace Cowbell.Workshop.Gallery;

/// <summary>The way into the game, standing still in each of its states.</summary>
internal sealed class EntryScene : GalleryScene
{
    public override string Name => "entry";

    public override IReadOnlyList<string> Variants => ["signing-in", "left", "no-connection", "banned", "other-build", "checking", "downloading", "server", "failed"];

    public override double PictureAfter => 1.6;

    public override void Build(SceneObject place, string variant)
    {
        var canvas = new SceneObject("page", place).Add<Canvas>().Object;
        if (variant is "signing-in" or "left" or "no-connection" or "banned" or "other-build")
        {
            var login = place.Stage.Views.Make<LoginPage>(canvas);
            // Only left shows the door with a name; the other four differ just in the message
            // given to ShowTrouble, and signing-in gives null.
            if (variant == "left") login.ShowDoor(["بی‌بی گل"]);
            else login.ShowTrouble(variant switch { "signing-in" => null, "banned" => GalleryStage.Content.DynamicTable["UserBannedError"], "other-build" => GalleryStage.Content.DynamicTable["OtherBuild_Guest"], _ => "" });
            return;
        }
        var loading = place.Stage.Views.Make<LoadingPage>(canvas).Object;
        // Exactly one of the two panels is shown, whatever the variant.
        loading.Find("_loadingPanel")!.Shown = variant != "failed";
        loading.Find("_loadingFailedPanel")!.Shown = variant == "failed";
        // Server and failed share the last title.
        Write(loading, "_txtTitle", variant switch { "checking" => "Loading_CheckingData", "downloading" => "Loading_DownloadingData", _ => "Loading_ServerData" });
        loading.Find("_progressSlider")!.Shown = variant != "checking";
        // Slider and texts tell the same progress: 0.63 is 63%, and 81.9 of 130 is 0.63 too.
        // Change them together.
        loading.Find("_progressSlider")!.Get<Slider>()!.SetSilently(0.63f);
        loading.Find("_txtProgress")!.Get<Label>()!.Text = variant switch
        {
            "checking" => "",
            "downloading" => GalleryStage.Content.DynamicTable["Loading_DownloadSize"].Replace("$1", "81.9", StringComparison.Ordinal).Replace("$2", "130", StringComparison.Ordinal),
            _ => "63%",
        };
    }

    private static void Write(SceneObject page, string label, string key) => page.Find(label)!.Get<Label>()!.Text = GalleryStage.Content.DynamicTable[key];
}
