using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>How a picture gets into a rectangle of other proportions.</summary>
public enum Fit { Whole, Cover, Stretch }

/// <summary>A picture. With one side given it keeps its proportions.</summary>
public sealed class Image : Element, ISpriteHolder
{
    private HeldSprite _held;

    /// <summary>A picture of the game, by its address.</summary>
    public ArtName? Art { get => _held.Address is { } address ? new ArtName(address) : null; set => _held.Show(value?.Address); }

    /// <summary>What is shown; pictures from outside are put here, and stay their giver's.</summary>
    public Sprite? Sprite { get => _held.Sprite(); set => _held.Show(value); }

    public Fit Fit { get; set; }

    public bool Flip { get; set; }

    public bool Grey { get; set; }

    /// <summary>Multiplied with the picture's colours.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    /// <summary>Changes the colours in any other way, for flashes and the like; it wins over grey and tint.</summary>
    public SKColorFilter? Filter { get; set; }

    /// <summary>Radius of its corners.</summary>
    public float Round { get; set; }

    protected override Vector2 MeasureContent(Vector2 room)
    {
        if (_held.Own() is not { } picture) return Vector2.Zero;
        var own = new Vector2(picture.Size.Width, picture.Size.Height);
        return !float.IsNaN(room.X) ? new Vector2(room.X, room.X * own.Y / own.X)
            : !float.IsNaN(room.Y) ? new Vector2(room.Y * own.X / own.Y, room.Y)
            : own;
    }

    protected override void Draw(Sheet sheet)
    {
        base.Draw(sheet);
        if (_held.Own() is not { } picture) return;
        var clean = sheet.Canvas.Save();
        var target = Target(picture.Size);
        // To clip something turned takes a mask of its own in every frame.
        if (Round > 0 && sheet.Turned && picture is Picture && !Flip) sheet.Cut = (Area, Round);
        else if (Round > 0) sheet.ClipRound(Area, Round);
        else if (Fit == Fit.Cover) sheet.Canvas.ClipRect(Area, antialias: true);
        var alpha = sheet.Alpha;
        if ((State & LookState.Disabled) != 0) sheet.Alpha *= 0.5f;
        picture.Draw(sheet, target, Filter ?? (Grey ? Tints.Grey : Tints.Of(Tint)), Flip ^ (_held.IsWritten && sheet.IsMirrored));
        (sheet.Alpha, sheet.Cut) = (alpha, null);
        sheet.Canvas.RestoreToCount(clean);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        _held.Release();
    }

    private SKRect Target(SKSize own)
    {
        var room = new Vector2(Size.X - Pad.Size.X, Size.Y - Pad.Size.Y);
        var middle = Pad.Shift;
        var (across, down) = (room.X / own.Width, room.Y / own.Height);
        if (Fit != Fit.Stretch) across = down = Fit == Fit.Cover ? Math.Max(across, down) : Math.Min(across, down);
        var size = new Vector2(own.Width * across, own.Height * down) / 2;
        return new SKRect(middle.X - size.X, middle.Y - size.Y, middle.X + size.X, middle.Y + size.Y);
    }
}
