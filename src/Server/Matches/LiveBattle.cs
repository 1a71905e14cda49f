using System.Text;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Server.Calls;

namespace Cowbell.Server.Matches;

/// <summary>
/// A live match: the server plays the battle, and both screens show it. A side plays its own animals when it is their turn, and whatever else
/// is said is refused. Who takes too long, or isn't there, is played on as the game's own opponent would.
/// </summary>
internal sealed partial class LiveBattle : Room
{
    /// <summary>As a card's number: the server shall choose one.</summary>
    private const int AnyCard = -1;

    private const int LongestMessage = 1024;

    /// <summary>Loading and the entrance of the board take their time on an old machine.</summary>
    private static readonly TimeSpan _joining = TimeSpan.FromSeconds(60);

    /// <summary>A step is shown before the next one may begin: so long at least, and so long for each card in it.</summary>
    private static readonly TimeSpan _breath = TimeSpan.FromSeconds(1), _card = TimeSpan.FromSeconds(2.5);

    private static readonly BotPolicy _computer = new();

    private readonly TimeProvider _clock;
    private readonly Catalogue _catalogue;
    private readonly OnlineBattleSettings _settings;
    private readonly LiveSide[] _sides;
    private readonly SimulatedTurn _turn;
    private readonly Rules.Core.Random _dice;
    private readonly string _location;
    private readonly DateTimeOffset _opened;
    private readonly long _openedAt;
    private readonly LogicResult _opening;

    /// <summary>Kept back until both boards stand.</summary>
    private readonly SwitchTurnChange? _firstTurn;

    private DateTimeOffset _matchEnd, _turnEnd, _earliest;
    private bool _hasBegun;
    private LogicResult? _last;
    private string? _brokenBy;

    /// <summary>Its rules must run: <paramref name="catalogue"/> is entered.</summary>
    public LiveBattle(Catalogue catalogue, TimeProvider clock, OnlineBattleSettings settings, Rules.Core.Random dice, Contestant first, Contestant second)
        : base(new[] { first, second }.Where(contestant => !contestant.Preview.Bot).Select(contestant => contestant.UserId))
    {
        (_catalogue, _clock, _settings, _dice, _opened, _openedAt) = (catalogue, clock, settings, dice, clock.GetUtcNow(), clock.GetTimestamp());
        _location = dice.Choose(catalogue.OnlineBattleDefinition.LocationIds);
        var logic = new BattleLogic(new GameplayData { RandomSeed = dice.Next(1, int.MaxValue), PlayerData = first.CreateSide(), OpponentData = second.CreateSide() }, clock);
        _sides = [.. new[] { first, second }.Select((contestant, i) => new LiveSide(contestant, logic.Battle.Players[i], Seats.FirstOrDefault(seat => seat.UserId == contestant.UserId)))];
        _turn = new SimulatedTurn(logic, new GameLog(), dice);
        _opening = logic.InitializeBattle();
        _firstTurn = _opening.Root!.GetSubChangesOfType<SwitchTurnChange>(recursive: false).FirstOrDefault();
        if (_firstTurn is not null) _opening.Root.Remove(_firstTurn);
    }

    public bool IsOver { get; private set; }

    /// <summary>It was fought to its end: who has stayed until then.</summary>
    public event Action<IEnumerable<string>>? Fought;

    /// <summary>Whether somebody still has to hear of this match: it runs, or he doesn't know yet how it ended.</summary>
    public LiveSide? FindGuest(string userId) => Array.Find(_sides, side => side.Seat?.UserId == userId && !side.HasLeft);

    /// <summary>Whether nobody comes back to it who looks for another: it was called off before it began, or everybody has left it.</summary>
    public bool IsDone => IsOver && (!_hasBegun || Array.TrueForAll(_sides, static side => side.Seat is null || side.HasLeft));

    /// <summary>Somebody doesn't want the match any more. One that runs is left in another way.</summary>
    /// <returns>Whether everybody knows that it never begins.</returns>
    public bool CallOff(string queueId)
    {
        if (Array.Find(_sides, side => side.Contestant.QueueId == queueId) is not { } side) return false;
        side.HasLeft = IsOver || !_hasBegun;
        if (!IsOver && !_hasBegun) Break(ErrorKeys.OnlineMatchUnavailable);
        return IsOver && !_hasBegun && Array.TrueForAll(_sides, other => other == side || other.Seat is null or { Line: not null });
    }

