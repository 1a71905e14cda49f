using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>One or more lines that the player writes.</summary>
public sealed class TextField : Element
{
    private const double Blink = 0.53;

    private static readonly SKColor marked = new(0x661FA6A0);

    private readonly TextEntry entry = new();
    private readonly Typesetter setter = new(), hintSetter = new();
    private TextStyle style = new();
    private float shift;
    private double typedAt;

    public TextField() => entry.Changed += () => Changed?.Invoke(Text);

    /// <summary>Told of everything that the player writes.</summary>
    public event Action<string>? Changed;

    /// <summary>Told when the player ends a line with Enter.</summary>
    public event Action<string>? Entered;

    /// <summary>What stands in it. Setting it tells nobody.</summary>
    public string Text
    {
        get => entry.Text;
        set
        {
            if (entry.Text != value) entry.Set(value);
        }
    }

    /// <summary>What stands there while it is empty.</summary>
    public string Hint { get; set; } = "";

    public Font Font { get; set; } = new(TextFont.Body, 36);

    public int MaxLength { get => entry.MaxLength; set => entry.MaxLength = value; }

    public bool Multiline { get => entry.TakesLines; set => entry.TakesLines = value; }

    /// <summary>The text can be marked and copied, not changed.</summary>
    public bool ReadOnly { get; set; }

    /// <summary>Whether keys go here.</summary>
    public bool Focused => Stage.Taps.Focus == this;

    /// <summary>Begins to write here.</summary>
    public void Focus()
    {
        Stage.Taps.Focus = this;
        typedAt = Clock.Frame.Time;
    }

    public override LookState State => Focused ? LookState.On : LookState.None;

    internal override bool Listens => true;

    internal override bool Follows(Vector2 way) => MathF.Abs(way.X) > MathF.Abs(way.Y);

    internal override void PressChanged(bool down, Vector2 place)
    {
        if (!down) return;
        Focus();
        entry.MoveTo(PlaceAt(place));
    }

    internal override void DragTo(Drag drag)
    {
        base.DragTo(drag);
        entry.MoveTo(PlaceAt(drag.Place), select: true);
    }

    internal override void KeyNow(InputEvent key)
    {
        typedAt = Clock.Frame.Time;
        // The arrows go where they point, whichever way the text runs.
        var left = Set(entry.Text, setter).RightToLeft ? 1 : -1;
        switch (key)
        {
            case { Kind: InputKind.Text, Text: { } text } when !ReadOnly: entry.Insert(text); break;
            case { Key: Key.Left }: entry.Step(left, key.Control, key.Shift); break;
            case { Key: Key.Right }: entry.Step(-left, key.Control, key.Shift); break;
            case { Key: Key.Home }: entry.MoveTo(0, key.Shift); break;
            case { Key: Key.End }: entry.MoveTo(entry.Text.Length, key.Shift); break;
            case { Key: Key.A, Control: true }: entry.SelectAll(); break;
            case { Key: Key.C, Control: true }: Copy(entry.Selected); break;
            case { Key: Key.X, Control: true } when !ReadOnly: Copy(entry.Cut()); break;
            case { Key: Key.V, Control: true } when !ReadOnly: entry.Insert(Stage.Clipboard.Text); break;
            case { Key: Key.Backspace } when !ReadOnly: entry.DeleteBack(key.Control); break;
            case { Key: Key.Delete } when !ReadOnly: entry.DeleteForward(key.Control); break;
            case { Key: Key.Enter } when Multiline && !ReadOnly: entry.Insert("\n"); break;
            case { Key: Key.Enter }: Entered?.Invoke(Text); break;
        }
    }

    protected override Vector2 MeasureContent(Vector2 room)
    {
        var text = Set(entry.Text, setter);
        return new Vector2(text.Width, text.Height);
    }

    protected override void Draw(Sheet sheet)
    {
        base.Draw(sheet);
        var canvas = sheet.Canvas;
        var inner = Inner;
        var clean = canvas.Save();
        canvas.ClipRect(inner, antialias: true);
        if (entry.Text.Length == 0) Set(Hint, hintSetter).Draw(canvas, inner, sheet.Alpha * 0.55f);
        var text = Set(entry.Text, setter);
        var corner = Corner(text);
        if (Focused)
        {
            foreach (var box in text.Selection(entry.SelectionStart, entry.SelectionEnd))
            {
                box.Offset(corner);
                canvas.DrawRect(box, Brush.Of(marked));
            }
        }
        text.Draw(canvas, SKRect.Create(corner.X, corner.Y, text.Width, text.Height), sheet.Alpha);
        if (Focused && !ReadOnly && (Clock.Frame.Time - typedAt) % (2 * Blink) < Blink)
        {
            var caret = text.CaretAt(entry.Caret);
            caret.Offset(corner);
            caret.Inflate(2, -caret.Height * 0.14f);
            canvas.DrawRect(caret, Brush.Of(InkHere));
        }
        canvas.RestoreToCount(clean);
    }

    private SKRect Inner => new(Area.Left + Pad.Left, Area.Top + Pad.Top, Area.Right - Pad.Right, Area.Bottom - Pad.Bottom);

    private void Copy(string text)
    {
        if (text.Length > 0) Stage.Clipboard.Text = text;
    }

    private int PlaceAt(Vector2 place)
    {
        var text = Set(entry.Text, setter);
        var corner = Corner(text);
        return text.PlaceAt(place.X - corner.X, place.Y - corner.Y);
    }

    /// <summary>Where the text begins; a line longer than the field moves so that the caret stays in sight.</summary>
    private SKPoint Corner(TypesetText text)
    {
        var inner = Inner;
        var place = text.PlaceIn(inner);
        if (text.Width <= inner.Width) shift = 0;
        else
        {
            var caret = place.X + text.CaretAt(entry.Caret).Left;
            if (caret + shift > inner.Right - 3) shift = inner.Right - 3 - caret;
            if (caret + shift < inner.Left + 3) shift = inner.Left + 3 - caret;
        }
        return new SKPoint(place.X + shift, place.Y);
    }

    private TypesetText Set(string text, Typesetter with)
    {
        var color = InkHere;
        var align = Align.X switch { 0 => TextAlign.Left, 0.5f => TextAlign.Center, _ => TextAlign.Right };
        if (style.Size != Font.Size || style.Font != Font.Family || style.Weight != Font.Weight || style.Color != color || style.Align != align)
            style = new TextStyle { Font = Font.Family, Size = Font.Size, Weight = Font.Weight, Color = color, Align = align };
        return with.Set(text, style, Multiline ? Inner.Width : float.PositiveInfinity, tags: false);
    }
}
