using System.Diagnostics;
using Cowbell.Workshop.Gallery;

namespace Cowbell.Workshop.Commands;

/// <summary>Measures a frame of each scene that the gallery has, one after the other in one window.</summary>
internal sealed class BenchPages : Command
{
    /// <summary>A battle is there after so many frames: its fighters have come, the camera is near, and the displays stand.</summary>
    private const int FramesToCome = 300;

    private const int Frames = 90;
    private const double MostTime = 8, MostWork = 40, MostLeft = 20;

    public override string Name => "bench pages";

    public override string About => "[BEGINNING] [--size 1920x1080]: measures a frame of each scene whose name begins so, and marks those that are dear; what it marks, `bench frame` looks at more closely";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var wanted = GalleryScene.All.Where(entry => entry.Name.StartsWith(options.Word(0) ?? "", StringComparison.Ordinal)).ToArray();
        var stage = new Stage();
        using var window = new Window(stage, "bench", options.Size("size") ?? (1920, 1080));
        // As in the game: what is measured isn't how the code gets its speed.
        using (var rehearsal = new Rehearsal(GalleryStage.Content)) rehearsal.Wait();
        var page = GalleryStage.Start(stage);
        var (times, left) = (new double[Frames], new double[Frames]);
        var dear = 0;
        foreach (var entry in wanted)
        {
            page.Open(entry.Name);
            // Until all pictures are there and whatever comes in has come.
            for (var i = 0; i < FramesToCome || (!page.Complete && i < 3 * FramesToCome); i++) window.Frame(1 / 60.0);
            var cost = Measure();
            if (cost.IsDear)
            {
                // In its first seconds much is compiled, by the graphics driver too, and a battle may still be on its way to what the scene shows.
                for (var i = 0; i < 3 * FramesToCome; i++) window.Frame(1 / 60.0);
                cost = Measure();
            }
            if (cost.IsDear) dear++;
            Console.WriteLine($"{(cost.IsDear ? "!" : " ")} {entry.Name,-32} {cost.Time,6:0.0} ms {cost.Work,6:0.0} ms of the processor {cost.Left,7:0.0} KB");
        }
        Print("scenes", wanted.Length);
        Print("dear", dear);
        return dear == 0 ? 0 : 1;

        Cost Measure()
        {
            var processor = Environment.CpuUsage.TotalTime;
            for (var i = 0; i < Frames; i++)
            {
                var (bytes, start) = (GC.GetAllocatedBytesForCurrentThread(), Stopwatch.GetTimestamp());
                window.Frame(1 / 60.0);
                times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                left[i] = (GC.GetAllocatedBytesForCurrentThread() - bytes) / 1024.0;
            }
            var work = (Environment.CpuUsage.TotalTime - processor).TotalMilliseconds / Frames;
            Array.Sort(times);
            Array.Sort(left);
            return new Cost(times[Frames / 2], work, left[Frames * 95 / 100]);
        }
    }

    /// <summary>Of a frame: milliseconds, those of all cores, and the kilobytes that it leaves to the collector.</summary>
    private readonly record struct Cost(double Time, double Work, double Left)
    {
        public bool IsDear => Time > MostTime || Work > MostWork || Left > MostLeft;
    }
}
