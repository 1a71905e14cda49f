using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Broken lines with sharp corners and smooth edges, as triangles: what changes its shape all the time would cost several times as much as a path.
/// </summary>
internal sealed class Ribbon(int points)
{
    // Across a line lie its clear edge, both sides of its colour, and its other clear edge.
    private const int Across = 4, Corners = (Across - 1) * 6;

    /// <summary>A corner reaches out so many times as far as the line is wide, at most.</summary>
    private const float Sharpest = 3;

    private readonly SKPoint[] _places = new SKPoint[points * Across];
    private readonly SKColor[] _colors = new SKColor[points * Across];
    private readonly ushort[] _corners = new ushort[points * Corners];
    private int _points, _links;
    private Vector2 _least, _most;

    /// <summary>Begins anew.</summary>
    public void Clear()
    {
        Array.Clear(_corners);
        (_points, _links, _least, _most) = (0, 0, new(float.MaxValue), new(float.MinValue));
    }

    /// <summary>A line above those that are there.</summary>
    /// <param name="soft">How far its edges fade: a pixel, in the units of its points.</param>
    public void Add(ReadOnlySpan<Vector2> line, float width, SKColor color, float soft)
    {
        var clear = color.WithAlpha(0);
        for (var i = 0; i < line.Length; i++, _points++)
        {
            var side = Side(line, i);
            var (near, far) = (side * Math.Max(0, width - soft) / 2, side * (width + soft) / 2);
            Put(0, line[i] - far, clear);
            Put(1, line[i] - near, color);
            Put(2, line[i] + near, color);
            Put(3, line[i] + far, clear);
            if (i > 0) Link();
        }
    }

    public void Draw(Paper paper, SKPaint paint)
    {
        if (_links > 0) paper.DrawTriangles(_places, _colors, _corners, new SKRect(_least.X, _least.Y, _most.X, _most.Y), paint);
    }

    // Where a line turns, its edges meet on the middle of the corner.
    private static Vector2 Side(ReadOnlySpan<Vector2> line, int i)
    {
        var come = i > 0 ? Turned(line[i] - line[i - 1]) : Turned(line[1] - line[0]);
        var go = i < line.Length - 1 ? Turned(line[i + 1] - line[i]) : come;
        var middle = come + go;
        var length = middle.LengthSquared() / 2;
        return length < 2 / (Sharpest * Sharpest) ? Vector2.Normalize(middle + come * 0.001f) * Sharpest : middle / length;
    }

    private static Vector2 Turned(Vector2 way) => way == default ? Vector2.UnitX : Vector2.Normalize(new Vector2(-way.Y, way.X));

    private void Put(int across, Vector2 place, SKColor color)
    {
        (_least, _most) = (Vector2.Min(_least, place), Vector2.Max(_most, place));
        _places[_points * Across + across] = new SKPoint(place.X, place.Y);
        _colors[_points * Across + across] = color;
    }

    private void Link()
    {
        var corner = _links++ * Corners;
        for (var across = 0; across < Across - 1; across++)
        {
            var here = _points * Across + across;
            foreach (var place in (ReadOnlySpan<int>)[here - Across, here - Across + 1, here, here, here - Across + 1, here + 1]) _corners[corner++] = (ushort)place;
        }
    }
}
