using SkiaSharp;

namespace Cowbell.Game.Core;

/// <summary>What loaders of sprites have in common: where these come from.</summary>
public abstract class SpriteLoaderBase : ImageLoader<Sprite>
{
    /// <summary>The placeholder, by its address.</summary>
    public ArtName Placeholder { set => SetSilhouette(Pictures.Instance.Get(value.Address)); }

    /// <summary>Shows nothing, but is there.</summary>
    public static Sprite EmptySprite => Texture.Empty().ToSprite();

    protected sealed override async Task<Sprite?> LoadFromUrlInternal(string path, CancellationToken ct) =>
        await ImageProvider.Instance.GetSprite(path, ct, skipCache: false) is { IsSuccessful: true } response ? response.Result : null;

    protected sealed override async Task<Sprite?> LoadAddressableInternal(AddressableSpriteLoader loader, CancellationToken ct)
    {
        var sprite = await loader.LoadAsset(ct);
        ct.ThrowIfCancellationRequested();
        return sprite;
    }

    protected sealed override Sprite GetPlaceholder() => Silhouette is { Alive: true } silhouette ? silhouette : EmptySprite;
}

/// <summary>Shows a picture on a page as soon as it is there.</summary>
public sealed class SpriteLoader : SpriteLoaderBase
{
    private Image _image = null!;

    public override void SetMaterial(SKColorFilter? material) => _image.Filter = material;

    public override void SetColor(SKColor color) => _image.Tint = color;

    protected override void ApplyResult(Sprite? result)
    {
        if (!_image.Alive()) return;
        _image.Sprite = result;
        _image.Object.Shown = result is { Alive: true };
    }
}

/// <summary>Shows a picture in the world as soon as it is there.</summary>
public sealed class SpriteRendererLoader : SpriteLoaderBase
{
    private Prop _image = null!;

    public override void SetMaterial(SKColorFilter? material) => _image.Filter = material;

    public override void SetColor(SKColor color) => _image.Tint = color;

    protected override void ApplyResult(Sprite? result)
    {
        if (!_image.Alive()) return;
        _image.Sprite = result;
        _image.Object.Shown = result is { Alive: true };
    }
}
