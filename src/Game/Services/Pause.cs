namespace Cowbell.Game.Services;

/// <summary>
/// The time between two fights, in which the player taps away one talk at most, besides his prizes. Whoever has something to say after that
/// says it in passing, and nobody waits for it.
/// </summary>
public sealed class Pause : SceneSingleton<Pause>
{
    /// <summary>Whether he has had his talk.</summary>
    public bool HasListened { get; private set; }

    /// <summary>He has tapped something away that was said to him.</summary>
    public void Listen() => HasListened = true;

    /// <summary>A fight is over.</summary>
    public void Begin() => HasListened = false;
}
