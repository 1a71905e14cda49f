/*
 * Plays live matches over a guest's socket. Play queues, takes the matchmaker's match or, after a
 * while, a fallback, joins it, and then handles one push after another until the result is final.
 * Boards and steps go to Act, which may send nonsense, leave, cut the line or play a card through
 * Move. Say numbers what he sends, and Return connects anew and asks for a fresh board. The fields
 * hold the state of one match, so calls of Play must not overlap.
 */
using System.Diagnostics;
using System.Net.WebSockets;
using System.Text;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Json;
using Cowbell.Server;
using Cowbell.Server.Players;
using Newtonsoft.Json.Linq;

namespace Cowbell.Workshop.Trials;

/// <summary>How one player saw a match end.</summary>
internal sealed record LiveEnd(string Match, long Steps, int Winner, string Health);

/// <summary>
/// Somebody who plays live matches without a screen, and who has bad luck as often as is wished: his line is cut, he goes away for a while,
/// he gives up, or he says whatever comes to his mind.
/// </summary>
internal sealed class Contender(Guest guest, int seed, double trouble, int nonsense, TimeSpan thought) : IDisposable
{
    /// <summary>How often he looks whether somebody has come, before he takes the computer.</summary>
    private const int Patience = 20;

    /// <summary>
    /// He looks 20 times at this pace, about a second plus the time of the calls, before he asks
    /// for the fallback.
    /// </summary>
    private static readonly TimeSpan _glance = TimeSpan.FromMilliseconds(50);

    private readonly Random _dice = new(seed);
    private readonly Dictionary<int, CardId[]> _cards = [];
    private string _match = "";
    private long _sequence;
    private long _requestId;
    private int _side;
    /// <summary>
    /// The request id of his last move, by which its refusal is told from that of other messages.
    /// </summary>
    private long _sent;
    private CharacterId _active;

    /// <summary>When he played the card that hasn't been answered yet.</summary>
    private long _asked;

    public List<double> Answers { get; } = [];
    public int Cuts { get; private set; }
    public int Nonsense { get; private set; }
    public Guest Guest => guest;

    /// <summary>Looks for a match and plays it to its end.</summary>
    /// <returns>Null when he has given it up, or when it never began.</returns>
    public async Task<LiveEnd?> Play(List<CharacterPointerId> team)
    {
        (_sequence, _requestId, _match) = (0, 0, "");
        _cards.Clear();
        guest.Heard.Clear();
        var queue = (await guest.Ask(RemoteCalls.PrepareOnlineBattle, new OnlinePrepareRequest { Team = team })).Payload ?? throw new InvalidOperationException("Nobody may look for a match.");
        var ticket = (await guest.Ask(RemoteCalls.AddMatchmaker, new MatchmakerAdd("", 2, 2))).Payload!.Ticket;
        for (var tries = 0; _match.Length == 0; tries++)
        {
            await Task.Delay(_glance, TimeProvider.System);
            if (tries < Patience) await guest.Ask(RemoteCalls.ResumeOnlineBattle, new RequestDTO());
            else _match = (await guest.Ask(RemoteCalls.GetOnlineFallback, new OnlineQueueRequest { QueueId = queue.QueueId })).Payload?.MatchId ?? "";
            // A push for another ticket is passed over. A match found here goes before the
            // fallback's from the same pass.
            if (guest.Heard.Find(static push => push.Event == SocketEvents.MatchmakerMatched) is { } push && Read<MatchmakerMatched>(push.Data) is { MatchId: { } id } matched && matched.Ticket == ticket) _match = id;
        }
        guest.Heard.Clear();
        await guest.Ask(RemoteCalls.JoinMatch, new MatchJoin(_match));

        while (true)
        {
            var push = await Hear();
            if (push.Event != SocketEvents.MatchState || Read<MatchState>(push.Data) is not { } state || state.MatchId != _match) continue;
            var said = Serialization.Deserialize<OnlineEnvelope>(Encoding.UTF8.GetString(state.State))!;
            switch (state.OpCode)
            {
                case OnlineCode.Board:
                    _side = said.PlayerId.Id;
                    _sequence = said.Sequence;
                    if (!said.Started) await Say(OnlineCode.Ready, new OnlineInput());
                    break;
                // Say counts from 1 and Babble uses -2, so -1 belongs to none of his own messages;
                // he takes it as the end.
                case OnlineCode.Refusal when said.RequestId == -1:
                    return null;
                case OnlineCode.Refusal:
                    // Only his last move is made up for, with card -1 for the same character;
                    // other refusals are passed over.
                    if (said.RequestId == _sent) await Move(said, _active, new CardId(-1));
                    continue;
                case OnlineCode.Step:
                    // After step 5, another 5 is dropped, 6 is taken, and 7 means that 6 was
                    // missed, so he fetches a new board.
                    if (said.Sequence <= _sequence) continue;
                    if (said.Sequence > _sequence + 1)
                    {
                        await Return();
                        continue;
                    }
                    _sequence = said.Sequence;
                    if (_asked > 0) Answers.Add(Stopwatch.GetElapsedTime(_asked).TotalMilliseconds);
                    _asked = 0;
                    break;
                default:
                    continue;
            }
            if (said.Result is { IsFinished: true } end)
            {
                await guest.Ask(RemoteCalls.LeaveMatch, new Match(_match));
                await guest.Ask(RemoteCalls.CancelOnlineBattle, new OnlineQueueRequest { QueueId = queue.QueueId });
                return new LiveEnd(_match, _sequence, end.WinnerPlayerId.Id, string.Join(' ', said.TeamResults!.SelectMany(static side => side.Characters!).Select(static animal => animal.Health)));
            }
            if (!await Act(said)) return null;
        }
    }

