/*
 * Shows the maintenance popup or the update popup over a HUD page. Build chooses between them by
 * the variant and hands over made-up status or release data; no server answer is installed for
 * either.
 */
using Cowbell.Game.Net.Entry;

namespace Cowbell.Workshop.Gallery;

/// <summary>What the server tells everybody: that it is closed for a while, or that there is a newer game.</summary>
internal sealed class ServerNewsScene : GalleryScene
{
    public override string Name => "news";

    public override IReadOnlyList<string> Variants => ["maintenance", "outdated", "update", "must-update"];

    public override void Build(SceneObject place, string variant)
    {
        // In seconds, like UnixNow: 7500 is two hours and five minutes.
        const int twoHours = 7500;
        new HudScene().Build(place, "page");
        // Both variants report the same maintenance status. They differ in the latest version,
        // which equals the running one for "maintenance" and is one higher for "outdated".
        if (variant is "maintenance" or "outdated")
            NavigationController.Instance.NavigateToView(UIViewName.MaintenancePopUp, new GameStatusResolution
            {
                Status = GameStatusResolution.Maintenance, EstimatedEndTime = DateTimePro.UnixNow + twoHours, LatestVersion = GameVersion.Instance.Version + (variant == "outdated" ? 1 : 0),
            });
        else
            NavigationController.Instance.NavigateToView(UIViewName.GameUpdatePopUp, new UpdateReleaseData
            {
                Version = 2, IsMandatory = variant == "must-update", Changelog = "کالاماری تازه به ده آمده است.\nدستگاه گوی‌ها تندتر می‌چرخد.\nگاوها کمتر لج می‌کنند.",
            });
    }
}
