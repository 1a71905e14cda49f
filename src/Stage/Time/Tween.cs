using System.Runtime.CompilerServices;

namespace Cowbell;

/// <summary>
/// A value on its way from one number to another. Awaiting it gives true at its end, false after <see cref="Stop"/>,
/// and an <see cref="OperationCanceledException"/> after <see cref="Cancel"/> or the death of its owner.
/// </summary>
public abstract class Tween
{
    private readonly Stage _stage;
    private readonly Clock _clock;
    private readonly Ease _ease;
    private readonly float _from, _to;
    private readonly long _length;
    private long _start;
    private int _times = 1;
    private bool _back;
    private TaskCompletionSource<bool>? _ended;
    private Outcome _outcome;

    private protected Tween(Stage stage, Clock clock, float from, float to, double seconds, Ease ease)
    {
        (_stage, _clock, _from, _to, _ease) = (stage, clock, from, to, ease);
        _length = Math.Max(1, Clock.Ticks(seconds));
        _start = clock.Now;
    }

    private enum Outcome { Running, Ended, Stopped, Cancelled }

    public bool Running => _outcome == Outcome.Running;

    private protected abstract bool OwnerGone { get; }

    /// <summary>Begins so much later; until then the value stays as it is.</summary>
    public Tween After(double delay)
    {
        _start += Clock.Ticks(delay);
        return this;
    }

    /// <summary>Goes its way several times (−1 for ever), every second time backwards if wanted.</summary>
    public Tween Loop(int count = -1, bool andBack = false)
    {
        _times = count;
        _back = andBack;
        return this;
    }

    /// <summary>Jumps to the end.</summary>
    public void Finish()
    {
        if (!Running) return;
        Set(EndValue);
        End(Outcome.Ended);
    }

    /// <summary>Stays where it is.</summary>
    public void Stop() => End(Outcome.Stopped);

    /// <summary>Stays where it is, and whoever waits for it is cancelled.</summary>
    public void Cancel() => End(Outcome.Cancelled);

    public TaskAwaiter<bool> GetAwaiter() => AsTask().GetAwaiter();

    /// <summary>The same with a token: its end cancels the tween.</summary>
    public async Task<bool> With(CancellationToken token)
    {
        await using var _ = token.UnsafeRegister(static tween => ((Tween)tween!).Cancel(), this);
        var isOver = await this;
        // What is taken down together may have stopped it before the token ended.
        token.ThrowIfCancellationRequested();
        return isOver;
    }

    public Task<bool> AsTask()
    {
        if (_ended != null) return _ended.Task;
        _ended = new TaskCompletionSource<bool>();
        if (!Running) Tell();
        else if (_times >= 0) _clock.Call(_start + _length * _times, static tween => ((Tween)tween!).FinishOnTime(), this);
        return _ended.Task;
    }

    /// <summary>Shows where it is by now. One that fails is reported and goes no further.</summary>
    internal void Play()
    {
        try { Move(); }
        catch (Exception error)
        {
            _stage.Report(error);
            Cancel();
        }
    }

    private void Move()
    {
        if (OwnerGone) { Cancel(); return; }
        var passed = _clock.Now - _start;
        if (passed < 0) return;
        if (_times >= 0 && passed >= _length * _times) { Finish(); return; }
        var (turn, rest) = Math.DivRem(passed, _length);
        var u = rest / (float)_length;
        Set(Value(_back && turn % 2 == 1 ? 1 - u : u));
    }

    private protected abstract void Set(float value);

    private float EndValue => _back && _times % 2 == 0 ? _from : _to;

    private float Value(float u) => _from + (_to - _from) * _ease.At(u);

    // Later calls are possible when the tween was delayed after somebody had begun to wait.
    private void FinishOnTime()
    {
        if (!Running) return;
        var end = _start + _length * _times;
        if (_clock.Now < end && !OwnerGone) _clock.Call(end, static tween => ((Tween)tween!).FinishOnTime(), this);
        else Play();
    }

    // Who waits is told between the stages of the frame, never in the middle of the code that ended the tween.
    private void End(Outcome how)
    {
        if (!Running) return;
        _outcome = how;
        if (_ended != null) _stage.Post(static tween => ((Tween)tween!).Tell(), this);
    }

    private void Tell()
    {
        if (_outcome == Outcome.Cancelled) _ended!.TrySetCanceled();
        else _ended!.TrySetResult(_outcome == Outcome.Ended);
    }
}

/// <summary>How tweens are started.</summary>
public static class Tweening
{
    /// <summary>
    /// Moves a value of a component from one number to another, on frame time unless another clock is named.
    /// Two on one value fight: stop the older one first.
    /// </summary>
    public static Tween Tween<T>(this T owner, Action<T, float> set, float from, float to, double seconds, Ease ease = Ease.QuadOut, Clock? clock = null)
        where T : class
    {
        var stage = Stage.Current;
        var tween = new Bound<T>(stage, clock ?? stage.FrameTime, owner, set, from, to, seconds, ease);
        stage.Tweens.Add(tween);
        return tween;
    }

    private sealed class Bound<T>(Stage stage, Clock clock, T owner, Action<T, float> set, float from, float to, double seconds, Ease ease)
        : Tween(stage, clock, from, to, seconds, ease) where T : class
    {
        private protected override bool OwnerGone => owner is Component { Dead: true } or SceneObject { Dead: true };

        private protected override void Set(float value) => set(owner, value);
    }
}

/// <summary>The tweens of a stage, played in the order of their start.</summary>
internal sealed class TweenList
{
    private readonly List<Tween> _running = [];

    public void Add(Tween tween) => _running.Add(tween);

    public void Play()
    {
        var kept = 0;
        var end = _running.Count;
        for (var i = 0; i < end; i++)
        {
            var tween = _running[i];
            if (!tween.Running) continue;
            tween.Play();
            if (tween.Running) _running[kept++] = tween;
        }
        _running.RemoveRange(kept, end - kept);
    }
}
