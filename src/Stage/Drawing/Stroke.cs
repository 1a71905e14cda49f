/*
 * Draws an open polyline through points held in the object's own units. Setting points only marks
 * the line as changed; the next visible draw rebuilds the path once, however many were set.
 * Colours, width and dashes go onto the paint at each draw, so changing them leaves the path
 * alone. The path, gradient and dash effect belong to the component and are disposed when replaced
 * or when it is destroyed.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>A line through many points, with colours that may change every frame: lightning, an aim, a way on a map.</summary>
public sealed class Stroke : Component
{
    /// <summary>
    /// Shared by all strokes drawn on one thread, so each draw sets what it needs and takes shader
    /// and dashes off again.
    /// </summary>
    [ThreadStatic] private static SKPaint? _paint;

    private SKPath? _path;
    private SKPoint[] _points = [];
    private SKShader? _shade;
    private SKPathEffect? _dashes;
    /// <summary>
    /// The end points and colours from which the kept gradient was made.
    /// </summary>
    private (SKPoint, SKPoint, SKColor, SKColor) _shaded;
    private bool _changed;

    public float Width { get; set; } = 8;

    public SKColor StartColor { get; set; } = SKColors.White;

    public SKColor EndColor { get; set; } = SKColors.White;

    public SKColor Color { set => StartColor = EndColor = value; }

    /// <summary>Lengths of dash and gap; nothing for an unbroken line.</summary>
    public Vector2 Dash
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            _dashes?.Dispose();
            _dashes = value == Vector2.Zero ? null : SKPathEffect.CreateDash([value.X, value.Y], 0);
        }
    }

    /// <summary>How many points there are; new ones lie at the object.</summary>
    public int Count
    {
        get => _points.Length;
        set
        {
            Array.Resize(ref _points, value);
            _changed = true;
        }
    }

    /// <summary>A point in the object's units.</summary>
    public Vector2 this[int index]
    {
        get => new(_points[index].X, _points[index].Y);
        set
        {
            _points[index] = new SKPoint(value.X, value.Y);
            _changed = true;
        }
    }

    public void Set(params ReadOnlySpan<Vector2> all)
    {
        if (all.Length != _points.Length) Count = all.Length;
        for (var i = 0; i < all.Length; i++) this[i] = all[i];
    }

    protected override void Draw(Sheet sheet)
    {
        // Two points are the least that make a line; this also guarantees a path below and both
        // ends for the gradient.
        if (_points.Length < 2 || sheet.AlphaByte == 0) return;
        if (_changed)
        {
            using var builder = new SKPathBuilder();
            builder.AddPoly(_points, close: false);
            _path?.Dispose();
            _path = builder.Detach();
            _changed = false;
        }
        _paint ??= new SKPaint { IsAntialias = true, IsStroke = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        _paint.StrokeWidth = Width;
        _paint.Color = StartColor.WithAlpha((byte)(StartColor.Alpha * sheet.Alpha));
        if (StartColor != EndColor)
        {
            // The gradient carries the colours with their own alpha, so the paint adds only the
            // sheet's opacity.
            _paint.Color = SKColors.White.WithAlpha(sheet.AlphaByte);
            _paint.Shader = Shade();
        }
        _paint.PathEffect = _dashes;
        sheet.Canvas.DrawPath(_path!, _paint);
        (_paint.Shader, _paint.PathEffect) = (null, null);
    }

    protected override void Destroyed()
    {
        _path?.Dispose();
        _shade?.Dispose();
        _dashes?.Dispose();
    }

    private SKShader Shade()
    {
        var wanted = (_points[0], _points[^1], StartColor, EndColor);
        // Points between the ends don't matter here: lightning that flickers between fixed ends
        // keeps its gradient.
        if (_shade != null && _shaded == wanted) return _shade;
        _shade?.Dispose();
        _shaded = wanted;
        return _shade = SKShader.CreateLinearGradient(_points[0], _points[^1], [StartColor, EndColor], SKShaderTileMode.Clamp);
    }
}
