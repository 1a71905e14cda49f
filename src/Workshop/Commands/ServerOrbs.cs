/*
 * Opens orbs many times through an OrbTrial and compares the prizes with the odds. The trial
 * returns one result for each orb, and all of them are printed before they are judged together, so
 * one bad orb doesn't hide the others.
 */
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that players get out of orbs what their pages promise.</summary>
internal sealed class ServerOrbs : Trial
{
    /// <summary>In standard deviations. One honest trial in thousands gets there.</summary>
    private const double MostDeviation = 4;

    public override string Name => "server orbs";

    public override string About => "[--times 10000]: opens each orb so often, and compares what came with its odds and its price";

    public override int Run(string[] args)
    {
        var results = InFolder(folder => new OrbTrial(folder, ContentFolder.Written).Run(new Options(args).Get("times", 10_000)));

        foreach (var result in results)
        {
            Print(result.Id, result.Openings, "openings");
            Print("  away from its odds", result.Deviation, "standard deviations");
            Print("  prizes that can't be in it", result.Strange);
            Print("  wrongly paid", result.Unpaid);
        }
        // The bound itself is excluded: 3.9 deviations pass and 4 fail. An orb that was never
        // opened fails too, since its zeros would prove nothing.
        return results.TrueForAll(static result => result is { Openings: > 0, Deviation: < MostDeviation, Strange: 0, Unpaid: 0 }) ? 0 : 1;
    }
}
