using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Core;

/// <summary>The pictures of everything that can lie in a wallet.</summary>
public static class CurrencyCollection
{
    /// <summary>Null for what has no picture.</summary>
    public static ArtName? GetCurrencyArt(string id) => id.LastIndexOf('_') switch
    {
        > 0 and var end when id[end..] == "_Shard" => new ArtName("icons/currencies/Shard"),
        > 0 and var end when id[end..] == "_Elixir" => Art($"{id[..end]}-full"),
        > 0 and var end when id[end..] == "_Gear" => Art(GearCollection.Instance.FindGearData(id)?.Icon),
        _ => Art(id),
    };

    /// <summary>A picture that a definition names.</summary>
    public static ArtName? Art(ImageAsset? asset) => Art((asset as LocalImageAsset)?.Id);

    private static ArtName? Art(string? id) => AssetCollection.Instance.AddressOf(id) is { } address ? new ArtName(address) : null;
}
