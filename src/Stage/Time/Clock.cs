namespace Cowbell;

/// <summary>
/// A time that waits can be counted in. `Clock.Game` follows the speed of the battle, `Clock.Frame` the frames, `Clock.Real` the world.
/// </summary>
public sealed class Clock
{
    private const long Never = long.MaxValue;

    private readonly PriorityQueue<WaitTicket, (long Due, long Number)> _due = new();
    private readonly List<WaitTicket> _waiting = [];
    private long _anchorInstant, _anchorNow;
    private long _number, _frameStart;

    public static Clock Game => Stage.Current.GameTime;

    public static Clock Frame => Stage.Current.FrameTime;

    public static Clock Real => Stage.Current.RealTime;

    /// <summary>Ticks of 100 ns since the stage began; counted whole, so that sums are exact.</summary>
    public long Now { get; private set; }

    public double Time => Seconds(Now);

    public double Rate { get; private set; } = 1;

    /// <summary>The seconds by which this frame moves it.</summary>
    public double Step => Seconds(Now - _frameStart);

    /// <summary>When the next wait is over, on the scale of instants that all clocks share.</summary>
    internal long NextInstant { get; private set; } = Never;

    public static long Ticks(double seconds) => (long)Math.Round(seconds * TimeSpan.TicksPerSecond);

    public static double Seconds(long ticks) => ticks / (double)TimeSpan.TicksPerSecond;

    /// <summary>Goes on after a time; an end of the token ends the wait with the next frame.</summary>
    public ValueTask Delay(double seconds, CancellationToken token) => Until(Now + Ticks(seconds), token);

    /// <summary>Goes on when the clock shows a time.</summary>
    public ValueTask Until(long ticks, CancellationToken token)
    {
        if (token.IsCancellationRequested) return ValueTask.FromCanceled(token);
        if (ticks <= Now) return ValueTask.CompletedTask;
        var wait = Wait.Rent(token);
        _waiting.Add(wait.Ticket);
        Add(wait, ticks);
        return wait.Task;
    }

    /// <summary>Calls back when the clock shows a time.</summary>
    internal void Call(long ticks, Action<object?> told, object? state) => Add(Wait.Rent(told, state), ticks);

    internal void SetRate(double rate, long instant)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(rate);
        if (rate == Rate) return;
        _anchorInstant = instant;
        _anchorNow = Now;
        Rate = rate;
        LookAhead();
    }

    internal void BeginFrame() => _frameStart = Now;

    internal void MoveTo(long instant) => Now = Math.Max(Now, _anchorNow + (long)((instant - _anchorInstant) * Rate));

    internal void ResumeNext(Stage stage)
    {
        if (_due.TryDequeue(out var next, out var when) && next.Pending)
        {
            Now = when.Due;
            next.Wait.Complete(stage);
        }
        LookAhead();
    }

    /// <summary>Ends the waits whose token has ended. The tokens are looked at once a frame; nothing is registered on them.</summary>
    internal void EndCancelled(Stage stage) => WaitTicket.Sweep(_waiting, stage, static wait => wait.Cancelled);

    private void Add(Wait wait, long ticks)
    {
        _due.Enqueue(wait.Ticket, (ticks, ++_number));
        LookAhead();
    }

    private void LookAhead()
    {
        while (_due.TryPeek(out var next, out _) && !next.Pending) _due.Dequeue();
        NextInstant = _due.TryPeek(out _, out var when) && Rate > 0
            ? _anchorInstant + (long)Math.Ceiling((when.Due - _anchorNow) / Rate)
            : Never;
    }
}
