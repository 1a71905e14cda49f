/*
 * Gets a texture by path or out of a loaded sprite, and puts it on the page's image as a sprite.
 * Both ways of loading give null when there is nothing to show, and ApplyResult then hides the
 * image.
 */
using SkiaSharp;

namespace Cowbell.Game.Core;

/// <summary>Shows plain pixels on a page as soon as they are there.</summary>
public sealed class TextureLoader : ImageLoader<Texture>
{
    private Image _image = null!;

    /// <summary>Shows nothing, but is there.</summary>
    public static Texture EmptyTexture => Texture.Empty();

    public override void SetMaterial(SKColorFilter? material) => _image.Filter = material;

    public override void SetColor(SKColor color) => _image.Tint = color;

    /// <summary>
    /// An unsuccessful response becomes null here, so its error goes no further.
    /// </summary>
    protected override async Task<Texture?> LoadFromUrlInternal(string path, CancellationToken ct) =>
        await ImageProvider.Instance.GetTexture(path, ct, skipCache: false) is { IsSuccessful: true } response ? response.Result : null;

    protected override async Task<Texture?> LoadAddressableInternal(AddressableSpriteLoader loader, CancellationToken ct)
    {
        var sprite = await loader.LoadAsset(ct);
        // A load that finishes after it was cancelled must not hand on its texture.
        ct.ThrowIfCancellationRequested();
        return sprite?.Texture;
    }

    /// <summary>
    /// Never null: a silhouette that is missing or no longer alive gives way to the empty texture.
    /// </summary>
    protected override Texture GetPlaceholder() => Silhouette is { Alive: true } silhouette ? silhouette : EmptyTexture;

    protected override void ApplyResult(Texture? result)
    {
        // The image can be gone by the time a result comes.
        if (!_image.Alive()) return;
        _image.Sprite = result?.ToSprite();
        // Hides the whole object, not just the picture, for a null or dead texture.
        _image.Object.Shown = result is { Alive: true };
    }
}
