using SkiaSharp;

namespace Cowbell;

/// <summary>
/// A surface on which one small picture after the other is painted: each surface leaves a kilobyte or two behind, and often several
/// pictures are wanted in the frame in which something happens. Larger ones still get their own.
/// </summary>
/// <param name="graphics">The graphics card that paints; null for the processor.</param>
internal sealed class Slate(GRContext? graphics)
{
    private const int Width = 1024, Height = 256;

    private SKSurface? _kept, _used;
    private SKSizeI _size;
    private int _clean;

    /// <summary>Wiped clean, for a picture of so many pixels. Null when the graphics card takes none so large.</summary>
    public SKCanvas? Begin(SKSizeI size)
    {
        _size = size;
        _used = size.Width <= Width && size.Height <= Height ? _kept ??= Make(Width, Height) : Make(size.Width, size.Height);
        if (_used?.Canvas is not { } canvas) return null;
        _clean = canvas.Save();
        canvas.ClipRect(SKRect.Create(size.Width, size.Height));
        canvas.Clear();
        return canvas;
    }

    /// <summary>The picture that was painted since <see cref="Begin"/>.</summary>
    public SKImage End()
    {
        var surface = _used!;
        _used = null;
        surface.Canvas.RestoreToCount(_clean);
        if (surface == _kept) return surface.Snapshot(SKRectI.Create(_size.Width, _size.Height));
        using (surface) return surface.Snapshot();
    }

    public void Release() => _kept?.Dispose();

    private SKSurface? Make(int width, int height)
    {
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888);
        return graphics is null ? SKSurface.Create(info) : SKSurface.Create(graphics, budgeted: true, info);
    }
}
