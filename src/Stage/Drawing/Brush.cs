using SkiaSharp;

namespace Cowbell;

/// <summary>One paint a thread, for whoever only fills with a colour or draws a picture with some opacity.</summary>
internal static class Brush
{
    [ThreadStatic] private static SKPaint? paint;

    /// <summary>Good until the next call.</summary>
    public static SKPaint Of(SKColor color, SKColorFilter? filter = null)
    {
        paint ??= new SKPaint { IsAntialias = true };
        paint.Color = color;
        paint.ColorFilter = filter;
        return paint;
    }

    /// <summary>For pictures: all their colours, faded.</summary>
    public static SKPaint Of(Sheet sheet, SKColorFilter? filter = null) => Of(SKColors.White.WithAlpha(sheet.AlphaByte), filter);
}
