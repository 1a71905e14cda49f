using System.Runtime.ExceptionServices;
using System.Threading.Tasks.Sources;

namespace Cowbell;

/// <summary>One wait for time or a frame. It is used again and again, so that waiting costs no memory.</summary>
internal sealed class Wait : IValueTaskSource
{
    [ThreadStatic] private static Stack<Wait>? _pool;

    private CancellationToken _token;
    private Action<object?>? _resume;
    private object? _state;
    private Exception? _error;
    private bool _callback, _over, _cancelled;
    private long _turn;

    /// <summary>What a polled wait waits for; null for the next frame.</summary>
    public Func<bool>? Until { get; private set; }

    /// <summary>The frame in which it began, if it waits for the next one.</summary>
    public long Since { get; private set; }

    public bool Cancelled => _token.IsCancellationRequested;

    public ValueTask Task => new(this, (short)_turn);

    /// <summary>Its number never comes again, unlike a task's: it may lie in a line for hours after the wait was cancelled.</summary>
    public WaitTicket Ticket => new(this, _turn);

    public static Wait Rent(CancellationToken token, Func<bool>? until = null, long since = 0)
    {
        var wait = (_pool ??= new Stack<Wait>()).TryPop(out var used) ? used : new Wait();
        wait._token = token;
        wait.Until = until;
        wait.Since = since;
        return wait;
    }

    /// <summary>A wait that nobody awaits: it calls back.</summary>
    public static Wait Rent(Action<object?> told, object? state)
    {
        var wait = Rent(CancellationToken.None);
        wait._callback = true;
        wait._resume = told;
        wait._state = state;
        return wait;
    }

    public bool IsPending(long turn) => _turn == turn && !_over;

    /// <summary>Ends the wait and plays its method on, then whatever that posted.</summary>
    public void Complete(Stage stage, Exception? failure = null)
    {
        _over = true;
        _error = failure;
        _cancelled = Cancelled;
        var (go, with) = (_resume, _state);
        if (_callback) Return();
        try { go?.Invoke(with); }
        catch (Exception thrown) { stage.Report(thrown); }
        stage.Drain();
    }

    public ValueTaskSourceStatus GetStatus(short token)
    {
        Check(token);
        if (!_over) return ValueTaskSourceStatus.Pending;
        return _error != null ? ValueTaskSourceStatus.Faulted : _cancelled ? ValueTaskSourceStatus.Canceled : ValueTaskSourceStatus.Succeeded;
    }

    public void GetResult(short token)
    {
        Check(token);
        if (!_over) throw new InvalidOperationException("Nothing may block until a wait is over; await it.");
        var (failure, ended, by) = (_error, _cancelled, _token);
        Return();
        if (failure != null) ExceptionDispatchInfo.Throw(failure);
        if (ended) throw new OperationCanceledException(by);
    }

    public void OnCompleted(Action<object?> continuation, object? state, short token, ValueTaskSourceOnCompletedFlags flags)
    {
        Check(token);
        if (_over)
        {
            Stage.Current.Post(new SendOrPostCallback(continuation), state);
            return;
        }
        _resume = continuation;
        _state = state;
    }

    private void Check(short ticket)
    {
        if (ticket != (short)_turn) throw new InvalidOperationException("This wait was awaited before; each may be awaited once.");
    }

    private void Return()
    {
        _turn++;
        (_token, _resume, _state, _error, Until) = (default, null, null, null, null);
        _callback = _over = _cancelled = false;
        (_pool ??= new Stack<Wait>()).Push(this);
    }
}

/// <summary>A place in a waiting line; worthless as soon as the wait is over.</summary>
internal readonly record struct WaitTicket(Wait Wait, long Turn)
{
    public bool Pending => Wait.IsPending(Turn);

    /// <summary>Ends those that are ready, in order, and closes the gaps. Who joins meanwhile waits for the next time.</summary>
    public static void Sweep(List<WaitTicket> line, Stage stage, Func<Wait, bool> ready)
    {
        var kept = 0;
        var end = line.Count;
        for (var i = 0; i < end; i++)
        {
            var ticket = line[i];
            if (!ticket.Pending) continue;
            Exception? failure = null;
            try
            {
                if (!ready(ticket.Wait)) { line[kept++] = ticket; continue; }
            }
            catch (Exception error) { failure = error; }
            ticket.Wait.Complete(stage, failure);
        }
        line.RemoveRange(kept, end - kept);
    }
}
