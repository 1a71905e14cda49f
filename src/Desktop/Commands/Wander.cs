/*
 * Sends one Wanderer per seed through the game, several at a time, each in a temporary folder of
 * its own. The walks add up their results in shared counters, and a single dead end makes the
 * command fail.
 */
using System.Collections.Concurrent;

namespace Cowbell.Desktop.Commands;

/// <summary>Looks for dead ends: taps wildly through the whole game, and must always find home again.</summary>
internal sealed class Wander : Command
{
    public override string Name => "wander";

    public override string About => "[--taps 2000] [--seeds 10] [--from 1]: taps wildly through the whole game, and looks whether there is always a way home";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var (taps, seeds, first) = (options.Get("taps", 2000), options.Get("seeds", 10), options.Get("from", 1));
        var seen = new ConcurrentDictionary<string, int>();
        var (dead, home) = (0, 0);
        // With --from 5 --seeds 3 the seeds are 5, 6 and 7, so one walk can be repeated alone by
        // its seed. The walks run on several threads, which is why the counters change only
        // through Interlocked.
        Parallel.ForEach(Enumerable.Range(first, seeds), new ParallelOptions { MaxDegreeOfParallelism = 4 }, seed =>
        {
            var folder = Directory.CreateTempSubdirectory("cowbell-wander-");
            using (var wanderer = new Wanderer(folder.FullName, seed))
            {
                if (wanderer.Walk(taps) is { } trouble)
                {
                    Console.Error.WriteLine(trouble);
                    Interlocked.Increment(ref dead);
                }
                Interlocked.Add(ref home, wanderer.Homecomings);
                foreach (var view in wanderer.Seen) seen.AddOrUpdate(view, 1, static (_, count) => count + 1);
            }
            // Only after the wanderer has been disposed, as it works in this folder.
            folder.Delete(recursive: true);
        });
        Console.WriteLine($"views: {string.Join(' ', seen.Keys.Order())}");
        // The taps that were asked for, not counted ones; as a double the product can't overflow
        // an int.
        Print("taps", (double)taps * seeds);
        Print("came home", home);
        Print("dead ends", dead);
        return dead == 0 ? 0 : 1;
    }
}
