using SkiaSharp;

namespace Cowbell;

/// <summary>Pixels that came from outside: a downloaded picture, a photo.</summary>
public sealed class Texture : IDisposable
{
    private const int LongestSide = 8192;

    private readonly SKImage _image;

    public Texture(SKImage image) => _image = image;

    public int Width => _image.Width;

    public int Height => _image.Height;

    public bool Alive { get; private set; } = true;

    /// <summary>One clear pixel: shows nothing, but is there.</summary>
    public static Texture Empty()
    {
        using var pixel = new SKBitmap(new SKImageInfo(1, 1, SKColorType.Rgba8888, SKAlphaType.Premul));
        return new Texture(SKImage.FromBitmap(pixel));
    }

    /// <summary>Reads PNG, JPEG or WebP; null for anything else. Takes a while, on any thread.</summary>
    public static Texture? Decode(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var encoded = SKImage.FromEncodedData(data);
        // A small file can claim to be a huge picture.
        return encoded is { Width: <= LongestSide, Height: <= LongestSide } && encoded.ToRasterImage(ensurePixelData: true) is { } pixels ? new Texture(pixels) : null;
    }

    /// <summary>A sprite of the whole of it. The texture stays its owner's.</summary>
    public Sprite ToSprite() => new Whole(this);

    public void Dispose()
    {
        Alive = false;
        _image.Dispose();
    }

    private sealed class Whole(Texture texture) : Sprite
    {
        public override SKRect Frame => SKRect.Create(texture.Width, texture.Height);

        public override SKPoint Origin => new(texture.Width / 2f, texture.Height / 2f);

        public override Texture Texture => texture;

        public override Sprite Another() => new Whole(texture);

        public override void Draw(Sheet sheet, SKRect target, SKColorFilter? filter = null, bool flip = false)
        {
            if (!Alive || !texture.Alive || !sheet.Sees(target))
                return;
            var clean = sheet.Canvas.Save();
            if (flip)
            {
                sheet.Canvas.Translate(target.Left + target.Right, 0);
                sheet.Canvas.Scale(-1, 1);
            }
            // Nobody painted it for this size, so it may have to shrink a lot.
            sheet.Canvas.DrawImage(texture._image, target, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), Brush.Of(sheet, filter));
            sheet.Canvas.RestoreToCount(clean);
        }

        protected override void Release() { }
    }
}
