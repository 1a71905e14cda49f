namespace Cowbell.Game.Net;

/// <summary>
/// One question for all calls that failed: to try again answers all of them, to leave it only those that may be left.
/// </summary>
public sealed class RetryQuestion : SceneSingleton<RetryQuestion>
{
    private readonly List<Waiting> _waiting = [];
    private CancellationTokenSource? _shown;
    private bool _showsCancel;

    /// <summary>True to try again; false also when the token ends.</summary>
    public async Task<bool> Ask(bool mayCancel, CancellationToken token)
    {
        var waiting = new Waiting(mayCancel);
        _waiting.Add(waiting);
        using var _ = token.Register(() => Answer([waiting], false));
        Show();
        return await waiting.Answer.Task;
    }

    // The question is asked anew only where its answers have changed.
    private void Show()
    {
        var mayCancel = _waiting.Exists(waiting => waiting.MayCancel);
        if (_waiting.Count > 0 && _shown is not null && mayCancel == _showsCancel) return;
        _shown = _shown.CancelLastLoad();
        if (_waiting.Count == 0) return;
        _showsCancel = mayCancel;
        _shown = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        Show(_shown, mayCancel).Go();
    }

    private async Task Show(CancellationTokenSource shown, bool mayCancel)
    {
        var again = Neighbour.Screen is { } screen ? await screen.AskRetry(mayCancel, shown.Token) : null;
        if (_shown != shown) return;
        _shown = _shown.CancelLastLoad();
        // Where nobody can answer any more, nobody shall wait.
        Answer([.. _waiting.Where(waiting => again != false || waiting.MayCancel)], again == true);
    }

    private void Answer(Waiting[] answered, bool again)
    {
        _waiting.RemoveAll(answered.Contains);
        Show();
        foreach (var waiting in answered) waiting.Answer.TrySetResult(again);
    }

    private sealed record Waiting(bool MayCancel)
    {
        public TaskCompletionSource<bool> Answer { get; } = new();
    }
}
