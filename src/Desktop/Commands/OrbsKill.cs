/*
 * Has two modes: with `--play` or `--last` it plays a single game in the folder given there,
 * otherwise it runs the whole trial of kills and judges the counts.
 */
using System.Diagnostics;

namespace Cowbell.Desktop.Commands;

/// <summary>Proves that whoever orders an orb gets it, once, whenever his game ends.</summary>
internal sealed class OrbsKill : Command
{
    public override string Name => "orbs kill";

    public override string About => "[--times 50]: kills games between the order of an orb and its prizes, starts them again, and compares what was paid with what was seen";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        if (options.Has("play") || options.Has("last"))
        {
            new OrbKillTrial(options.Get("play", options.Get("last", ""))).Play(options.Has("last"));
            return 0;
        }

        var times = options.Get("times", 50);
        var start = Stopwatch.GetTimestamp();
        var result = InFolder(folder => new OrbKillTrial(folder).Run(times));

        Print("kills", times);
        Print("orders", result.Ordered);
        Print("paid", result.Paid);
        Print("seen by the player", result.Shown);
        Print("time", Stopwatch.GetElapsedTime(start).TotalSeconds, "s");
        // Something must have been paid, or the run would prove nothing. Orders may stay unpaid,
        // but what is paid must be seen: 50 ordered, 48 paid and 48 seen pass; 48 paid and 47 seen
        // fail.
        return result.Paid > 0 && result.Paid == result.Shown && result.Paid <= result.Ordered ? 0 : 1;
    }
}
