namespace Cowbell;

/// <summary>What a player sees and touches of a stage.</summary>
public sealed partial class Stage
{
    /// <summary>The pages and controls of this game.</summary>
    public Views Views { get => _views ?? throw new InvalidOperationException("This stage was given no views."); set => _views = value; }

    /// <summary>Whether the player reads from the left to the right.</summary>
    internal bool ReadsFromLeft => _views is { ReadsFromLeft: true };

    /// <summary>Brings what the player does to the elements.</summary>
    public Taps Taps => _taps ??= new Taps(this);

    /// <summary>The colour of a tone of the stylesheet, for texts.</summary>
    internal bool TryReadTone(ReadOnlySpan<char> name, out SkiaSharp.SKColor color)
    {
        Tone? tone = null;
        _views?.Style.Tones.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(name, out tone);
        color = tone?.Base ?? default;
        return tone is not null;
    }

    private Views? _views;
    private Taps? _taps;
}
