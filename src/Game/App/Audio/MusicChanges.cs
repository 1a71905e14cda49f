namespace Cowbell.Game.App.Audio;

/// <summary>How the game's pieces give way to each other; `sounds.md` says why.</summary>
internal static class MusicChanges
{
    private const double BattleBar = 0.95;

    /// <param name="from">What is heard now; null for silence, or for something that is already going.</param>
    public static MusicChange Between(string? from, string to) => (from, to) switch
    {
        ("battle", "boss") => new() { Bar = BattleBar },
        (_, "battle" or "boss") => new() { Out = 0.4, Pause = 0.3 },
        (_, "victory" or "defeat") => new() { Out = 0.3, Pause = 0.8 },
        ("victory" or "defeat", _) => new() { AtEnd = true, In = 2, From = 10 },
        (_, "menu") => new() { Out = 1.2, In = from is null ? 0.3 : 1.2, GoesOn = true },
        _ => new() { Out = 1.2, In = 1.2 },
    };
}
