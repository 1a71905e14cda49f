/*
 * Draws one scene in a real window frame by frame and judges time, processor use and allocation
 * against fixed limits. Run first lets at least 900 frames pass and waits until the page is
 * complete, then collects garbage and measures 600 frames. The local function Measure serves both
 * phases and fills the same arrays, so the warm-up's numbers are overwritten. Medians and
 * percentiles are read from the sorted arrays afterwards, and the exit code is 0 only if each
 * Check holds and the page has no errors.
 */
using System.Diagnostics;
using Cowbell.Workshop.Gallery;

namespace Cowbell.Workshop.Commands;

/// <summary>Measures the frames of a full battle in the real window, one after the other without a pause.</summary>
internal sealed class BenchFrame : Command
{
    private const int Frames = 600;
    /// <summary>
    /// Milliseconds for a frame. MostWork adds up the time of all cores, so it may well be greater
    /// than the time that the frame itself takes.
    /// </summary>
    private const double MostTime = 10, MostWork = 50;

    public override string Name => "bench frame";

    public override string About => "[SCENE] [--size 1920x1080] [--slowest 0]: measures frames of a full battle in the window; --slowest tells of so many what was drawn anew in them";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var stage = new Stage();
        using var window = new Window(stage, "bench", options.Size("size") ?? (1920, 1080));
        // As in the game.
        using (var rehearsal = new Rehearsal(GalleryStage.Content)) rehearsal.Wait();
        var page = GalleryStage.Start(stage);
        page.Open(options.Word(0) ?? "battle/full");
        using var process = Process.GetCurrentProcess();
        var times = new double[Frames];
        var allocated = new double[Frames];
        var works = new double[Frames];
        var (slowest, told) = (options.Get("slowest", 0), new string[Frames]);
        // Until all pictures are there and the code has reached its full speed, that of blows and turns included.
        for (var i = 0; i < 900 || !page.Complete; i++) Measure(i % Frames);
        // As the game does before a battle is seen.
        GC.Collect();

        process.Refresh();
        var processor = process.TotalProcessorTime;
        for (var i = 0; i < Frames; i++) Measure(i);
        process.Refresh();
        var work = (process.TotalProcessorTime - processor).TotalMilliseconds / Frames;

        // Must come before the sorting: told and times share the frame's number as index, and
        // Array.Sort would tear them apart.
        foreach (var frame in Enumerable.Range(0, Frames).OrderByDescending(frame => times[frame]).Take(slowest)) Console.WriteLine(told[frame]);
        Array.Sort(times);
        Array.Sort(allocated);
        // Of 600 sorted values the median is read at index 300 and the 99th percentile at 594, so
        // the five slowest frames don't count for the limit. They show only in the lines that are
        // printed without one.
        var good = Check("frame, median", times[Frames / 2], MostTime, "ms");
        good &= Check("frame, 99th percentile", times[Frames * 99 / 100], 16, "ms");
        good &= Check("processor time a frame, all cores", work, MostWork, "ms");
        Print("frame, slowest", times[^1], "ms");
        Print("processor time, most in a frame", works.Max(), "ms");
        Print($"frames longer than {MostTime} ms", 100.0 * times.Count(static time => time > MostTime) / Frames, "%");
        Print($"frames with more than {MostWork} ms of the processor", 100.0 * works.Count(static busy => busy > MostWork) / Frames, "%");
        good &= Check("allocated a frame, median", allocated[Frames / 2], 4096, "bytes");
        good &= Check("allocated a frame, 99th percentile", allocated[Frames * 99 / 100], 20 * 1024, "bytes");
        good &= Check("pause of the collector after all of them", CollectorPause(), 5, "ms");
        return good && page.Errors.Count == 0 ? 0 : 1;

        void Measure(int frame)
        {
            var (bytes, busy) = (GC.GetAllocatedBytesForCurrentThread(), Environment.CpuUsage.TotalTime);
            var start = Stopwatch.GetTimestamp();
            window.Frame(1 / 60.0);
            times[frame] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            allocated[frame] = GC.GetAllocatedBytesForCurrentThread() - bytes;
            works[frame] = (Environment.CpuUsage.TotalTime - busy).TotalMilliseconds;
            // The description is made after the three values are taken, so its own strings don't
            // count as allocated by this frame.
            if (slowest == 0) return;
            var kinds = stage.Changers.CountBy(static who => who.GetType().Name).OrderByDescending(static kind => kind.Value).Take(8);
            told[frame] = $"{frame}: {times[frame]:0.0} ms, {works[frame]:0} of the processor: {string.Join(", ", kinds.Select(static kind => $"{kind.Value} {kind.Key}"))}";
        }
    }

    // These frames leave so little behind that by itself it wouldn't come; it does once in some minutes of play.
    private static double CollectorPause()
    {
        GC.Collect(0, GCCollectionMode.Forced, blocking: true);
        return GC.GetGCMemoryInfo(GCKind.Ephemeral).PauseDurations[0].TotalMilliseconds;
    }

    /// <summary>
    /// Prints the value in any case and complains on the error stream if it is above the limit; a
    /// value equal to the limit passes. Callers join the results with &amp;=, which doesn't stop at
    /// the first failure, so all values get printed.
    /// </summary>
    private static bool Check(string name, double value, double most, string unit)
    {
        Print(name, value, unit);
        if (value <= most) return true;
        Console.Error.WriteLine($"{name}: expected at most {most} {unit}");
        return false;
    }
}
