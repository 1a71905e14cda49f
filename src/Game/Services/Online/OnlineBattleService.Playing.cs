/*
 * Carries the talk of a running match both ways. Outgoing inputs get a rising request number, and
 * a reply is matched to its request by that number. Receive decodes each message, checks match and
 * protocol, and hands it to the Take method for its code. Steps must come in unbroken order of
 * Sequence; after a lost line a new board sets the count, and steps are queued while State is
 * Resynchronizing. State, Latest and InputPending are set before the events are raised, so
 * listeners read the new values.
 */
using System.Text;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Game.Services.Online;

// What is said in a match, by the server and by the player.
public sealed partial class OnlineBattleService
{
    private const double AutoPlayPatience = 5;

    /// <summary>
    /// _sequence is the last step taken, _requestId the last number given out. In
    /// _pendingAutoPlayRequest 0 means that no wish is open.
    /// </summary>
    private long _sequence, _requestId, _pendingRequest, _pendingAutoPlayRequest;
    private bool _pendingAutoPlayValue;
    private CharacterId _localTarget;
    /// <summary>
    /// Not null while a wish is open; a second call to SetAutoPlayAsync then returns false.
    /// </summary>
    private TaskCompletionSource<bool>? _autoPlayUpdate;

    /// <summary>The next step of the battle.</summary>
    public event Action<OnlineEnvelope>? ResultReceived;

    /// <summary>Something to tell the player, as the key of a text. <see cref="State"/> says whether the match is lost.</summary>
    public event Action<string>? ErrorReceived;

    /// <summary>The board as it stands after a lost line.</summary>
    public event Action<OnlineEnvelope>? SnapshotReceived;

    public event Action<bool>? AutoPlayStateChanged;

    /// <summary>A card is on its way, and nobody plays a second one.</summary>
    public bool InputPending { get; private set; }

    public bool IsAutoPlayEnabled { get; private set; }

    /// <summary>Tells the server that the board stands.</summary>
    public Task ReadyAsync() => SendAsync(OnlineCode.Ready, new OnlineInput(), pending: false);

    public void SelectCard(CharacterId caster, CardId card)
    {
        // A card is dropped without a word when it isn't the time for one. The lock is set before
        // the send is awaited, so a quick second tap finds it closed.
        if (State == OnlineBattleState.Playing && !InputPending)
            SendAsync(OnlineCode.Move, new OnlineInput { CasterId = caster, CardId = card, TargetId = _localTarget }, pending: true).Go();
    }

    /// <summary>At whom the next card is aimed.</summary>
    public void SetLocalTarget(CharacterId target) => _localTarget = target;

    /// <summary>Asks that the server plays for the player, or no longer.</summary>
    /// <returns>Whether it is so now.</returns>
    /// <exception cref="TimeoutException">Nobody answers.</exception>
    public async Task<bool> SetAutoPlayAsync(bool isAutoPlay)
    {
        if (State is not (OnlineBattleState.WaitingForReady or OnlineBattleState.Playing or OnlineBattleState.Resynchronizing) || _autoPlayUpdate is not null) return false;
        if (isAutoPlay == IsAutoPlayEnabled) return true;
        var update = _autoPlayUpdate = new TaskCompletionSource<bool>();
        // Set before sending, because TakeAutoPlay compares the reply with it.
        _pendingAutoPlayValue = isAutoPlay;
        try
        {
            // Numbered here and not in SendAsync, since the number must be noted before a reply
            // can come.
            var input = Number(new OnlineInput { IsAutoPlay = isAutoPlay });
            _pendingAutoPlayRequest = input.RequestId;
            // A server that hangs doesn't even say that it has heard.
            SendAssignedAsync(OnlineCode.AutoPlay, input, pending: false, _generation).Go();
            return await Wait(update.Task, AutoPlayPatience, Lifetime);
        }
        finally
        {
            (_autoPlayUpdate, _pendingAutoPlayRequest) = (null, 0);
        }
    }

    private void Receive(MatchState message)
    {
        // Finished isn't among these states, so messages after the last step are still read.
        if (message.MatchId != MatchId || State is OnlineBattleState.Idle or OnlineBattleState.Cancelled or OnlineBattleState.Failed) return;
        try
        {
            var said = Serialization.Deserialize<OnlineEnvelope>(Encoding.UTF8.GetString(message.State ?? []));
            if (said is not { Protocol: OnlineInput.CurrentProtocol }) throw new FormatException("Another protocol.");
            SetClock(said.ServerTime);
            switch (message.OpCode)
            {
                case OnlineCode.Board: TakeBoard(said); break;
                case OnlineCode.Refusal: TakeRefusal(said); break;
                case OnlineCode.AutoPlaySet: TakeAutoPlay(said); break;
                // Steps during Reconnecting are ignored, since the awaited board brings its own
                // Sequence.
                case OnlineCode.Step when State != OnlineBattleState.Reconnecting && said.Result?.Root is not null: TakeStep(said); break;
            }
        }
        catch (Exception error) when (error is JsonException or FormatException)
        {
            // Unreadable messages end here, and so do the FormatExceptions of TakeBoard and
            // TakeStep. The search is failed as well, so whoever awaits it doesn't hang.
            LogManager.LogError($"OnlineMatch: {error.Message}");
            InputPending = false;
            Fail(ErrorKeys.OnlineMatchUnavailable);
            _search?.TrySetException(new InvalidOperationException(ErrorKeys.OnlineMatchUnavailable, error));
        }
    }

