using Cowbell.Workshop.Gallery;

namespace Cowbell.Workshop;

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