    protected override void Welcome(Seat seat)
    {
        var side = SideOf(seat);
        if (_brokenBy is { } reason)
        {
            // He comes too late for a match that never began.
            Refuse(side, reason, -1);
            return;
        }
        side.HasLeft = false;
        // Whoever comes back asks for the board himself.
        if (!_hasBegun) Tell(seat, OnlineCode.Board, Write(side, _opening));
    }

    protected internal override void Hear(Seat seat, long code, byte[] state)
    {
        using var catalogue = Current.Enter(_catalogue);
        var side = SideOf(seat);
        var input = state.Length > LongestMessage ? throw Refusal.Field("State", $"at most {LongestMessage} bytes", state.Length) : Call.Parse<OnlineInput>(Encoding.UTF8.GetString(state));
        if (code == OnlineCode.Look)
        {
            Tell(seat, OnlineCode.Board, Write(side, Look()) with { Resumed = true });
            return;
        }
        side.RequestId = Math.Max(side.RequestId, input.RequestId);
        // Also from a match that has just ended.
        side.HasLeft |= code == OnlineCode.Leave;
        var isHeard = !IsOver && input.Protocol == OnlineInput.CurrentProtocol && code switch
        {
            OnlineCode.Ready => Begin(side),
            OnlineCode.Move => Move(side, input),
            OnlineCode.Leave => GiveUp(side),
            OnlineCode.AutoPlay => SetAutoPlay(side, input),
            _ => false,
        };
        if (!isHeard) Refuse(side, ErrorKeys.OnlineInvalidInput, input.RequestId);
    }

    /// <summary>A battle that can't go on is a draw.</summary>
    protected internal override bool Fail()
    {
        using var catalogue = Current.Enter(_catalogue);
        if (!IsOver) Enter(() => End(null));
        return true;
    }

    protected override void Look(DateTimeOffset clock)
    {
        var now = Now;
        using var catalogue = Current.Enter(_catalogue);
        var areAway = Array.ConvertAll(_sides, side => side.IsAway(now));
        if (IsOver)
        {
            // Who goes on listening after the end hears nothing any more.
            if (now - _earliest > _joining) foreach (var seat in Seats) seat.Line = null;
        }
        else if (!_hasBegun)
        {
            if (now - _opened > _joining) Break(ErrorKeys.OnlineJoinTimeout);
        }
        else if (now >= _matchEnd) End(_sides[0].Strength.CompareTo(_sides[1].Strength) switch { > 0 => _sides[0], < 0 => _sides[1], _ => null });
        else if (now >= _turnEnd || (now >= _earliest && (_sides[Active].Seat is null || areAway[Active]))) PlayOn();
    }

    private BattleLogic Logic => _turn.Logic;

    /// <summary>Only runs forward, however the machine's clock is set meanwhile.</summary>
    private DateTimeOffset Now => _opened + _clock.GetElapsedTime(_openedAt);

    private int Active => Logic.Battle.ActiveCharacter!.Owner == Logic.Battle.Players[0] ? 0 : 1;

    private LiveSide SideOf(Seat seat) => Array.Find(_sides, side => side.Seat == seat)!;

    private bool Begin(LiveSide side)
    {
        side.IsReady = true;
        if (_hasBegun || !Array.TrueForAll(_sides, other => other.IsReady)) return true;
        _hasBegun = true;
        _matchEnd = Now + TimeSpan.FromSeconds(_settings.MatchSeconds);
        Show(new LogicResult(_firstTurn, 0), TimeSpan.FromSeconds(_settings.FirstTurnExtraSeconds));
        return true;
    }

    private bool Move(LiveSide side, OnlineInput input)
    {
        if (!_hasBegun || input.ActionNo != Sequence || Logic.Battle.ActiveCharacter is not { } active || active.Owner != side.Player || active.Id != input.CasterId) return false;
        // He means whom his screen shows; somebody who has fallen or hidden since isn't aimed at.
        Logic.SelectTarget(new SelectTargetDTO(side.Player.Id, active.Id, input.TargetId));
        if (input.CardId.Id == AnyCard) PlayOn();
        else if (Ask(() => input.CardId.Id == OnlineInput.NoCard ? Logic.Wait(active.Id) : Logic.SelectCard(new SelectCardDTO(side.Player.Id, active.Id, input.CardId))) is { } result)
        {
            if (result is { Root: MessageChange { Message: var reason }, IsFinished: false }) Refuse(side, reason ?? ErrorKeys.OnlineInvalidInput, input.RequestId);
            else Show(result);
        }
        else return false;
        return true;
    }

