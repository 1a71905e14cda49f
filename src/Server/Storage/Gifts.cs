namespace Cowbell.Server.Storage;

/// <summary>What the books call amounts that a player got whatever his record says. Where that has to go back to a copy, they stay his.</summary>
internal static class Gifts
{
    public const string Arena = "arena/payout", Blitz = "blitz", Letter = "letter";

    public static IReadOnlyList<string> All { get; } = [Arena, Blitz, Letter, RemoteCalls.ClaimInbox.Name, RemoteCalls.ClaimBlitzMilestone.Name];
}
