namespace Cowbell;

/// <summary>What a player sees and touches of a stage.</summary>
public sealed partial class Stage
{
    /// <summary>The pages and controls of this game.</summary>
    public Views Views { get => views ?? throw new InvalidOperationException("This stage was given no views."); set => views = value; }

    /// <summary>Brings what the player does to the elements.</summary>
    public Taps Taps => taps ??= new Taps(this);

    private Views? views;
    private Taps? taps;
}
