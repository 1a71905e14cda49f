/*
 * Holds the drawings, the catalogue and the baked picture index against one another and reports
 * what is missing or breaks a rule. The checks in All are run with the loaded content; some need
 * only the picture index or the list of faults that the build left, and ignore it. Missing starts
 * from the files on disk, Undrawn from what the catalogue asks for, and both end at the index.
 */
using Cowbell.Rules.Content;
using SkiaSharp;

namespace Cowbell.Workshop.Checks;

/// <summary>What must hold in the drawings and in what the build made of them.</summary>
public static class ArtChecks
{
    /// <summary>
    /// The lambdas touch the picture index only when their check runs, not when this list is made.
    /// </summary>
    public static IReadOnlyList<ContentCheck> All { get; } =
    [
        new("everything could be baked", _ => Unreadable(ContentFolder.Baked)),
        new("every drawing is there", Missing),
        new("animals and cards are drawn", Undrawn),
        new("cards end at their frame", _ => PictureIndex.Default.All.Where(IsCard).SelectMany(Card)),
        new("no picture brings a font", _ => PictureIndex.Default.All.Where(PictureIndex.Default.HasText)
            .Select(entry => Fault(entry, "shapes", "text, which the game writes itself"))),
    ];

    /// <summary>What the build could not read: drawings, figures, motions and sounds.</summary>
    internal static IEnumerable<ContentFault> Unreadable(string folder) =>
        Path.Combine(folder, "faults.txt") is var file && !File.Exists(file) ? [] : File.ReadLines(file).Select(line => line.Split('\t'))
            .Select(parts => new ContentFault($"{parts[0]}({parts[1]},{parts[2]})", null, "content", parts[3], parts[4]));

    /// <summary>
    /// Goes by names alone: `cards/cow.svg` counts as baked once some entry of the index lies in
    /// the pack `cards/cow.pack`. A drawing from which no entry came is therefore a fault.
    /// </summary>
    private static IEnumerable<ContentFault> Missing(GameContent content)
    {
        var baked = PictureIndex.Default.All.Select(entry => entry.Pack).ToHashSet();
        // An installed game has only what was made of them.
        return from folder in (string[])["cards", "icons", "places", "screens", "story"]
               where Directory.Exists(Path.Combine(content.Root, folder))
               from file in Directory.EnumerateFiles(Path.Combine(content.Root, folder), "*.svg")
               let name = $"{folder}/{Path.GetFileNameWithoutExtension(file)}"
               where !baked.Contains(name + ".pack")
               select new ContentFault(name + ".svg", null, "drawing", "a group with an id that draws something", null);
    }

    /// <summary>The game shows a stand-in for them and goes on, so nobody would notice.</summary>
    private static IEnumerable<ContentFault> Undrawn(GameContent content) =>
        from animal in content.Catalogue.Characters.Characters
        where animal.Id != CharacterData.FallbackVisualId
        from picture in (string[])[$"characters/{animal.Id}/head", .. animal.Cards.Select(card => card.ArtAddress)]
        where !PictureIndex.Default.Has(picture)
        select new ContentFault(content.FileOf(animal), animal.Id, "picture", $"a drawing for {picture}", null);

    private static bool IsCard(PictureEntry entry) => entry.Address.StartsWith("cards/", StringComparison.Ordinal);

    /// <summary>
    /// Size and content are judged apart, so one card can bring two faults. With a frame from 0, 0
    /// to 480, 420, ink that reaches to 485 on the right is a fault, while ink that ends at 480
    /// passes.
    /// </summary>
    private static IEnumerable<ContentFault> Card(PictureEntry card)
    {
        var (size, ink) = (card.Frame.Size, card.Ink);
        if (size != new SKSize(480, 420)) yield return Fault(card, "a viewBox of 480 × 420", $"{size.Width} × {size.Height}");
        if (!card.Frame.Contains(ink)) yield return Fault(card, "a picture within its frame", $"one from {ink.Left}, {ink.Top} to {ink.Right}, {ink.Bottom}");
    }

    /// <summary>
    /// Names the drawing rather than the pack, since that is what must be changed: `cards/cow.pack`
    /// becomes `cards/cow.svg`.
    /// </summary>
    private static ContentFault Fault(PictureEntry entry, string expected, string found) =>
        new(Path.ChangeExtension(entry.Pack, ".svg"), entry.Address, "picture", expected, found);
}
