/*
 * Takes a player from a place in the queue to the first board of a live match. PrepareAsync stores
 * the server's queue reply, and SearchAsync, which needs it, listens to the socket, asks for a
 * ticket and then waits on _search. Either OnMatched or, once the deadline has passed,
 * WaitForFallbackAsync brings a match id to JoinByIdAsync. A board completes _search and EndSearch
 * fails it. Since calls overlap, code that has awaited compares its generation and State before it
 * touches shared fields.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Services.Online;

public enum OnlineBattleState
{
    /// <summary>
    /// Also the state after a successful PrepareAsync: SearchAsync starts only from here, and only
    /// with a queue id.
    /// </summary>
    Idle,
    Preparing,
    Searching,
    Joining,

    /// <summary>The match begins when both boards stand.</summary>
    WaitingForReady,
    Playing,
    Finished,
    Cancelled,
    Failed,

    /// <summary>The line is lost; the match goes on.</summary>
    Reconnecting,

    /// <summary>The board is being built anew, and steps wait.</summary>
    Resynchronizing,
}

/// <summary>
/// The game's side of a live match: finds one, says what the player does in it, and hands on what the server has played, in its order.
/// Whatever was begun before something newer finds another <c>_generation</c>, and ends.
/// </summary>
public sealed partial class OnlineBattleService : SceneSingleton<OnlineBattleService>, IPlayerService
{
    private const string Mode = "online_battle_v1";
    /// <summary>
    /// Seconds. UsualSearch stands in when the queue reply has no settings; SearchReserve leaves
    /// time after the search for the fallback, the join and the first board.
    /// </summary>
    private const double UsualSearch = 20, SearchReserve = 60, Glance = 0.2, Pause = 0.5;
    private const int FallbackAttempts = 10;

    private static readonly (double Least, double Most) _disappointment = (5, 15);

    private long _serverOffset;
    /// <summary>
    /// Raised by whatever starts or ends a session, but not by SearchAsync, which goes on under the
    /// number PrepareAsync has drawn.
    /// </summary>
    private int _generation;
    private OnlineQueueResponse? _queue;
    private MatchmakerTicket? _ticket;
    /// <summary>
    /// A notice that came while _ticket was null; SearchAsync plays it again once the ticket is
    /// there.
    /// </summary>
    private MatchmakerMatched? _earlyMatch;
    private TaskCompletionSource<OnlineEnvelope>? _search;
    private OnlineBattleState _state;
    /// <summary>
    /// Set from Subscribe until Unsubscribe, so the handlers come off the very manager they were
    /// put on.
    /// </summary>
    private GameServerManager? _manager;

    public OnlineBattleState State
    {
        get => _state;
        // MatchId has to be assigned before State: HasActiveMatch reads both, and the sockets are
        // told of it only here.
        private set
        {
            _state = value;
            // A lost line is this one's affair as long as a match runs.
            if (SocketManager.TryGetInstance is { } sockets) sockets.IsIgnored = HasActiveMatch;
        }
    }

    /// <summary>The match that was found, or to which the player has come back.</summary>
    public string? MatchId { get; private set; }

    /// <summary>The board with which it began for this screen.</summary>
    public OnlineEnvelope? Bootstrap { get; private set; }

    /// <summary>What the server said last of the battle.</summary>
    public OnlineEnvelope? Latest { get; private set; }

    /// <summary>The player himself, as the other one will see him.</summary>
    public OnlinePlayerPreview? PlayerPreview => _queue?.Player;

    /// <summary>When the search for another player ends, by the server's clock.</summary>
    public long MatchmakingDeadline => _queue?.FallbackAt ?? 0;

    public long ServerNow => DateTimePro.UnixNow + _serverOffset;

    /// <summary>
    /// The id alone doesn't suffice, as it can outlive a failed join.
    /// </summary>
    public bool HasActiveMatch => MatchId is { Length: > 0 } &&
        State is OnlineBattleState.Joining or OnlineBattleState.WaitingForReady or OnlineBattleState.Playing or OnlineBattleState.Reconnecting or OnlineBattleState.Resynchronizing;

    /// <summary>Takes a place in the queue.</summary>
    /// <returns>Whether <see cref="SearchAsync"/> may follow.</returns>
    public async Task<bool> PrepareAsync(List<CharacterPointerId> team, CancellationToken token = default)
    {
        if (HasActiveMatch || State is OnlineBattleState.Preparing or OnlineBattleState.Searching) return false;
        State = OnlineBattleState.Preparing;
        var generation = ++_generation;
        try
        {
            var reply = await RemoteCalls.PrepareOnlineBattle.Ask(new OnlinePrepareRequest { Team = team });
            // The place was taken while nobody wanted it any more, so it is given back. State is
            // touched only if nothing newer has begun, for then it belongs to that.
            if (generation != _generation || token.IsCancellationRequested)
            {
                if (reply.IsSuccessful) await Drop(reply.Result?.QueueId);
                if (generation == _generation) State = OnlineBattleState.Cancelled;
                return false;
            }
            if (reply is { IsSuccessful: true, Result: { Protocol: OnlineInput.CurrentProtocol } queue })
            {
                _queue = queue;
                SetClock(queue.ServerTime);
                State = OnlineBattleState.Idle;
                return true;
            }
            Fail(ErrorKeys.OnlineInvalidTeam);
        }
        catch (Exception error)
        {
            LogManager.Log($"PrepareOnlineBattle: {error.Message}");
            if (generation == _generation) Fail(ErrorKeys.OnlineBattleUnavailable);
        }
        return false;
    }

    /// <summary>Finds an opponent and joins the match with him.</summary>
    /// <returns>The board with which it begins.</returns>
    /// <exception cref="InvalidOperationException">There is none; the message is the key of a text.</exception>
    public async Task<OnlineEnvelope> SearchAsync(CancellationToken token)
    {
        // The queue id is checked before anything is reset, so a refused call leaves the fields as
        // they were.
        if (_queue?.QueueId is not { Length: > 0 } id || State != OnlineBattleState.Idle) throw new InvalidOperationException(ErrorKeys.OnlineNotReady);
        // Listening starts before the ticket is asked for, or a quick match notice would be
        // missed.
        Subscribe();
        var search = _search = new TaskCompletionSource<OnlineEnvelope>();
        (Bootstrap, Latest, _earlyMatch, _ticket) = (null, null, null, null);
        (_sequence, _requestId, MatchId) = (0, 0, null);
        var generation = _generation;
        State = OnlineBattleState.Searching;
        try
        {
            var answer = await _manager!.CreateMatchmaker(CreateWish(id));
            if (answer is not Response<MatchmakerTicket> { Result: { } ticket }) throw new InvalidOperationException(ErrorKeys.OnlineMatchUnavailable);
            if (generation != _generation || token.IsCancellationRequested)
            {
                // CancelAsync can't have withdrawn this ticket, because _ticket was still null
                // when it ran.
                await _manager.CancelMatchmaker(ticket);
                throw new OperationCanceledException();
            }
            _ticket = ticket;
            // With _ticket set, OnMatched can now compare the two. If it joins, State leaves
            // Searching at once and the fallback started next ends by itself.
            if (_earlyMatch is { } early) OnMatched(early);
            WaitForFallbackAsync(generation, token).Go();
            // With the usual values the limit is 20 + 60 = 80 seconds.
            return await Wait(search.Task, (_queue.Settings?.MatchmakingSeconds ?? UsualSearch) + SearchReserve, token);
        }
        catch
        {
            // Gives back ticket, match and queue place, and leaves State at Cancelled even where
            // EndSearch had set Failed. The caller learns the reason from the exception.
            if (generation == _generation) await CancelAsync();
            throw;
        }
    }

    void IPlayerService.ResetSession() => ResetSession();

    private static MatchmakerAdd CreateWish(string queueId)
    {
        var queue = Instance._queue!;
        var (build, group, rules) = ($"{GameVersion.Instance.Version}", $"{queue.BalanceGroup}", $"{queue.Settings?.Version ?? 0}");
        // A plus makes a term compulsory. The same values are published as properties below, so
        // that two players can satisfy each other's query; queue_id is only published, not asked
        // for.
        return new MatchmakerAdd($"+properties.mode:{Mode} +properties.protocol:{OnlineInput.CurrentProtocol} +properties.build:{build} +properties.balance_group:{group} +properties.rules_version:{rules}", 2, 2)
        {
            StringProperties = new()
            {
                ["mode"] = Mode, ["protocol"] = $"{OnlineInput.CurrentProtocol}", ["build"] = build, ["queue_id"] = queueId, ["balance_group"] = group, ["rules_version"] = rules,
            },
        };
    }

    private void OnMatched(MatchmakerMatched notice)
    {
        if (State != OnlineBattleState.Searching) return;
        // Somebody may be found before the ticket has arrived.
        if (_ticket is null) _earlyMatch = notice;
        else if (notice.Ticket != _ticket.Ticket) return;
        else if (notice.MatchId is { Length: > 0 } id) JoinByIdAsync(id, _generation).Go();
        else EndSearch(ErrorKeys.OnlineMatchUnavailable);
    }

    /// <summary>
    /// Both the matchmaker and the fallback lead here. State changes before the first await, so
    /// whoever comes second finds it no longer Searching and returns.
    /// </summary>
    private async Task JoinByIdAsync(string matchId, int generation)
    {
        if (generation != _generation || State != OnlineBattleState.Searching) return;
        (MatchId, _ticket) = (matchId, null);
        State = OnlineBattleState.Joining;
        var joined = await _manager!.JoinMatch(matchId);
        if (generation != _generation || State == OnlineBattleState.Cancelled)
        {
            // The join succeeded after the match had been given up, so it is left again.
            if (joined.IsSuccessful) await _manager.LeaveMatch(new Match(matchId));
        }
        else if (!joined.IsSuccessful)
        {
            // If the line broke during the join, the way back decides what becomes of the match,
            // not this answer.
            if (State != OnlineBattleState.Reconnecting) EndSearch(ErrorKeys.OnlineMatchUnavailable);
        }
        else if (State != OnlineBattleState.Reconnecting)
        {
            State = OnlineBattleState.WaitingForReady;
            // The board may arrive before the answer to the join; then the search is completed
            // from here.
            if (Bootstrap is { } board) _search?.TrySetResult(board);
        }
    }

    /// <summary>Nobody has come in time: the server names somebody.</summary>
    private async Task WaitForFallbackAsync(int generation, CancellationToken token)
    {
        bool IsSearching() => generation == _generation && State == OnlineBattleState.Searching;
        try
        {
            while (IsSearching() && ServerNow < MatchmakingDeadline) await Clock.Frame.Delay(Glance, token);
            if (!IsSearching()) return;
            // From here on nobody else can find this player.
            var ticket = _ticket;
            // Emptied before the await: a late notice is then merely put aside in _earlyMatch
            // instead of being joined, and CancelAsync doesn't withdraw the ticket twice.
            _ticket = null;
            if (ticket is not null) await _manager!.CancelMatchmaker(ticket);

            // An answer with neither a match nor NoOpponent is asked for again after half a
            // second, ten times at most.
            for (var attempt = 0; attempt < FallbackAttempts && IsSearching(); attempt++)
            {
                var reply = await RemoteCalls.GetOnlineFallback.Ask(new OnlineQueueRequest { QueueId = _queue?.QueueId });
                if (!IsSearching()) return;
                if (reply is { IsSuccessful: true, Result.NoOpponent: true })
                {
                    // A random wait between 5 and 15 seconds: a draw of 0.5 gives 5 + 0.5 * 10 =
                    // 10. The player may cancel meanwhile, hence the check after it.
                    await Clock.Real.Delay(_disappointment.Least + Stage.Dice.NextDouble() * (_disappointment.Most - _disappointment.Least), token);
                    if (IsSearching()) EndSearch(ErrorKeys.OnlineNoOpponentFound);
                    return;
                }
                if (reply is { IsSuccessful: true, Result.MatchId: { Length: > 0 } id })
                {
                    await JoinByIdAsync(id, generation);
                    return;
                }
                await Clock.Frame.Delay(Pause, token);
            }
            if (IsSearching()) EndSearch(ErrorKeys.OnlineMatchUnavailable);
        }
        catch (OperationCanceledException) { }
    }

    /// <summary>
    /// For failures while SearchAsync waits: the reason reaches its caller as an exception, whereas
    /// Fail raises ErrorReceived.
    /// </summary>
    private void EndSearch(string reason)
    {
        State = OnlineBattleState.Failed;
        _search?.TrySetException(new InvalidOperationException(reason));
    }

    private void Fail(string reason)
    {
        State = OnlineBattleState.Failed;
        ErrorReceived?.Invoke(reason);
    }

    private void SetClock(long serverTime)
    {
        // Zero or less carries no time and keeps the old offset. Server 1000 against 990 here
        // gives 10, which ServerNow adds.
        if (serverTime > 0) _serverOffset = serverTime - DateTimePro.UnixNow;
    }

    private static async Task Drop(string? queueId)
    {
        if (queueId is { Length: > 0 }) await RemoteCalls.CancelOnlineBattle.Ask(new OnlineQueueRequest { QueueId = queueId });
    }

    /// <summary>
    /// Looks once a frame. Running out of time ends only the waiting, not the task; a task that has
    /// failed throws its own exception here.
    /// </summary>
    private static async Task<T> Wait<T>(Task<T> task, double seconds, CancellationToken token)
    {
        var limit = Clock.Frame.Time + seconds;
        await Frames.Until(() => task.IsCompleted || Clock.Frame.Time > limit, token);
        return task.IsCompleted ? await task : throw new TimeoutException();
    }

    private void Subscribe()
    {
        // Makes a repeated call harmless: without it each handler would be attached twice and run
        // twice per event.
        Unsubscribe();
        _manager = GameServerManager.Instance;
        _manager.OnMatchmakerMatched += OnMatched;
        _manager.OnMatchStateReceived += Receive;
        _manager.SocketClosedCallback += OnDisconnected;
        _manager.SocketErrorCallback += OnDisconnected;
    }

    private void Unsubscribe()
    {
        if (_manager is not { } manager) return;
        _manager = null;
        manager.OnMatchmakerMatched -= OnMatched;
        manager.OnMatchStateReceived -= Receive;
        manager.SocketClosedCallback -= OnDisconnected;
        manager.SocketErrorCallback -= OnDisconnected;
    }
}
