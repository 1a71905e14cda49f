using SkiaSharp;

namespace Cowbell;

/// <summary>Shows a sprite in the world, in its own size around its origin.</summary>
public sealed class SpriteRenderer : Component
{
    private Sprite? shown;

    /// <summary>What is shown. It stays its giver's; the renderer draws from a handle of its own.</summary>
    public Sprite? Sprite
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            shown?.Dispose();
            shown = value?.Another();
        }
    }

    /// <summary>Multiplied with the picture's colours.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    /// <summary>Changes the colours in any other way; it wins over the tint.</summary>
    public SKColorFilter? Filter { get; set; }

    protected override void Draw(Sheet sheet) => shown?.Draw(sheet, Filter ?? Tints.Of(Tint));

    protected override void Destroyed() => shown?.Dispose();
}
