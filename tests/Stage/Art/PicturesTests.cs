/*
 * Checks how pictures get their pixels, share them, repaint them at another size and let them go.
 * The private Shown component draws one picture and gives it back when its object is destroyed, so
 * the tests steer ownership by making and destroying scene objects. Show and Draw are the common
 * tools: one hangs a picture on the stage, the other paints the stage and returns one pixel, empty
 * where nothing was drawn. Tests that add Pictures with AsInWindow have to run frames until the
 * pixels have come; the others see them at the first drawing.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Tests;

public sealed class PicturesTests
{
    private sealed class Shown(Picture picture) : Component
    {
        public Picture Picture => picture;

        protected override void Draw(Sheet sheet) => picture.Draw(sheet, SKRect.Create(picture.Size.Width, picture.Size.Height));

        /// <summary>
        /// The component owns the picture, so destroying the object is what gives up its share of
        /// the pixels.
        /// </summary>
        protected override void Destroyed() => picture.Dispose();
    }

    /// <summary>
    /// The last two addresses name parts of a picture: layers joined by plus signs are one picture
    /// with one size, and a part after a dot has a size of its own.
    /// </summary>
    [Theory]
    [InlineData("cards/Dog-1", 480, 420)]
    [InlineData("icons/currencies/coin", 128, 128)]
    [InlineData("characters/Fox/head", 320, 320)]
    [InlineData("places/village-yard/sky+far+middle+ground", 2640, 1200)]
    [InlineData("story/comic-1-1/panel-1.speech-1", 422, 138)]
    public void A_size_is_known_without_reading_the_picture(string address, float width, float height)
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        using var picture = Pictures.Instance.Get(address);
        Assert.Equal(new SKSize(width, height), picture.Size);
        // Nothing kept means that neither Get nor Size has read any pixels.
        Assert.Equal(0, Pictures.Instance.Kept);
    }

    [Fact]
    public void All_who_show_a_picture_share_its_pixels_and_the_last_one_takes_them_away()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var (one, other) = (Show(stage, "cards/Fox-1"), Show(stage, "cards/Fox-1"));
        Draw(stage);
        // Two pictures of one address, but one set of pixels.
        Assert.Equal(1, Pictures.Instance.Kept);
        one.Object.Destroy();
        Assert.NotEqual(SKColors.Empty, Draw(stage));
        other.Object.Destroy();
        Assert.Equal(0, Pictures.Instance.Kept);
        Assert.Equal(SKColors.Empty, Draw(stage));
    }

    [Fact]
    public void What_one_row_gives_up_another_shows_without_a_gap()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var pictures = stage.Root.Add(new Pictures { AsInWindow = true });
        var one = Show(stage, "cards/Fox-1");
        // Drawing comes before each look at Ready, and the frames between let the pixels arrive.
        for (Draw(stage); !one.Picture.Ready; Draw(stage)) stage.Frame(0.01);
        one.Object.Destroy();
        // For a frame nobody wants the picture. Its pixels must outlive that, or the next owner's
        // first drawing would be empty.
        stage.Frame(0.01);
        var other = Show(stage, "cards/Fox-1");
        Assert.NotEqual(SKColors.Empty, Draw(stage));
        other.Object.Destroy();
        // Half a second without an owner is enough for the pixels to go.
        for (var frame = 0; frame < 50; frame++) stage.Frame(0.01);
        Assert.Equal(0, pictures.Kept);
    }

    [Fact]
    public void A_picture_from_outside_stays_its_givers_and_goes_when_none_is_wanted()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        using var texture = Texture.Empty();
        using var given = texture.ToSprite();
        var image = new SceneObject("image", stage.Root).Add(new Image { Art = new ArtName("cards/Fox-1") });
        // Told to show what it shows, it goes on with it.
        var own = image.Sprite;
        // Setting a sprite drops the one before. Here they are the same, so dropping it blindly
        // would leave the image with a dead sprite.
        image.Sprite = own;
        Assert.True(own!.Alive && image.Sprite == own);
        // A sprite from outside replaces the art, so Art becomes null.
        image.Sprite = given;
        Assert.Equal((null, given), (image.Art, image.Sprite));
        // Setting Art to null, which it is already, still takes the given sprite away.
        image.Art = null;
        Assert.Null(image.Sprite);
        image.Object.Destroy();
        // The image disposes only what it loaded itself; the given sprite and its texture live on
        // until the test lets them go.
        Assert.True(given.Alive && texture.Alive);
    }

    [Fact]
    public void A_window_that_changes_its_size_never_shows_a_gap_and_is_sharp_again()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var pictures = stage.Root.Add(new Pictures { AsInWindow = true });
        var shown = Show(stage, "cards/Fox-1");
        Draw(stage);
        while (!shown.Picture.Ready) stage.Frame(0.01);
        Draw(stage);

        stage.Screen.Resize(960, 540);
        shown.Object.Scale = new Vector2(0.5f);
        // Ten frames run in any case, because at first nothing may be coming yet; after that it
        // goes on until nothing is. The old pixels must fill every one of these drawings.
        for (var frame = 0; frame < 10 || pictures.Coming > 0; frame++)
        {
            Assert.NotEqual(SKColors.Empty, Draw(stage));
            stage.Frame(0.01);
        }
        Draw(stage);
        // At half the scale the picture is painted anew with half the density.
        Assert.Equal(0.5f, shown.Picture.Density, 0.001f);
        // The larger pixels are given time to go, so that just the new ones are kept.
        for (var frame = 0; frame < 50; frame++) stage.Frame(0.01);
        Assert.Equal(1, pictures.Kept);
    }

    [Fact]
    public void What_breathes_or_waits_to_grow_keeps_its_pixels()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        stage.Root.Add(new Pictures { AsInWindow = true });
        var shown = Show(stage, "cards/Fox-1");
        Draw(stage);
        while (!shown.Picture.Ready) stage.Frame(0.01);
        for (var frame = 0; frame < 100; frame++)
        {
            // For 60 frames the scale swings between 0.94 and 1.06, one breath in 48 frames, and
            // then drops to 0.001, as before growing in. Neither is worth a repaint, so density
            // stays 1 and nothing is on its way.
            shown.Object.Scale = new Vector2(frame < 60 ? 1 + 0.06f * MathF.Sin(frame * MathF.Tau / 48) : 0.001f);
            Draw(stage);
            Assert.Equal(1, shown.Picture.Density, 0.001f);
            Assert.Equal(0, Pictures.Instance.Coming);
            stage.Frame(0.01);
        }
    }

    [Fact]
    public void What_is_missing_or_damaged_is_told_once_and_seen()
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-art-").FullName;
        var frame = SKRect.Create(100, 100);
        // Both entries point at 20 bytes from byte 0 on. The first pack is written below with
        // bytes that are no picture, the second is not written at all.
        File.WriteAllLines(Path.Combine(folder, "index.txt"), [$"{new PictureEntry("cards/Torn", frame, frame, default, "torn.pack", 0, 20)}", $"{new PictureEntry("cards/Lost", frame, frame, default, "lost.pack", 0, 20)}"]);
        File.WriteAllBytes(Path.Combine(folder, "torn.pack"), new byte[20]);

        var log = new List<string>();
        using var stage = new Stage { Log = log.Add };
        using var _ = stage.Enter();
        stage.Root.Add(new Pictures { Index = PictureIndex.Open(folder) });
        // Five showings but three messages, since the repeated addresses must not be told again.
        foreach (var address in (string[])["cards/Torn", "icons/torn", "cards/Torn", "icons/torn", "cards/Lost"])
        {
            var shown = Show(stage, address);
            // Something is painted in place of a broken picture, so that the gap is noticed on the
            // screen too.
            Assert.NotEqual(SKColors.Empty, Draw(stage));
            shown.Object.Destroy();
        }
        Assert.Equal(
        [
            "Expected the picture 'cards/Torn' in torn.pack from byte 0 on, found damaged data; build src/Bake again.",
            "Expected a picture at 'icons/torn', found none; did you mean 'cards/Torn'?",
        ], log[..2]);
        // Only the beginning is compared, as the rest is the system's own text with the full path.
        Assert.StartsWith("Expected the picture 'cards/Lost' in lost.pack from byte 0 on, found Could not find file", Assert.Single(log[2..]));
        Directory.Delete(folder, recursive: true);
    }

    private static Shown Show(Stage stage, string address) => new SceneObject(address, stage.Root).Add(new Shown(Pictures.Instance.Get(address)));

    /// <summary>The colour near the upper left corner.</summary>
    private static SKColor Draw(Stage stage)
    {
        // Whatever is tested has to cover the pixel at (20, 20), for that is the only one looked
        // at.
        using var bitmap = new SKBitmap(64, 64);
        using (var canvas = new SKCanvas(bitmap)) stage.Draw(canvas);
        return bitmap.GetPixel(20, 20);
    }
}
