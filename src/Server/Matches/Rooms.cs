using System.Collections.Concurrent;
using Cowbell.Server.Calls;
using Cowbell.Server.Web;

namespace Cowbell.Server.Matches;

/// <summary>All live matches. They are kept in memory alone: a server that ends, ends them.</summary>
internal sealed class Rooms : IDisposable
{
    private static readonly TimeSpan _tick = TimeSpan.FromMilliseconds(100);

    /// <summary>Whoever has lost his line still finds his match, and how it ended.</summary>
    private static readonly TimeSpan _patience = TimeSpan.FromMinutes(1);

    private readonly ConcurrentDictionary<string, Room> _rooms = [];
    private readonly Dictionary<string, Func<string, Listener, string, string>> _calls = [];
    private readonly ServerLog _log;
    private readonly TimeProvider _clock;
    private readonly ITimer _timer;
    private int _runs;

    public Rooms(ServerLog log, TimeProvider clock)
    {
        _log = log;
        _clock = clock;
        Take(RemoteCalls.JoinMatch, (user, line, join) =>
        {
            Enter(join.MatchId, user, (room, seat) => room.Join(seat, line));
            return new Match(join.MatchId!);
        });
        // The game says this also before it joins anew. He keeps his seat: giving up is a matter of what is played.
        Take(RemoteCalls.LeaveMatch, (user, line, match) => Enter(match.MatchId, user, (_, seat) => Empty(seat, line)));
        Take(RemoteCalls.SendMatchState, (user, _, said) => Enter(said.MatchId, user, (room, seat) => room.Hear(seat, said.OpCode, said.State ?? [])));
        _timer = TimeProvider.System.CreateTimer(_ => Tick(), null, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
    }

    /// <summary>A line has ended.</summary>
    public event Action<Listener>? Lost;

    /// <summary>Opens a match for the players who have a seat in it.</summary>
    public void Open(Room room)
    {
        _rooms[room.Id] = room;
        // From the first one on the clock runs for good: on a server without matches that costs next to nothing.
        if (Interlocked.Exchange(ref _runs, 1) == 0) _timer.Change(_tick, _tick);
    }

    /// <summary>Forgets a match that nobody will come back to.</summary>
    public void Close(Room room) => _rooms.TryRemove(room.Id, out _);

    /// <summary>The answer to a call that needs the player's own line; null for all others.</summary>
    public Answer? Answer(string userId, Listener line, string? name, string? body)
    {
        if (name is null || !_calls.TryGetValue(name, out var call)) return null;
        try
        {
            return new Answer(call(userId, line, body ?? ""), null);
        }
        catch (Refusal refusal)
        {
            return CallDesk.Refuse(refusal.Error);
        }
        catch (Exception error)
        {
            _log.Write($"{name}: {error}");
            return CallDesk.Refuse(CallDesk.Explain(error));
        }
    }

    public IEnumerable<T> Find<T>() where T : Room => _rooms.Values.OfType<T>();

    /// <summary>A line has ended. If its player has joined with another one meanwhile, he stays.</summary>
    public void Lose(string userId, Listener line)
    {
        Lost?.Invoke(line);
        foreach (var room in _rooms.Values)
            if (room.Seats.FirstOrDefault(seat => seat.UserId == userId) is { } seat) room.Enter(() => Empty(seat, line));
    }

    public void Dispose() => _timer.Dispose();

    /// <summary>A call that needs the player's own line.</summary>
    public void Take<TRequest, TReply>(RemoteCall<TRequest, TReply> call, Func<string, Listener, TRequest, TReply> rule) where TRequest : class =>
        _calls.Add(call.Name, (user, line, body) => Call.Text(new ServerResponse<TReply> { Successful = true, Payload = rule(user, line, Call.Parse<TRequest>(body)) }));

    public void Take<TRequest>(RemoteCall<TRequest, NoReply> call, Action<string, Listener, TRequest> rule) where TRequest : class => Take<TRequest, NoReply>(call, (user, line, request) =>
    {
        rule(user, line, request);
        return null!;
    });

    private void Enter(string? id, string userId, Action<Room, Seat> act)
    {
        if (id is null || !_rooms.TryGetValue(id, out var room) || room.Seats.FirstOrDefault(seat => seat.UserId == userId) is not { } seat)
            throw Refusal.Field("MatchId", "a match with a seat for this player", id);
        Guard(room, () => act(room, seat));
    }

    private void Tick()
    {
        var now = _clock.GetUtcNow();
        foreach (var room in _rooms.Values)
        {
            Guard(room, () => room.Tick(now));
            if (now - room.EmptySince > _patience) _rooms.TryRemove(room.Id, out _);
        }
    }

    /// <summary>A match that fails is over, and hurts nobody else.</summary>
    private void Guard(Room room, Action act)
    {
        try
        {
            room.Enter(act);
        }
        catch (Exception error) when (error is not Refusal)
        {
            _log.Write($"{room.GetType().Name}: {error}");
            if (!room.Fail()) _rooms.TryRemove(room.Id, out _);
        }
    }

    private static void Empty(Seat seat, Listener line)
    {
        if (seat.Line == line) seat.Line = null;
    }
}
