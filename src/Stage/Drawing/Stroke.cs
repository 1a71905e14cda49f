using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>A line through many points, with colours that may change every frame: lightning, an aim, a way on a map.</summary>
public sealed class Stroke : Component
{
    [ThreadStatic] private static SKPaint? paint;

    private SKPath? path;
    private SKPoint[] points = [];
    private SKShader? shade;
    private SKPathEffect? dashes;
    private (SKPoint, SKPoint, SKColor, SKColor) shaded;
    private bool changed;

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
            dashes?.Dispose();
            dashes = value == Vector2.Zero ? null : SKPathEffect.CreateDash([value.X, value.Y], 0);
        }
    }

    /// <summary>How many points there are; new ones lie at the object.</summary>
    public int Count
    {
        get => points.Length;
        set
        {
            Array.Resize(ref points, value);
            changed = true;
        }
    }

    /// <summary>A point in the object's units.</summary>
    public Vector2 this[int index]
    {
        get => new(points[index].X, points[index].Y);
        set
        {
            points[index] = new SKPoint(value.X, value.Y);
            changed = true;
        }
    }

    public void Set(params ReadOnlySpan<Vector2> all)
    {
        if (all.Length != points.Length) Count = all.Length;
        for (var i = 0; i < all.Length; i++) this[i] = all[i];
    }

    protected override void Draw(Sheet sheet)
    {
        if (points.Length < 2 || sheet.AlphaByte == 0) return;
        if (changed)
        {
            using var builder = new SKPathBuilder();
            builder.AddPoly(points, close: false);
            path?.Dispose();
            path = builder.Detach();
            changed = false;
        }
        paint ??= new SKPaint { IsAntialias = true, IsStroke = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        paint.StrokeWidth = Width;
        paint.Color = StartColor.WithAlpha((byte)(StartColor.Alpha * sheet.Alpha));
        if (StartColor != EndColor)
        {
            paint.Color = SKColors.White.WithAlpha(sheet.AlphaByte);
            paint.Shader = Shade();
        }
        paint.PathEffect = dashes;
        sheet.Canvas.DrawPath(path, paint);
        (paint.Shader, paint.PathEffect) = (null, null);
    }

    protected override void Destroyed()
    {
        path?.Dispose();
        shade?.Dispose();
        dashes?.Dispose();
    }

    private SKShader Shade()
    {
        var wanted = (points[0], points[^1], StartColor, EndColor);
        if (shade != null && shaded == wanted) return shade;
        shade?.Dispose();
        shaded = wanted;
        return shade = SKShader.CreateLinearGradient(points[0], points[^1], [StartColor, EndColor], SKShaderTileMode.Clamp);
    }
}
