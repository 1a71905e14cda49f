using System.Diagnostics;
using Cowbell.Desktop.Commands;
using Cowbell.Game.Gallery;

namespace Cowbell.Desktop;

/// <summary>The gallery in a window.</summary>
internal static class GalleryWindow
{
    public static int Show(string scene, Options options)
    {
        var times = new StartTimes(options.Has("times"));
        // Opening the window takes a while in which this thread only waits for the system.
        var reading = Task.Run(GalleryStage.WarmUp);
        var stage = new Stage();
        using var window = new Window(stage, "زنگوله", options.Size("size"));
        times.Note("window");
        var title = GalleryStage.ShowTitle(stage);
        window.Run(() => title.Complete);
        times.Note("first picture");
        times.End();

        window.Run(() => reading.IsCompleted);
        reading.GetAwaiter().GetResult();
        var page = GalleryStage.Start(stage);
        if (scene.Length > 0) page.Open(scene);
        window.Run();
        return 0;
    }
}

/// <summary>Where the time goes between the start of the process and the first complete picture.</summary>
internal sealed class StartTimes
{
    private readonly bool _told;
    private readonly DateTimeOffset _began;
    private double _last;

    public StartTimes(bool told)
    {
        _told = told;
        using var process = Process.GetCurrentProcess();
        _began = process.StartTime;
        Note("runtime");
    }

    public void Note(string what)
    {
        var now = (TimeProvider.System.GetLocalNow() - _began).TotalMilliseconds;
        if (_told) Command.Print(what, now - _last, "ms");
        _last = now;
    }

    public void End()
    {
        if (_told) Command.Print("start", _last, "ms");
    }
}
