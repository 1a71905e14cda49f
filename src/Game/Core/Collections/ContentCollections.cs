using Cowbell.Rules.Content;
using Newtonsoft.Json;
using SkiaSharp;

namespace Cowbell.Game.Core;

/// <summary>What surrounds an animal's portrait while it wears the gear of a tier.</summary>
/// <param name="ItemIcon">The picture.</param>
/// <param name="Color">The tone of what lies behind.</param>
public sealed record AvatarFrameData(string ItemIcon, string Color);

/// <summary>What only the screen knows of the game's content: maps, stories, and which picture a name stands for. `collections.json` holds it.</summary>
[Kept("A potion's picture has its colour.", nameof(GetElixirColor))]
public sealed class ContentCollections
{
    private const string FileName = "collections.json";

    public MapCollection MapCollection { get; init; } = new();

    public ComicCollection ComicCollection { get; init; } = new();

    /// <summary>For each campaign the drawings through which its chapters lead; what comes after the last one stays there.</summary>
    public Dictionary<string, List<string>> CampaignLandscapes { get; init; } = [];

    /// <summary>What stands in these drawings besides what is painted there.</summary>
    public Dictionary<string, List<Landmark>> Landmarks { get; init; } = [];

    public Dictionary<ElixirType, string> ElixirColors { get; init; } = [];

    public static ContentCollections Instance => Current.Get<ContentCollections>();

    /// <summary>The colour of a kind of potion.</summary>
    public SKColor GetElixirColor(ElixirType type) => SKColor.TryParse(ElixirColors.GetValueOrDefault(type), out var color) ? color : new SKColor(0, 255, 0);

    /// <summary>One for each gear tier.</summary>
    public List<AvatarFrameData> AvatarFrames { get; init; } = [];

    /// <param name="gearLevel">Counted from 0; beyond the last tier there is none.</param>
    public AvatarFrameData? GetAvatarFrameData(int gearLevel) => AvatarFrames.ElementAtOrDefault(gearLevel);

    /// <summary>Pictures that definitions call by names of their own.</summary>
    public Dictionary<string, string> LocalImageAssets { get; init; } = [];

    /// <summary>What `check` asks: that every picture and every word is there.</summary>
    public static IReadOnlyList<ContentCheck> Checks { get; } = [new("pictures that content names are there", Faults), new("drawn stories have words", Wordless)];

    public static ContentCollections Read(string root) =>
        JsonConvert.DeserializeObject<ContentCollections>(File.ReadAllText(Path.Combine(root, FileName)), new JsonSerializerSettings { MissingMemberHandling = MissingMemberHandling.Error })
        ?? throw new InvalidDataException($"{FileName}: expected an object, found nothing.");

    /// <summary>Lets the game ask for each of them.</summary>
    public void Install(GameContext context)
    {
        context.Put(this);
        context.Put(MapCollection);
        context.Put(ComicCollection);
        context.Put(new AssetCollection(LocalImageAssets));
    }

    private static IEnumerable<ContentFault> Wordless(GameContent content) =>
        from comic in Read(content.Root).ComicCollection.Comics
        from page in comic.Pages
        from key in (string?[])[page.Caption, .. page.Sounds.Select(static sound => sound.Text), .. page.Speeches.Select(static speech => speech.Text)]
        where key is not null && content.LacksText(key)
        select new ContentFault(FileName, page.Art, "text", $"a text {key}", null);

    private static IEnumerable<ContentFault> Faults(GameContent content)
    {
        var collections = Read(content.Root);
        var assets = new AssetCollection(collections.LocalImageAssets);
        var named = content.FindRecords<LocalImageAsset>().Where(found => assets.GetLocalImageAsset(found.Record.Id) is null)
            .Select(found => new ContentFault(found.File, found.Record.Id, found.Path, "a picture of this name", null));
        // What only counts, such as how far he came, is never seen.
        var currencies = content.FindRecords<CurrencyDef>().Where(found => found.Record.Operator == BankOperator.Update && assets.GetLocalImageAsset(found.Record.Id) is null)
            .Select(found => new ContentFault(found.File, found.Record.Id, found.Path, $"a group {found.Record.Id} in icons/currencies.svg", null));
        var own = collections.LocalImageAssets.Values.Concat(collections.AvatarFrames.Select(static frame => frame.ItemIcon)).Concat(collections.ComicCollection.Comics.SelectMany(comic => comic.Pages.Select(page => page.Art + "/panel-1")))
            .Concat(collections.CampaignLandscapes.Values.SelectMany(landscapes => landscapes.Select(landscape => landscape + "/land")))
            .Concat(collections.Landmarks.Values.SelectMany(static landmarks => landmarks.Select(static landmark => landmark.Art)))
            .Where(address => !PictureIndex.Default.Has(address)).Select(address => new ContentFault(FileName, address, "picture", "a picture", null));
        return named.Concat(currencies).Concat(own);
    }
}