    private void TakeBoard(OnlineEnvelope board)
    {
        var isBack = State == OnlineBattleState.Reconnecting && _resumeSnapshot is not null;
        // Two boards count: the first of the match, and the one awaited after a lost line. Others
        // are dropped.
        if (!isBack && Bootstrap is not null) return;
        if (board.Result?.Root is null) throw new FormatException("A board with nothing on it.");
        (Bootstrap, Latest, IsAutoPlayEnabled) = (board, board, board.IsAutoPlay);
        if (!isBack)
        {
            if (State == OnlineBattleState.WaitingForReady) _search?.TrySetResult(board);
            return;
        }
        (_sequence, _requestId) = (board.Sequence, Math.Max(_requestId, board.RequestId));
        // Steps queued before this board are covered by its new count. The request number only
        // rises: with 9 here and 7 on the board it stays 9, so no number is used twice.
        _resyncResults.Clear();
        // Set before the result, so that whoever awaits the board finds the new state and further
        // steps are queued.
        State = OnlineBattleState.Resynchronizing;
        _resumeSnapshot!.TrySetResult(board);
    }

    private void TakeRefusal(OnlineEnvelope refusal)
    {
        // Only the refusal of the card on its way opens the lock; that of another request leaves
        // it shut.
        if (refusal.RequestId == _pendingRequest) InputPending = false;
        // 0 would else be an answer to a wish that nobody has.
        if (_pendingAutoPlayRequest > 0 && refusal.RequestId == _pendingAutoPlayRequest)
        {
            // A refused wish makes SetAutoPlayAsync return false and raises no ErrorReceived.
            _autoPlayUpdate?.TrySetResult(false);
            return;
        }
        var reason = refusal.Error ?? ErrorKeys.OnlineInvalidInput;
        // These three reasons lose the match; after others it goes on.
        if (reason is ErrorKeys.OnlineBattleUnavailable or ErrorKeys.OnlineMatchUnavailable or ErrorKeys.OnlineJoinTimeout)
        {
            InputPending = false;
            State = OnlineBattleState.Failed;
        }
        ErrorReceived?.Invoke(reason);
        if (State != OnlineBattleState.Playing) _search?.TrySetException(new InvalidOperationException(reason));
    }

    private void TakeAutoPlay(OnlineEnvelope said)
    {
        // Comes first, because the next line compares the value it sets. The server may also
        // switch without being asked, and listeners hear of that too.
        ShowAutoPlay(said.IsAutoPlay);
        if (_pendingAutoPlayRequest > 0 && said.RequestId == _pendingAutoPlayRequest) _autoPlayUpdate?.TrySetResult(IsAutoPlayEnabled == _pendingAutoPlayValue);
    }

    private void TakeStep(OnlineEnvelope step)
    {
        // After step 5, another 5 is dropped as a repeat, 6 is taken, and 7 throws because 6 is
        // missing, which makes Receive fail the match.
        if (step.Sequence <= _sequence) return;
        if (step.Sequence > _sequence + 1) throw new FormatException($"Step {step.Sequence} after {_sequence}.");
        (Latest, _sequence, InputPending) = (step, step.Sequence, false);
        ShowAutoPlay(step.IsAutoPlay);
        if (State == OnlineBattleState.Resynchronizing)
        {
            // A queued step already counts in Latest and _sequence, but State stays and
            // ResultReceived isn't raised for it here.
            _resyncResults.Enqueue(step);
            return;
        }
        State = step.Result!.IsFinished ? OnlineBattleState.Finished : OnlineBattleState.Playing;
        ResultReceived?.Invoke(step);
    }

    private void ShowAutoPlay(bool isAutoPlay)
    {
        if (IsAutoPlayEnabled == isAutoPlay) return;
        IsAutoPlayEnabled = isAutoPlay;
        AutoPlayStateChanged?.Invoke(isAutoPlay);
    }

    /// <summary>
    /// Writes into the given input and returns the same object. Counting up comes first, so the
    /// first number after 0 is 1 and 0 stays free for "none".
    /// </summary>
    private OnlineInput Number(OnlineInput input)
    {
        (input.RequestId, input.ActionNo) = (++_requestId, Latest?.Result?.ActionNo ?? 0);
        return input;
    }

    private Task SendAsync(long code, OnlineInput input, bool pending) => MatchId is { Length: > 0 } ? SendAssignedAsync(code, Number(input), pending, _generation) : Task.CompletedTask;

    private async Task SendAssignedAsync(long code, OnlineInput input, bool pending, int generation)
    {
        if (pending) (InputPending, _pendingRequest) = (true, input.RequestId);
        // After a success the lock stays until a step or a refusal opens it. A failure from an
        // earlier generation must not open the lock of a later one.
        if (_manager is not { } manager || (await manager.SendMatchState(code, input)).IsSuccessful || generation != _generation) return;
        InputPending = false;
        // With the socket still up, a failed send just lets the player try again.
        if (!manager.IsSocketConnected()) OnDisconnected();
    }
}
