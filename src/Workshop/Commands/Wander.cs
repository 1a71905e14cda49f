/*
 * Sends several wanderers tapping through the game, up to four at a time, each with its own seed
 * and its own temporary folder. Their counts run together in shared totals, which are changed only
 * atomically because the walks run in parallel. A single walk that ends in trouble makes the
 * command return 1.
 */
using System.Collections.Concurrent;

namespace Cowbell.Workshop.Commands;

/// <summary>Looks for dead ends: taps wildly through the whole game, and must always find home again.</summary>
internal sealed class Wander : Command
{
    public override string Name => "wander";

    public override string About => "[--taps 2000] [--seeds 10] [--from 1] [--lessons]: taps wildly through the whole game, or as a new player through the lessons, and looks whether there is always a way home";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var (taps, seeds, first) = (options.Get("taps", 2000), options.Get("seeds", 10), options.Get("from", 1));
        var seen = new ConcurrentDictionary<string, int>();
        var learns = options.Has("lessons");
        var (dead, home, learnt) = (0, 0, 0);
        // Seeds run on from the first: --from 5 --seeds 3 walks 5, 6 and 7, so one bad seed can be
        // repeated alone with --seeds 1.
        Parallel.ForEach(Enumerable.Range(first, seeds), new ParallelOptions { MaxDegreeOfParallelism = 4 }, seed =>
        {
            var folder = Directory.CreateTempSubdirectory("cowbell-wander-");
            // The wanderer is disposed before its folder is deleted below.
            using (var wanderer = new Wanderer(folder.FullName, seed, learns))
            {
                if (wanderer.Walk(taps) is { } trouble)
                {
                    Console.Error.WriteLine(trouble);
                    Interlocked.Increment(ref dead);
                }
                else if (learns) Interlocked.Add(ref learnt, wanderer.Learnt);
                Interlocked.Add(ref home, wanderer.Homecomings);
                foreach (var view in wanderer.Seen) seen.AddOrUpdate(view, 1, static (_, count) => count + 1);
            }
            folder.Delete(recursive: true);
        });
        Console.WriteLine($"views: {string.Join(' ', seen.Keys.Order())}");
        // These are the taps asked for, not counted ones; the cast comes before the product, which
        // could be too large for an int.
        Print("taps", (double)taps * seeds);
        Print("came home", home);
        if (learns) Print("lessons learnt", learnt);
        Print("dead ends", dead);
        return dead == 0 ? 0 : 1;
    }
}
