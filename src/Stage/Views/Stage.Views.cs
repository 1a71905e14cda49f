namespace Cowbell;

/// <summary>What a player sees and touches of a stage.</summary>
public sealed partial class Stage
{
    /// <summary>The pages and controls of this game.</summary>
    public Views Views { get => _views ?? throw new InvalidOperationException("This stage was given no views."); set => _views = value; }

    /// <summary>Brings what the player does to the elements.</summary>
    public Taps Taps => _taps ??= new Taps(this);

    private Views? _views;
    private Taps? _taps;
}
