using SkiaSharp;

namespace Cowbell;

/// <summary>A rectangle with round corners, at most 28 % of its smaller side; as a share they may be rounder.</summary>
internal sealed class BoxShape : Shape
{
    /// <summary>One radius, or four from the upper left on clockwise.</summary>
    public Corners Radius { get; init; }

    /// <summary>A bare rectangle over the whole look.</summary>
    public bool IsFlat => Radius == default && Line == 0 && Opacity == 1 && Inset == default && (Left, Right, Top, Bottom) == default && Width == default && Height == default && When == default;

    protected override SKPath Outline(SKRect area, SKSize look)
    {
        var smaller = Math.Min(area.Width, area.Height);
        using var box = new SKRoundRect();
        box.SetRectRadii(area, [.. Radius.All.Select(corner => corner.Of(smaller)).Select(radius => new SKPoint(radius, radius))]);
        using var builder = new SKPathBuilder();
        builder.AddRoundRect(box);
        return builder.Detach();
    }
}

internal sealed class OvalShape : Shape
{
    /// <summary>The lower colour lies around, the upper one in the middle: a glow.</summary>
    public bool Glow { get; init; }

    protected override SKPath Outline(SKRect area, SKSize look)
    {
        using var builder = new SKPathBuilder();
        builder.AddOval(area);
        return builder.Detach();
    }

    private protected override void Apply(SKPaint paint, Fill fill, SKRect area, Tone tone)
    {
        base.Apply(paint, fill, area, tone);
        if (!Glow) return;
        var color = fill.Upper.In(tone);
        paint.Color = SKColors.White;
        paint.Shader = SKShader.CreateRadialGradient(new SKPoint(area.MidX, area.MidY), area.Width / 2,
            [Faded(color), (fill.Lower?.In(tone) ?? color).WithAlpha(0)], SKShaderTileMode.Clamp);
    }
}

/// <summary>The eight-pointed star that is everywhere in the village.</summary>
internal sealed class StarShape : Shape
{
    private const int Points = 8;

    /// <summary>How far the inner corners are out, as a share of the points.</summary>
    public float Depth { get; init; } = 0.765f;

    protected override SKPath Outline(SKRect area, SKSize look)
    {
        using var builder = new SKPathBuilder();
        for (var i = 0; i < Points * 2; i++)
        {
            var radius = i % 2 == 0 ? 1 : Depth;
            var (sin, cos) = MathF.SinCos(i * MathF.PI / Points);
            var point = new SKPoint(area.MidX + sin * radius * area.Width / 2, area.MidY - cos * radius * area.Height / 2);
            if (i == 0) builder.MoveTo(point);
            else builder.LineTo(point);
        }
        builder.Close();
        return builder.Detach();
    }
}

/// <summary>A title plate with lobed ends.</summary>
internal sealed class PlateShape : Shape
{
    // One corner from the upper edge to the tip, as shares of the end's width and of the height.
    private static readonly SKPoint[] _lobe =
        [new(0.08f, 0.15f), new(0.26f, 0.2f), new(0.48f, 0.2f), new(0.76f, 0.22f), new(0.88f, 0.4f), new(1, 0.5f)];

    protected override SKPath Outline(SKRect area, SKSize look)
    {
        var end = area.Height * 0.52f;
        using var builder = new SKPathBuilder();
        SKPoint At(SKPoint share, bool right, bool lower) => new(
            right ? area.Right - end + share.X * end : area.Left + end - share.X * end,
            lower ? area.Bottom - share.Y * area.Height : area.Top + share.Y * area.Height);

        void Out(bool right, bool lower)
        {
            for (var i = 0; i < 6; i += 3) builder.CubicTo(At(_lobe[i], right, lower), At(_lobe[i + 1], right, lower), At(_lobe[i + 2], right, lower));
        }

        void Back(bool right, bool lower)
        {
            builder.CubicTo(At(_lobe[4], right, lower), At(_lobe[3], right, lower), At(_lobe[2], right, lower));
            builder.CubicTo(At(_lobe[1], right, lower), At(_lobe[0], right, lower), At(default, right, lower));
        }

        builder.MoveTo(At(default, false, false));
        builder.LineTo(At(default, true, false));
        Out(right: true, lower: false);
        Back(right: true, lower: true);
        builder.LineTo(At(default, false, true));
        Out(right: false, lower: true);
        Back(right: false, lower: false);
        builder.Close();
        return builder.Detach();
    }
}

/// <summary>Any outline, written as in a drawing and stretched to its place.</summary>
internal sealed class PathShape : Shape
{
    public string D { get; init; } = "";

    protected override SKPath Outline(SKRect area, SKSize look)
    {
        var path = SKPath.ParseSvgPathData(D) ?? throw new FormatException($"'{D}' is no outline.");
        var own = path.TightBounds;
        var matrix = SKMatrix.CreateTranslation(-own.Left, -own.Top)
            .PostConcat(SKMatrix.CreateScale(own.Width > 0 ? area.Width / own.Width : 1, own.Height > 0 ? area.Height / own.Height : 1))
            .PostConcat(SKMatrix.CreateTranslation(area.Left, area.Top));
        path.Transform(matrix);
        return path;
    }
}

/// <summary>The corners of a box.</summary>
public readonly record struct Corners(Corner UpperLeft, Corner UpperRight, Corner LowerRight, Corner LowerLeft)
{
    internal Corner[] All => [UpperLeft, UpperRight, LowerRight, LowerLeft];
}

/// <summary>A radius in units, or as a share of the smaller side.</summary>
public readonly record struct Corner(float Units, float Share = 0)
{
    private const float Roundest = 0.28f;

    internal float Of(float smaller) => Share > 0 ? Share * smaller : Math.Min(Units, Roundest * smaller);
}
