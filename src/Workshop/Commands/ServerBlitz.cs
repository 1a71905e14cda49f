/*
 * Runs a BlitzTrial in a folder from InFolder and judges it in two parts. The battles and answer
 * times go through ServerArena.Check, so both commands hold the server to the same limits. The
 * payment after the end is judged here: one player who wasn't paid just once is enough to fail.
 */
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that a tournament is quick with many, that only battles score there, and that its end pays everybody once.</summary>
internal sealed class ServerBlitz : Trial
{
    public override string Name => "server blitz";

    public override string About => "[--players 100000] [--seconds 10] [--battles 2000] [--lies 1100] [--fighters 500]: so many play in a tournament, and some of them fight there, also with forged reports, until it ends";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var result = InFolder(folder => new BlitzTrial(folder, ContentFolder.Written, options.Get("fighters", 500))
            .Run(options.Get("players", 100_000), options.Get("seconds", 10), options.Get("battles", 2000), options.Get("lies", 1100)));

        // Kept in a variable so that the payment lines are printed even when this check fails.
        var good = ServerArena.Check(result.Duels);
        Print("all are paid after the end in", result.Settlement, "s");
        Print("players who weren't paid just once", result.Unpaid);
        return good && result.Unpaid == 0 ? 0 : 1;
    }
}
