using SkiaSharp;

namespace Cowbell;

/// <summary>The game's two hands: one for reading, one for headings, buttons and numbers.</summary>
public enum TextFont { Body, Heading }

/// <summary>Where lines stand in their room.</summary>
public enum TextAlign { Right, Center, Left }

/// <summary>How a text looks and what it may do to fit its room.</summary>
public sealed record TextStyle
{
    public TextFont Font { get; init; } = TextFont.Body;
    public float Size { get; init; } = 36;
    public int Weight { get; init; } = 600;
    public SKColor Color { get; init; } = TextColors.Cream;
    public SKColor OutlineColor { get; init; } = TextColors.Plum;

    /// <summary>Width of the stroke behind the letters as a share of their size; half of it shows.</summary>
    public float Outline { get; init; }

    /// <summary>From line to line, as a share of the size.</summary>
    public float LineHeight { get; init; } = 1.5f;

    public TextAlign Align { get; init; } = TextAlign.Right;

    /// <summary>0 for as many as it takes; a text of one line never wraps.</summary>
    public int MaxLines { get; init; }

    /// <summary>The text may shrink to this size before anything else happens; 0 keeps its size.</summary>
    public float MinSize { get; init; }

    /// <summary>What still has no room ends after a whole word with "…"; otherwise it sticks out.</summary>
    public bool Ellipsis { get; init; }
}
