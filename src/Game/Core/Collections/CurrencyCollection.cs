namespace Cowbell.Game.Core;

/// <summary>The pictures of everything that can lie in a wallet.</summary>
public static class CurrencyCollection
{
    /// <summary>Null for what has no picture. Gear has its own, which may lie in the net: see <see cref="ShowPicture"/>.</summary>
    public static ArtName? GetCurrencyArt(string id) => id.LastIndexOf('_') switch
    {
        > 0 and var end when id[end..] == "_Shard" => new ArtName("icons/currencies/Shard"),
        > 0 and var end when id[end..] == "_Elixir" => Art($"{id[..end]}-full"),
        _ => Art(id),
    };

    /// <summary>Shows anything that can lie in a wallet.</summary>
    public static void ShowPicture(this Image image, string id)
    {
        if (GearCollection.Instance.FindGearData(id) is { } gear) image.ShowPicture(gear.Icon);
        else image.Art = GetCurrencyArt(id);
    }

    /// <summary>A picture that a definition names and that came with the game.</summary>
    public static ArtName? Art(ImageAsset? asset) => Art((asset as LocalImageAsset)?.Id);

    private static ArtName? Art(string? id) => AssetCollection.Instance.AddressOf(id) is { } address ? new ArtName(address) : null;
}
