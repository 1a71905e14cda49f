using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>A value on a bar that fills from the right. With `input="off"` and no handle it shows progress.</summary>
public sealed class Slider : Box
{
    private const float HandleSize = 64;

    private float _wanted;

    /// <summary>Told when the value was changed, by a finger or by <see cref="Value"/>.</summary>
    public event Action<float>? Changed;

    public float Least { get; set; }

    public float Most { get; set; } = 1;

    /// <summary>The value goes in steps of this; 0 for any value.</summary>
    public float Step { get; set; }

    /// <summary>Off: shown in ash, and it can't be moved.</summary>
    public bool Usable { get; set; } = true;

    /// <summary>Fills from the left: the opponent's side.</summary>
    public bool Mirror { get; set; }

    /// <summary>What the full part looks like.</summary>
    public Skin? Fill { get; set; }

    /// <summary>The tone of the full part.</summary>
    public Tone? FillTone { get; set; }

    /// <summary>What the finger moves.</summary>
    public Skin? Handle { get; set; }

    /// <summary>What was last wanted, as far as steps and ends allow it; they may be set later.</summary>
    public float Value
    {
        get
        {
            var value = Step > 0 ? Least + MathF.Round((_wanted - Least) / Step) * Step : _wanted;
            return Math.Clamp(value, Least, Math.Max(Least, Most));
        }
        set
        {
            var before = Value;
            _wanted = value;
            if (Value != before) Changed?.Invoke(Value);
        }
    }

    /// <summary>The value as a share of the way from least to most.</summary>
    public float Share => Most > Least ? (Value - Least) / (Most - Least) : 0;

    public override LookState State => Usable ? LookState.None : LookState.Disabled;

    /// <summary>Sets the value without telling anybody.</summary>
    public void SetSilently(float wanted) => _wanted = wanted;

    internal override bool Listens => Handle != null;

    internal override bool Follows(Vector2 way) => Handle != null && Usable && MathF.Abs(way.X) > MathF.Abs(way.Y);

    internal override void TapNow()
    {
        base.TapNow();
        if (Usable) MoveTo(Object.FromScreen(Stage.Input.Pointer).X);
    }

    internal override void DragTo(Drag drag)
    {
        base.DragTo(drag);
        MoveTo(drag.Place.X);
    }

    protected override void Draw(Sheet sheet)
    {
        base.Draw(sheet);
        if (Fill is { } fill && Share > 0)
        {
            if (Mirror) sheet.Canvas.Scale(-1, 1);
            DrawLook(sheet, fill, Area, FillTone, Share);
            if (Mirror) sheet.Canvas.Scale(-1, 1);
        }
        if (Handle is not { } handle) return;
        var x = (Mirror ? -1 : 1) * (Size.X / 2 - Share * Size.X);
        DrawLook(sheet, handle, SKRect.Create(x - HandleSize / 2, -HandleSize / 2, HandleSize, HandleSize), null);
    }

    private void MoveTo(float x) => Value = Least + (Most - Least) * Math.Clamp(0.5f - (Mirror ? -x : x) / Size.X, 0, 1);
}
