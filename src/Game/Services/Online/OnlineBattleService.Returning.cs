using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.Services.Online;

// A match outlives a lost line, and also a closed game: the server keeps it for a while.
public sealed partial class OnlineBattleService
{
    private const double RetryPause = 2, BoardPatience = 12, WithoutEnd = 60;

    /// <summary>The server plays on when a turn's time is up. Who hears nothing of it for so many seconds isn't listened to any more.</summary>
    private const long LongestSilence = 5;

    private readonly Queue<OnlineEnvelope> _resyncResults = [];
    private TaskCompletionSource<OnlineEnvelope>? _resumeSnapshot;
    private CancellationTokenSource? _reconnectCancellation;
    private bool _reconnectRunning;

    private static bool IsInterrupted => GameUpdateController.IsMandatoryPending || GameEntryController.IsRestarting;

    /// <summary>The way back is being tried, until it is found or the match is over.</summary>
    public bool IsReturning => _reconnectRunning;

    /// <summary>The player wants to go on with the match whose line was lost.</summary>
    public void RetryConnection()
    {
        if (MatchId is not { Length: > 0 } || _reconnectRunning) return;
        State = OnlineBattleState.Reconnecting;
        ReconnectAsync(_generation).Go();
    }

    /// <summary>Goes back into a match that the player is still in.</summary>
    /// <returns>False when there is none.</returns>
    public async Task<bool> TryResumeAsync(CancellationToken token = default)
    {
        if (State is OnlineBattleState.Preparing or OnlineBattleState.Searching || !await GameServerManager.Instance.EnsureSocket()) return false;
        if (await RemoteCalls.ResumeOnlineBattle.Ask(new RequestDTO()) is not { IsSuccessful: true, Result: { MatchId: { Length: > 0 } match } running })
        {
            // What is over for the server isn't taken for the next match.
            MatchId = null;
            return false;
        }
        Subscribe();
        var generation = ++_generation;
        (MatchId, _queue, InputPending) = (match, (_queue ?? new OnlineQueueResponse()) with { QueueId = running.QueueId }, false);
        State = OnlineBattleState.Reconnecting;
        try
        {
            await RejoinAsync(generation, token);
            return generation == _generation;
        }
        catch (Exception error)
        {
            LogManager.Log($"ResumeOnlineBattle: {error.Message}");
            if (generation == _generation)
            {
                MatchId = null;
                State = OnlineBattleState.Failed;
            }
            return false;
        }
    }

    /// <summary>The board stands again: whatever came meanwhile follows now.</summary>
    public void CompleteResync()
    {
        if (State != OnlineBattleState.Resynchronizing) return;
        State = Latest?.Result is { IsFinished: true } ? OnlineBattleState.Finished
            : Bootstrap!.Started || _resyncResults.Count > 0 ? OnlineBattleState.Playing : OnlineBattleState.WaitingForReady;
        while (_resyncResults.TryDequeue(out var step)) ResultReceived?.Invoke(step);
        if (State == OnlineBattleState.Playing) ErrorReceived?.Invoke("OnlineReconnected");
    }

    /// <summary>Ends whatever runs, and tells the server.</summary>
    public async Task CancelAsync()
    {
        _generation++;
        _reconnectCancellation = _reconnectCancellation.CancelLastLoad();
        _resumeSnapshot?.TrySetCanceled();
        _resyncResults.Clear();
        InputPending = false;
        var (ticket, match, queue, manager) = (_ticket, MatchId, _queue?.QueueId, _manager);
        (_ticket, MatchId, _queue) = (null, null, null);
        State = OnlineBattleState.Cancelled;
        _search?.TrySetCanceled();
        Unsubscribe();
        if (manager is not null && ticket is not null) await manager.CancelMatchmaker(ticket);
        if (manager is not null && match is not null && manager.IsSocketConnected()) await manager.LeaveMatch(new Match(match));
        await Drop(queue);
    }

    /// <summary>Gives a running match up.</summary>
    public async Task LeaveAsync()
    {
        if (State is OnlineBattleState.Playing or OnlineBattleState.Reconnecting or OnlineBattleState.Resynchronizing && GameServerManager.Instance.IsSocketConnected())
            await SendAsync(OnlineCode.Leave, new OnlineInput(), pending: false);
        await CancelAsync();
    }

