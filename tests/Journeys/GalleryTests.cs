using System.Collections.Concurrent;
using Cowbell.Game.Gallery;

namespace Cowbell.Tests;

public sealed class GalleryTests
{
    [Fact]
    public void Every_scene_can_be_built_drawn_and_left()
    {
        var troubles = new ConcurrentBag<string>();
        Parallel.ForEach(GalleryScene.All, new ParallelOptions { MaxDegreeOfParallelism = 4 }, entry =>
        {
            var stage = new Stage { Log = _ => { } };
            string? folder;
            using (var host = new Headless(stage, 480, 270))
            {
                var page = GalleryStage.Start(stage);
                page.Open(entry.Name);
                host.Advance(0.5);
                host.Picture().Dispose();
                foreach (var error in page.Errors) troubles.Add($"{entry.Name}: {error}");
                folder = stage.Root.Below<SceneFolder>()?.Name;
            }
            if (Directory.Exists(folder)) troubles.Add($"{entry.Name} leaves {folder} behind");
        });
        Assert.Empty(troubles);
    }

    [Fact]
    public void A_visitor_finds_a_scene_by_mouse_and_goes_back_by_key()
    {
        using var host = new Headless();
        var page = GalleryStage.Start(host.Stage);
        host.Advance(0.1);
        host.Tap("_open");
        host.Advance(0.3);
        host.Tap("_open");
        Assert.Equal(GalleryScene.All[0].Name, page.Scene);
        host.Press(Key.Left);
        Assert.Equal(GalleryScene.All[1].Name, page.Scene);
        host.Press(Key.Escape);
        Assert.Equal("", page.Scene);
        host.Press(Key.Escape);
        host.Press(Key.Escape);
        Assert.True(host.Stage.Left);
    }
}
