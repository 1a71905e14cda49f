using SkiaSharp;

namespace Cowbell.Bake;

/// <summary>Makes the program's icon in the sizes that systems ask for: the build gives it to the program's file, the game to its window.</summary>
sealed class ProgramIcon : Step
{
    private static readonly int[] _sizes = [16, 24, 32, 48, 64, 128, 256];

    public override string Name => "program";

    public override IReadOnlyList<string> Recipe => ["ProgramIcon.cs", "Drawing.cs", "GroupPicture.cs"];

    public override IEnumerable<Job> Jobs(string content) =>
        from file in Directory.EnumerateFiles(Path.Combine(content, "story"), "icon.svg")
        select new Job("icon", ["story/icon.svg"], product => product.Save("icon.ico", Make(Drawing.Open(file))));

    // The list of its pictures, and then the pictures: what Windows calls an icon.
    private static byte[] Make(Drawing drawing)
    {
        using var whole = drawing.TakeAll(drawing.Frame) ?? throw new ContentException(1, 1, "a drawing", "nothing that is seen");
        var pictures = _sizes.Select(size => Draw(whole.Picture, drawing.Frame, size)).ToList();
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        foreach (var part in (short[])[0, 1, (short)_sizes.Length]) writer.Write(part);
        var start = 6 + 16 * _sizes.Length;
        foreach (var (size, picture) in _sizes.Zip(pictures))
        {
            // 256 is written as 0. No palette, one layer of 32 bits.
            foreach (var part in (byte[])[(byte)size, (byte)size, 0, 0, 1, 0, 32, 0]) writer.Write(part);
            writer.Write(picture.Length);
            writer.Write(start);
            start += picture.Length;
        }
        foreach (var picture in pictures) writer.Write(picture);
        return file.ToArray();
    }

    private static byte[] Draw(SKPicture picture, SKRect frame, int size)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888));
        using var canvas = new SKCanvas(bitmap);
        canvas.Scale(size / frame.Width, size / frame.Height);
        canvas.Translate(-frame.Left, -frame.Top);
        canvas.DrawPicture(picture);
        canvas.Flush();
        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }
}
