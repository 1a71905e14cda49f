using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Draws a stage for its window. A frame in which most of the window moves is drawn whole. Otherwise it is written down first, and only
/// the parts that look different are drawn into the last picture; none for a frame like the last.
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
    private const float Much = 0.8f;

    /// <summary>The share of the window that is worth handing over: each time everybody who makes pixels has to begin anew.</summary>
    private const float Portion = 0.15f;

    /// <summary>A blow shakes all that is seen; what goes on for longer isn't one.</summary>
    private const int LongestShake = 40;

    // Each new one leaves a kilobyte behind.
    [ThreadStatic] private static SKPictureRecorder? _recorder;

    private readonly Painter _painter = new();
    private readonly Traces _traces = new();
    private readonly SKRectI[] _whole = new SKRectI[1];
    private readonly List<SKPicture> _written = [];
    private readonly Action _wipe, _rewrite;
    private int _frame, _quiet, _lively, _wide, _unshown, _wholes;
    private bool _writes;

    public Gaze() => (_wipe, _rewrite) = (_painter.Wipe, Rewrite);

    /// <summary>Whether nothing moves but what does so for ever.</summary>
    public bool Rests { get; private set; }

    /// <inheritdoc cref="Traces.Changers"/>
    public IReadOnlyList<Component> Changers => _traces.Changers;

    /// <summary>The next frame is drawn whole: the window may have lost what it showed.</summary>
    public void Wake()
    {
        Rests = _writes = false;
        _quiet = _frame = _wholes = 0;
    }

    /// <param name="mayPass">Whether the last picture may stay for this frame, if whole ones follow each other.</param>
    public void Draw(SceneObject root, Screen screen, IEasel easel, bool mayPass)
    {
        if (mayPass && _wholes > 1) return;
        _whole[0] = new SKRectI(0, 0, screen.Width, screen.Height);
        if (_writes) Retouch(root, easel);
        else DrawAll(root, easel);
        DropWritten();
    }

    private void DrawAll(SceneObject root, IEasel easel)
    {
        _wholes++;
        var looks = _quiet > 0 || _frame++ % LooksEvery < 2;
        if (looks) _traces.Begin();
        else _traces.Forget();
        _painter.Paint(root, easel.Begin(), looks ? _traces : null, easel.HandOver, _wipe);
        if (!looks) return;
        var knew = _traces.Known;
        _traces.Compare();
        _quiet = _traces.Calm ? _quiet + 1 : 0;
        Rests = _quiet >= FramesOfRest;
        _writes = Rests || easel.Keeps && knew && !IsMuch;
        (_lively, _wide) = (0, 0);
        // What is written down isn't drawn quite alike.
        if (_writes) _traces.Forget();
    }

    private void Retouch(SceneObject root, IEasel easel)
    {
        Write(root);
        var isFirst = !_traces.Known;
        _traces.Compare();
        if (isFirst)
        {
            Retouch(easel, _whole);
            return;
        }

        // A clock that shows the next second changes one frame; whatever goes on is a movement.
        (_quiet, _lively) = _traces.Calm ? (_quiet + 1, 0) : (0, _lively + 1);
        var isMuch = IsMuch;
        (_wide, _wholes) = isMuch ? (_wide + 1, _wholes + 1) : (0, 0);
        Rests = Rests ? _lively < 2 && (!isMuch || _traces.Calm) : _quiet >= FramesOfRest;
        if (_traces.Changed.Count > 0 || ++_unshown >= LongestUnshown)
        {
            _unshown = 0;
            Retouch(easel, isMuch ? _whole : _traces.Changed);
        }
        if (!Rests && (!easel.Keeps || _wide > LongestShake)) Wake();
    }

    private bool IsMuch
    {
        get
        {
            var changed = 0f;
            for (var i = 0; i < _traces.Changed.Count; i++) changed += (float)_traces.Changed[i].Width * _traces.Changed[i].Height;
            return changed > Much * _whole[0].Width * _whole[0].Height;
        }
    }

    // In portions: the pixels of one are made while the next is still being drawn.
    private void Write(SceneObject root)
    {
        var recorder = _recorder ??= new SKPictureRecorder();
        _traces.Begin();
        _painter.Paint(root, recorder.BeginRecording(_whole[0], useRTree: true), _traces, () =>
        {
            _written.Add(recorder.EndRecording());
            _painter.GoOn(recorder.BeginRecording(_whole[0], useRTree: true));
        }, _rewrite);
        _written.Add(recorder.EndRecording());
    }

    // What was written so far is hidden.
    private void Rewrite()
    {
        _written.Add(_recorder!.EndRecording());
        DropWritten();
        _painter.GoOn(_recorder.BeginRecording(_whole[0], useRTree: true));
    }

    // They hold textures, which only this thread may let go.
    private void DropWritten()
    {
        foreach (var portion in _written) portion.Dispose();
        _written.Clear();
    }

    private void Retouch(IEasel easel, IReadOnlyList<SKRectI> parts)
    {
        var canvas = easel.Resume(parts, out var isEmpty);
        if (isEmpty) parts = _whole;
        var drawn = 0f;
        for (var i = 0; i < parts.Count; i++)
        {
            var clean = canvas.Save();
            canvas.ClipRect(parts[i]);
            if (isEmpty || !_traces.Fills(parts[i])) canvas.Clear(SKColors.Black);
            foreach (var portion in _written)
            {
                canvas.DrawPicture(portion);
                // A small part is done before it would be worth it.
                if (parts == _whole && portion != _written[^1]) easel.HandOver();
            }
            canvas.RestoreToCount(clean);
            drawn += (float)parts[i].Width * parts[i].Height;
            if (i == parts.Count - 1 || drawn < Portion * _whole[0].Width * _whole[0].Height) continue;
            easel.HandOver();
            drawn = 0;
        }
    }
}
