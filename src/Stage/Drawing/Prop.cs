using SkiaSharp;

namespace Cowbell;

/// <summary>A picture that stands in the world, held at its own turning point or any other.</summary>
public sealed class Prop : Component, ISpriteHolder
{
    private string _art = "";
    private Sprite? _given, _shown;

    /// <summary>The picture's address, such as `places/objects/weapon-bottle`.</summary>
    public string Art
    {
        get => _art;
        set
        {
            if (_art == value) return;
            Sprite = null;
            _art = value;
        }
    }

    /// <summary>What is shown; pictures from outside are put here. They stay their giver's: the prop draws from a handle of its own.</summary>
    public Sprite? Sprite
    {
        get => _given ?? Shown;
        set
        {
            _shown?.Dispose();
            (_given, _shown, _art) = (value, null, "");
        }
    }

    /// <summary>The point of its drawing that lies on the object's place; without one, the point around which it was drawn to turn.</summary>
    public SKPoint? Pivot { get; set; }

    /// <summary>Multiplied with its colours.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    public bool Grey { get; set; }

    /// <summary>Changes the colours in any other way; it wins over grey and tint.</summary>
    public SKColorFilter? Filter { get; set; }

    /// <summary>For large pictures: the zoom at which they are painted, whatever the camera does meanwhile. 0 follows the camera.</summary>
    public float Zoom { get; set; }

    private Sprite? Shown => _shown ??= _given?.Another() ?? (_art.Length == 0 ? null : Pictures.Instance.Get(_art, Zoom));

    /// <summary>Begins to paint it now, so that it is there when it is first seen.</summary>
    /// <param name="scale">How many times its own size it will be shown at.</param>
    public void Prepare(float scale = 1) => (Shown as Picture)?.Prepare(scale);

    protected override void Draw(Sheet sheet)
    {
        if (Shown is not { } sprite) return;
        var frame = sprite.Frame;
        var pivot = Pivot ?? sprite.Origin;
        frame.Offset(-pivot.X, -pivot.Y);
        sprite.Draw(sheet, frame, Filter ?? (Grey ? Tints.Grey : Tints.Of(Tint)));
    }

    protected override void Destroyed() => _shown?.Dispose();
}
