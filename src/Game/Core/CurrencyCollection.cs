namespace Cowbell.Game.Core;

/// <summary>The pictures of everything that can lie in a wallet.</summary>
public static class CurrencyCollection
{
    private const string ShardSuffix = "_Shard";

    private static readonly string[] _places = ["icons/currencies", "icons/elixirs", "icons/gears", "icons/avatars", "icons/marks"];

    /// <summary>Null for what has no picture.</summary>
    public static ArtName? GetCurrencyArt(string id)
    {
        if (id.EndsWith(ShardSuffix, StringComparison.Ordinal)) return new ArtName("icons/currencies/Shard");
        var place = Array.Find(_places, place => PictureIndex.Default.Has($"{place}/{id}"));
        return place is null ? null : new ArtName($"{place}/{id}");
    }
}
