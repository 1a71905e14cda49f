using SkiaSharp;

namespace Cowbell;

/// <summary>
/// A slot of a figure on its own: the weapon that was thrown and flies through the scene. It turns about the joint by which it is held,
/// and is as large as in the figure's own drawing.
/// </summary>
public sealed class LoosePart : Sprite
{
    private readonly Actor _owner;
    private readonly int[] _parts;

    internal LoosePart(Actor owner, int[] parts)
    {
        _owner = owner;
        _parts = parts;
        var all = owner.Species.Parts;
        foreach (var part in parts) Frame = Frame.IsEmpty ? all[part].Bounds : SKRect.Union(Frame, all[part].Bounds);
        if (parts.Length > 0 && owner.Species.Joint(all[parts[0]].Bone) is var joint) Origin = new SKPoint(joint.X, joint.Y);
    }

    public override SKRect Frame { get; }

    public override SKPoint Origin { get; }

    public override Texture Texture
    {
        get
        {
            using var surface = SKSurface.Create(new SKImageInfo((int)Math.Max(1, Frame.Width), (int)Math.Max(1, Frame.Height)));
            Draw(new Sheet { Canvas = new Paper(surface.Canvas) }, SKRect.Create(Frame.Width, Frame.Height));
            return new Texture(surface.Snapshot());
        }
    }

    public override Sprite Another() => new LoosePart(_owner, _parts);

    public override void Draw(Sheet sheet, SKRect target, SKColorFilter? filter = null, bool flip = false)
    {
        if (!Alive || Frame.IsEmpty || _owner.Atlas is not { } atlas) return;
        var canvas = sheet.Canvas;
        canvas.Save();
        canvas.Translate(flip ? target.Right : target.Left, target.Top);
        canvas.Scale(target.Width / Frame.Width * (flip ? -1 : 1), target.Height / Frame.Height);
        canvas.Translate(-Frame.Left, -Frame.Top);
        foreach (var part in _parts)
        {
            var source = atlas.Sources[part];
            var area = SKRect.Create(atlas.Origins[part].X, atlas.Origins[part].Y, source.Width / atlas.Density, source.Height / atlas.Density);
            canvas.DrawImage(atlas.Image, source, area, new SKSamplingOptions(SKFilterMode.Linear), Brush.Of(sheet, filter));
        }
        canvas.Restore();
    }

    protected override void Release() { }
}
