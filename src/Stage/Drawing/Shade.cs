using SkiaSharp;

namespace Cowbell;

/// <summary>One colour over all that lies behind it: a third of what a picture of that size costs.</summary>
public sealed class Shade : Component
{
    public SKColor Color { get; set; }

    protected override void Draw(Sheet sheet)
    {
        var color = Color.WithAlpha((byte)(Color.Alpha * sheet.Alpha));
        if (color.Alpha == 0) return;
        var paint = Brush.Of(color);
        paint.IsAntialias = false;
        sheet.Canvas.DrawRect(Element.Of(Object)!.Area, paint);
    }
}
