namespace Cowbell.Game.Net;

/// <summary>
/// One question for all calls that failed: to try again answers all of them, to leave it only those that may be left.
/// Where the line turns out to be lost the player reads only that, and once it stands again they are made again by themselves.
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

    protected override void Enabled()
    {
        base.Enabled();
        if (Dead || SocketManager.TryGetInstance is not { } line) return;
        line.Changed += Show;
        line.Restored += TryAll;
    }

    protected override void Disabled()
    {
        if (SocketManager.TryGetInstance is not { } line) return;
        line.Changed -= Show;
        line.Restored -= TryAll;
    }

    private void TryAll() => Answer([.. _waiting], true);

    // The question is asked anew only where its answers have changed.
    private void Show()
    {
        var mayCancel = _waiting.Exists(waiting => waiting.MayCancel);
        var isAsked = _waiting.Count > 0 && !SocketManager.IsLineLost;
        if (isAsked && _shown is not null && mayCancel == _showsCancel) return;
        _shown = _shown.CancelLastLoad();
        if (!isAsked) return;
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
