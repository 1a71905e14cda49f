using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Draws a stage for its window. While much moves, each frame is drawn whole. Once only such things move as breathe by themselves,
/// frames are written down first, and only the parts that look different are drawn into the last picture; none for a frame like the last.
/// </summary>
internal sealed class Gaze
{
    /// <summary>After so many quiet frames it is at rest.</summary>
    private const int FramesOfRest = 10;

    /// <summary>While much moves, it looks only now and then whether that is over.</summary>
    private const int LooksEvery = 16;

    /// <summary>At the latest after so many frames the same picture is shown again.</summary>
    private const int LongestUnshown = 30;

    /// <summary>The share of the window from which on a whole picture costs less.</summary>
    private const float Much = 0.4f;

    private readonly Painter _painter = new();
    private readonly Traces _traces = new();
    private int _frame, _quiet, _lively, _unshown;

    /// <summary>Whether nothing moves but what does so for ever.</summary>
    public bool Rests { get; private set; }

    /// <summary>The next frame is drawn whole: the window may have lost what it showed.</summary>
    public void Wake()
    {
        Rests = false;
        _quiet = _frame = 0;
    }

    public void Draw(SceneObject root, Screen screen, IEasel easel)
    {
        if (Rests) Retouch(root, screen, easel);
        else DrawAll(root, easel);
    }

    private void DrawAll(SceneObject root, IEasel easel)
    {
        var looks = _quiet > 0 || _frame++ % LooksEvery < 2;
        if (looks) _traces.Begin();
        else _traces.Forget();
        _painter.Paint(root, easel.Begin(), looks ? _traces : null, easel.HandOver);
        if (!looks) return;
        _traces.Compare();
        _quiet = _traces.Calm ? _quiet + 1 : 0;
        Rests = _quiet >= FramesOfRest;
        _lively = 0;
        // What is written down isn't drawn quite alike.
        if (Rests) _traces.Forget();
    }

    private void Retouch(SceneObject root, Screen screen, IEasel easel)
    {
        var window = new SKRect(0, 0, screen.Width, screen.Height);
        using var recorder = new SKPictureRecorder();
        _traces.Begin();
        _painter.Paint(root, recorder.BeginRecording(window, useRTree: true), _traces);
        using var picture = recorder.EndRecording();
        var isFirst = !_traces.Known;
        _traces.Compare();
        if (isFirst)
        {
            Retouch(picture, easel);
            return;
        }

        // A clock that shows the next second changes one frame; whatever goes on is a movement.
        _lively = _traces.Calm ? 0 : _lively + 1;
        if (_traces.Changed.Count == 0 && ++_unshown < LongestUnshown) return;
        _unshown = 0;
        var changed = 0f;
        foreach (var part in _traces.Changed) changed += (float)part.Width * part.Height;
        if (changed > Much * window.Width * window.Height)
        {
            easel.Begin().DrawPicture(picture);
            if (!_traces.Calm) _lively = 2;
        }
        else Retouch(picture, easel);
        if (_lively >= 2) Wake();
    }

    private void Retouch(SKPicture picture, IEasel easel)
    {
        var canvas = easel.Resume(_traces.Changed, out var isEmpty);
        if (isEmpty)
        {
            canvas.Clear(SKColors.Black);
            canvas.DrawPicture(picture);
            return;
        }
        foreach (var part in _traces.Changed)
        {
            var clean = canvas.Save();
            canvas.ClipRect(part);
            canvas.Clear(SKColors.Black);
            canvas.DrawPicture(picture);
            canvas.RestoreToCount(clean);
        }
    }
}
