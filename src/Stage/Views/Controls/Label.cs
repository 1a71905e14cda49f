using System.Numerics;

namespace Cowbell;

/// <summary>
/// A text. It breaks only at a width or a limit that somebody gave it, and takes its colour from what it lies on.
/// </summary>
public sealed class Label : Element
{
    private readonly Typesetter _setter = new();
    private TextPictures? _pictures;
    private TextStyle _style = new();
    private bool _mirrored;

    public string Text { get; set; } = "";

    public Font Font { get; set; } = new(TextFont.Body, 36);

    /// <summary>Its own colour instead of the one that can be read here.</summary>
    public Hue? Color { get; set; }

    /// <summary>Width of the dark line around the letters as a share of their size.</summary>
    public float Outline { get; set; }

    /// <summary>The most lines it may have; 0 for as many as it takes.</summary>
    public int Lines { get; set; }

    /// <summary>How wide it grows with its text where nobody says how wide it is.</summary>
    public float Most { get; set; } = float.PositiveInfinity;

    /// <summary>From line to line, as a share of the size.</summary>
    public float LineHeight { get; set; } = 1.5f;

    /// <summary>May shrink to this size where it has no room.</summary>
    public float Least { get; set; }

    /// <summary>False for what players write: no tags are read in it.</summary>
    public bool Tags { get; set; } = true;

    /// <summary>How large its text is where a line may be so long.</summary>
    public Vector2 SizeWithin(float width)
    {
        var text = Set(width, float.PositiveInfinity);
        return new Vector2(text.Width, text.Height);
    }

    private float MostForText => Most - Pad.Size.X;

    private bool Wraps => Width != default || (Left != null && Right != null);

    protected override Vector2 MeasureContent(Vector2 room)
    {
        if (Text.Length == 0) return Vector2.Zero;
        return SizeWithin(float.IsNaN(room.X) ? MostForText : room.X);
    }

    protected override void Draw(Sheet sheet)
    {
        base.Draw(sheet);
        if (Text.Length == 0) return;
        var area = Area;
        area = new SkiaSharp.SKRect(area.Left + Pad.Left, area.Top + Pad.Top, area.Right - Pad.Right, area.Bottom - Pad.Bottom);
        _mirrored = sheet.IsMirrored;
        if (_mirrored)
        {
            sheet.Unmirror();
            (area.Left, area.Right) = (-area.Right, -area.Left);
        }
        var fits = Least > 0;
        var text = Set(Wraps ? area.Width : MostForText, fits && Height != default ? area.Height : float.PositiveInfinity);
        var free = area.Height - text.Height;
        area.Offset(0, free * ((Align.Y ?? 0.5f) - 0.5f));
        if (text.HasPictures) (_pictures ??= new TextPictures()).Draw(text, sheet, area);
        else if (sheet.Alpha < 1 && Stage.Graphics is { } graphics) FadingTexts.Instance.Draw(text, sheet, area, graphics);
        else sheet.Canvas.DrawText(text, area, sheet.Alpha);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        _pictures?.Dispose();
    }

    private TypesetText Set(float width, float height)
    {
        var color = Color is { } own ? own.In(ToneHere) : InkHere;
        // On a mirrored page what is flush right here is seen at the left.
        var align = Align.X switch { 0.5f => TextAlign.Center, 0 => _mirrored ? TextAlign.Right : TextAlign.Left, _ => _mirrored ? TextAlign.Left : TextAlign.Right };
        if (_style.Size != Font.Size || _style.Font != Font.Family || _style.Weight != Font.Weight || _style.Color != color || _style.Outline != Outline
            || _style.LineHeight != LineHeight || _style.Align != align || _style.MaxLines != Lines || _style.MinSize != Least)
            _style = new TextStyle
            {
                Font = Font.Family, Size = Font.Size, Weight = Font.Weight, Color = color, Outline = Outline,
                LineHeight = LineHeight, Align = align, MaxLines = Lines, MinSize = Least, Ellipsis = Lines > 0,
            };
        return _setter.Set(Text, _style, width, height, Tags);
    }
}

/// <summary>A hand and a size: "84" for headings and buttons, "body 36" for reading.</summary>
public readonly record struct Font(TextFont Family, float Size, int Weight = 600);
