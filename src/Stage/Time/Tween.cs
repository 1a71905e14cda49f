using System.Runtime.CompilerServices;

namespace Cowbell;

/// <summary>
/// A value on its way from one number to another. Awaiting it gives true at its end, false after <see cref="Stop"/>,
/// and an <see cref="OperationCanceledException"/> after <see cref="Cancel"/> or the death of its owner.
/// </summary>
public abstract class Tween
{
    private readonly Stage stage;
    private readonly Clock clock;
    private readonly Ease ease;
    private readonly float from, to;
    private readonly long length;
    private long start;
    private int times = 1;
    private bool back;
    private TaskCompletionSource<bool>? ended;
    private Outcome outcome;

    private protected Tween(Stage stage, Clock clock, float from, float to, double seconds, Ease ease)
    {
        (this.stage, this.clock, this.from, this.to, this.ease) = (stage, clock, from, to, ease);
        length = Math.Max(1, Clock.Ticks(seconds));
        start = clock.Now;
    }

    private enum Outcome { Running, Ended, Stopped, Cancelled }

    public bool Running => outcome == Outcome.Running;

    private protected abstract bool OwnerGone { get; }

    /// <summary>Begins so much later; until then the value stays as it is.</summary>
    public Tween After(double delay)
    {
        start += Clock.Ticks(delay);
        return this;
    }

    /// <summary>Goes its way several times (−1 for ever), every second time backwards if wanted.</summary>
    public Tween Loop(int count = -1, bool andBack = false)
    {
        times = count;
        back = andBack;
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
        return await this;
    }

    public Task<bool> AsTask()
    {
        if (ended != null) return ended.Task;
        ended = new TaskCompletionSource<bool>();
        if (!Running) Tell();
        else if (times >= 0) clock.Call(start + length * times, static tween => ((Tween)tween!).FinishOnTime(), this);
        return ended.Task;
    }

    /// <summary>Shows where it is by now. One that fails is reported and goes no further.</summary>
    internal void Play()
    {
        try { Move(); }
        catch (Exception error)
        {
            stage.Report(error);
            Cancel();
        }
    }

    private void Move()
    {
        if (OwnerGone) { Cancel(); return; }
        var passed = clock.Now - start;
        if (passed < 0) return;
        if (times >= 0 && passed >= length * times) { Finish(); return; }
        var (turn, rest) = Math.DivRem(passed, length);
        var u = rest / (float)length;
        Set(Value(back && turn % 2 == 1 ? 1 - u : u));
    }

    private protected abstract void Set(float value);

    private float EndValue => back && times % 2 == 0 ? from : to;

    private float Value(float u) => from + (to - from) * ease.At(u);

    // Later calls are possible when the tween was delayed after somebody had begun to wait.
    private void FinishOnTime()
    {
        if (!Running) return;
        var end = start + length * times;
        if (clock.Now < end && !OwnerGone) clock.Call(end, static tween => ((Tween)tween!).FinishOnTime(), this);
        else Play();
    }

    // Who waits is told between the stages of the frame, never in the middle of the code that ended the tween.
    private void End(Outcome how)
    {
        if (!Running) return;
        outcome = how;
        if (ended != null) stage.Post(static tween => ((Tween)tween!).Tell(), this);
    }

    private void Tell()
    {
        if (outcome == Outcome.Cancelled) ended!.TrySetCanceled();
        else ended!.TrySetResult(outcome == Outcome.Ended);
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
    private readonly List<Tween> running = [];

    public void Add(Tween tween) => running.Add(tween);

    public void Play()
    {
        var kept = 0;
        var end = running.Count;
        for (var i = 0; i < end; i++)
        {
            var tween = running[i];
            if (!tween.Running) continue;
            tween.Play();
            if (tween.Running) running[kept++] = tween;
        }
        running.RemoveRange(kept, end - kept);
    }
}
