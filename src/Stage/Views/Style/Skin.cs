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

    /// <summary>The colour of texts on it, where the tone's own can't be read.</summary>
    public Hue? Ink { get; init; }

    /// <summary>A look that it begins with: tones and shapes.</summary>
    public Skin? Like
    {
        get => _like;
        init
        {
            _like = value;
            (Tone, Disabled, On, Sink, Ink) = (value!.Tone, value.Disabled, value.On, value.Sink, value.Ink);
        }
    }

    public IReadOnlyList<Shape> Shapes { get; internal set; } = [];

    /// <summary>The tone in a state; an element may have its own.</summary>
    public Tone ToneIn(LookState state, Tone? own) =>
        (state & LookState.Disabled) != 0 && Disabled != null ? Disabled
        : (state & LookState.On) != 0 && On != null ? On
        : own ?? Tone;

    /// <summary>Set where it is nothing but a bare rectangle of one colour or two: that needs no picture.</summary>
    internal Fill? Flat => Shapes is [BoxShape { IsFlat: true, Fill: { } fill }] ? fill : null;

    /// <summary>The states in which it looks different.</summary>
    internal LookState Heeds => _heeds ??= Shapes.Aggregate(LookState.None, static (all, shape) => all | shape.When.Must | shape.When.MustNot);

    /// <summary>Room around the rectangle that outlines and badges need.</summary>
    internal float Reach => _reach ??= Shapes.Count == 0 ? 0 : MathF.Ceiling(Shapes.Max(shape => shape.Reach)) + 1;

    private readonly Skin? _like;
    private float? _reach;
    private LookState? _heeds;

    internal void Draw(SKCanvas canvas, SKSize size, Tone tone, LookState state)
    {
        foreach (var shape in Shapes)
            if (shape.When.Holds(state) && size.Width >= shape.From) shape.Draw(canvas, size, tone);
    }
}
