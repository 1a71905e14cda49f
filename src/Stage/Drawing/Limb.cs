using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Something that reaches out along a curve and comes back: a tail that lashes, a bill that grows. It is a picture whose left end hangs
/// on its owner and whose right end is the tip; it slides out of him as far as it is long, and stretches beyond that.
/// </summary>
public sealed class Limb(string art) : Component
{
    private const int Parts = 24;

    private readonly SKPoint[] _edges = new SKPoint[2 * (Parts + 1)];
    private readonly Vector2[] _spine = new Vector2[Parts + 1];
    private Picture? _picture;

    /// <summary>Where it hangs, and where it wants to get; in the units of its object, like all places here.</summary>
    public Vector2 From { get; set; }

    /// <inheritdoc cref="From"/>
    public Vector2 To { get; set; }

    /// <summary>The points by which it leaves and arrives: what makes it a curve.</summary>
    public (Vector2 Leaving, Vector2 Arriving) Bend { get; set; }

    /// <summary>How much of its way it has gone.</summary>
    public float Reach { get; set; }

    /// <summary>How many times its own size it is as thick.</summary>
    public float Size { get; set; } = 1;

    /// <summary>Where its tip is.</summary>
    public Vector2 Tip => PointAt(Reach);

    protected override void Created()
    {
        _picture = Pictures.Instance.Get(art);
        _picture.Prepare(Size);
    }

    protected override void Draw(Sheet sheet)
    {
        if (_picture is null || Reach <= 0) return;
        var length = 0f;
        for (var i = 0; i <= Parts; i++)
        {
            _spine[i] = PointAt(Reach * i / Parts);
            if (i > 0) length += Vector2.Distance(_spine[i - 1], _spine[i]);
        }
        var half = _picture.Size.Height * Size / 2;
        for (var i = 0; i <= Parts; i++)
        {
            var way = _spine[Math.Min(i + 1, Parts)] - _spine[Math.Max(i - 1, 0)];
            var across = way == default ? default : Vector2.Normalize(new Vector2(-way.Y, way.X)) * half;
            // The same side is up for whoever looks to the left.
            if (To.X < From.X) across = -across;
            _edges[2 * i] = new SKPoint(_spine[i].X - across.X, _spine[i].Y - across.Y);
            _edges[2 * i + 1] = new SKPoint(_spine[i].X + across.X, _spine[i].Y + across.Y);
        }
        _picture.DrawBent(sheet, _edges, from: Math.Max(0, 1 - length / (_picture.Size.Width * Size)));
    }

    protected override void Destroyed() => _picture?.Dispose();

    private Vector2 PointAt(float u)
    {
        var v = 1 - u;
        return v * v * v * From + 3 * v * v * u * Bend.Leaving + 3 * v * u * u * Bend.Arriving + u * u * u * To;
    }
}
