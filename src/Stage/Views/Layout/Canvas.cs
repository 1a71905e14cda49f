using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// The ground of an interface: 1080 units high, 1920 to 2580 wide, as large as the screen allows. Taller screens get bars, or a narrower page.
/// On another canvas it covers that one. Below a camera it is a thing of the world instead, as large as what lies on it: bars over a fighter, a number that flies up.
/// </summary>
public sealed class Canvas : Box
{
    public const float UsualWidth = 1920, WidestWidth = 2580, UsualHeight = 1080;

    private const float NarrowestWidth = 1600;

    private bool _fillsScreen;

    /// <summary>Stays as it is where the player reads from the left; everything else is mirrored there, all but its letters. On a page it is the part whose sides mean something.</summary>
    public bool KeepsSides { get; set; }

    /// <summary>Gives everything on it its place at once, for code that asks where things are.</summary>
    public void LayOut()
    {
        var below = Object.Parent?.Above<Canvas>();
        _fillsScreen = below == null && Object.Above<Camera>() == null;
        if (!_fillsScreen)
        {
            Place(Vector2.Zero, below?.Size ?? Measure(new Vector2(float.NaN)));
            return;
        }
        var screen = Stage.Screen;
        var scale = ScaleOf(screen);
        Object.Scale = new Vector2(Stage.ReadsFromLeft && !KeepsSides ? -scale : scale, scale);
        Place(new Vector2(screen.Width, screen.Height) / 2, new Vector2(Math.Min(WidestWidth, screen.Width / scale), UsualHeight));
    }

    /// <summary>Pixels in one unit of an interface.</summary>
    public static float ScaleOf(Screen screen) =>
        Math.Min(screen.Width / (screen.MatchMode == MatchMode.Shrink ? NarrowestWidth : UsualWidth), screen.Height / UsualHeight);

    // Whoever has a canvas can be touched.
    protected override void Created() => _ = Stage.Taps;

    // A whole page takes a tenth of a millisecond, so nobody keeps account of what has changed.
    protected override void Arrange() => LayOut();

    // Below a mirrored page it is mirrored once more.
    protected override void PlaceContent(Vector2 room, Vector2 middle)
    {
        if (KeepsSides && !_fillsScreen) Object.Scale = new Vector2(Stage.ReadsFromLeft ? -1 : 1, 1);
        base.PlaceContent(room, middle);
    }

    protected override void DrawOver(Sheet sheet)
    {
        if (!_fillsScreen) return;
        var screen = Stage.Screen;
        var outside = new Vector2(screen.Width, screen.Height) / Object.Scale.Y / 2;
        var inside = Size / 2;
        var bars = Brush.Of(TextColors.Plum);
        if (outside.Y > inside.Y + 0.5f)
        {
            sheet.Canvas.DrawRect(new SKRect(-outside.X, -outside.Y, outside.X, -inside.Y), bars);
            sheet.Canvas.DrawRect(new SKRect(-outside.X, inside.Y, outside.X, outside.Y), bars);
        }
        if (outside.X > inside.X + 0.5f)
        {
            sheet.Canvas.DrawRect(new SKRect(-outside.X, -outside.Y, -inside.X, outside.Y), bars);
            sheet.Canvas.DrawRect(new SKRect(inside.X, -outside.Y, outside.X, outside.Y), bars);
        }
    }
}
