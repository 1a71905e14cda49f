namespace Cowbell;

/// <summary>
/// Marked time: clips that change things between two moments, and marks that are told when playback crosses them.
/// It looks the same at a moment however it got there.
/// </summary>
public sealed class Sequence(Component owner)
{
    private const double Before = -1e-9;

    private readonly List<Clip> _clips = [];
    private readonly List<(double Time, Action Told)> _marks = [];
    private Tween? _playing;

    public double Length { get; private set; }

    /// <summary>The moment that shows now.</summary>
    public double Time { get; private set; } = Before;

    public bool Playing => _playing is { Running: true };

    public Sequence Add(double start, Clip clip)
    {
        clip.Start = start;
        var place = _clips.FindIndex(other => other.Start > start);
        _clips.Insert(place < 0 ? _clips.Count : place, clip);
        Length = Math.Max(Length, start + clip.Length);
        return this;
    }

    /// <summary>Moves a value; without `from` it starts from what it finds when it is first reached.</summary>
    public Sequence Change<T>(double start, double length, T target, Func<T, float> get, Action<T, float> set, float to, float? from = null, Ease ease = Ease.QuadOut)
        where T : class => Add(start, new Change<T>(target, get, set, from, to, ease) { Length = length });

    /// <summary>Calls back once each time that playback crosses the moment.</summary>
    public Sequence Mark(double time, Action told)
    {
        var place = _marks.FindIndex(other => other.Time > time);
        _marks.Insert(place < 0 ? _marks.Count : place, (time, told));
        Length = Math.Max(Length, time);
        return this;
    }

    /// <summary>Plays from where it is to the end; from the end it begins anew. Awaiting it tells how it went, as with any tween.</summary>
    public Tween Play(Clock? clock = null, double speed = 1)
    {
        _playing?.Stop();
        Seek(Time >= Length ? Before : Time);
        var from = Math.Max(0, Time);
        return _playing = owner.Tween((_, time) => MoveTo(time), (float)from, (float)Length, (Length - from) / speed, Ease.Line, clock);
    }

    /// <summary>Shows a moment; no mark is told.</summary>
    public void Seek(double time)
    {
        Time = time;
        for (var i = _clips.Count - 1; i >= 0; i--)
            if (_clips[i].Start > time) _clips[i].TakeBack();
        foreach (var clip in _clips)
        {
            if (clip.Start > time) break;
            clip.Show(Math.Min(time - clip.Start, clip.Length));
        }
    }

    /// <summary>Leaves everything as it is now.</summary>
    public void Stop() => _playing?.Stop();

    /// <summary>Ends it and lets every clip put back what it changed for its own time only.</summary>
    public void End()
    {
        _playing?.Stop();
        for (var i = _clips.Count - 1; i >= 0; i--) _clips[i].End();
        Time = Before;
    }

    private void MoveTo(double time)
    {
        if (Math.Abs(time - Length) < 1e-5) time = Length;
        var (before, playing) = (Time, _playing);
        Seek(time);
        for (var i = 0; i < _marks.Count; i++)
        {
            var (at, told) = _marks[i];
            if (at <= before || at > time) continue;
            told();
            // A mark may have ended it.
            if (playing != _playing || !Playing || !owner.Alive()) return;
        }
    }
}

/// <summary>Something that goes on for a while within a <see cref="Sequence"/>.</summary>
public abstract class Clip
{
    public double Start { get; internal set; }

    public double Length { get; init; }

    private bool _begun;

    internal void Show(double time)
    {
        if (!_begun)
        {
            _begun = true;
            Begin();
        }
        Play(time);
    }

    internal void TakeBack()
    {
        if (!_begun) return;
        Play(0);
        _begun = false;
    }

    internal void End()
    {
        if (!_begun) return;
        _begun = false;
        Leave();
    }

    /// <summary>The first moment of it: the time to remember what it finds.</summary>
    protected virtual void Begin() { }

    /// <summary>Shows a moment, counted from the clip's start.</summary>
    protected abstract void Play(double time);

    /// <summary>The whole sequence has ended.</summary>
    protected virtual void Leave() { }
}

/// <summary>A clip that moves one value.</summary>
internal sealed class Change<T>(T target, Func<T, float> get, Action<T, float> set, float? from, float to, Ease ease) : Clip
    where T : class
{
    private float? _start = from;

    protected override void Begin() => _start ??= get(target);

    protected override void Play(double time) =>
        set(target, _start!.Value + (to - _start.Value) * ease.At(Length <= 0 ? 1 : (float)(time / Length)));
}
