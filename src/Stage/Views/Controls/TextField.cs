/*
 * Turns presses, drags and keys into edits of a text entry, and draws that entry's text with its
 * selection, caret and hint. Input and drawing typeset through the same method, and pointer hits
 * are found with the same corner as the letters are drawn at, so a finger meets the letter it
 * sees. Drawing notes whether the sheet is mirrored, and alignment, padding and hit testing go by
 * that note until the next drawing. The sideways shift of a long line is likewise kept from one
 * call to the next.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>One or more lines that the player writes.</summary>
public sealed class TextField : Element
{
    /// <summary>
    /// The caret is shown for this long and then hidden for as long, counted from `_typedAt`.
    /// </summary>
    private const double Blink = 0.53;

    private static readonly SKColor _marked = new(0x661FA6A0);

    private readonly TextEntry _entry = new();
    private readonly Typesetter _setter = new(), _hintSetter = new();
    private TextStyle _style = new();
    /// <summary>
    /// Kept between calls, so that a long line stands still while the caret moves within the
    /// visible part.
    /// </summary>
    private float _shift;
    private double _typedAt;
    private bool _mirrored;

    public TextField() => _entry.Changed += () => Changed?.Invoke(Text);

    /// <summary>Told of everything that the player writes.</summary>
    public event Action<string>? Changed;

    /// <summary>Told when the player ends a line with Enter.</summary>
    public event Action<string>? Entered;

    /// <summary>What stands in it. Setting it tells nobody.</summary>
    public string Text
    {
        get => _entry.Text;
        set
        {
            // The same text is not set again, so assigning it leaves the entry, with its caret and
            // selection, untouched.
            if (_entry.Text != value) _entry.Set(value);
        }
    }

    /// <summary>What stands there while it is empty.</summary>
    public string Hint { get; set; } = "";

    public Font Font { get; set; } = new(TextFont.Body, 36);

    public int MaxLength { get => _entry.MaxLength; set => _entry.MaxLength = value; }

    public bool Multiline { get => _entry.TakesLines; set => _entry.TakesLines = value; }

    /// <summary>The text can be marked and copied, not changed.</summary>
    public bool ReadOnly { get; set; }

    /// <summary>Whether keys go here.</summary>
    public bool Focused => Stage.Taps.Focus == this;

    /// <summary>Begins to write here.</summary>
    public void Focus()
    {
        Stage.Taps.Focus = this;
        _typedAt = Clock.Frame.Time;
    }

    /// <summary>Begins to write in place of what stands there.</summary>
    public void Replace()
    {
        Focus();
        _entry.SelectAll();
    }

    public override LookState State => Focused ? LookState.On : LookState.None;

    internal override bool Listens => true;

    /// <summary>
    /// Only a drag that goes more sideways than up or down marks text: (10, 4) is taken, (4, 10)
    /// and (5, 5) are not.
    /// </summary>
    internal override bool Follows(Vector2 way) => MathF.Abs(way.X) > MathF.Abs(way.Y);

    internal override void PressChanged(bool down, Vector2 place)
    {
        if (!down) return;
        Focus();
        _entry.MoveTo(PlaceAt(place));
    }

    internal override void DragTo(Drag drag)
    {
        base.DragTo(drag);
        _entry.MoveTo(PlaceAt(drag.Place), select: true);
    }

    internal override void KeyNow(InputEvent key)
    {
        // Any key starts the blinking anew, so the caret stays visible while somebody types.
        _typedAt = Clock.Frame.Time;
        // The arrows go where they point, whichever way the text runs.
        var left = Set(_entry.Text, _setter).RightToLeft ? 1 : -1;
        switch (key)
        {
            case { Kind: InputKind.Text, Text: { } text } when !ReadOnly: _entry.Insert(text); break;
            case { Key: Key.Left }: _entry.Step(left, key.Control, key.Shift); break;
            case { Key: Key.Right }: _entry.Step(-left, key.Control, key.Shift); break;
            case { Key: Key.Home }: _entry.MoveTo(0, key.Shift); break;
            case { Key: Key.End }: _entry.MoveTo(_entry.Text.Length, key.Shift); break;
            case { Key: Key.A, Control: true }: _entry.SelectAll(); break;
            case { Key: Key.C, Control: true }: Copy(_entry.Selected); break;
            // In a read-only field this matches no case, so nothing is cut; copying above has no
            // such condition.
            case { Key: Key.X, Control: true } when !ReadOnly: Copy(_entry.Cut()); break;
            case { Key: Key.V, Control: true } when !ReadOnly: _entry.Insert(Stage.Clipboard.Text); break;
            case { Key: Key.Backspace } when !ReadOnly: _entry.DeleteBack(key.Control); break;
            case { Key: Key.Delete } when !ReadOnly: _entry.DeleteForward(key.Control); break;
            case { Key: Key.Enter } when Multiline && !ReadOnly: _entry.Insert("\n"); break;
            // Also reached by a multiline field that is read-only, because the case before asks
            // for both.
            case { Key: Key.Enter }: Entered?.Invoke(Text); break;
        }
    }

    protected override Vector2 MeasureContent(Vector2 room)
    {
        var text = Set(_entry.Text, _setter);
        return new Vector2(text.Width, text.Height);
    }

    protected override void Draw(Sheet sheet)
    {
        base.Draw(sheet);
        var canvas = sheet.Canvas;
        // Has to be known before `Inner`, `Set` and `Corner` are used below, since they all depend
        // on it.
        _mirrored = sheet.IsMirrored;
        if (_mirrored) sheet.Unmirror();
        var inner = Inner;
        // Saved after unmirroring, so the restore at the end takes back the clip but not that.
        var clean = canvas.Save();
        canvas.ClipRect(inner, antialias: true);
        if (_entry.Text.Length == 0) canvas.DrawText(Set(Hint, _hintSetter), inner, sheet.Alpha * 0.55f);
        var text = Set(_entry.Text, _setter);
        var corner = Corner(text);
        if (Focused)
        {
            // Drawn before the text, so that the letters lie over the marking.
            foreach (var box in text.Selection(_entry.SelectionStart, _entry.SelectionEnd))
            {
                box.Offset(corner);
                canvas.DrawRect(box, Brush.Of(_marked));
            }
        }
        canvas.DrawText(text, SKRect.Create(corner.X, corner.Y, text.Width, text.Height), sheet.Alpha);
        // One round takes 1.06: at 0.3 after the last key the caret is shown, at 0.7 hidden, at
        // 1.2 (0.14 into the next round) shown again.
        if (Focused && !ReadOnly && (Clock.Frame.Time - _typedAt) % (2 * Blink) < Blink)
        {
            var caret = text.CaretAt(_entry.Caret);
            caret.Offset(corner);
            // Wider by 2 on each side and shorter by 14% at each end: a caret 50 high becomes 36.
            caret.Inflate(2, -caret.Height * 0.14f);
            canvas.DrawRect(caret, Brush.Of(InkHere));
        }
        canvas.RestoreToCount(clean);
    }

    private SKRect Inner => _mirrored
        ? new(Area.Left + Pad.Right, Area.Top + Pad.Top, Area.Right - Pad.Left, Area.Bottom - Pad.Bottom)
        : new(Area.Left + Pad.Left, Area.Top + Pad.Top, Area.Right - Pad.Right, Area.Bottom - Pad.Bottom);

    private void Copy(string text)
    {
        if (text.Length > 0) Stage.Clipboard.Text = text;
    }

    private int PlaceAt(Vector2 place)
    {
        var text = Set(_entry.Text, _setter);
        var corner = Corner(text);
        // The text was drawn on an unmirrored sheet, so x changes its sign first; taking off the
        // corner then gives a place within the text.
        return text.PlaceAt((_mirrored ? -place.X : place.X) - corner.X, place.Y - corner.Y);
    }

    /// <summary>Where the text begins; a line longer than the field moves so that the caret stays in sight.</summary>
    private SKPoint Corner(TypesetText text)
    {
        var inner = Inner;
        var place = text.PlaceIn(inner);
        if (text.Width <= inner.Width) _shift = 0;
        else
        {
            var caret = place.X + text.CaretAt(_entry.Caret).Left;
            // With an inner area from 0 to 300, a caret at 340 gives a shift of -43. Back at 100
            // it is seen at 57 and nothing moves; at 20 it would be at -23, so the shift becomes
            // -17.
            if (caret + _shift > inner.Right - 3) _shift = inner.Right - 3 - caret;
            if (caret + _shift < inner.Left + 3) _shift = inner.Left + 3 - caret;
        }
        return new SKPoint(place.X + _shift, place.Y);
    }

    private TypesetText Set(string text, Typesetter with)
    {
        var color = InkHere;
        var align = Align.X switch { 0.5f => TextAlign.Center, 0 => _mirrored ? TextAlign.Right : TextAlign.Left, _ => _mirrored ? TextAlign.Left : TextAlign.Right };
        // The style is made anew only when something in it changed; whatever else is put into it
        // must be compared here too.
        if (_style.Size != Font.Size || _style.Font != Font.Family || _style.Weight != Font.Weight || _style.Color != color || _style.Align != align)
            _style = new TextStyle { Font = Font.Family, Size = Font.Size, Weight = Font.Weight, Color = color, Align = align };
        // A single line never wraps, and `Corner` moves it instead. Tags stay off because players
        // write this text.
        return with.Set(text, _style, Multiline ? Inner.Width : float.PositiveInfinity, tags: false);
    }
}
