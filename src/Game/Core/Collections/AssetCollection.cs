namespace Cowbell.Game.Core;

/// <summary>The art catalogue: where the pictures lie that definitions name by id.</summary>
/// <param name="named">Pictures with names of their own; all others are called by their last word, as in `icons/gears/shoe-2`.</param>
public sealed class AssetCollection(IReadOnlyDictionary<string, string>? named = null)
{
    private const string GearFrame = "frame-";

    private static readonly string[] _places = ["icons/currencies", "icons/gears", "icons/elixirs", "icons/avatars", "icons/marks", "icons/statuses"];

    private readonly Dictionary<string, AddressableSpriteLoader> _loaders = [];

    public static AssetCollection Instance => Current.Get<AssetCollection>();

    /// <summary>The holder of a picture, or null where there is none of this name.</summary>
    public AddressableSpriteLoader? GetLocalImageAsset(string? id)
    {
        if (AddressOf(id) is not { } address) return null;
        return _loaders.TryGetValue(address, out var known) ? known : _loaders[address] = new AddressableSpriteLoader(address);
    }

    /// <summary>Where a picture lies, or null.</summary>
    public string? AddressOf(string? id)
    {
        if (id is null) return null;
        if (named?.GetValueOrDefault(id) is { } own) return own;
        if (FrameOf(id) is { } frame) return frame;
        var place = Array.Find(_places, place => PictureIndex.Default.Has($"{place}/{id}"));
        return place is null ? null : $"{place}/{id}";
    }

    /// <summary>The glass ball of an orb.</summary>
    public static ArtName GetOrbArt(string orbId) => Or($"places/objects/{orbId}", "kit/icon-orb");

    /// <summary>A picture, or the one that stands for all that have none.</summary>
    internal static ArtName Or(string address, string usual) => new(PictureIndex.Default.Has(address) ? address : usual);

    /// <summary>`frame-blue-2` is a blue frame with two steps on it.</summary>
    private static string? FrameOf(string id)
    {
        var dash = id.LastIndexOf('-');
        if (!id.StartsWith(GearFrame, StringComparison.Ordinal) || dash <= GearFrame.Length || id[(dash + 1)..] is not [>= '1' and <= '4' and var grade]) return null;
        var color = $"icons/gears/{id[..dash]}";
        return string.Join('+', Enumerable.Range(1, grade - '0').Select(step => $"{id[..dash]}-step-{step}").Prepend($"{id[..dash]}-rim").Prepend($"{color}-back"));
    }
}
