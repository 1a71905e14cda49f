/*
 * Checks what the stage paints, in which order, and how little of it is painted again. Some tests
 * read pixels from a Headless host's picture. Others give the stage a Notebook as its easel, which
 * counts the drawings and notes the parts that are redrawn. Time moves only when a test advances
 * the host or runs a frame, so expected positions and counts follow from the numbers in the test.
 * Cameras, effects, particles, scrolling and the scripted finger are tested the same way.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Tests;

public sealed class DrawingTests
{
    private static readonly SKColor _red = new(0xFFFF0000), _green = new(0xFF00FF00), _blue = new(0xFF0000FF);

    /// <summary>
    /// Covers 10 by 10 units from its object's origin, so position and scale of the object alone
    /// decide which pixels it fills.
    /// </summary>
    private sealed class Square(SKColor color) : Component
    {
        protected override void Draw(Sheet sheet)
        {
            using var paint = new SKPaint { Color = color.WithAlpha(sheet.AlphaByte) };
            sheet.Canvas.DrawRect(SKRect.Create(10, 10), paint);
        }
    }

    [Fact]
    public void Everything_lies_in_one_order_wherever_it_hangs()
    {
        using var host = new Headless(40, 10);
        using var _ = host.Stage.Enter();
        // From left to right: children lie above parents, layers above the tree, the nearer above the farther, the younger above the elder.
        var parent = Put(_red, 0, host.Stage.Root);
        // Same place as the parent, so green hides red in the first column.
        Put(_green, 0, parent);
        // Layer 1 lifts this square out of its place in the tree. It stays above the blue one,
        // though that comes later.
        Put(_red, 10, parent, new DrawOrder(1));
        Put(_blue, 10, host.Stage.Root);
        // Depth 1 is nearer than depth 2, so green wins although blue is younger.
        Put(_green, 20, host.Stage.Root, new DrawOrder(1, 0, Depth: 1));
        Put(_blue, 20, host.Stage.Root, new DrawOrder(1, 0, Depth: 2));
        // These two have equal orders, so the younger one, blue, lies on top.
        Put(_red, 30, host.Stage.Root, new DrawOrder(1));
        Put(_blue, 30, host.Stage.Root, new DrawOrder(1));

        using var pixels = SKBitmap.FromImage(host.Picture());
        // Looks at the middle of each column, at x = 5, 15, 25 and 35.
        Assert.Equal([_green, _red, _green, _blue], Enumerable.Range(0, 4).Select(i => pixels.GetPixel(i * 10 + 5, 5)));
    }

    [Fact]
    public void Who_comes_and_who_goes_has_nobody_between_them_drawn_again()
    {
        using var easel = new Notebook();
        using var host = new Headless(1000, 400);
        using var _ = host.Stage.Enter();
        host.Stage.Easel = easel;
        var first = Stand(new Vector2(0, 0));
        Stand(new Vector2(500, 200));
        // Lets the first pictures be drawn, so that the next frame has only the changes to show.
        host.Advance(0.5);
        first.Destroy();
        Stand(new Vector2(980, 380));
        host.Advance(1 / 60.0);
        // The square that left covered 0 to 10, with its middle at 5, and the new one covers 980
        // to 990, with its middle at 985. One rectangle around both would have its middle at 495
        // and would draw the square at 500 again.
        Assert.Equal([5, 985], easel.Parts.Select(part => part.MidX).Order());

        SceneObject Stand(Vector2 place)
        {
            var thing = new SceneObject("square", host.Stage.Root) { Position = place };
            thing.Add(new Square(_red));
            return thing;
        }
    }

    [Fact]
    public void What_a_camera_shakes_by_whole_pixels_is_drawn_once_and_then_rests()
    {
        using var easel = new Notebook();
        using var host = new Headless(1000, 400);
        using var _ = host.Stage.Enter();
        host.Stage.Easel = easel;
        var pictures = host.Stage.Root.Add(new Pictures { AsInWindow = true });
        var world = new SceneObject("world", host.Stage.Root);
        // The odd fractions matter: a move by whole pixels keeps them, so the painted coin still
        // fits.
        new SceneObject("coin", world) { Position = new Vector2(300.3f, 150.4f) }.Add(new Prop { Art = "icons/currencies/coin" });
        // It is painted twice: first as large as it would be on a page, then as large as it is.
        for (var painted = 0; painted < 2; painted++)
            do host.Advance(0.5); while (pictures.Coming > 0);
        // The coin goes from (300.3, 150.4) to (307.3, 147.4). Its fractions are the same, so
        // moving it takes one drawing and no new painting.
        world.Position = new Vector2(7, -3);
        easel.Parts = [];
        host.Advance(1 / 60.0);
        Assert.NotEmpty(easel.Parts);
        // Parts keeps its last value until the next Resume, so it is emptied to tell a resting
        // frame from a drawn one.
        easel.Parts = [];
        host.Advance(1 / 60.0);
        Assert.Empty(easel.Parts);
    }

    /// <summary>
    /// Of 40 moving frames about half are drawn, with a little room for the start. While a finger
    /// is down all 40 are, so that what it drags doesn't lag behind.
    /// </summary>
    [Theory]
    [InlineData(false, 20, 24)]
    [InlineData(true, 40, 40)]
    public void While_all_of_it_moves_every_second_frame_is_drawn_but_for_the_players_hand(bool isPressed, int least, int most)
    {
        using var easel = new Notebook();
        using var host = new Headless(1000, 400);
        using var _ = host.Stage.Enter();
        host.Stage.Easel = easel;
        // Scaled by 200 the square is 2,000 wide and high. It fills the window of 1000 by 400 even
        // after moving 40 to the left, so the whole picture changes in each frame.
        var ground = new SceneObject("ground", host.Stage.Root) { Scale = new Vector2(200) };
        ground.Add(new Square(_red));
        host.Advance(0.5);
        // No release follows, so the finger stays down for all 40 frames.
        if (isPressed) host.Stage.Input.Add(new InputEvent(InputKind.Press));
        // The drawings made while settling don't count.
        easel.Drawn = 0;
        for (var i = 1; i <= 40; i++)
        {
            ground.Position = new Vector2(-i);
            host.Advance(1 / 60.0);
        }
        Assert.InRange(easel.Drawn, least, most);
    }

    /// <summary>Writes down which parts of the last picture are drawn anew.</summary>
    private sealed class Notebook : IEasel, IDisposable
    {
        private readonly SKSurface _surface = SKSurface.Create(new SKImageInfo(1000, 400));

        /// <summary>
        /// Only Resume sets this. A whole drawing through Begin, or a frame without any drawing,
        /// leaves the old list in place, which is why tests empty it themselves.
        /// </summary>
        public IReadOnlyList<SKRectI> Parts { get; set; } = [];

        /// <summary>
        /// Counts whole and partial drawings alike.
        /// </summary>
        public int Drawn { get; set; }

        /// <summary>
        /// True tells the stage that the last picture is still there; the one surface is handed out
        /// again and again, so it is.
        /// </summary>
        public bool Keeps => true;

        public SKCanvas Begin()
        {
            Drawn++;
            return _surface.Canvas;
        }

        public void HandOver() { }

        /// <summary>
        /// The list is copied, so a test can read it later whatever the caller does with its own.
        /// isEmpty is false because the surface still has its pixels.
        /// </summary>
        public SKCanvas Resume(IReadOnlyList<SKRectI> parts, out bool isEmpty)
        {
            Drawn++;
            (Parts, isEmpty) = ([.. parts], false);
            return _surface.Canvas;
        }

        public void Dispose() => _surface.Dispose();
    }

    [Fact]
    public void A_fading_goes_from_colour_to_colour_and_heeds_opacity()
    {
        using var host = new Headless(10, 100);
        using var _ = host.Stage.Enter();
        new SceneObject("fading", host.Stage.Root) { Opacity = 0.5f }.Add(new Fading());
        using var pixels = SKBitmap.FromImage(host.Picture());
        // Red is 255 times the opacity of 0.5 times the share of colour left: about 0.95 near the
        // top gives 120, half way down 64, and near the bottom 0.05 gives 6. Rounding may take or
        // add 4.
        foreach (var (y, red) in new[] { (5, 120), (50, 64), (95, 6) }) Assert.InRange(pixels.GetPixel(5, y).Red, red - 4, red + 4);
    }

    private sealed class Fading : Component
    {
        protected override void Draw(Sheet sheet) => sheet.Fill(new SKRect(0, 0, 10, 100), _red, _red.WithAlpha(0));
    }

    /// <summary>
    /// A content of 300 in a window of 100 scrolls from 0 to 200. At either end one edge has
    /// nothing beyond it and must stay solid; at 100 both fade.
    /// </summary>
    [Theory]
    [InlineData(0, false, true)]
    [InlineData(100, true, true)]
    [InlineData(200, true, false)]
    public void What_scrolls_fades_only_where_it_goes_on(float position, bool above, bool below)
    {
        using var host = new Headless(1920, 1080);
        using var _ = host.Stage.Enter();
        var canvas = new SceneObject("canvas", host.Stage.Root).Add<Canvas>();
        var scroll = new SceneObject("list", canvas.Object).Add(new Scroll { Width = 100, Height = 100, Fade = 50 });
        new SceneObject("long", scroll.Object).Add(new Plain { Width = 100, Height = 300 });
        // The list is laid out once before it is scrolled, and again after it.
        host.Advance(0.1);
        scroll.Position = position;
        host.Advance(0.1);
        using var pixels = SKBitmap.FromImage(host.Picture());
        // The list stands in the middle and covers the rows 490 to 590, so both points lie about
        // 10 inside an edge. With a fade of 50 only a fifth of the red is left there, far below
        // 128.
        Assert.Equal((above, below), (pixels.GetPixel(960, 500).Red < 128, pixels.GetPixel(960, 579).Red < 128));
        // The middle lies 50 from both edges, where the fade has just ended, so it is fully red at
        // any position.
        Assert.InRange(pixels.GetPixel(960, 540).Red, 250, 255);
    }

    private sealed class Plain : Element
    {
        /// <summary>
        /// Has no size of its own, so Width and Height alone decide its area.
        /// </summary>
        protected override Vector2 MeasureContent(Vector2 room) => default;

        protected override void Draw(Sheet sheet) => sheet.Fill(Area, _red);
    }

    [Fact]
    public void Pictures_are_seen_among_letters()
    {
        using var host = new Headless(960, 540);
        using var _ = host.Stage.Enter();
        var canvas = new SceneObject("canvas", host.Stage.Root).Add<Canvas>();
        // The text is nothing but the coin, and at size 200 it covers the middle of the window,
        // where the pixel is read.
        new SceneObject("price", canvas.Object).Add(new Label { Text = "<sprite name=coin>", Font = new Font(TextFont.Body, 200) });
        host.Advance(0.1);
        using var pixels = SKBitmap.FromImage(host.Picture());
        Assert.True(pixels.GetPixel(480, 270).Red > 100, $"the coin's middle is {pixels.GetPixel(480, 270)}");
    }

    [Fact]
    public void A_battle_of_effects_looks_the_same_every_time()
    {
        // Two separate runs must give the same bytes, so chance in an effect may not depend on the
        // clock or on what was played before.
        Assert.Equal(Film(), Film());

        static byte[] Film()
        {
            using var host = new Headless(480, 270);
            using (host.Stage.Enter())
            {
                var world = new SceneObject("world", host.Stage.Root);
                var yard = LocationData.Find("village-yard");
                world.Add<Camera>().Stand(yard.Battle!);
                new SceneObject("yard", world).Add(new Location { Place = yard, Still = 1.1f });
                // Starts every known effect at once, so that a new one is tested without being
                // added here.
                foreach (var name in EffectData.All.Keys) Effect.Play(name, world, new Vector2(1200, 700), new Vector2(1700, 500));
            }
            var film = new MemoryStream();
            // Five pictures, 0.07 seconds apart, catch the effects within their first 0.35
            // seconds.
            for (var i = 0; i < 5; i++)
            {
                host.Advance(0.07);
                using var picture = host.Picture();
                film.Write(picture.PeekPixels().GetPixelSpan());
            }
            // Two seconds later the blow must have removed itself from the stage.
            host.Advance(2);
            Assert.Null(host.Seen("blow"));
            return film.ToArray();
        }
    }

    [Fact]
    public void A_camera_trembles_on_until_the_next_blow_falls()
    {
        using var host = new Headless();
        using var _ = host.Stage.Enter();
        var camera = new SceneObject("world", host.Stage.Root).Add<Camera>();
        var calm = camera.Object.Position;
        camera.Shake(10, 1);
        host.Advance(0.3);
        // Called at 0.3 seconds with a delay of 0.3, the second shake begins at 0.6 and ends at
        // 1.1. The first one, of strength 10, lasts until 1.0.
        camera.Shake(20, 0.5, delay: 0.3);
        // At 0.4 and 0.5 seconds the second shake is still waiting. Two different places show that
        // it hasn't cut the first one short.
        Assert.NotEqual(Later(0.1), Later(0.1));
        // At 0.65 seconds the camera is more than 10 away, which shows the stronger blow at work.
        Assert.True((Later(0.15) - calm).Length() > 10);
        // Both shakes are over at 1.65 seconds, and the camera must be back exactly, with no drift
        // left.
        Assert.Equal(calm, Later(1));

        Vector2 Later(double seconds)
        {
            host.Advance(seconds);
            return camera.Object.Position;
        }
    }

    [Fact]
    public void Where_the_whole_window_is_dear_a_camera_goes_on_in_every_second_frame_and_arrives()
    {
        using var easel = new Notebook();
        using var host = new Headless(1000, 400);
        using var _ = host.Stage.Enter();
        host.Stage.Easel = easel;
        var camera = new SceneObject("world", host.Stage.Root).Add<Camera>();
        new SceneObject("square", camera.Object).Add(new Square(_red));
        // 600 units in one second are 10 per frame at 60 frames a second.
        var (from, to) = (new CameraPlace(-900, -500, 1), new CameraPlace(-1500, -500, 1));
        camera.Stand(from);
        host.Advance(0.5);
        camera.Travel(to, 1, Ease.Line);
        host.Advance(0.2);
        var (steps, last) = (0, camera.Look);
        for (var i = 0; i < 20; i++)
        {
            host.Advance(1 / 60.0);
            // A frame in which the camera rests is passed over; the next move has to make up for
            // it.
            if (camera.Look == last) continue;
            // Two frames' worth of way, 20, is covered in one step, so the camera keeps its speed
            // though it moves half as often.
            Assert.InRange(last.X - camera.Look.X, 19, 21);
            (steps, last) = (steps + 1, camera.Look);
        }
        // 20 frames with a move in every second one.
        Assert.Equal(10, steps);
        // By now more than the full second of travel has passed, so the camera must stand exactly
        // at its goal.
        host.Advance(1);
        Assert.Equal(to.Look, camera.Look);
    }

    [Fact]
    public void Particles_come_fly_and_go_without_memory()
    {
        using var host = new Headless(480, 270);
        using var surface = SKSurface.Create(new SKImageInfo(480, 270));
        using var _ = host.Stage.Enter();
        // Count 0 means no burst at the start. One spark every 10 with a life of 500 comes to 50
        // in the air, which is also the limit.
        var style = new ParticleStyle { Art = ["places/effects/spark"], Count = new Spread(0), Every = 10, Life = new Spread(500), Limit = 50, Speed = new Spread(100) };
        var sparks = new SceneObject("sparks", host.Stage.Root).Add(new Particles(style));
        sparks.Play();
        // Two seconds of play fill the air with sparks and load what is needed once, so that the
        // measurement below sees only the steady state.
        Play(120);

        // The same 120 frames again may take no memory at all, drawing included. Play therefore
        // uses the stage and one surface directly instead of asking the host for pictures.
        Assert.Equal(0, Memory.TakenBy(() => Play(120)));
        Assert.InRange(sparks.Count, 45, 50);

        sparks.Stop();
        // 35 frames are about 0.58 seconds, a little longer than the last spark lives after the
        // stop.
        Play(35);
        Assert.True(sparks.Over);

        void Play(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                host.Stage.Frame(1 / 60.0);
                host.Stage.Draw(surface.Canvas);
            }
        }
    }

    [Fact]
    public void A_scripted_finger_finds_what_a_player_sees()
    {
        using var host = new Headless(960, 540);
        var tapped = 0;
        using (host.Stage.Enter())
        {
            var canvas = new SceneObject("canvas", host.Stage.Root).Add<Canvas>();
            new SceneObject("_btnGo", canvas.Object).Add(new Button { Width = 200, Height = 100, Right = 40, Top = 40 }).Tapped += () => tapped++;
            new SceneObject("_btnGone", canvas.Object) { Shown = false }.Add<Button>();
        }
        // The buttons need a layout before a finger can find their places.
        host.Advance(0.1);
        host.Tap("_btnGo");
        Assert.Equal(1, tapped);
        // A hidden button is refused with its reason instead of being tapped unseen, so a script
        // can't do what a player couldn't.
        Assert.Contains("not shown", Assert.Throws<InvalidOperationException>(() => host.Tap("_btnGone")).Message, StringComparison.Ordinal);
    }

    /// <summary>
    /// The place is relative to the object it hangs on. Without an order the square keeps its place
    /// in the tree.
    /// </summary>
    private static SceneObject Put(SKColor color, float x, SceneObject on, DrawOrder? order = null)
    {
        var thing = new SceneObject("square", on) { Position = new Vector2(x, 0), DrawOrder = order };
        thing.Add(new Square(color));
        return thing;
    }
}
