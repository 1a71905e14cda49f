using SkiaSharp;

namespace Cowbell;

/// <summary>Something that shows a picture: an <see cref="Image"/> on a page, a <see cref="Prop"/> in the world.</summary>
public interface ISpriteHolder
{
    /// <summary>It stays its giver's.</summary>
    Sprite? Sprite { get; set; }

    /// <summary>Multiplied with the picture's colours.</summary>
    SKColor Tint { get; set; }

    /// <summary>Changes the colours in any other way.</summary>
    SKColorFilter? Filter { get; set; }
}
