using Newtonsoft.Json;

namespace Cowbell.Game.Core;

/// <summary>Loads an asset of any type.</summary>
public sealed class AddressableAssetLoader<T>(string? address = null) : AddressableLoader<AssetReference<T>, T> where T : class
{
    [JsonProperty]
    protected override AssetReference<T>? AssetReference { get; set; } = address is null ? null : new(address);
}

/// <summary>Loads the template of a view or figure.</summary>
public sealed class AddressableObjectLoader(string? address = null) : AddressableLoader<AssetReference<ObjectTemplate>, ObjectTemplate>
{
    [JsonProperty]
    protected override AssetReference<ObjectTemplate>? AssetReference { get; set; } = address is null ? null : new(address);
}

/// <summary>Loads a template and gives the component that matters of it.</summary>
public sealed class AddressableObjectLoader<T>(string? address = null) : AddressableLoader<ComponentTemplateReference<T>, ObjectTemplate> where T : Component
{
    [JsonProperty]
    protected override ComponentTemplateReference<T>? AssetReference { get; set; } = address is null ? null : new(address);

    [Kept("Pages make their parts of templates.")]
    public new async Task<T?> LoadAsset(CancellationToken ct) => (await base.LoadAsset(ct))?.Model.Get<T>();
}

/// <summary>Loads a picture.</summary>
[Kept("Each definition has a loader of its own.", nameof(CreateCopy))]
public sealed class AddressableSpriteLoader(string? address = null) : AddressableLoader<AssetReference<Sprite>, Sprite>
{
    [JsonProperty]
    protected override AssetReference<Sprite>? AssetReference { get; set; } = address is null ? null : new(address);

    /// <summary>Another holder of the same picture, for a view that gives it back when it closes.</summary>
    public AddressableSpriteLoader CreateCopy() => new() { AssetReference = AssetReference };
}

/// <summary>Names a template that must carry a component.</summary>
public sealed class ComponentTemplateReference<T>(string? address) : AssetReference<ObjectTemplate>(address) where T : Component;
