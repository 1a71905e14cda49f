using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>All parts of a character as pixels in one picture, so that a figure is drawn with one call.</summary>
public sealed class BodyAtlas : IDisposable
{
    // Linear sampling looks one pixel past an edge; what lies there must be clear.
    private const int Clear = 2;

    private BodyAtlas(SKImage image, SKRect[] sources, Vector2[] origins, float density)
    {
        Image = image;
        Sources = sources;
        Origins = origins;
        Density = density;
    }

    public SKImage Image { get; private set; }

    /// <summary>Pixels for each unit of the drawing.</summary>
    public float Density { get; }

    internal SKRect[] Sources { get; }

    /// <summary>Where the upper left corner of each source lies in the drawing.</summary>
    internal Vector2[] Origins { get; }

    /// <summary>Paints all parts. Takes some milliseconds and touches nothing else, so it may run on any thread.</summary>
    /// <param name="coat">Changes its colours.</param>
    public static BodyAtlas Paint(Anatomy anatomy, float density, SKColorFilter? coat = null)
    {
        var parts = anatomy.Parts.Select(part => (part.Bounds, part.Picture.Length == 0 ? null : SKPicture.Deserialize(part.Picture) ?? Placeholder.Draw(part.Bounds))).ToArray();
        try { return Paint(parts, density, coat); }
        finally { foreach (var (_, picture) in parts) picture?.Dispose(); }
    }

    /// <summary>The same for any pictures; each counts from its own zero, and null leaves its place clear.</summary>
    internal static BodyAtlas Paint(IReadOnlyList<(SKRect Bounds, SKPicture? Picture)> parts, float density, SKColorFilter? coat = null)
    {
        var areas = new SKRectI[parts.Count];
        for (var i = 0; i < parts.Count; i++)
        {
            var b = parts[i].Bounds;
            areas[i] = new SKRectI(
                (int)MathF.Floor(b.Left * density) - 1, (int)MathF.Floor(b.Top * density) - 1,
                (int)MathF.Ceiling(b.Right * density) + 1, (int)MathF.Ceiling(b.Bottom * density) + 1);
        }
        var places = Pack(areas, out var size);

        using var bitmap = new SKBitmap(new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear();
            using var colours = coat is null ? null : new SKPaint { ColorFilter = coat };
            if (colours != null) canvas.SaveLayer(colours);
            for (var i = 0; i < parts.Count; i++)
            {
                if (parts[i].Picture is not { } picture) continue;
                canvas.Save();
                canvas.Translate(places[i].X - areas[i].Left, places[i].Y - areas[i].Top);
                canvas.Scale(density);
                canvas.DrawPicture(picture);
                canvas.Restore();
            }
            if (colours != null) canvas.Restore();
        }
        bitmap.SetImmutable();
        return new BodyAtlas(
            SKImage.FromBitmap(bitmap),
            [.. areas.Select((a, i) => SKRect.Create(places[i].X, places[i].Y, a.Width, a.Height))],
            [.. areas.Select(a => new Vector2(a.Left, a.Top) / density)],
            density);
    }

    /// <summary>Takes it into the graphics card's memory; on the drawing thread, like disposing it.</summary>
    public void Upload(GRContext graphics)
    {
        var plain = Image;
        if (plain.ToTextureImage(graphics) is not { } texture || texture == plain) return;
        Image = texture;
        plain.Dispose();
    }

    public void Dispose() => Image.Dispose();

    /// <summary>Rows of parts, tallest first. The first pixel of all stays clear: figures draw it in place of what they don't show.</summary>
    private static SKPointI[] Pack(SKRectI[] areas, out SKSizeI size)
    {
        var width = Math.Max(areas.Max(a => a.Width) + 2 * Clear, (int)(1.1 * Math.Sqrt(areas.Sum(a => (double)a.Width * a.Height))));
        var places = new SKPointI[areas.Length];
        int x = Clear, y = Clear, row = 0;
        foreach (var i in Enumerable.Range(0, areas.Length).OrderByDescending(i => areas[i].Height))
        {
            if (x + areas[i].Width + Clear > width) (x, y, row) = (Clear, y + row + Clear, 0);
            places[i] = new SKPointI(x, y);
            x += areas[i].Width + Clear;
            row = Math.Max(row, areas[i].Height);
        }
        size = new SKSizeI(width, y + row + Clear);
        return places;
    }
}
