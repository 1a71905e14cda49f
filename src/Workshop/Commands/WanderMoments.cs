/*
 * Has two ways to run: with --play it plays a single player in this process and answers by exit
 * code, otherwise it runs the whole trial. The trial first learns the steps of the lessons, then
 * works through kills and wild taps from one queue, up to four at a time. Tell reports each result
 * and adds its findings to the shared count of faults, which decides the exit code and whether the
 * folder is kept.
 */
using System.Collections.Concurrent;
using System.Diagnostics;

namespace Cowbell.Workshop.Commands;

/// <summary>Proves that nothing a new player does in his lessons locks him in, and that he gets whatever they give, once.</summary>
internal sealed class WanderMoments : Command
{
    public override string Name => "wander moments";

    public override string About => "[--taps 2000] [--at MOMENT] [--seed 1]: has new players tap wildly from each step of the lessons on, kills others with their server at each, and compares what all of them have in the end with one who was left alone";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        if (options.Has("play")) return Play(options.Get("play", ""), options.Get("player", 0));

        var (taps, seed, start) = (options.Get("taps", 2000), options.Get("seed", 1), Stopwatch.GetTimestamp());
        var folder = Directory.CreateTempSubdirectory("cowbell-moments-");
        var trial = new MomentTrial(folder.FullName);
        var steps = trial.Learn();
        // The lessons are still learnt before this; only the list of steps to disturb shrinks to
        // the one named, and the kills are left out.
        if (options.Has("at")) steps = [options.Get("at", "")];
        var (kills, faults) = (0, 0);
        var killed = options.Has("at") ? [] : Enumerable.Range(0, MomentTrial.Players).Select(player => (Action)(() =>
        {
            var (times, found) = trial.Kill(player);
            Interlocked.Add(ref kills, times);
            Tell($"killed {times} times", found);
        }));
        // Both lists hold actions that do nothing until the loop below calls them, kills first.
        var wild = steps.Select(moment => (Action)(() => Tell(moment, trial.Disturb(moment, taps, seed))));
        // One after the other: they take very different times.
        Parallel.ForEach(Partitioner.Create(killed.Concat(wild), EnumerablePartitionerOptions.NoBuffering), new ParallelOptions { MaxDegreeOfParallelism = 4 }, static act => act());

        Print("moments", steps.Count);
        Print("wild taps", (double)taps * steps.Count);
        Print("kills", kills);
        Print("faults", faults);
        Print("time", Stopwatch.GetElapsedTime(start).TotalSeconds, "s");
        // The folder goes only after a clean run, since the traces of a fault lie in it.
        if (faults == 0) folder.Delete(recursive: true);
        else Console.Error.WriteLine($"What they left, and a picture of where each got stuck: {folder.FullName}");
        return faults == 0 ? 0 : 1;

        void Tell(string what, List<string> found)
        {
            Console.WriteLine($"{what}: {(found.Count == 0 ? "all is well" : string.Join("; ", found))}");
            // Each finding counts, not each step: one moment with three troubles adds three.
            Interlocked.Add(ref faults, found.Count);
        }
    }

    private static int Play(string home, int player)
    {
        // Any exception becomes text on the error stream and exit code 1, so a caller can tell
        // failure from the 0 of a good run.
        try
        {
            MomentTrial.Play(home, player);
            return 0;
        }
        catch (Exception error)
        {
            Console.Error.WriteLine(error);
            return 1;
        }
    }
}
