/*
 * Finds the ConnectionPanel that HudScene has built below the place and shows it in the state
 * whose SocketTrouble name equals the variant; an unknown name makes Enum.Parse throw.
 */
using Cowbell.Game.Net;

namespace Cowbell.Workshop.Gallery;

/// <summary>What a player sees of a lost connection.</summary>
internal sealed class ConnectionScene : GalleryScene
{
    public override string Name => "connection";

    public override IReadOnlyList<string> Variants => ["Connecting", "Lost", "Syncing", "SyncFailed"];

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        place.Below<ConnectionPanel>()!.Show(Enum.Parse<SocketTrouble>(variant), 0.46);
    }
}
