using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Cowbell.Bake;

/// <summary>
/// Turns every drawing into pictures, each with an address:
/// `cards/Dog-1` is a whole drawing, `places/village-yard/sky` one group of a drawing, `characters/Dog/head` a portrait.
/// Groups of screens are what views ask for most, so `screens/` is left out: `win/stars`.
/// </summary>
sealed partial class Drawings : Step
{
    public override string Name => "pictures";

    public override IReadOnlyList<string> Recipe => ["Drawings.cs", "Drawing.cs", "GroupPicture.cs", "PictureEntry.cs"];

    public override IEnumerable<Job> Jobs(string content)
    {
        foreach (var folder in (string[])["cards", "icons", "places", "screens", "story"])
            foreach (var file in Directory.EnumerateFiles(Path.Combine(content, folder), "*.svg"))
            {
                var name = $"{folder}/{Path.GetFileNameWithoutExtension(file)}";
                yield return new Job(name, [$"{name}.svg"], product => Pack(product, name, folder == "cards" ? Whole(file, name) : Groups(file, name)));
            }
        var portraits = Path.Combine(content, "characters", "portraits.md");
        foreach (var row in File.ReadLines(portraits).Select(line => PortraitRow().Match(line)).Where(row => row.Success))
        {
            var name = $"characters/{row.Groups[1].Value}";
            yield return new Job(name, [$"{name}.svg", "characters/portraits.md"], product => Pack(product, name, Portraits(Path.Combine(content, $"{name}.svg"), name, row)));
        }
    }

    /// <summary>One index of all pictures, for people too: `grep ^win/ index.txt`.</summary>
    public override void Join(string folder) =>
        File.WriteAllLines(Path.Combine(folder, "index.txt"),
            Directory.EnumerateFiles(folder, "*.entries", SearchOption.AllDirectories).Order(StringComparer.Ordinal).SelectMany(File.ReadLines));

    /// <summary>Drawn for a frame of fixed size, and cut by it.</summary>
    private static IEnumerable<(string, SKRect?, GroupPicture?)> Whole(string file, string address)
    {
        var drawing = Drawing.Open(file);
        yield return (address, drawing.Frame, drawing.TakeAll(drawing.Frame));
    }

    private static IEnumerable<(string, SKRect?, GroupPicture?)> Groups(string file, string name)
    {
        var drawing = Drawing.Open(file);
        var address = name.StartsWith("screens/", StringComparison.Ordinal) ? name["screens/".Length..] : name;
        // Pictures that take turns in one place, like icons, share a cell: "Each group is 128 × 128, centred on its own origin."
        var cell = CellSize().Match(drawing.Description) is { Success: true } size ? int.Parse(size.Groups[1].Value, CultureInfo.InvariantCulture) : 0;
        foreach (var id in drawing.Groups)
        {
            var picture = drawing.Take(id);
            if (picture is not null)
                picture = picture with { Ink = CutBackdrop(picture.Ink, drawing.Frame, name) };
            SKRect? frame = cell > 0 && picture is not null ? SKRect.Create(picture.Origin.X - cell / 2f, picture.Origin.Y - cell / 2f, cell, cell) : null;
            yield return ($"{address}/{id}", frame, picture);
        }
    }

    /// <summary>What fills a drawing from side to side runs on beyond it; the game needs as much as its widest window or a moving camera shows.</summary>
    private static SKRect CutBackdrop(SKRect ink, SKRect frame, string name)
    {
        if (ink.Left > frame.Left || ink.Right < frame.Right)
            return ink;
        ink.Intersect(name.StartsWith("places/", StringComparison.Ordinal)
            ? SKRect.Inflate(frame, 120, 60)
            : SKRect.Inflate(frame, Math.Max(0, (2400 - frame.Width) / 2), 0));
        return ink;
    }

    private static IEnumerable<(string, SKRect?, GroupPicture?)> Portraits(string file, string name, Match row)
    {
        var drawing = Drawing.Open(file);
        yield return ($"{name}/full", null, drawing.TakeAll(drawing.Frame));
        foreach (var (part, group) in new[] { ("head", 2), ("bust", 3) })
        {
            var numbers = row.Groups[group].Value.Split(' ').Select(text => float.Parse(text, CultureInfo.InvariantCulture)).ToArray();
            var frame = SKRect.Create(numbers[0], numbers[1], numbers[2], numbers[3]);
            yield return ($"{name}/{part}", frame, drawing.TakeAll(frame));
        }
    }

    private static void Pack(Product product, string name, IEnumerable<(string Address, SKRect? Frame, GroupPicture? Picture)> pictures)
    {
        using var pack = new MemoryStream();
        var entries = new StringBuilder();
        foreach (var (address, frame, picture) in pictures)
            using (picture)
            {
                if (picture is null)
                    continue;
                var bytes = picture.Pack();
                entries.Append(new PictureEntry(address, frame ?? picture.Ink, picture.Ink, picture.Origin, $"{name}.pack", (int)pack.Length, bytes.Length)).Append('\n');
                pack.Write(bytes);
            }
        product.Save($"{name}.pack", pack.ToArray());
        product.Save($"{name}.entries", Encoding.UTF8.GetBytes(entries.ToString()));
    }

    [GeneratedRegex(@"Each group is (\d+) × \1, centred on its own origin")]
    private static partial Regex CellSize();

    [GeneratedRegex(@"^\| (\w+) \| (-?\d+ -?\d+ \d+ \d+) \| (-?\d+ -?\d+ \d+ \d+) \|$")]
    private static partial Regex PortraitRow();
}
