namespace Cowbell.Rules.Core;

public static class CancellationTokenExtensions
{
    /// <summary>Cancels and lets go in one step; the answer is what the caller's field holds from then on: <c>_cts = _cts.CancelLastLoad();</c></summary>
    public static CancellationTokenSource? CancelLastLoad(this CancellationTokenSource? source)
    {
        try
        {
            source?.Cancel();
        }
        catch (ObjectDisposedException)
        {
            // Somebody else has already let go of it: nothing is left to cancel.
        }
        catch (AggregateException error)
        {
            // Whoever was told of the end failed at it. That mustn't keep the caller from beginning anew.
            LogManager.LogError(error.ToString());
        }
        source?.Dispose();
        return null;
    }
}
