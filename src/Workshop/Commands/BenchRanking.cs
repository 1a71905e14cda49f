/*
 * Runs a RankingTrial in a folder from InFolder and holds each answer time that it returns against
 * one limit, from which the exit code follows.
 */
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Measures how long players wait for a page of the rankings.</summary>
internal sealed class BenchRanking : Trial
{
    private const double LongestAnswer = 20;

    public override string Name => "bench ranking";

    public override string About => "[--players 10000] [--seconds 20]: so many stand in the rankings, and 100 of them read there";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var answers = InFolder(folder => new RankingTrial(folder, ContentFolder.Written).Run(options.Get("players", 10_000), options.Get("seconds", 20)));

        var isQuick = true;
        // With &= Print is called for each question even after one was too slow, so the whole list
        // is shown.
        foreach (var (question, time) in answers) isQuick &= Print(question, time, LongestAnswer);
        return isQuick ? 0 : 1;
    }
}
