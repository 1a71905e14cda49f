using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Lightning: a jagged line that grows from one place to another, takes a new shape again and again while it stands there,
/// and thins away. Its object goes with it.
/// </summary>
public sealed class Bolt(BoltStyle style, Vector2 from, Vector2 to) : Component
{
    private const int Segments = 12, Twigs = 2, TwigParts = 3;
    private const double Flicker = 0.05;

    // From the outline to the core: how wide each is drawn, as a share of the whole.
    private static readonly (float Width, SKColor Color)[] _strokes = [(1, new(0xFF2A1B2E)), (0.62f, new(0xFFF7B538)), (0.3f, SKColors.White)];
    [ThreadStatic] private static SKPaint? _paint;
    [ThreadStatic] private static Ribbon? _ribbon;

    private readonly float[] _offsets = new float[Segments + 1];
    private readonly Vector2[] _twigs = new Vector2[Twigs * (TwigParts + 1)];
    private readonly Vector2 _way = to - from;
    private double _time, _nextShape;

    // Displacements lie across its way; along the ground they are seen from the side, and so half as high.
    private Vector2 Across => _way == default ? default : Vector2.Normalize(new Vector2(-_way.Y, _way.X)) * new Vector2(1, style.Flat);

    protected override void Created() => Reshape();

    protected override void Update()
    {
        _time += Stage.GameTime.Step;
        if (_time >= style.Grow + style.Hold + style.Fade)
        {
            Object.Destroy();
            return;
        }
        if (_time < _nextShape || Stage.IsBetween) return;
        _nextShape = _time + Flicker;
        Reshape();
    }

    protected override void Draw(Sheet sheet)
    {
        var head = style.Grow > 0 ? Math.Clamp((float)(_time / style.Grow), 0, 1) : 1;
        var left = style.Fade > 0 ? Math.Clamp((float)((style.Grow + style.Hold + style.Fade - _time) / style.Fade), 0, 1) : 1;
        var start = Math.Max(0, head - style.Tail);
        if (head <= start) return;
        Span<Vector2> line = stackalloc Vector2[Segments + 1];
        line = line[..Trace(line, start, head)];
        var ribbon = _ribbon ??= new Ribbon(_strokes.Length * (Segments + 1 + _twigs.Length));
        ribbon.Clear();
        foreach (var (width, color) in _strokes)
        {
            var (wide, shown, soft) = (style.Width * width * left, color.WithAlpha(sheet.AlphaByte), 1 / sheet.Density);
            // Twigs only when all of it is there: before, nobody could tell where it goes.
            for (var twig = 0; start <= 0 && head >= 1 && twig < Twigs; twig++) ribbon.Add(_twigs.AsSpan(twig * (TwigParts + 1), TwigParts + 1), wide, shown, soft);
            ribbon.Add(line, wide, shown, soft);
        }
        ribbon.Draw(sheet.Canvas, _paint ??= new SKPaint());
    }

    // As much of it as is seen.
    private int Trace(Span<Vector2> line, float start, float end)
    {
        var count = 0;
        line[count++] = PointAt(start);
        for (var i = 1; i < Segments; i++)
            if (i / (float)Segments is var share && share > start && share < end) line[count++] = PointAt(share);
        line[count++] = PointAt(end);
        return count;
    }

    private Vector2 PointAt(float share)
    {
        var i = Math.Min((int)(share * Segments), Segments - 1);
        var offset = _offsets[i] + (share * Segments - i) * (_offsets[i + 1] - _offsets[i]);
        return from + _way * share + Across * offset;
    }

    // Its points lie on both sides in turn, widest in the middle.
    private void Reshape()
    {
        var dice = Stage.Dice;
        var side = dice.Next(2) * 2 - 1;
        for (var i = 0; i <= Segments; i++, side = -side)
            _offsets[i] = side * style.Jaggedness * (0.35f + 0.65f * dice.NextSingle()) * MathF.Sqrt(Math.Max(0, MathF.Sin(MathF.PI * i / Segments)));
        for (var twig = 0; twig < Twigs; twig++)
        {
            var root = PointAt(0.25f + 0.6f * dice.NextSingle());
            var angle = (25 + 25 * dice.NextSingle()) * (dice.Next(2) * 2 - 1) * MathF.PI / 180;
            var way = _way == default ? default : Vector2.Transform(Vector2.Normalize(_way), Matrix3x2.CreateRotation(angle)) * style.Jaggedness * (2 + 1.4f * dice.NextSingle());
            for (var part = 0; part <= TwigParts; part++)
                _twigs[twig * (TwigParts + 1) + part] = root + way * part / TwigParts
                    + (part is 0 or TwigParts ? default : Across * style.Jaggedness * 0.5f * (2 * dice.NextSingle() - 1));
        }
    }
}

/// <summary>How lightning looks. Lengths are units, times are seconds.</summary>
public sealed record BoltStyle
{
    public float Width { get; init; } = 26;

    /// <summary>How far it leaves the straight way.</summary>
    public float Jaggedness { get; init; } = 40;

    /// <summary>How much of it is seen behind its head: 1 for all of it.</summary>
    public float Tail { get; init; } = 1;

    /// <summary>Height as a share of the usual, for what creeps along the ground.</summary>
    public float Flat { get; init; } = 1;

    /// <summary>Time until it has arrived.</summary>
    public float Grow { get; init; }

    public float Hold { get; init; } = 0.12f;

    public float Fade { get; init; } = 0.1f;
}