    private async Task<bool> Act(OnlineEnvelope said)
    {
        Learn(said.Result!.Root!);
        for (var i = 0; i < nonsense; i++) await Babble(said);
        // With a trouble of 0.08 he leaves in 1% of the steps, stays silent in 1% and cuts his
        // line in 6%.
        if (_dice.NextDouble() < trouble)
            switch (_dice.Next(8))
            {
                case 0:
                    await Say(OnlineCode.Leave, new OnlineInput());
                    return false;
                case 1:
                    // The other one must not have to wait for him.
                    return true;
                default:
                    await Return();
                    return true;
            }
        // A step may switch turns several times, and only the last switch tells whose turn it is
        // now. The root is looked at too; the cast makes it null when it is another kind of
        // change.
        if (said.Result.Root!.GetSubChangesOfType<SwitchTurnChange>(recursive: true).Prepend((said.Result.Root as SwitchTurnChange)!).LastOrDefault(static turn => turn is not null) is { } turn && turn.TurnPlayerId.Id == _side)
        {
            _active = turn.TurnCharacterId;
            await Task.Delay(thought * 2 * _dice.NextDouble(), TimeProvider.System);
            // Three times in four one of the character's known cards, else -1; without known cards
            // it is always -1.
            await Move(said, _active, _cards.GetValueOrDefault(_active.Id) is { Length: > 0 } cards && _dice.Next(4) > 0 ? cards[_dice.Next(cards.Length)] : new CardId(-1));
        }
        return true;
    }

    private async Task Move(OnlineEnvelope said, CharacterId active, CardId card)
    {
        var foes = said.Characters?.FindAll(one => one.OwnerId.Id != _side) ?? [];
        // A move that follows a refusal keeps the first time, so the measured answer includes the
        // refusal.
        if (_asked == 0) _asked = Stopwatch.GetTimestamp();
        await Say(OnlineCode.Move, new OnlineInput { CasterId = active, CardId = card, TargetId = foes.Count > 0 ? foes[_dice.Next(foes.Count)].Id : CharacterId.Null() });
        // Say has just raised the counter, so this is the move's own number; before Say it would
        // be the previous one.
        _sent = _requestId;
    }

