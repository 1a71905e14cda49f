namespace Cowbell.Workshop.Gallery;

/// <summary>A box that stays in a state, so that the gallery can show it.</summary>
public sealed class Specimen : Box
{
    public LookState As { get; set; }

    public override LookState State => As;
}
