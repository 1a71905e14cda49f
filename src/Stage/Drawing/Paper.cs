using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// What a frame is drawn on: the drawing library's canvas, which also tells <see cref="Traces"/> what is drawn and where.
/// So a frame that looks like the last one needn't be drawn at all.
/// </summary>
public sealed class Paper
{
    private SKCanvas _canvas;
    private SKPoint[] _points = [];
    private Action? _forget;
    private SKRectI _whole;
    private int _layer;

    public Paper(SKCanvas canvas) => _canvas = canvas;

    /// <summary>Who keeps account; null where nobody does.</summary>
    internal Traces? Traces { get; private set; }

    /// <summary>Takes another canvas, so that frames need no new paper.</summary>
    internal void Use(SKCanvas canvas, Traces? traces) => (_canvas, Traces, _layer) = (canvas, traces, 0);

    /// <summary>Lets whoever makes the pixels leave out what a picture hides that fills all of it.</summary>
    internal void ForgetBy(Action? forget) => (_forget, _whole) = (forget, forget is null ? default : _canvas.DeviceClipBounds);

    /// <summary>Nothing is left of what was drawn so far. Below a cleared ground the drawing library makes no pixels.</summary>
    internal void Wipe() => _canvas.Clear(SKColors.Black);

    /// <summary>Null while a frame is only written down: then nobody can read what was drawn so far.</summary>
    internal SKSurface? Surface => _canvas.Surface;

    public SKMatrix TotalMatrix => _canvas.TotalMatrix;

    internal SKRectI DeviceClipBounds => _canvas.DeviceClipBounds;

    /// <summary>Tells of a look that the next paint has, and that can't be read from it without making garbage: a filter of its own.</summary>
    internal void Tell(long look) => Traces?.Note(look);

    public int Save() => _canvas.Save();

    public void Restore() => _canvas.Restore();

    public void RestoreToCount(int count) => _canvas.RestoreToCount(count);

    public void Translate(float x, float y) => _canvas.Translate(x, y);

    public void Scale(float x, float y) => _canvas.Scale(x, y);

    public void Concat(in SKMatrix matrix) => _canvas.Concat(in matrix);

    public void SetMatrix(in SKMatrix matrix) => _canvas.SetMatrix(in matrix);

    public void ResetMatrix() => _canvas.ResetMatrix();

    public bool QuickReject(SKRect area) => _canvas.QuickReject(area);

    public void SaveLayer(SKRect area, SKPaint? paint)
    {
        Traces?.Note(_canvas, area, paint);
        if (!IsInLayer) _layer = _canvas.SaveCount;
        _canvas.SaveLayer(area, paint);
    }

    public void ClipRect(SKRect area, SKClipOperation operation = SKClipOperation.Intersect, bool antialias = false)
    {
        Traces?.Note(_canvas, area, null, (int)operation);
        _canvas.ClipRect(area, operation, antialias);
    }

    public void ClipRoundRect(SKRoundRect corners, SKClipOperation operation, bool antialias)
    {
        Traces?.Note(_canvas, corners.Rect, null, (int)operation, Bits(corners.GetRadii(SKRoundRectCorner.UpperLeft).X));
        _canvas.ClipRoundRect(corners, operation, antialias);
    }

    /// <summary>Fills all of it, whatever was there.</summary>
    public void Clear(SKColor color)
    {
        Traces?.Note(_canvas, _canvas.LocalClipBounds, null, (uint)color);
        _canvas.Clear(color);
    }

    public void DrawPaint(SKPaint paint)
    {
        Traces?.Note(_canvas, _canvas.LocalClipBounds, paint);
        _canvas.DrawPaint(paint);
    }

    public void DrawRect(SKRect area, SKPaint paint)
    {
        Traces?.Note(_canvas, area, paint);
        _canvas.DrawRect(area, paint);
    }

    /// <param name="filling">The picture that fills it, where one does.</param>
    public void DrawRoundRect(SKRect area, float radius, SKPaint paint, SKImage? filling = null)
    {
        Traces?.Note(_canvas, area, paint, filling?.UniqueId ?? 0, Bits(radius));
        _canvas.DrawRoundRect(area, radius, radius, paint);
    }

    public void DrawOval(float x, float y, float width, float height, SKPaint paint)
    {
        Traces?.Note(_canvas, new SKRect(x - width, y - height, x + width, y + height), paint);
        _canvas.DrawOval(x, y, width, height, paint);
    }

    public void DrawCircle(float x, float y, float radius, SKPaint paint) => DrawOval(x, y, radius, radius, paint);

    public void DrawLine(float x, float y, float toX, float toY, SKPaint paint)
    {
        Traces?.Note(_canvas, Around(new SKRect(x, y, toX, toY).Standardized, paint), paint, Bits(x), Bits(y));
        _canvas.DrawLine(x, y, toX, toY, paint);
    }

    public void DrawPath(SKPath path, SKPaint paint)
    {
        if (Traces != null)
        {
            if (_points.Length < path.PointCount) _points = new SKPoint[path.PointCount * 2];
            var count = path.GetPoints(_points, path.PointCount);
            Traces.Note(_canvas, Around(path.Bounds, paint), paint, Traces.SumOf<SKPoint>(_points.AsSpan(0, count)), Bits(paint.StrokeWidth));
        }
        _canvas.DrawPath(path, paint);
    }

    public void DrawImage(SKImage image, float x, float y, SKSamplingOptions sampling, SKPaint paint)
    {
        Traces?.Note(_canvas, SKRect.Create(x, y, image.Width, image.Height), paint, image.UniqueId);
        _canvas.DrawImage(image, x, y, sampling, paint);
    }

