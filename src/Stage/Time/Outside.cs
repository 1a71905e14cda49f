using System.Runtime.CompilerServices;

namespace Cowbell;

/// <summary>
/// The way to the world outside: server, disk, other threads. What is started here can't touch the scene;
/// its answer arrives at the start of a frame, and a stage that is played by hand stands still until then.
/// </summary>
public sealed class Outside
{
    private const int PatienceSeconds = 60;

    private readonly List<Call> _calls = [];
    private int _listeners;

    internal Outside() { }

    /// <summary>Runs a function on another thread and brings its result back to the stage.</summary>
    public static Task<T> Run<T>(Func<Task<T>> function, [CallerArgumentExpression(nameof(function))] string text = "") =>
        Stage.Current.Outside.Start(function, text, listens: false);

    /// <inheritdoc cref="Run{T}"/>
    public static Task Run(Func<Task> function, [CallerArgumentExpression(nameof(function))] string text = "") =>
        Run(async () => { await function().ConfigureAwait(false); return true; }, text);

    /// <summary>The same for whoever waits for something that may never come (a socket, a long poll): no stage stands still for it.</summary>
    public static Task<T> Listen<T>(Func<Task<T>> function, [CallerArgumentExpression(nameof(function))] string text = "") =>
        Stage.Current.Outside.Start(function, text, listens: true);

    /// <summary>
    /// Hands over what has arrived, in the order in which it was asked for. What is asked meanwhile waits for the next frame,
    /// even if the answer is there: how fast the machine is decides nothing.
    /// </summary>
    internal void Deliver()
    {
        for (int i = 0, left = _calls.Count; left > 0; left--)
        {
            var call = _calls[i];
            if (!call.Work.IsCompleted)
            {
                i++;
                continue;
            }
            _calls.RemoveAt(i);
            if (call.Listens) _listeners--;
            call.Deliver();
        }
    }

    /// <summary>Whether the next frame will bring one.</summary>
    internal bool HasAnswer()
    {
        foreach (var call in _calls)
            if (call.Work.IsCompleted) return true;
        return false;
    }

    internal void WaitForAnswers()
    {
        foreach (var call in _calls)
        {
            if (call.Listens || Task.WaitAny([call.Work], TimeSpan.FromSeconds(PatienceSeconds)) == 0) continue;
            throw new TimeoutException($"No answer within {PatienceSeconds} s from: {call.Text}");
        }
        // Whoever is listened to gets a moment, or the clock would run away from it.
        if (_listeners > 0) Thread.Sleep(1);
    }

    private Task<T> Start<T>(Func<Task<T>> function, string text, bool listens)
    {
        var answer = new TaskCompletionSource<T>();
        var work = Task.Run(function);
        if (listens) _listeners++;
        _calls.Add(new Call(work, text, listens, () =>
        {
            if (work.IsCanceled) answer.SetCanceled();
            else if (work.Exception is { } error) answer.SetException(error.InnerExceptions);
            else answer.SetResult(work.Result);
        }));
        return answer.Task;
    }

    private sealed record Call(Task Work, string Text, bool Listens, Action Deliver);
}
