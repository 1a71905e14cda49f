using System.IO.Compression;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Cowbell.Bake;

/// <summary>What groups of a drawing look like, in the coordinates of their file.</summary>
/// <param name="Ink">The rectangle in which anything is seen, in whole units.</param>
/// <param name="Origin">Where the group's own zero lies; it turns and grows around it.</param>
sealed record GroupPicture(SKPicture Picture, SKRect Ink, SKPoint Origin) : IDisposable
{
    public void Dispose() => Picture.Dispose();

    /// <summary>The picture as the game stores it.</summary>
    public byte[] Pack()
    {
        using var data = Picture.Serialize();
        using var packed = new MemoryStream();
        using (var deflate = new DeflateStream(packed, CompressionLevel.Optimal))
            deflate.Write(data.AsSpan());
        return packed.ToArray();
    }

    /// <summary>Looks where a picture leaves traces: shapes reach further than what their clips let through.</summary>
    public static SKRect FindInk(SKPicture picture, SKRect extent)
    {
        if (extent.Width < 1 || extent.Height < 1)
            return SKRect.Empty;
        // A small copy tells roughly, then a strip along each edge tells exactly.
        var scale = Math.Min(1, 400 / Math.Max(extent.Width, extent.Height));
        var ink = Trace(picture, extent, scale);
        if (scale == 1 || ink.IsEmpty)
            return ink;
        var strip = 2 / scale;
        return new SKRect(
            Trace(picture, new SKRect(ink.Left, ink.Top, ink.Left + strip, ink.Bottom), 1) is { IsEmpty: false } left ? left.Left : ink.Left,
            Trace(picture, new SKRect(ink.Left, ink.Top, ink.Right, ink.Top + strip), 1) is { IsEmpty: false } top ? top.Top : ink.Top,
            Trace(picture, new SKRect(ink.Right - strip, ink.Top, ink.Right, ink.Bottom), 1) is { IsEmpty: false } right ? right.Right : ink.Right,
            Trace(picture, new SKRect(ink.Left, ink.Bottom - strip, ink.Right, ink.Bottom), 1) is { IsEmpty: false } bottom ? bottom.Bottom : ink.Bottom);
    }

    private static SKRect Trace(SKPicture picture, SKRect area, float scale)
    {
        area = new SKRect(MathF.Floor(area.Left), MathF.Floor(area.Top), MathF.Ceiling(area.Right), MathF.Ceiling(area.Bottom));
        using var copy = new SKBitmap(new SKImageInfo((int)MathF.Ceiling(area.Width * scale), (int)MathF.Ceiling(area.Height * scale), SKColorType.Rgba8888));
        using var canvas = new SKCanvas(copy);
        canvas.Scale(scale);
        canvas.Translate(-area.Left, -area.Top);
        canvas.DrawPicture(picture);
        canvas.Flush();

        var pixels = MemoryMarshal.Cast<byte, uint>(copy.GetPixelSpan());
        int left = copy.Width, right = -1, top = -1, bottom = -1;
        for (var y = 0; y < copy.Height; y++)
        {
            var row = pixels.Slice(y * copy.Width, copy.Width);
            var first = row.IndexOfAnyExcept(0u);
            if (first < 0)
                continue;
            (left, right) = (Math.Min(left, first), Math.Max(right, row.LastIndexOfAnyExcept(0u)));
            (top, bottom) = (top < 0 ? y : top, y);
        }
        return right < 0 ? SKRect.Empty : new SKRect(
            MathF.Floor(area.Left + left / scale), MathF.Floor(area.Top + top / scale),
            MathF.Ceiling(area.Left + (right + 1) / scale), MathF.Ceiling(area.Top + (bottom + 1) / scale));
    }
}
