/*
 * Lets a definition name a picture either by a local id or by a URL, through one base type. The
 * converter is bound to that base and makes an empty object of the right subclass from the stored
 * kind. A new kind therefore needs an enum value, a subclass that returns it from Type, and a case
 * in Create.
 */
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum ImageAssetType { LocalAsset = 0, RemoteAsset = 1 }

/// <summary>A picture that a definition names.</summary>
[JsonConverter(typeof(ImageAssetConverter))]
public abstract class ImageAsset
{
    public abstract ImageAssetType Type { get; }
}

/// <summary>A picture that comes with the game.</summary>
[Kept("Written into files: there it says which kind this is.", nameof(Type))]
public sealed class LocalImageAsset : ImageAsset
{
    public override ImageAssetType Type => ImageAssetType.LocalAsset;
    public string? Id { get; set; }
}

/// <summary>A picture from the net.</summary>
[Kept("Written into files: there it says which kind this is.", nameof(Type))]
public sealed class RemoteImageAsset : ImageAsset
{
    public override ImageAssetType Type => ImageAssetType.RemoteAsset;
    public string? URL { get; set; }
}

public sealed class ImageAssetConverter : KindConverter<ImageAsset, ImageAssetType>
{
    protected override string KindName => "SpriteAssetType";

    /// <summary>
    /// A number without a case throws here, so an unknown kind doesn't pass as a picture without
    /// content.
    /// </summary>
    protected override ImageAsset Create(ImageAssetType kind) => kind switch
    {
        ImageAssetType.LocalAsset => new LocalImageAsset(),
        ImageAssetType.RemoteAsset => new RemoteImageAsset(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No picture has this kind."),
    };
}
