/*
 * Scales each added picture to one cell size, writes a word on it, and keeps the result until Save
 * draws all of them into one grid. Save empties the strip, so the same instance can begin the next
 * file. Dispose frees what was added but not saved.
 */
using SkiaSharp;

namespace Cowbell.Workshop;

/// <summary>Pictures side by side in one file, each with a word on it.</summary>
internal sealed class Strip(SKSizeI size, int columns) : IDisposable
{
    private static readonly SKSamplingOptions _smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    private readonly List<SKImage> _pictures = [];

    public int Count => _pictures.Count;

    /// <param name="part">What is kept of the picture.</param>
    public void Add(SKImage picture, SKRect part, string word)
    {
        using var surface = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
        using var font = new SKFont(SKTypeface.Default, 18);
        using var ink = new SKPaint { Color = SKColors.White, IsAntialias = true };
        surface.Canvas.DrawImage(picture, part, SKRect.Create(size.Width, size.Height), _smooth);
        surface.Canvas.DrawText(word, 8, 22, SKTextAlign.Left, font, ink);
        _pictures.Add(surface.Snapshot());
    }

    /// <summary>Writes them as a PNG and begins anew.</summary>
    public void Save(string file)
    {
        // Rounded up, so that a last row that isn't full has its place: 7 pictures in 3 columns
        // make (7 + 2) / 3 = 3 rows.
        var rows = (_pictures.Count + columns - 1) / columns;
        using var surface = SKSurface.Create(new SKImageInfo(size.Width * columns, size.Height * rows));
        for (var i = 0; i < _pictures.Count; i++) surface.Canvas.DrawImage(_pictures[i], i % columns * size.Width, i / columns * size.Height, _smooth);
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 90);
        using var stream = File.Create(file);
        data.SaveTo(stream);
        Console.WriteLine(file);
        // Frees the cells and empties the list, which is why the strip can be used again.
        Dispose();
    }

    public void Dispose()
    {
        foreach (var picture in _pictures) picture.Dispose();
        _pictures.Clear();
    }
}
