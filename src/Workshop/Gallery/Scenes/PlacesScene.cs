/*
 * Shows one painted location and lets a drag move the camera along it. The variants are the names
 * in LocationData.All. Build places the location in a world of its own, and Panning listens to the
 * stage's input for as long as it is enabled.
 */
using System.Numerics;

namespace Cowbell.Workshop.Gallery;

/// <summary>The painted places with their drifting layers. Drag to look along them.</summary>
internal sealed class PlacesScene : GalleryScene
{
    public override string Name => "places";

    public override IReadOnlyList<string> Variants { get; } = [.. LocationData.All.Select(place => place.Name)];

    public override void Build(SceneObject place, string variant)
    {
        var data = LocationData.Find(variant);
        var world = new SceneObject("world", place);
        var camera = world.Add<Camera>();
        camera.Stand(data.Rest);
        new SceneObject("location", world).Add(new Location { Place = data });
        place.Add(new Panning(camera, data.Width));
    }

    /// <summary>Takes the camera along with the finger, as far as the place is painted.</summary>
    private sealed class Panning(Camera camera, float width) : Component
    {
        /// <summary>
        /// Where the finger was last, or null while nothing is pressed; moves are then ignored.
        /// </summary>
        private Vector2? _last;

        protected override void Enabled() => Stage.Input.Happened += Follow;

        protected override void Disabled() => Stage.Input.Happened -= Follow;

        private void Follow(InputEvent happening)
        {
            if (happening.Kind == InputKind.Press) _last = happening.Place;
            if (happening.Kind is InputKind.Release or InputKind.Leave) _last = null;
            if (happening.Kind != InputKind.Move || _last is not { } before) return;
            _last = happening.Place;
            // Half of the visible width in units of the place: a screen of 1000 at scale 2 gives
            // 250.
            var half = Stage.Screen.Width / camera.Object.Scale.X / 2;
            // The camera goes against the finger, so the picture goes with it: 20 to the right at
            // scale 2 moves the camera 10 to the left.
            var x = camera.Look.X - (happening.Place.X - before.X) / camera.Object.Scale.X;
            // A place 2000 wide with a half of 250 allows 250 to 1750. In one only 400 wide both
            // limits become the middle, 200; without Min and Max the lower limit would exceed the
            // upper and Clamp would throw.
            camera.Look = new Vector2(Math.Clamp(x, Math.Min(half, width / 2), Math.Max(width - half, width / 2)), camera.Look.Y);
        }
    }
}