    /// <summary>Whose cards are which.</summary>
    private void Learn(Change root)
    {
        foreach (var board in root.GetSubChangesOfType<CreateBattleChange>(recursive: true).Concat(root is CreateBattleChange own ? [own] : []))
            foreach (var animal in board.PlayersData!.SelectMany(static side => side.CharactersData!)) _cards[animal.CharacterId.Id] = animal.CardIds ?? [];
    }

    /// <summary>Any message of the protocol at any moment.</summary>
    private async Task Babble(OnlineEnvelope said)
    {
        long[] codes = [OnlineCode.Ready, 2, OnlineCode.Move, OnlineCode.AutoPlay, OnlineCode.Step, OnlineCode.Board, -1, long.MaxValue];
        // RequestId -2 never equals _sent, so a refusal that repeats it leads to no new move. Say
        // isn't used here, as it would overwrite these numbers.
        var input = new OnlineInput
        {
            Protocol = _dice.Next(3), CasterId = new CharacterId(_dice.Next(-2, 14)), TargetId = new CharacterId(_dice.Next(-2, 14)), CardId = new CardId(_dice.Next(-2, 40)),
            IsAutoPlay = _dice.Next(2) == 0, ActionNo = (int)_sequence + _dice.Next(1, 4), RequestId = -2,
        };
        var text = _dice.Next(5) == 0 ? new string('{', _dice.Next(5000)) : Serialization.Serialize(input);
        await guest.Ask(RemoteCalls.SendMatchState, new MatchState(_dice.Next(9) == 0 ? $"{said.Sequence}" : _match, codes[_dice.Next(codes.Length)], Encoding.UTF8.GetBytes(text)));
        Nonsense++;
    }

    /// <summary>
    /// Connects anew and makes sure that the server still names this match. _asked is dropped, so
    /// that no answer time spans the cut.
    /// </summary>
    private async Task Return()
    {
        Cuts++;
        _asked = 0;
        guest.Heard.Clear();
        await guest.Connect();
        var match = (await guest.Ask(RemoteCalls.ResumeOnlineBattle, new RequestDTO())).Payload?.MatchId;
        if (match != _match) throw new InvalidDataException($"Expected to find match {_match} again, found '{match}'.");
        await guest.Ask(RemoteCalls.LeaveMatch, new Match(_match));
        await guest.Ask(RemoteCalls.JoinMatch, new MatchJoin(_match));
        // The steps on the way to the board aren't for him.
        guest.Heard.Clear();
        // Steps lie below this and are dropped until a board sets it anew. It is one less than the
        // maximum because Play adds 1, which would otherwise overflow.
        _sequence = long.MaxValue - 1;
        await Say(OnlineCode.Look, new OnlineInput());
    }

    /// <summary>
    /// Numbers the messages 1, 2, 3 and so on, over whatever the input held. The step is capped, as
    /// after Return it is far beyond an int.
    /// </summary>
    private Task Say(long code, OnlineInput input)
    {
        (input.RequestId, input.ActionNo) = (++_requestId, (int)Math.Min(int.MaxValue, _sequence));
        return guest.Ask(RemoteCalls.SendMatchState, new MatchState(_match, code, Encoding.UTF8.GetBytes(Serialization.Serialize(input))));
    }

    /// <summary>
    /// Empties Heard from the front before it reads the socket, so that pushes keep their order.
    /// </summary>
    private async Task<SocketPush> Hear()
    {
        if (guest.Heard.Count > 0)
        {
            var first = guest.Heard[0];
            guest.Heard.RemoveAt(0);
            return first;
        }
        return Serialization.Deserialize<SocketPush>(await guest.ReadFrame() ?? throw new WebSocketException("The server closed the socket."))!;
    }

    private static T Read<T>(JToken data) => data.ToObject<T>(Serialization.Serializer)!;

    public override string ToString() => $"match '{_match}', step {_sequence}, side {_side}, {(_asked > 0 ? "a card is on its way" : "he listens")}, request {_requestId}";

    public void Dispose() => guest.Dispose();
}
