/*
 * Runs a KillTrial in a folder from InFolder and prints how the server's books compare with its
 * answers. Success needs both kinds of wrong amounts to be zero.
 */
using System.Diagnostics;
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that a killed server loses nothing and pays nothing twice.</summary>
internal sealed class ServerKill : Trial
{
    public override string Name => "server kill";

    public override string About => "[--times 500]: kills a server while players pay and are paid, and compares its books with what they were told";

    public override int Run(string[] args)
    {
        var times = new Options(args).Get("times", 500);
        var start = Stopwatch.GetTimestamp();
        var result = InFolder(folder => new KillTrial(folder, ContentFolder.Written).Run(times));

        Print("kills", times);
        Print("answered calls", result.Answered);
        Print("answered after repeating", result.Repeated);
        Print("amounts that aren't their ledger's sum", result.Unbalanced);
        Print("amounts that aren't what the answers said", result.Wrong);
        Print("time", Stopwatch.GetElapsedTime(start).TotalSeconds, "s");
        // At least one answered call is required as well, because a server that never answered
        // would have no wrong amounts either and would otherwise pass.
        return result is { Unbalanced: 0, Wrong: 0, Answered: > 0 } ? 0 : 1;
    }
}
