using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Gallery;

/// <summary>
/// Draws motions as rows of pictures: one motion of many animals, or all motions of one. It shows in a minute what no number does:
/// fists before faces, a drum in the way.
/// </summary>
public sealed class MotionSheet(float scale = 0.3f)
{
    private const float Ground = 600, Width = 620, Head = 64;

    private static readonly SKColor paper = new(0xF3, 0xE4, 0xC8), ink = new(0x4B, 0x2A, 0x4F), mark = new(0xC2, 0x33, 0x3A);

    /// <summary>Pictures for each motion.</summary>
    public int Pictures { get; init; } = 6;

    /// <summary>Rows side by side.</summary>
    public int Columns { get; init; } = 2;

    public bool FacesLeft { get; init; }

    public SKSizeI SizeOf(int strips) => new(
        (int)(Columns * Pictures * Width * scale),
        (int)(((strips + Columns - 1) / Columns) * (Ground + Head) * scale));

    /// <summary>Each strip is one figure's motion.</summary>
    public void Draw(SKCanvas canvas, IReadOnlyList<(Species Species, BodyAtlas Atlas, string Motion)> strips, string? skipName = null)
    {
        using var pen = new SKPaint { Color = ink, IsAntialias = true };
        using var font = new SKFont(SKTypeface.Default, Math.Max(9, 34 * scale));
        canvas.Clear(paper);
        for (var i = 0; i < strips.Count; i++)
        {
            var (species, atlas, motion) = strips[i];
            var left = i % Columns * Pictures * Width * scale;
            var ground = (i / Columns * (Ground + Head) + Ground) * scale;
            pen.Color = ink.WithAlpha(60);
            canvas.DrawLine(left + 4, ground, left + Pictures * Width * scale - 4, ground, pen);
            var actor = new Actor(species, new Random(1)) { Atlas = atlas, Idles = false, FacesLeft = FacesLeft };
            var times = Times(species[motion]);
            for (var picture = 0; picture < times.Length; picture++)
            {
                var (time, marker) = times[picture];
                actor.Home = actor.Away = new Spot(new Vector2(left + (picture + 0.5f) * Width * scale, ground), scale);
                actor.Seek(motion, time);
                actor.Draw(canvas);
                pen.Color = marker == null ? ink : mark;
                canvas.DrawText(string.Create(CultureInfo.InvariantCulture, $"{marker} {time:0.00}"), actor.Home.Feet.X, ground + 40 * scale, SKTextAlign.Center, font, pen);
            }
            pen.Color = ink;
            canvas.DrawText(species.Name == skipName ? motion : $"{species.Name} {motion}", left + 4, ground - Ground * scale + font.Size, SKTextAlign.Left, font, pen);
        }
    }

    /// <summary>Evenly through the motion, but at a marker where one is near: those are the strong poses.</summary>
    private (float Time, string? Marker)[] Times(Motion motion)
    {
        var step = motion.Duration / Pictures;
        return [.. Enumerable.Range(0, Pictures).Select(i =>
        {
            var time = (i + 0.5f) * step;
            foreach (var near in motion.Markers)
                if (Math.Abs(near.Time - time) <= step / 2) return (near.Time, near.Name);
            return (time, (string?)null);
        })];
    }
}
