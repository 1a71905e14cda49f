using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that the arena's ladder is quick with many, that no place on it is lost, and that only battles win there.</summary>
internal sealed class ServerArena : Trial
{
    public override string Name => "server arena";

    public override string About => "[--players 100000] [--seconds 20] [--battles 10000] [--lies 1100] [--fighters 500]: so many stand on the ladder, and some of them fight there, also with forged reports";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var result = InFolder(folder => new ArenaTrial(folder, ContentFolder.Written, options.Get("fighters", 500))
            .Run(options.Get("players", 100_000), options.Get("seconds", 20), options.Get("battles", 10_000), options.Get("lies", 1100)));

        var good = Check(result.Duels);
        Print("ranks not held by exactly one", result.Misplaced);
        return good && result.Misplaced == 0 ? 0 : 1;
    }

    /// <summary>Tells how quick and how just a server was; whether that is enough.</summary>
    internal static bool Check(DuelResult result)
    {
        const double LongestAnswer = 20, LongestDecision = 1;
        var isQuick = true;
        foreach (var (call, time) in result.Answers) isQuick &= Print(call, time, LongestAnswer);
        Print("battles", result.Finished);
        Print("honest victories", result.Won);
        Print("  that the server denied", result.Denied);
        Print("forged victories", result.Lies);
        Print("  that the server believed", result.Believed);
        Print("borrowed moves that do win", result.Borrowed);
        Print("a battle fought again", result.RefereeMS, "ms");
        return isQuick && result is { Won: > 0, Denied: 0, Believed: 0, RefereeMS: > 0 and < LongestDecision };
    }
}
