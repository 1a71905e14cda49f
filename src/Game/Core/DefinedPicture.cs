namespace Cowbell.Game.Core;

/// <summary>Shows a picture that a definition names, wherever it lies.</summary>
public static class DefinedPicture
{
    /// <summary>One that came with the game is there at once. One from the net comes through a <see cref="SpriteLoader"/>, with its marks for waiting and for another try.</summary>
    public static void ShowPicture(this Image image, ImageAsset? asset)
    {
        var loader = image.Object.Below<SpriteLoader>();
        if (asset is not RemoteImageAsset)
        {
            loader?.Object.Destroy();
            image.Art = CurrencyCollection.Art(asset);
            return;
        }
        image.Art = null;
        loader ??= Stage.Current.Views.Make<SpriteLoader>(image.Object, made =>
        {
            made.StandInFor(image);
            made.Placeholder = new ArtName("icons/marks/head-field");
        });
        loader.Load(asset, loader.Lifetime).Go();
    }
}
