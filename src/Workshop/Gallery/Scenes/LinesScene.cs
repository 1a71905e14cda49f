/*
 * Draws strokes in a small world under its own camera. Build makes two strokes with a Bolt, one
 * with an Aim and a dashed way whose points are set once. Bolt and Aim find the Stroke on their
 * own object in Update and rewrite its points, Aim on every frame and Bolt about twenty times a
 * second.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Workshop.Gallery;

/// <summary>Lines that change every frame: an aim from a card to a fighter, a bolt that never looks the same twice, a way on a map.</summary>
internal sealed class LinesScene : GalleryScene
{
    public override string Name => "lines";

    public override void Build(SceneObject place, string variant)
    {
        var world = new SceneObject("world", place);
        world.Add<Camera>().Look = new Vector2(960, 540);
        new SceneObject("ground", world).Add(new Prop { Art = "places/bazaar-night/sky+far+middle+ground", Pivot = new SKPoint(240, 0) });
        // A wide half-transparent stroke lies beneath a narrow opaque one. Both bolts see the same
        // game time and so draw the same seed, which keeps the two shapes on top of each other.
        Line(world, 22, new SKColor(0x80F7B538)).Object.Add<Bolt>();
        Line(world, 8, new SKColor(0xFFFFF3DC)).Object.Add<Bolt>();
        Line(world, 14, new SKColor(0xFF1FA6A0)).Object.Add<Aim>();
        var way = Line(world, 10, new SKColor(0xFFFFF3DC));
        way.Dash = new Vector2(2, 26);
        way.Set(new(300, 980), new(620, 930), new(900, 1000), new(1240, 920), new(1600, 980));
    }

    private static Stroke Line(SceneObject world, float width, SKColor color) =>
        new SceneObject("line", world).Add(new Stroke { Width = width, Color = color });

    private sealed class Aim : Component
    {
        protected override void Update()
        {
            var line = Object.Get<Stroke>()!;
            // The number of points is set on the first update and kept after that.
            line.Count = line.Count == 0 ? 24 : line.Count;
            // Until the pointer has a place, the aim goes to 75% of the width and 40% of the
            // height.
            var to = Object.FromScreen(Stage.Input.Pointer == default ? new Vector2(Stage.Screen.Width, Stage.Screen.Height) * new Vector2(0.75f, 0.4f) : Stage.Input.Pointer);
            var (from, up) = (new Vector2(960, 900), new Vector2(960, 300));
            for (var i = 0; i < line.Count; i++)
            {
                var u = i / (line.Count - 1f);
                // Blending twice gives a quadratic curve: u = 0 is the start, u = 1 the target,
                // and at 0.5 it is a quarter start, half "up" and a quarter target. So it bends
                // towards "up" without touching it.
                line[i] = Vector2.Lerp(Vector2.Lerp(from, up, u), Vector2.Lerp(up, to, u), u);
            }
            // The stroke's own colour with zero alpha, so the line fades in from the card.
            line.StartColor = new SKColor(0x001FA6A0);
        }
    }

    private sealed class Bolt : Component
    {
        private double _next;

        protected override void Update()
        {
            var line = Object.Get<Stroke>()!;
            if (line.Count == 0) line.Count = 12;
            if (Stage.GameTime.Time < _next) return;
            _next = Stage.GameTime.Time + 0.05;
            // The seed changes with the time step: at 2.01 the next time is 2.06, and 2.06 * 20
            // gives seed 41.
            var dice = new Random((int)(_next * 20));
            // Twelve points run from x = 260 to 260 + 11 * 110 = 1470. Both ends stay at 320, and
            // the others fall between 260 and 379.
            for (var i = 0; i < line.Count; i++)
                line[i] = new Vector2(260 + i * 110, 320 + (i == 0 || i == line.Count - 1 ? 0 : dice.Next(-60, 60)));
        }
    }
}
