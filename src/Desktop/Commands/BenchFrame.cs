/*
 * Draws a gallery page in a window, first until it has settled and then for a fixed number of
 * timed frames, and holds four figures against limits. Run reads the counters for processor time
 * and memory on both sides of the timed loop, so whatever is added between those readings is
 * measured too. Check prints each figure and answers whether it keeps its limit; one miss, or an
 * error on the page, makes the exit code 1.
 */
using System.Diagnostics;
using Cowbell.Game.Gallery;

namespace Cowbell.Desktop.Commands;

/// <summary>Measures the frames of a full battle in the real window, one after the other without a pause.</summary>
internal sealed class BenchFrame : Command
{
    private const int Frames = 600;

    public override string Name => "bench frame";

    public override string About => "[SCENE] [--size 1920x1080]: measures frames of a full battle in the window";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var stage = new Stage();
        using var window = new Window(stage, "bench", options.Size("size") ?? (1920, 1080));
        var page = GalleryStage.Start(stage);
        page.Open(options.Word(0) ?? "battle/full");
        // Until all pictures are there and the code has reached its full speed.
        for (var i = 0; i < 300 || !page.Complete; i++) window.Frame(1 / 60.0);

        using var process = Process.GetCurrentProcess();
        // Made before the allocation counter is read, so the array itself isn't counted.
        var times = new double[Frames];
        // Process keeps the values it has read; without Refresh the second reading of the
        // processor time could repeat the first.
        process.Refresh();
        var processor = process.TotalProcessorTime;
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < Frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            window.Frame(1 / 60.0);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        var allocated = (GC.GetAllocatedBytesForCurrentThread() - bytes) / (double)Frames;
        process.Refresh();
        var work = (process.TotalProcessorTime - processor).TotalMilliseconds / Frames;

        // Sorted, an index is a rank: of 600 frames, 600 * 99 / 100 = 594 leaves five slower ones
        // that may pass the limit unseen.
        Array.Sort(times);
        var good = Check("frame, median", times[Frames / 2], 10, "ms");
        good &= Check("frame, 99th percentile", times[Frames * 99 / 100], 16, "ms");
        // This sums the threads of the whole process, so it can be more than the frame's own
        // duration; the allocations below are those of this thread alone.
        good &= Check("processor time a frame, all cores", work, 50, "ms");
        good &= Check("allocated a frame", allocated, 20 * 1024, "bytes");
        return good && page.Errors.Count == 0 ? 0 : 1;
    }

    private static bool Check(string name, double value, double most, string unit)
    {
        Print(name, value, unit);
        if (value <= most) return true;
        Console.Error.WriteLine($"{name}: expected at most {most} {unit}");
        return false;
    }
}
