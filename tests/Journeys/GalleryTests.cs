using System.Collections.Concurrent;
using Cowbell.Workshop.Gallery;
using SkiaSharp;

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

    /// <summary>Whatever stands still isn't drawn again. Whatever moves on whichever page, that must look like all of it drawn anew.</summary>
    [Fact]
    public void A_picture_made_of_parts_looks_like_a_whole_one()
    {
        // Letters may stand a little differently between two pixels.
        const int Edges = 40;
        var troubles = new ConcurrentBag<string>();
        // With figures, lists that fade, a dimmed window, a field to write in, what floats and what shines.
        string[] scenes = ["home/full", "upgrade/page", "team/new", "levels/campaigns", "levels/chapter", "kit/controls", "shell/question"];
        // With blows that shake all that is seen, lightning, bones, smoke, and fighters who are only a shimmer.
        string[] battles = ["battle/full", "cards/Kalamari", "cards/Catayoon"];
        Parallel.ForEach(scenes.Concat(battles), new ParallelOptions { MaxDegreeOfParallelism = 4 }, scene =>
        {
            var isBattle = battles.Contains(scene);
            using var easel = new LastingEasel(480, 270);
            using var host = new Headless(new Stage { Log = _ => { } }, 480, 270);
            GalleryStage.Start(host.Stage).Open(scene);
            host.Stage.Easel = easel;
            host.Advance(3);
            if (!isBattle && !host.Stage.Rests) troubles.Add($"{scene} doesn't come to rest");
            for (var moment = 0; moment < (isBattle ? 50 : 5); moment++)
            {
                host.Advance(0.2);
                using var whole = host.Picture();
                if (easel.CountDifferent(whole) is var different and > Edges) troubles.Add($"{scene}: {different} pixels");
            }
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

    /// <summary>Keeps its picture from frame to frame, as a window does that is drawn without a graphics card.</summary>
    private sealed class LastingEasel(int width, int height) : IEasel, IDisposable
    {
        private readonly SKSurface _surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        private bool _isKept;

        public bool Keeps => true;

        public SKCanvas Begin()
        {
            _isKept = false;
            _surface.Canvas.Clear(SKColors.Black);
            return _surface.Canvas;
        }

        public void HandOver() { }

        public SKCanvas Resume(IReadOnlyList<SKRectI> parts, out bool isEmpty)
        {
            isEmpty = !_isKept;
            _isKept = true;
            return _surface.Canvas;
        }

        /// <summary>How many pixels of another picture clearly look different.</summary>
        public int CountDifferent(SKImage whole)
        {
            var count = 0;
            using var shown = _surface.Snapshot();
            using var now = SKBitmap.FromImage(shown);
            using var wanted = SKBitmap.FromImage(whole);
            for (var y = 0; y < height; y++)
                for (var x = 0; x < width; x++)
                {
                    var (a, b) = (now.GetPixel(x, y), wanted.GetPixel(x, y));
                    if (Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue) > 60) count++;
                }
            return count;
        }

        public void Dispose() => _surface.Dispose();
    }
}
