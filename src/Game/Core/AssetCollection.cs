using Cowbell.Rules.Core;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Core;

/// <summary>The art catalogue: where the pictures lie that definitions name by id.</summary>
public sealed class AssetCollection
{
    public static AssetCollection Instance => Current.Get<AssetCollection>();

    public SDictionary<string, AddressableSpriteLoader> LocalImageAssets { get; set; } = [];

    public AddressableSpriteLoader? GetLocalImageAsset(string? id) => id is null ? null : LocalImageAssets?.GetValueOrDefault(id);
}
