using System.Globalization;
using SkiaSharp;

namespace Cowbell;

/// <summary>A line of the picture index: where a baked picture lies and how large it is, known without reading the picture.</summary>
/// <param name="Address">The name by which the game asks for it.</param>
/// <param name="Frame">The rectangle that counts as its size, in the units of its drawing.</param>
/// <param name="Ink">The rectangle in which anything is seen; it may reach out of the frame.</param>
/// <param name="Origin">The point around which it turns and grows.</param>
/// <param name="Pack">The file that holds it, from <paramref name="Start"/> on.</param>
public sealed record PictureEntry(string Address, SKRect Frame, SKRect Ink, SKPoint Origin, string Pack, int Start, int Length)
{
    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"{Address}\t{Frame.Left} {Frame.Top} {Frame.Width} {Frame.Height}\t{Ink.Left} {Ink.Top} {Ink.Width} {Ink.Height}\t{Origin.X} {Origin.Y}\t{Pack}\t{Start} {Length}");

    public static PictureEntry Parse(string line)
    {
        var parts = line.Split('\t');
        Span<float> numbers = stackalloc float[10];
        var next = 0;
        foreach (var part in parts.AsSpan(1, 3))
            foreach (var range in part.AsSpan().Split(' '))
                numbers[next++] = float.Parse(part.AsSpan()[range], CultureInfo.InvariantCulture);
        var space = parts[5].IndexOf(' ', StringComparison.Ordinal);
        return new PictureEntry(parts[0],
            SKRect.Create(numbers[0], numbers[1], numbers[2], numbers[3]), SKRect.Create(numbers[4], numbers[5], numbers[6], numbers[7]), new SKPoint(numbers[8], numbers[9]),
            parts[4], int.Parse(parts[5].AsSpan(0, space), CultureInfo.InvariantCulture), int.Parse(parts[5].AsSpan(space + 1), CultureInfo.InvariantCulture));
    }
}
