using System.Buffers.Binary;
using Raylib_cs;
using SkiaSharp;

namespace Cowbell;

/// <summary>Gives the window the program's icon, for its title bar and for the list of windows.</summary>
internal static unsafe class WindowIcon
{
    /// <summary>Larger ones nobody shows beside a window.</summary>
    private const int Largest = 64;

    public static void Show()
    {
        // A Mac has icons of programs only.
        if (OperatingSystem.IsMacOS() || Path.Combine(ContentFolder.Baked, "program", "icon.ico") is var file && !File.Exists(file)) return;
        var pictures = Read(File.ReadAllBytes(file));
        var images = pictures.Select(static picture => new Raylib_cs.Image
        {
            Data = (void*)picture.GetPixels(), Width = picture.Width, Height = picture.Height, Mipmaps = 1, Format = PixelFormat.UncompressedR8G8B8A8,
        }).ToArray();
        // The window library takes copies.
        fixed (Raylib_cs.Image* first = images) Raylib.SetWindowIcons(first, images.Length);
        foreach (var picture in pictures) picture.Dispose();
    }

    private static List<SKBitmap> Read(ReadOnlySpan<byte> icon)
    {
        var pictures = new List<SKBitmap>();
        for (var i = 0; i < BinaryPrimitives.ReadInt16LittleEndian(icon[4..]); i++)
        {
            // Its width comes first, 0 for 256; length and place of the picture last.
            var entry = icon.Slice(6 + 16 * i, 16);
            if (entry[0] is 0 or > Largest) continue;
            var (length, start) = (BinaryPrimitives.ReadInt32LittleEndian(entry[8..]), BinaryPrimitives.ReadInt32LittleEndian(entry[12..]));
            pictures.Add(SKBitmap.Decode(icon.Slice(start, length), new SKImageInfo(entry[0], entry[0], SKColorType.Rgba8888, SKAlphaType.Unpremul)));
        }
        return pictures;
    }
}
