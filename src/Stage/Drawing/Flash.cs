using SkiaSharp;

namespace Cowbell;

/// <summary>Colours the whole window for a moment, as lightning does.</summary>
public sealed class Flash : Component
{
    private const string Name = "window flash";

    private SKColor _color;

    /// <summary>Lights up at once and fades within a time. It takes the place of the last one: rays that strike seven at once don't blind anybody.</summary>
    /// <param name="order">What lies above stays clear of it.</param>
    public static void Play(Stage stage, SKColor color, double seconds, DrawOrder order)
    {
        stage.Root.Find(Name)?.Destroy();
        var thing = new SceneObject(Name, stage.Root) { DrawOrder = order };
        thing.Add(new Flash { _color = color });
        thing.Tween(static (flash, left) =>
        {
            if (left == 0) flash.Destroy();
            else if (flash.Stage.MayChangeAll()) flash.Opacity = left;
        }, 1, 0, seconds, Ease.QuadIn, stage.GameTime);
    }

    protected override void Draw(Sheet sheet)
    {
        var screen = Stage.Screen;
        sheet.Canvas.DrawRect(0, 0, screen.Width, screen.Height, Brush.Of(_color.WithAlpha((byte)(_color.Alpha * sheet.Alpha))));
    }
}
