/*
 * Sends many spoiled requests to a server through a StormTrial and judges failures, changes to
 * other players, and growth of memory. Run owns the temporary folder, and reads the server's log
 * from it before deleting it.
 */
using System.Diagnostics;
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that bad requests hurt nobody.</summary>
internal sealed class ServerStorm : Command
{
    private const double Megabyte = 1 << 20;
    /// <summary>
    /// The most that memory may grow between the middle of the trial and its end. Measured from the
    /// middle, what the server takes up while starting doesn't count as growth: 100 MB then allows
    /// anything below 130 MB.
    /// </summary>
    private const double MostGrowth = 1.3;

    public override string Name => "server storm";

    public override string About => "[--requests 100000]: attacks a server with spoiled requests, and looks whether it fails, grows, or lets others be changed";

    public override int Run(string[] args)
    {
        var requests = new Options(args).Get("requests", 100_000);
        var folder = Directory.CreateTempSubdirectory("cowbell-storm-");
        var start = Stopwatch.GetTimestamp();
        var result = new StormTrial(folder.FullName).Run(requests).GetAwaiter().GetResult();
        var log = Path.Combine(folder.FullName, "server", "server.log");
        // The log is shown only when failures were counted; its existence alone isn't held against
        // the server.
        if (result.Failures > 0 && File.Exists(log)) Console.Error.WriteLine(File.ReadAllText(log));
        folder.Delete(recursive: true);

        Print("hostile requests", result.Sent);
        Print("refused", result.Refused);
        Print("failures", result.Failures);
        Print("other players changed", result.Changed);
        Print("memory after half", result.MemoryBefore / Megabyte, "MB");
        Print("memory at the end", result.MemoryAfter / Megabyte, "MB");
        Print("time", Stopwatch.GetElapsedTime(start).TotalSeconds, "s");
        return result is { Failures: 0, Changed: 0 } && result.MemoryAfter < result.MemoryBefore * MostGrowth ? 0 : 1;
    }
}
