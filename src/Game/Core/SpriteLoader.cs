namespace Cowbell.Game.Core;

/// <summary>Shows a picture on a page as soon as it is there.</summary>
public sealed class SpriteLoader : ImageLoader<Sprite>
{
    private Image _image = null!;
    private Image? _place;

    /// <summary>The placeholder, by its address.</summary>
    public ArtName Placeholder { set => SetSilhouette(Pictures.Instance.Get(value.Address)); }

    /// <summary>Takes the place of a picture, and is shown as that one would be.</summary>
    public void StandInFor(Image picture)
    {
        _place = picture;
        var whole = new Length(null, 1);
        (Element.Of(Object)!.Width, Element.Of(Object)!.Height) = (whole, whole);
    }

    protected override void LateUpdate()
    {
        if (_place is { } place) (_image.Round, _image.Fit, _image.Grey) = (place.Round, place.Fit, place.Grey);
    }

    protected override Component Display => _image;

    protected override Sprite? From(Sprite? sprite) => sprite;

    protected override Sprite? ToSprite(Sprite? result) => result;
}

/// <summary>Shows a picture in the world as soon as it is there.</summary>
public sealed class SpriteRendererLoader : ImageLoader<Sprite>
{
    private Prop _image = null!;

    protected override Component Display => _image;

    protected override Sprite? From(Sprite? sprite) => sprite;

    protected override Sprite? ToSprite(Sprite? result) => result;
}

/// <summary>Shows plain pixels on a page as soon as they are there.</summary>
public sealed class TextureLoader : ImageLoader<Texture>
{
    private Image _image = null!;

    protected override Component Display => _image;

    protected override Texture? From(Sprite? sprite) => sprite?.Texture;

    protected override Sprite? ToSprite(Texture? result) => result?.ToSprite();
}
