using SkiaSharp;

namespace Cowbell;

/// <summary>A picture that stands in the world, held at its own turning point or any other.</summary>
public sealed class Prop : Component, ISpriteHolder
{
    private HeldSprite _held;

    /// <summary>The picture's address, such as `places/objects/weapon-bottle`.</summary>
    public string Art { get => _held.Address ?? ""; set => _held.Show(value.Length == 0 ? null : value); }

    /// <summary>What is shown; pictures from outside are put here, and stay their giver's.</summary>
    public Sprite? Sprite { get => _held.Sprite(Zoom); set => _held.Show(value); }

    /// <summary>The point of its drawing that lies on the object's place; without one, the point around which it was drawn to turn.</summary>
    public SKPoint? Pivot { get; set; }

    /// <summary>Multiplied with its colours.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    public bool Grey { get; set; }

    /// <summary>Turned round where it stands.</summary>
    public bool Flip { get; set; }

    /// <summary>Lies over its colours, as far as it is opaque. Over a whole place that costs a fraction of a surface in front of it.</summary>
    public SKColor Light { get; set; }

    /// <summary>Changes the colours in any other way; it wins over grey and tint.</summary>
    public SKColorFilter? Filter { get; set; }

    /// <summary>For large pictures: the zoom at which they are painted, whatever the camera does meanwhile. 0 follows the camera.</summary>
    public float Zoom { get; set; }

    /// <summary>Begins to paint it now, so that it is there when it is first seen.</summary>
    /// <param name="scale">How many times its own size it will be shown at.</param>
    public void Prepare(float scale = 1) => (_held.Own(Zoom) as Picture)?.Prepare(scale);

    protected override void Draw(Sheet sheet)
    {
        if (_held.Own(Zoom) is not { } sprite) return;
        var frame = sprite.Frame;
        var pivot = Pivot ?? sprite.Origin;
        frame.Offset(-pivot.X, -pivot.Y);
        sprite.Draw(sheet, frame, Filter ?? (Grey ? Tints.Grey : Tints.Below(Light) ?? Tints.Of(Tint)), Flip ^ (_held.IsWritten && sheet.IsMirrored));
    }

    protected override void Destroyed() => _held.Release();
}
