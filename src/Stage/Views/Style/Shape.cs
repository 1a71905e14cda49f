using SkiaSharp;

namespace Cowbell;

/// <summary>
/// A part of a look, placed by edges like an element: without any it fills the whole, with one on an axis it has its own size there.
/// </summary>
public abstract class Shape
{
    public float? Left { get; init; }

    public float? Right { get; init; }

    public float? Top { get; init; }

    public float? Bottom { get; init; }

    public Extent Width { get; init; }

    public Extent Height { get; init; }

    /// <summary>Makes the room smaller in which it is placed.</summary>
    public Edges Inset { get; init; }

    /// <summary>The edges tell where its middle lies, not its border.</summary>
    public bool Centered { get; init; }

    public Fill? Fill { get; init; }

    /// <summary>Width of the outline, half of it outside.</summary>
    public float Line { get; init; }

    public Hue Stroke { get; init; } = new(TextColors.Plum);

    public float Opacity { get; init; } = 1;

    /// <summary>Cuts off what sticks out of its room.</summary>
    public bool Cut { get; init; }

    public LookCondition When { get; init; }

    /// <summary>Left out where the look is narrower than this.</summary>
    public float From { get; init; }

    /// <summary>How far it may stick out of the look; the picture is made that much larger.</summary>
    internal float Reach => Line / 2 + Math.Max(
        Math.Max(Out(Left, Inset.Left), Out(Right, Inset.Right)), Math.Max(Out(Top, Inset.Top), Out(Bottom, Inset.Bottom)));

    internal void Draw(SKCanvas canvas, SKSize look, Tone tone)
    {
        var area = Area(look);
        if (area.Width <= 0 || area.Height <= 0) return;
        using var path = Outline(area, look);
        var clean = canvas.Save();
        if (Cut) canvas.ClipRect(Room(look), antialias: true);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round };
        if (Fill is { } fill)
        {
            Apply(paint, fill, area, tone);
            canvas.DrawPath(path, paint);
            paint.Shader = null;
        }
        if (Line > 0)
        {
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = Line;
            paint.Color = Faded(Stroke.In(tone));
            canvas.DrawPath(path, paint);
        }
        canvas.RestoreToCount(clean);
    }

    protected abstract SKPath Outline(SKRect area, SKSize look);

    protected SKColor Faded(SKColor color) => color.WithAlpha((byte)Math.Round(color.Alpha * Opacity));

    private protected virtual void Apply(SKPaint paint, Fill fill, SKRect area, Tone tone)
    {
        paint.Color = Faded(fill.Upper.In(tone));
        if (fill.Lower is not { } lower) return;
        paint.Color = SKColors.White;
        paint.Shader = SKShader.CreateLinearGradient(new SKPoint(0, area.Top), new SKPoint(0, area.Bottom),
            [Faded(fill.Upper.In(tone)), Faded(lower.In(tone))], SKShaderTileMode.Clamp);
    }

    private SKRect Area(SKSize look)
    {
        var room = Room(look);
        var smaller = Math.Min(room.Width, room.Height);
        var (left, right) = Span(room.Width, Left, Right, Width.Of(smaller));
        var (top, bottom) = Span(room.Height, Top, Bottom, Height.Of(smaller));
        return new SKRect(room.Left + left, room.Top + top, room.Left + right, room.Top + bottom);
    }

    private static float Out(float? edge, float inset) => Math.Max(0, -(edge ?? 0) - inset);

    private SKRect Room(SKSize look) => new(Inset.Left, Inset.Top, look.Width - Inset.Right, look.Height - Inset.Bottom);

    private (float, float) Span(float room, float? near, float? far, float? size) => (near, far, size) switch
    {
        ({ } a, null, { } s) when Centered => (a - s / 2, a + s / 2),
        (null, { } b, { } s) when Centered => (room - b - s / 2, room - b + s / 2),
        ({ } a, { } b, _) => (a, room - b),
        (_, _, null) => (near ?? 0, room - (far ?? 0)),
        ({ } a, null, { } s) => (a, a + s),
        (null, { } b, { } s) => (room - b - s, room - b),
        (null, null, { } s) => ((room - s) / 2, (room + s) / 2),
    };
}

/// <summary>A size within a look: units, or a share of its room's smaller side.</summary>
public readonly record struct Extent(float? Units, float? Share = null)
{
    internal float? Of(float smaller) => Units ?? Share * smaller;
}