    public void DrawImage(SKImage image, SKRect area, SKSamplingOptions sampling, SKPaint paint)
    {
        Traces?.Note(_canvas, area, paint, image.UniqueId);
        _canvas.DrawImage(image, area, sampling, paint);
    }

    public void DrawImage(SKImage image, SKRect part, SKRect area, SKSamplingOptions sampling, SKPaint paint)
    {
        Traces?.Note(_canvas, area, paint, image.UniqueId, Traces.SumOf<SKRect>([part]));
        if (Brush.Covers && paint == Brush.Paint) Cover(area);
        _canvas.DrawImage(image, part, area, sampling, paint);
    }

    public void DrawAtlas(SKImage atlas, SKRect[] sources, SKRotationScaleMatrix[] places, SKColor[]? colors, SKSamplingOptions sampling, SKPaint paint)
    {
        Traces?.Note(_canvas, AreaOf(sources, places), paint, atlas.UniqueId, Traces.SumOf<SKRect>(sources) ^ Traces.SumOf<SKRotationScaleMatrix>(places) * 31 ^ Traces.SumOf<SKColor>(colors) * 17);
        if (colors is null) _canvas.DrawAtlas(atlas, sources, places, sampling, paint);
        else _canvas.DrawAtlas(atlas, sources, places, colors, SKBlendMode.Modulate, sampling, paint);
    }

    /// <param name="area">Where all of them lie.</param>
    /// <param name="filling">The picture that fills them, where one does.</param>
    public void DrawVertices(SKVertices vertices, SKRect area, SKBlendMode mode, SKPaint paint, SKImage? filling = null)
    {
        Traces?.Note(_canvas, area, paint, vertices.Handle, filling?.UniqueId ?? 0);
        _canvas.DrawVertices(vertices, mode, paint);
    }

    /// <summary>Draws triangles whose corners have colours of their own.</summary>
    /// <param name="corners">Which points they have, three for each.</param>
    /// <param name="area">Where all of them lie.</param>
    public void DrawTriangles(SKPoint[] points, SKColor[] colors, ushort[] corners, SKRect area, SKPaint paint)
    {
        Traces?.Note(_canvas, area, paint, Traces.SumOf<SKPoint>(points), Traces.SumOf<SKColor>(colors));
        _canvas.DrawVertices(SKVertexMode.Triangles, points, null, colors, SKBlendMode.Dst, corners, paint);
    }

    /// <summary>Draws a strip of a picture through points in pairs, of its upper and its lower edge.</summary>
    public void DrawStrip(SKImage filling, SKPoint[] points, SKPoint[] texels, SKPaint paint)
    {
        if (Traces != null)
        {
            var area = SKRect.Create(points[0], default);
            foreach (var point in points) area = new SKRect(Math.Min(area.Left, point.X), Math.Min(area.Top, point.Y), Math.Max(area.Right, point.X), Math.Max(area.Bottom, point.Y));
            Traces.Note(_canvas, area, paint, filling.UniqueId, Traces.SumOf<SKPoint>(points) ^ Traces.SumOf<SKPoint>(texels) * 31);
        }
        _canvas.DrawVertices(SKVertexMode.TriangleStrip, points, texels, null, paint);
    }

    public void DrawText(TypesetText text, SKRect box, float opacity = 1, TextPicture? picture = null)
    {
        Traces?.Note(_canvas, text.InkIn(box), null, RuntimeHelpers.GetHashCode(text), Bits(opacity));
        text.Draw(_canvas, box, opacity, picture);
    }

    // What is drawn there shows by itself only later, with whatever lies on it.
    private bool IsInLayer => _layer > 0 && _canvas.SaveCount > _layer;

    /// <summary>Nothing is seen of what lies below a picture.</summary>
    private void Cover(SKRect area)
    {
        if (_canvas.TotalMatrix is not { SkewX: 0, SkewY: 0 } matrix || !_canvas.IsClipRect) return;
        // Without smooth edges a pixel is filled when its middle lies inside.
        var seen = SKRectI.Round(matrix.MapRect(area));
        seen.Intersect(_canvas.DeviceClipBounds);
        Traces?.Cover(seen);
        if (_forget is null || seen != _whole || IsInLayer) return;
        _forget();
        // It may be another canvas now.
        _canvas.SetMatrix(matrix);
    }

    private static SKRect AreaOf(SKRect[] sources, SKRotationScaleMatrix[] places)
    {
        Vector2 least = new(float.MaxValue), most = new(float.MinValue);
        for (var i = 0; i < places.Length; i++)
        {
            ref readonly var place = ref places[i];
            if (sources[i].Width == 0) continue;
            var (across, down) = (new Vector2(place.SCos, place.SSin) * sources[i].Width, new Vector2(-place.SSin, place.SCos) * sources[i].Height);
            var corner = new Vector2(place.TX, place.TY);
            least = Vector2.Min(least, corner + Vector2.Min(default, across) + Vector2.Min(default, down));
            most = Vector2.Max(most, corner + Vector2.Max(default, across) + Vector2.Max(default, down));
        }
        return new SKRect(least.X, least.Y, most.X, most.Y);
    }

    private static long Bits(float value) => BitConverter.SingleToUInt32Bits(value);

    private static SKRect Around(SKRect area, SKPaint paint)
    {
        area.Inflate(paint.StrokeWidth, paint.StrokeWidth);
        return area;
    }
}
