using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Lets what is drawn fade out towards an edge: keeps what a band along the edge shows before, and lays it over afterwards.
/// A layer for all that is drawn would cost as much as the whole window.
/// </summary>
internal sealed class FadedEdge
{
    private static readonly SKVertices _fading = SKVertices.CreateCopy(SKVertexMode.TriangleStrip,
        [new(0, 0), new(1, 0), new(0, 1), new(1, 1)], [SKColors.White, SKColors.White, SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(0)]);

    private static readonly SKPaint _wiping = new() { BlendMode = SKBlendMode.DstOut };

    private SKImage? _below;
    private SKPointI _corner;
    private SKMatrix _band;

    /// <summary>Nobody can read what lies below: then all that fades is drawn on a layer, and wiped off there.</summary>
    public bool Wipes { get; private set; }

    /// <summary>Before anything is drawn there.</summary>
    /// <param name="edge">Along the edge, from one corner to the other.</param>
    /// <param name="inwards">From the edge, where nothing shall be left, to where all is seen.</param>
    public void Keep(Sheet sheet, Vector2 corner, Vector2 edge, Vector2 inwards)
    {
        Forget();
        _band = Sheet.ToSkia(sheet.Matrix).PreConcat(new SKMatrix(edge.X, inwards.X, corner.X, edge.Y, inwards.Y, corner.Y, 0, 0, 1));
        var pixels = SKRectI.Ceiling(_band.MapRect(SKRect.Create(1, 1)), outwards: true);
        if (!pixels.IntersectsWith(sheet.Canvas.DeviceClipBounds)) return;
        Wipes = sheet.Canvas.Surface is null;
        pixels.Intersect(sheet.Canvas.DeviceClipBounds);
        _corner = pixels.Location;
        _below = sheet.Canvas.Surface?.Snapshot(pixels);
    }

    /// <summary>After all is drawn on the layer.</summary>
    public void Wipe(Sheet sheet)
    {
        if (!Wipes) return;
        var clean = sheet.Canvas.Save();
        sheet.Canvas.SetMatrix(_band);
        sheet.Canvas.DrawVertices(_fading, SKRect.Create(1, 1), SKBlendMode.Dst, _wiping);
        sheet.Canvas.RestoreToCount(clean);
        Wipes = false;
    }

    /// <summary>After all is drawn.</summary>
    public void Fade(Sheet sheet)
    {
        if (_below is null || !_band.TryInvert(out var inBand)) return;
        using var filling = _below.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Nearest), inBand.PreConcat(SKMatrix.CreateTranslation(_corner.X, _corner.Y)));
        var clean = sheet.Canvas.Save();
        sheet.Canvas.SetMatrix(_band);
        var paint = Brush.Of(SKColors.White);
        paint.Shader = filling;
        sheet.Canvas.DrawVertices(_fading, SKRect.Create(1, 1), SKBlendMode.Modulate, paint);
        paint.Shader = null;
        sheet.Canvas.RestoreToCount(clean);
        Forget();
    }

    /// <summary>On the drawing thread.</summary>
    public void Forget()
    {
        _below?.Dispose();
        _below = null;
        Wipes = false;
    }
}
