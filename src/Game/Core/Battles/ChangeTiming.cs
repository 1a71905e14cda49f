using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.Core.Battles;

/// <summary>Ends trees of changes by the clock of the battle.</summary>
[Kept("A view that leaves a battle ends what plays by its own lifetime.", nameof(CancelTreeAfter))]
public static class ChangeTiming
{
    /// <summary>Stops the whole tree, also what plays, after some milliseconds of game time.</summary>
    public static void CancelTreeAfter(this Change change, int milliseconds)
    {
        change.InitializeCancellationSources();
        Cancel(change, milliseconds / 1000.0).Go();
    }

    private static async Task Cancel(Change change, double seconds)
    {
        await Clock.Game.Delay(seconds, CancellationToken.None);
        change.ForceCancelTree();
    }
}
