using System.Runtime.InteropServices;
using SkiaSharp;

namespace Cowbell;

/// <summary>The pixels of a baked picture at one density, shared by all who show it at that size.</summary>
internal sealed class Raster : IDisposable
{
    private const int Cell = 64, Bands = 8, LargeArea = 1 << 20, WideArea = 1 << 16, LongestSide = 8000;

    private SKBitmap? _bitmap;
    private SKRectI[] _covered = [];

    public Raster(string address, IReadOnlyList<PictureEntry> entries, float density)
    {
        Address = address;
        Entries = entries;
        Density = density;
        var ink = InkOf(entries);
        // A clear margin gives turned and stretched pictures soft edges; what fills the window needs none.
        var margin = ink.Width * ink.Height * density * density > LargeArea ? 0 : 1;
        Pixels = new SKRectI(
            (int)MathF.Floor(ink.Left * density) - margin, (int)MathF.Floor(ink.Top * density) - margin,
            (int)MathF.Ceiling(ink.Right * density) + margin, (int)MathF.Ceiling(ink.Bottom * density) + margin);
    }

    public string Address { get; }

    public IReadOnlyList<PictureEntry> Entries { get; }

    /// <summary>Pixels in one unit of the drawing.</summary>
    public float Density { get; }

    /// <summary>The rectangle that it holds, in pixels from the drawing's zero.</summary>
    public SKRectI Pixels { get; }

    public int Users { get; set; }

    /// <summary>Null until <see cref="Show"/>.</summary>
    public SKImage? Image { get; private set; }

    /// <summary>Grounds and backdrops: drawing them is most of a frame's work.</summary>
    public bool Large => (long)Pixels.Width * Pixels.Height > LargeArea;

    /// <summary>Nothing shines through, so that whatever lies below need not be mixed in.</summary>
    public bool Opaque { get; private set; }

    /// <summary>The parts of it where anything is seen.</summary>
    public ReadOnlySpan<SKRectI> Covered => _covered;

    /// <summary>What was wrong with the picture's file.</summary>
    public string? Fault { get; private set; }

    /// <summary>The highest density at which a picture still fits into a graphics card.</summary>
    public static float Most(IReadOnlyList<PictureEntry> entries)
    {
        var ink = InkOf(entries);
        return LongestSide / Math.Max(ink.Width, ink.Height);
    }

    /// <summary>Makes the pixels; the slow part, on any thread.</summary>
    public void Paint(PictureIndex index)
    {
        var pictures = Entries.Select(entry => Read(index, entry)).ToList();
        // Not the platform's own order of colours: the graphics card takes this one as it is.
        var pixels = new SKBitmap(new SKImageInfo(Pixels.Width, Pixels.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        // Always the same cuts, however many cores there are: edge pixels depend a little on them.
        if (Large)
            Parallel.For(0, Bands, band => Paint(pixels, pictures, Pixels.Height * band / Bands, Pixels.Height * (band + 1) / Bands));
        else
            Paint(pixels, pictures, 0, Pixels.Height);
        pictures.ForEach(picture => picture.Dispose());
        _covered = Pixels.Width * Pixels.Height > WideArea ? FindCovered(pixels) : [new SKRectI(0, 0, Pixels.Width, Pixels.Height)];
        Opaque = Large && IsOpaque(pixels);
        pixels.SetImmutable();
        _bitmap = pixels;
    }

    /// <summary>Makes the pixels drawable; on the drawing thread.</summary>
    public void Show(GRContext? graphics)
    {
        var plain = SKImage.FromBitmap(_bitmap);
        Image = graphics is null ? plain : plain.ToTextureImage(graphics) ?? plain;
        if (Image != plain)
        {
            plain.Dispose();
            _bitmap!.Dispose();
            _bitmap = null;
        }
    }

    /// <summary>On the drawing thread.</summary>
    public void Dispose()
    {
        Image?.Dispose();
        _bitmap?.Dispose();
        (Image, _bitmap) = (null, null);
    }

    // Whatever is wrong with a picture, something is seen in its place.
    private SKPicture Read(PictureIndex index, PictureEntry entry)
    {
        if (entry.Length == 0) return Placeholder.Draw(entry.Frame);
        var found = "damaged data";
        try
        {
            if (index.Read(entry) is { } picture) return picture;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            found = error.Message;
        }
        Fault = $"Expected the picture '{entry.Address}' in {entry.Pack} from byte {entry.Start} on, found {found}; build src/Bake again.";
        return Placeholder.Draw(entry.Frame);
    }

    private static SKRect InkOf(IReadOnlyList<PictureEntry> entries)
    {
        var ink = entries[0].Ink;
        foreach (var entry in entries)
            ink.Union(entry.Ink);
        return ink;
    }

    private void Paint(SKBitmap pixels, List<SKPicture> pictures, int top, int bottom)
    {
        using var surface = SKSurface.Create(pixels.Info.WithSize(pixels.Width, bottom - top), pixels.GetAddress(0, top), pixels.RowBytes);
        var canvas = surface.Canvas;
        canvas.Clear();
        canvas.Translate(-Pixels.Left, -Pixels.Top - top);
        canvas.Scale(Density);
        foreach (var picture in pictures)
            canvas.DrawPicture(picture);
    }

    /// <summary>Rows of cells that hold anything: drawing clear pixels costs as much as drawing others.</summary>
    private static SKRectI[] FindCovered(SKBitmap pixels)
    {
        var found = new List<SKRectI>();
        var data = MemoryMarshal.Cast<byte, uint>(pixels.GetPixelSpan());
        for (var top = 0; top < pixels.Height; top += Cell)
        {
            var bottom = Math.Min(top + Cell, pixels.Height);
            SKRectI run = default;
            for (var left = 0; left < pixels.Width; left += Cell)
            {
                var right = Math.Min(left + Cell, pixels.Width);
                var any = false;
                for (var y = top; y < bottom && !any; y++)
                    any = data.Slice(y * pixels.Width + left, right - left).ContainsAnyExcept(0u);
                if (any)
                    run = run.IsEmpty ? new SKRectI(left, top, right, bottom) : new SKRectI(run.Left, top, right, bottom);
                else if (!run.IsEmpty)
                {
                    found.Add(run);
                    run = default;
                }
            }
            if (run.IsEmpty)
                continue;
            // A row like the one above makes it higher.
            if (found.Count > 0 && found[^1] is var last && last.Left == run.Left && last.Right == run.Right && last.Bottom == run.Top)
                found[^1] = new SKRectI(last.Left, last.Top, last.Right, run.Bottom);
            else
                found.Add(run);
        }
        return [.. found];
    }

    private static bool IsOpaque(SKBitmap pixels)
    {
        foreach (var pixel in MemoryMarshal.Cast<byte, uint>(pixels.GetPixelSpan()))
            if (pixel >> 24 != 255)
                return false;
        return true;
    }
}
