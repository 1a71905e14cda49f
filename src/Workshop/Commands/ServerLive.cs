/*
 * Has a LiveTrial play many matches at once against a server and judges how they ended. Run makes
 * the temporary folder itself, waits for the asynchronous trial, and reads the server's log before
 * it deletes the folder. The exit code joins three things: the time of answers, the absence of a
 * log, and the trial's own counts.
 */
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that live matches end, and end alike for both, whatever happens to their players.</summary>
internal sealed class ServerLive : Trial
{
    private const double LongestAnswer = 50;

    public override string Name => "server live";

    public override string About => "[--matches 500] [--players 200] [--trouble 0.02] [--nonsense 0] [--think 0] [--pace 20]: so many play live matches at once; at so many steps a line is cut, somebody leaves or falls silent, and so many senseless messages come with each step; the server's clock runs faster, so that nobody waits long for those who are away";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var folder = Directory.CreateTempSubdirectory("cowbell-live-");
        var trouble = double.Parse(options.Get("trouble", "0.02"), System.Globalization.CultureInfo.InvariantCulture);
        var result = new LiveTrial(folder.FullName, ContentFolder.Written, options.Get("players", 200), trouble, options.Get("nonsense", 0), TimeSpan.FromMilliseconds(options.Get("think", 0)), options.Get("pace", 20))
            .Run(options.Get("matches", 500)).GetAwaiter().GetResult();
        var log = Path.Combine(folder.FullName, "server.log");
        // The mere existence of the log counts as failure, even when matches ended alike for both.
        var hasFailed = File.Exists(log);
        if (hasFailed) Console.Error.WriteLine(File.ReadAllText(log));
        folder.Delete(recursive: true);

        Print("matches seen to their end", result.Ended);
        Print("  that ended differently for both", result.Apart);
        Print("given up, or never begun", result.Given);
        Print("lines cut", result.Cuts);
        Print("senseless messages", result.Nonsense);
        // Print both shows the time and says whether it keeps within LongestAnswer; the result is
        // kept for the exit code.
        var isQuick = Print("from the card to the step", result.Answer, LongestAnswer);
        Print("memory at the end", result.MegabytesAfter, "MB");
        // At most five different faults are shown, so that one repeated thousands of times doesn't
        // bury the rest. The exit code goes by the whole list.
        foreach (var fault in result.Faults.Distinct().Take(5)) Console.Error.WriteLine(fault);
        return isQuick && !hasFailed && result is { Ended: > 0, Apart: 0, Faults.Count: 0 } ? 0 : 1;
    }
}
