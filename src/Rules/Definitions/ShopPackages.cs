/*
 * Lists the products on sale and finds one by its store id, passing over null entries in the data.
 */
namespace Cowbell.Rules.Definitions;

/// <summary>What the store sells.</summary>
[Kept("For stores that take money; the game has none of its own.")]
public sealed class ShopPackages : DefinitionObject
{
    public static ShopPackages Instance => Catalogue.Instance.ShopPackages;

    public override string ObjectName => "shop_packages";

    public List<ShopItemData?> ShopItems { get; set; } = [];

    /// <summary>
    /// Filters anew at each enumeration, so later changes to ShopItems show.
    /// </summary>
    public IEnumerable<ShopItemData> GetItems() => ShopItems.OfType<ShopItemData>();
    /// <summary>
    /// Gives null for an unknown sku, and the first match where several items share one.
    /// </summary>
    public ShopItemData? GetItem(string? sku) => GetItems().FirstOrDefault(item => item.Sku == sku);
}

[Kept("For stores that take money; the game has none of its own.")]
public sealed class ShopItemData
{
    /// <summary>The store's own id of the product.</summary>
    public string Sku { get; set; } = "";

    public double Price { get; set; }
    public List<BankItem> Contents { get; set; } = [];
    public ImageAsset? ImageAsset { get; set; }
}
