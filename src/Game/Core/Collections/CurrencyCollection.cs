namespace Cowbell.Game.Core;

/// <summary>The pictures of everything that can lie in a wallet.</summary>
public static class CurrencyCollection
{
    private const string ShardSuffix = "_Shard";

    /// <summary>Null for what has no picture.</summary>
    public static ArtName? GetCurrencyArt(string id) =>
        id.EndsWith(ShardSuffix, StringComparison.Ordinal) ? new ArtName("icons/currencies/Shard")
        : AssetCollection.Instance.AddressOf(id) is { } address ? new ArtName(address) : null;
}
