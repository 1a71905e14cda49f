using SkiaSharp;

namespace Cowbell;

/// <summary>One paint a thread, for whoever only fills with a colour or draws a picture with some opacity.</summary>
internal static class Brush
{
    [ThreadStatic] private static SKPaint? _paint;
    [ThreadStatic] private static SKColorFilter? _filter;

    /// <summary>The one that was given last, and how it changes colours. Asking the paint itself makes a new object each time.</summary>
    public static SKPaint? Paint => _paint;

    /// <inheritdoc cref="Paint"/>
    public static SKColorFilter? Filter => _filter;

    /// <summary>Nothing shines through what it draws.</summary>
    [field: ThreadStatic] public static bool Covers { get; private set; }

    /// <summary>Good until the next call.</summary>
    public static SKPaint Of(SKColor color, SKColorFilter? filter = null)
    {
        _paint ??= new SKPaint();
        _paint.Color = color;
        _paint.IsAntialias = true;
        _paint.ColorFilter = _filter = filter;
        _paint.BlendMode = SKBlendMode.SrcOver;
        Covers = false;
        return _paint;
    }

    /// <summary>For pictures: all their colours, faded. Their own clear margin makes the edges smooth, and parts of one join without a seam.</summary>
    /// <param name="opaque">Nothing shines through the picture, so that what lies below need not be mixed in.</param>
    public static SKPaint Of(Sheet sheet, SKColorFilter? filter = null, bool opaque = false)
    {
        var paint = Of(SKColors.White.WithAlpha(sheet.AlphaByte), filter);
        paint.IsAntialias = false;
        if (opaque && sheet.Alpha >= 1 && Tints.Fills(filter)) (paint.BlendMode, Covers) = (SKBlendMode.Src, true);
        return paint;
    }
}
