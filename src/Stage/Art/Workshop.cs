using System.Collections.Concurrent;

namespace Cowbell;

/// <summary>Has pixels painted on other threads, so that no frame is late for them, and hands them over on the stage's own.</summary>
internal sealed class Workshop<T> where T : class, IDisposable
{
    private readonly ConcurrentQueue<(T? Work, Exception? Error, Action<T> Take)> _done = new();

    /// <summary>How many are still being painted.</summary>
    public int Coming { get; private set; }

    /// <param name="take">Gets the work in one of the next frames.</param>
    /// <param name="atOnce">Paints it here and now, where nobody waits for a frame.</param>
    public void Order(Func<T> paint, Action<T> take, bool atOnce)
    {
        if (atOnce)
        {
            take(paint());
            return;
        }
        Coming++;
        Task.Run(() =>
        {
            try { _done.Enqueue((paint(), null, take)); }
            catch (Exception error) { _done.Enqueue((null, error, take)); }
        });
    }

    /// <summary>Hands over the next work; false when none is ready.</summary>
    public bool Deliver(Stage stage)
    {
        if (!_done.TryDequeue(out var next)) return false;
        Coming--;
        if (next.Work is { } work) next.Take(work);
        else stage.Report(next.Error!);
        return true;
    }

    /// <summary>Waits for those who still paint and throws their work away: pixels that arrive too late would stay for ever.</summary>
    public void Close()
    {
        for (; Coming > 0; Coming--)
        {
            (T? Work, Exception?, Action<T>) late = default;
            SpinWait.SpinUntil(() => _done.TryDequeue(out late));
            late.Work?.Dispose();
        }
    }
}
