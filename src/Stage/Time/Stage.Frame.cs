using System.Collections.Concurrent;
using SkiaSharp;

namespace Cowbell;

public sealed partial class Stage
{
    /// <summary>The longest step that one frame makes; after a hitch the game goes on from where it was.</summary>
    public const double LongestFrame = 0.25;

    private static readonly FrameStage[] _hooked =
        [FrameStage.Update, FrameStage.Tweens, FrameStage.Motions, FrameStage.Pose, FrameStage.AfterPose, FrameStage.LateUpdate, FrameStage.Layout, FrameStage.Draw];

    private readonly StageContext _context;
    private readonly ConcurrentQueue<(SendOrPostCallback Call, object? State)> _posted = new();
    private readonly HookList[] _hooks = [.. Enum.GetValues<FrameStage>().Select(stage => new HookList(stage))];
    private readonly List<WaitTicket>[] _after = [.. Enum.GetValues<FrameStage>().Select(_ => new List<WaitTicket>())];
    private readonly List<WaitTicket> _polled = [];
    private readonly Painter _painter = new();
    private readonly Gaze _gaze = new();
    private long _instant;
    private long _numbers;

    /// <summary>Time of the battle and its looks: runs with <see cref="Speed"/>.</summary>
    public Clock GameTime { get; } = new();

    /// <summary>Time as the frames see it: unscaled, without hitches.</summary>
    public Clock FrameTime { get; } = new();

    /// <summary>Time as it passes outside.</summary>
    public Clock RealTime { get; } = new();

    public long FrameCount { get; private set; }

    /// <summary>How fast game time runs; 0 stops it.</summary>
    public double Speed
    {
        get => GameTime.Rate;
        set => GameTime.SetRate(value, _instant);
    }

    /// <summary>Draws what a player would see now.</summary>
    public void Draw(SKCanvas canvas)
    {
        using (Enter()) _painter.Paint(Root, canvas);
    }

    /// <summary>Calls to the world outside that this stage waits for.</summary>
    internal Outside Outside { get; } = new();

    internal TweenList Tweens { get; } = new();

    /// <summary>Plays a time by hand in frames of a sixtieth of a second, as fast as it can.</summary>
    public void Advance(double seconds, double step = 1 / 60.0)
    {
        var end = FrameTime.Now + Clock.Ticks(seconds);
        while (FrameTime.Now < end)
        {
            Outside.WaitForAnswers();
            Frame(Math.Min(step, Clock.Seconds(end - FrameTime.Now)));
        }
    }

    /// <summary>One frame. `realSeconds` is what really passed, where that is more than the frame shall move.</summary>
    public void Frame(double seconds, double? realSeconds = null)
    {
        using (Enter())
        {
            FrameCount++;
            var length = Clock.Ticks(seconds);
            GameTime.BeginFrame();
            FrameTime.BeginFrame();
            RealTime.BeginFrame();
            RealTime.SetRate(realSeconds is { } real && length > 0 ? Math.Max(1, real / seconds) : 1, _instant);

            Input.Play(this);
            Finish(FrameStage.Input);
            Outside.Deliver();
            Drain();
            PlayMoments(_instant + length);
            WaitTicket.Sweep(_polled, this, Ready);

            StartNewcomers();
            foreach (var stage in _hooked)
            {
                if (stage is FrameStage.LateUpdate or FrameStage.Layout) StartNewcomers();
                if (stage == FrameStage.Tweens) Tweens.Play();
                else if (stage == FrameStage.Draw) DrawFrame();
                else _hooks[(int)stage].Walk();
                Finish(stage);
            }
        }
        ThrowErrors();
    }

    internal long NextNumber() => ++_numbers;

    internal void Join(Component component, FrameStage[] stages, bool starts)
    {
        foreach (var stage in stages)
            if (stage != FrameStage.Start || starts) _hooks[(int)stage].Join(component);
    }

    internal void Post(SendOrPostCallback call, object? state) => _posted.Enqueue((call, state));

    internal ValueTask PollFrames(Func<bool>? until, CancellationToken token) => Poll(_polled, until, FrameCount, token);

    internal ValueTask PollStage(FrameStage stage, CancellationToken token) => Poll(_after[(int)stage], null, 0, token);

    /// <summary>Calls what was posted, until nothing is left.</summary>
    internal void Drain()
    {
        for (var rounds = 0; _posted.TryDequeue(out var item); rounds++)
        {
            if (rounds == 1_000_000)
            {
                _posted.Clear();
                Report(new InvalidOperationException("A task keeps posting to its own frame; it must wait for time or a frame."));
                return;
            }
            try { item.Call(item.State); }
            catch (Exception error) { Report(error); }
        }
    }

    private static ValueTask Poll(List<WaitTicket> line, Func<bool>? until, long since, CancellationToken token)
    {
        if (token.IsCancellationRequested) return ValueTask.FromCanceled(token);
        var wait = Wait.Rent(token, until, since);
        line.Add(wait.Ticket);
        return wait.Task;
    }

    // A tap, or a time that is over, comes before the waits are looked at: who waits for the next frame since then has to wait for it all the same.
    private static bool Ready(Wait wait) => wait.Cancelled || (wait.Until is { } until ? until() : wait.Since < Current.FrameCount);

    private void Finish(FrameStage stage)
    {
        WaitTicket.Sweep(_after[(int)stage], this, Ready);
        Drain();
    }

    private void DrawFrame()
    {
        if (Easel is { } easel && !Screen.Hidden) _gaze.Draw(Root, Screen, easel, mayPass: IsBetween && !FollowsHand);
    }

    private void StartNewcomers()
    {
        var starts = _hooks[(int)FrameStage.Start];
        for (var rounds = 0; starts.Any && rounds < 100; rounds++) starts.Walk();
        Finish(FrameStage.Start);
    }

    // All clocks move together to the next due wait; inside the resumed task, `Now` is the instant it was due.
    private void PlayMoments(long end)
    {
        GameTime.EndCancelled(this);
        FrameTime.EndCancelled(this);
        RealTime.EndCancelled(this);
        while (true)
        {
            var first = GameTime;
            if (FrameTime.NextInstant < first.NextInstant) first = FrameTime;
            if (RealTime.NextInstant < first.NextInstant) first = RealTime;
            if (first.NextInstant > end) break;
            _instant = Math.Max(_instant, first.NextInstant);
            GameTime.MoveTo(_instant);
            FrameTime.MoveTo(_instant);
            RealTime.MoveTo(_instant);
            first.ResumeNext(this);
            Drain();
        }
        _instant = end;
        GameTime.MoveTo(end);
        FrameTime.MoveTo(end);
        RealTime.MoveTo(end);
    }
}

/// <summary>Brings what tasks post back to their stage's thread.</summary>
internal sealed class StageContext(Stage stage) : SynchronizationContext
{
    public override void Post(SendOrPostCallback d, object? state) => stage.Post(d, state);

    public override void Send(SendOrPostCallback d, object? state) =>
        throw new NotSupportedException("Nothing may block until a stage has played on; post instead.");

    public override SynchronizationContext CreateCopy() => this;
}
