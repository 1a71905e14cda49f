namespace Cowbell.Game.Pages.Parts;

/// <summary>The one who idles where others get ready to fight: he sleeps beside them, or plays the drum.</summary>
internal static class Sleeper
{
    private const string Id = "Kuala";

    /// <summary>Whether he has time for that: who is in the team isn't there twice.</summary>
    public static bool IsIdle(IEnumerable<string?> team) => !team.Contains(Id);
}
