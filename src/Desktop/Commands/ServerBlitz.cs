/*
 * Runs one BlitzTrial in a folder that InFolder provides, prints the answer times and counts it
 * brings back, and turns them into the exit code: 0 if every condition of the last line holds, 1
 * otherwise.
 */
using Cowbell.Server.Trials;

namespace Cowbell.Desktop.Commands;

/// <summary>Proves that a tournament is quick with many, that only battles score there, and that its end pays everybody once.</summary>
internal sealed class ServerBlitz : Command
{
    private const double LongestAnswer = 20;

    public override string Name => "server blitz";

    public override string About => "[--players 100000] [--seconds 21] [--lies 1000]: so many play in a tournament, and 500 of them fight there, also with forged reports, until it ends";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var result = InFolder(folder => new BlitzTrial(folder, ContentFolder.Written).Run(options.Get("players", 100_000), options.Get("seconds", 21), options.Get("lies", 1000)));

        foreach (var (call, time) in result.Answers) Print(call, time);
        Print("honest victories", result.Won);
        Print("  that the server denied", result.Denied);
        Print("forged reports", result.Lies);
        Print("  that the server believed", result.Believed);
        Print("all are paid after the end in", result.Settlement, "s");
        Print("players who weren't paid just once", result.Unpaid);
        // At least one honest victory is required, because a run in which nobody won would have no
        // denials to show either. The limit is strict: a Percentile99 of exactly 20 already fails.
        return result is { Won: > 0, Denied: 0, Believed: 0, Unpaid: 0 } && result.Answers.Values.All(static answer => answer.Percentile99 < LongestAnswer) ? 0 : 1;
    }
}