    /// <summary>Forgets everything at once, without a word to the server.</summary>
    public void ResetSession()
    {
        _generation++;
        _reconnectCancellation?.Cancel();
        _resumeSnapshot?.TrySetCanceled();
        _search?.TrySetCanceled();
        Unsubscribe();
        (_ticket, _earlyMatch, MatchId, _queue, Bootstrap, Latest) = (null, null, null, null, null, null);
        (InputPending, IsAutoPlayEnabled) = (false, false);
        _resyncResults.Clear();
        _autoPlayUpdate?.TrySetResult(false);
        State = OnlineBattleState.Idle;
    }

    // A line that was opened anew for some other call isn't the one on which the match speaks.
    protected override void Update()
    {
        if (State == OnlineBattleState.Playing && Latest is { TurnEndTs: > 0 } latest && ServerNow > latest.TurnEndTs + LongestSilence) RetryConnection();
    }

    private void OnDisconnected()
    {
        if (State is OnlineBattleState.Idle or OnlineBattleState.Preparing or OnlineBattleState.Finished or OnlineBattleState.Cancelled or OnlineBattleState.Failed) return;
        InputPending = false;
        if (MatchId is { Length: > 0 })
        {
            State = OnlineBattleState.Reconnecting;
            ErrorReceived?.Invoke("OnlineReconnecting");
            return;
        }
        EndSearch("OnlineDisconnected");
        ErrorReceived?.Invoke("OnlineDisconnected");
    }

    /// <summary>Tries until the match is over.</summary>
    private async Task ReconnectAsync(int generation)
    {
        if (_reconnectRunning) return;
        _reconnectRunning = true;
        _reconnectCancellation.CancelLastLoad();
        var running = _reconnectCancellation = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        bool IsWanted() => generation == _generation && State == OnlineBattleState.Reconnecting && !running.IsCancellationRequested;
        try
        {
            var deadline = Latest is { MatchEndTs: > 0 } latest ? latest.MatchEndTs : ServerNow + (long)WithoutEnd;
            while (IsWanted() && !IsInterrupted)
            {
                if (ServerNow >= deadline)
                {
                    Fail(ErrorKeys.OnlineMatchUnavailable);
                    return;
                }
                if (await TryToReturn(generation, running.Token) || !IsWanted()) return;
                await Clock.Real.Delay(RetryPause, running.Token);
            }
        }
        catch (OperationCanceledException) { }
        finally
        {
            _reconnectRunning = false;
        }
    }

    /// <returns>Whether there is nothing more to try.</returns>
    private async Task<bool> TryToReturn(int generation, CancellationToken token)
    {
        try
        {
            if (!await GameEntryController.Instance.CheckReconnectAsync(token) || !await GameServerManager.Instance.EnsureSocket()) return false;
            var reply = await RemoteCalls.ResumeOnlineBattle.Ask(new RequestDTO());
            if (generation != _generation || reply.IsEntryInterrupted) return true;
            if (!reply.IsSuccessful) return false;
            if (reply.Result?.MatchId != MatchId)
            {
                Fail(ErrorKeys.OnlineMatchUnavailable);
                return true;
            }
            var board = await RejoinAsync(generation, token);
            if (generation == _generation && _search?.TrySetResult(board) != true) SnapshotReceived?.Invoke(board);
            return true;
        }
        catch (Exception error) when (!token.IsCancellationRequested)
        {
            LogManager.Log($"Reconnect to the match: {error.Message}");
            return false;
        }
    }

    private async Task<OnlineEnvelope> RejoinAsync(int generation, CancellationToken token)
    {
        var board = _resumeSnapshot = new TaskCompletionSource<OnlineEnvelope>();
        var joined = await _manager!.JoinMatch(MatchId!);
        if (generation != _generation) throw new OperationCanceledException();
        if (!joined.IsSuccessful) throw new InvalidOperationException(joined.ErrorMessage);
        await _manager.SendMatchState(OnlineCode.Look, new { Protocol = OnlineInput.CurrentProtocol });
        return await Wait(board.Task, BoardPatience, token);
    }
}