    private bool GiveUp(LiveSide side)
    {
        // Nobody wins what hasn't begun, and whoever is still on his way there must hear of it.
        if (_hasBegun)
        {
            side.HasGivenUp = true;
            End(Array.Find(_sides, other => other != side));
        }
        else Break(ErrorKeys.OnlineMatchUnavailable);
        return true;
    }

    private bool SetAutoPlay(LiveSide side, OnlineInput input)
    {
        side.IsAutoPlay = input.IsAutoPlay;
        Tell(side.Seat!, OnlineCode.AutoPlaySet, Write(side, null) with { RequestId = input.RequestId });
        return true;
    }

    /// <summary>Plays the turn for whoever has it.</summary>
    private void PlayOn()
    {
        var active = Logic.Battle.ActiveCharacter!;
        var isIdle = _sides[Active].Contestant.Preview.Bot && _dice.NextDouble() * 100 < _catalogue.OnlineBattleDefinition.BotSkipTurnPercent;
        // Some cards have limits for whoever is played for. The next turn may be his own again, so they end with the choice.
        active.Owner.SetAutoPlay(true);
        var card = isIdle ? null : _computer.Choose(_turn);
        active.Owner.SetAutoPlay(false);
        if (Ask(() => card is { } played ? Logic.SelectCard(new SelectCardDTO(active.Owner.Id, active.Id, played)) : Logic.RepeatPass(active.Id)) is { } result) Show(result);
    }

    /// <summary>An answer of the rules, also where they can't go on.</summary>
    private LogicResult? Ask(Func<LogicResult?> ask)
    {
        try
        {
            return ask();
        }
        catch (BattleStalledException stalled)
        {
            return Logic.Finish(stalled.Root);
        }
    }

    /// <summary>Ends the match before one side has fallen; null is a draw.</summary>
    private void End(LiveSide? winner)
    {
        var result = new LogicResult(new MessageChange(PlayerId.Null(), ""), 0);
        result.SetFinished(winner?.Player.Id ?? PlayerId.Null(), winner?.Player.GetStarCount() ?? 0);
        Show(result);
    }

    private void Show(LogicResult result, TimeSpan extra = default)
    {
        var now = Now;
        (_last, IsOver) = (result, result.IsFinished);
        _earliest = now + _breath + _card * CountCards(result.Root!);
        _turnEnd = _earliest + TimeSpan.FromSeconds(_settings.TurnSeconds) + extra;
        CountDamage(result.Root!);
        Step(OnlineCode.Step, seat => Write(SideOf(seat), result));
        if (IsOver) Fought?.Invoke([.. _sides.Where(static side => side is { Seat: not null, HasGivenUp: false }).Select(static side => side.Contestant.UserId)]);
    }

    /// <summary>The match can't go on, and nobody has won.</summary>
    private void Break(string reason)
    {
        (IsOver, _brokenBy, _earliest) = (true, reason, Now);
        foreach (var side in _sides)
        {
            if (side.Seat is null) continue;
            Refuse(side, reason, -1);
            side.HasLeft = true;
        }
    }

    private void Refuse(LiveSide side, string reason, long requestId) =>
        Tell(side.Seat!, OnlineCode.Refusal, new OnlineEnvelope { Protocol = OnlineInput.CurrentProtocol, Error = reason, RequestId = requestId, Sequence = Sequence });

    private void CountDamage(Change root)
    {
        foreach (var hit in root.GetSubChangesOfType<DamageChange>(recursive: true))
            if (Logic.Battle.FindCharacter(hit.TargetId) is { } target) Array.Find(_sides, side => side.Player != target.Owner)!.TotalDamage += hit.Damage;
    }

    private static int CountCards(Change root) => (root is PlayCardChange ? 1 : 0) + root.GetSubChangesOfType<PlayCardChange>(recursive: true).Count();
}
