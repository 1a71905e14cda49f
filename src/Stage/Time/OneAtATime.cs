namespace Cowbell;

/// <summary>Does one thing at a time: whatever is asked for before it is done, failed or cancelled is left out.</summary>
public sealed class OneAtATime
{
    public bool IsRunning { get; private set; }

    public async Task Run(Func<Task> action)
    {
        if (IsRunning) return;
        IsRunning = true;
        try { await action(); }
        finally { IsRunning = false; }
    }
}
