using SkiaSharp;

namespace Cowbell;

/// <summary>How a kind of box looks: shapes on each other, coloured by a tone. Each size and state is drawn once and kept as a picture.</summary>
public sealed class Skin
{
    public string Name { get; init; } = "";

    public Tone Tone { get; init; } = null!;

    /// <summary>The tone of whatever can't be used now.</summary>
    public Tone? Disabled { get; init; }

    /// <summary>The tone of whatever is switched on.</summary>
    public Tone? On { get; init; }

    /// <summary>How far everything on it goes down while it is pressed.</summary>
    public float Sink { get; init; }

    public IReadOnlyList<Shape> Shapes { get; internal set; } = [];

    /// <summary>The tone in a state; an element may have its own.</summary>
    public Tone ToneIn(LookState state, Tone? own) =>
        (state & LookState.Disabled) != 0 && Disabled != null ? Disabled
        : (state & LookState.On) != 0 && On != null ? On
        : own ?? Tone;

    /// <summary>Room around the rectangle that outlines and badges need.</summary>
    internal float Reach => reach ??= Shapes.Count == 0 ? 0 : MathF.Ceiling(Shapes.Max(shape => shape.Reach)) + 1;

    private float? reach;

    internal void Draw(SKCanvas canvas, SKSize size, Tone tone, LookState state)
    {
        foreach (var shape in Shapes)
            if (shape.When.Holds(state) && size.Width >= shape.From) shape.Draw(canvas, size, tone);
    }
}
