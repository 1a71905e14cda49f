using SkiaSharp;

namespace Cowbell;

/// <summary>A picture that stands in the world, held at its own turning point or any other.</summary>
public sealed class Prop : Component
{
    private string art = "";
    private Sprite? sprite;

    /// <summary>The picture's address, such as `places/objects/weapon-bottle`.</summary>
    public string Art
    {
        get => art;
        set
        {
            if (art == value) return;
            Release();
            art = value;
        }
    }

    /// <summary>The point of its drawing that lies on the object's place; without one, the point around which it was drawn to turn.</summary>
    public SKPoint? Pivot { get; set; }

    /// <summary>Multiplied with its colours.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    public bool Grey { get; set; }

    /// <summary>For large pictures: the zoom at which they are painted, whatever the camera does meanwhile. 0 follows the camera.</summary>
    public float Zoom { get; set; }

    /// <summary>Begins to paint it now, so that it is there when it is first seen.</summary>
    public void Prepare() => (Sprite as Picture)?.Prepare();

    private Sprite? Sprite => sprite ??= art.Length == 0 ? null : Pictures.Instance.Get(art, Zoom);

    protected override void Draw(Sheet sheet)
    {
        if (Sprite is not Picture picture) return;
        var filter = Grey ? Tints.Grey : Tints.Of(Tint);
        var pivot = Pivot ?? picture.Origin;
        var frame = picture.Frame;
        frame.Offset(-pivot.X, -pivot.Y);
        picture.Draw(sheet, frame, filter);
    }

    protected override void Destroyed() => Release();

    private void Release()
    {
        sprite?.Dispose();
        sprite = null;
    }
}
