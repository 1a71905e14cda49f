using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Gallery;

/// <summary>
/// Shows motions as strips of pictures: one motion of many animals, or all motions of one. A look at it tells in a minute
/// what no number does: fists before faces, a drum in the way.
/// </summary>
public sealed class MotionSheet(IReadOnlyList<(string Animal, string Motion)> strips) : IDisposable
{
    // Units of the animals' drawings.
    private const float Ground = 600, Width = 620, Foot = 84;

    private static readonly SKColor _paper = new(0xF3, 0xE4, 0xC8), _ink = new(0x4B, 0x2A, 0x4F), _mark = new(0xC2, 0x33, 0x3A);

    private readonly Dictionary<string, BodyAtlas> _atlases = [];
    private float _scale;

    /// <summary>Pictures for each motion.</summary>
    public int Pictures { get; init; } = 6;

    public bool FacesLeft { get; init; }

    /// <summary>What appears in their hands when they drink.</summary>
    public Sprite? Held { get; init; }

    /// <summary>Draws all strips as large as the space allows.</summary>
    public void Draw(SKCanvas canvas, int width, int height)
    {
        var columns = Enumerable.Range(1, 8).MaxBy(Scale);
        Fit(Scale(columns));
        using var pen = new SKPaint { IsAntialias = true };
        using var font = new SKFont(SKTypeface.Default, Math.Max(9, 44 * _scale));
        canvas.Clear(_paper);
        for (var i = 0; i < strips.Count; i++)
        {
            canvas.Save();
            canvas.Translate(i % columns * Pictures * Width * _scale, (i / columns * (Ground + Foot) + Ground) * _scale);
            DrawStrip(canvas, strips[i].Animal, strips[i].Motion, pen, font);
            canvas.Restore();
        }

        // With so many strips side by side.
        float Scale(int across) => Math.Min(width / (across * Pictures * Width), height / ((strips.Count + across - 1) / across * (Ground + Foot)));
    }

    public void Dispose()
    {
        Forget();
        Held?.Dispose();
    }

    private void Fit(float wanted)
    {
        if (_scale == wanted) return;
        _scale = wanted;
        Forget();
        foreach (var animal in strips.Select(strip => strip.Animal).Distinct())
            _atlases[animal] = BodyAtlas.Paint(Bestiary.Default[animal].Anatomy, _scale * 1.5f);
    }

    private void Forget()
    {
        foreach (var atlas in _atlases.Values) atlas.Dispose();
        _atlases.Clear();
    }

    private void DrawStrip(SKCanvas canvas, string animal, string motion, SKPaint pen, SKFont font)
    {
        var species = Bestiary.Default[animal];
        pen.Color = _ink.WithAlpha(60);
        canvas.DrawLine(4, 0, Pictures * Width * _scale - 4, 0, pen);
        var actor = new Actor(species, new Random(1)) { Atlas = _atlases[animal], Idles = false, FacesLeft = FacesLeft, Held = Held };
        for (var picture = 0; picture < Pictures; picture++)
        {
            var (time, marker) = Moment(species[motion], picture);
            actor.Home = actor.Away = new Spot(new Vector2((picture + 0.5f) * Width * _scale, 0), _scale);
            actor.Seek(motion, time);
            actor.Draw(canvas);
            pen.Color = marker == null ? _ink : _mark;
            canvas.DrawText(string.Create(CultureInfo.InvariantCulture, $"{marker} {time:0.00}"), actor.Home.Feet.X, font.Size + 1, SKTextAlign.Center, font, pen);
        }
        pen.Color = _ink;
        canvas.DrawText($"{animal} {motion}", 4, font.Size - Ground * _scale, SKTextAlign.Left, font, pen);
    }

    // Evenly through the motion, but at a marker where there is one: those are the strong poses.
    private (float Time, string? Marker) Moment(Motion motion, int picture)
    {
        var step = motion.Duration / Pictures;
        foreach (var marker in motion.Markers)
            if ((int)(marker.Time / step) == picture) return (marker.Time, marker.Name);
        return ((picture + 0.5f) * step, null);
    }
}
