using System.Numerics;
using SkiaSharp;

namespace Cowbell.Bake;

/// <summary>Finds the convex line round all that a picture shows; with it a body lies on the ground instead of sinking in.</summary>
static class Outline
{
    public static Vector2[] Of(GroupPicture part)
    {
        var ink = SKRectI.Ceiling(part.Ink);
        using var pixels = new SKBitmap(new SKImageInfo(ink.Width, ink.Height, SKColorType.Alpha8, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(pixels))
        {
            canvas.Clear();
            canvas.Translate(-ink.Left, -ink.Top);
            canvas.DrawPicture(part.Picture);
        }
        var edge = new List<Vector2>();
        for (var y = 0; y < ink.Height; y++)
        {
            var row = pixels.GetPixelSpan().Slice(y * pixels.RowBytes, ink.Width);
            var first = row.IndexOfAnyExcept((byte)0);
            if (first < 0) continue;
            foreach (var x in (int[])[first, row.LastIndexOfAnyExcept((byte)0) + 1])
            {
                edge.Add(new(ink.Left + x, ink.Top + y));
                edge.Add(new(ink.Left + x, ink.Top + y + 1));
            }
        }
        return Hull(edge);
    }

    // Once along the upper side, once back along the lower one, leaving out every corner that turns inwards.
    private static Vector2[] Hull(List<Vector2> points)
    {
        points.Sort((a, b) => a.X != b.X ? a.X.CompareTo(b.X) : a.Y.CompareTo(b.Y));
        var hull = new List<Vector2>();
        for (var way = 0; way < 2; way++, points.Reverse())
        {
            var start = hull.Count;
            foreach (var point in points)
            {
                while (hull.Count >= start + 2 && Turn(hull[^2], hull[^1], point) <= 0.5f) hull.RemoveAt(hull.Count - 1);
                hull.Add(point);
            }
            hull.RemoveAt(hull.Count - 1);
        }
        return [.. hull];
    }

    private static float Turn(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
}
