/*
 * Has a PlayKillTrial kill games and start them again, then prints what was ordered, paid, shown,
 * won and rewarded. The trial itself decides through IsRight whether the books agree, and that
 * gives the exit code. The same command can also play in a folder that it is given, without a
 * report.
 */
using System.Diagnostics;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that a game can end at any moment: whoever has won or paid gets what he is owed, once.</summary>
internal sealed class PlayKill : Trial
{
    public override string Name => "play kill";

    public override string About => "[--times 50]: kills games between the order of an orb and its prizes, and over the cheers for a victory, starts them again, and compares what was paid with what was won and seen";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        // These two options aren't in About. Their value is the folder, --play going before
        // --last, and Play is told whether --last was there.
        if (options.Has("play") || options.Has("last"))
        {
            new PlayKillTrial(options.Get("play", options.Get("last", ""))).Play(options.Has("last"));
            return 0;
        }

        var times = options.Get("times", 50);
        var start = Stopwatch.GetTimestamp();
        var result = InFolder(folder => new PlayKillTrial(folder).Run(times));

        Print("kills", times);
        Print("orbs ordered", result.Ordered);
        Print("orbs paid", result.Paid);
        Print("orbs seen by the player", result.Shown);
        Print("battles won", result.Won);
        Print("battles rewarded", result.Rewarded);
        Print("amounts that aren't their ledger's sum", result.Unbalanced);
        Print("time", Stopwatch.GetElapsedTime(start).TotalSeconds, "s");
        return result.IsRight ? 0 : 1;
    }
}
