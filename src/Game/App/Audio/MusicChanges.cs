namespace Cowbell.Game.App.Audio;

/// <summary>How the game's pieces give way to each other; `sounds.md` says why.</summary>
internal static class MusicChanges
{
    private const double BattleBar = 0.95, Overture = 7.6, SecondOpening = 95;

    /// <summary>Until the first note of a result's music.</summary>
    public const double BeforeResult = 0.8;

    /// <summary>The second of the battle's piece at which a fight begins.</summary>
    public static double OpeningOf(int fight, bool withoutOverture) => (fight % 2 == 0 ? 0 : SecondOpening) + (withoutOverture ? Overture : 0);

    /// <param name="from">What is heard now; null for silence, or for something that is already going.</param>
    public static MusicChange Between(string? from, string to) => (from, to) switch
    {
        ("battle", "boss") => new() { Bar = BattleBar },
        (_, "battle" or "boss") => new() { Out = 0.4, Pause = 0.3 },
        (_, "victory" or "defeat") => new() { Out = 0.3, Pause = BeforeResult },
        ("victory" or "defeat", _) => new() { AtEnd = true, In = 2, GoesOn = true },
        (_, "menu") => new() { Out = 1.2, In = from is null ? 0.3 : 1.2, GoesOn = true },
        _ => new() { Out = 1.2, In = 1.2 },
    };
}
