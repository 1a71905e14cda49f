using System.Text;
using Cowbell.Rules.Json;
using Cowbell.Server.Web;

namespace Cowbell.Server.Matches;

/// <summary>A player's place in a match, whether he is there or not.</summary>
internal sealed class Seat(string userId)
{
    public string UserId { get; } = userId;

    /// <summary>The line that joined last; null while he is away.</summary>
    public Listener? Line { get; internal set; }
}

/// <summary>
/// A live match: seats, and steps that are numbered without a gap. Whoever comes, also for the second time, is told how things stand, and hears every
/// step after that; if he can't follow, his line is cut and he comes again. All of it runs under the room's lock, so nothing here may wait.
/// </summary>
internal abstract class Room(params IEnumerable<string> players)
{
    private readonly Lock _lock = new();

    public string Id { get; } = Guid.NewGuid().ToString("N");
    public IReadOnlyList<Seat> Seats { get; } = [.. players.Select(player => new Seat(player))];

    /// <summary>The number of the last step.</summary>
    protected long Sequence { get; private set; }

    /// <summary>Since when nobody is here.</summary>
    internal DateTimeOffset? EmptySince { get; private set; }

    /// <summary>Does something in the room, alone.</summary>
    internal void Enter(Action act)
    {
        lock (_lock) act();
    }

    internal void Join(Seat seat, Listener line)
    {
        seat.Line = line;
        Welcome(seat);
    }

    /// <summary>The clock moves on, ten times a second.</summary>
    internal void Tick(DateTimeOffset now)
    {
        EmptySince = Seats.Any(seat => seat.Line is not null) ? null : EmptySince ?? now;
        Look(now);
    }

    /// <summary>Somebody has joined: tell him how things stand, up to step <see cref="Sequence"/>.</summary>
    protected abstract void Welcome(Seat seat);

    /// <summary>A player says something.</summary>
    protected internal abstract void Hear(Seat seat, long code, byte[] state);

    /// <summary>Something has gone wrong in it. False when there is nothing more to say to its players.</summary>
    protected internal virtual bool Fail() => false;

    /// <summary>For matches in which something is due.</summary>
    protected virtual void Look(DateTimeOffset now) { }

    /// <summary>The next step, written for each player as he sees it.</summary>
    protected void Step(long code, Func<Seat, object> message)
    {
        Sequence++;
        foreach (var seat in Seats) Tell(seat, code, message(seat));
    }

    protected void Tell(Seat seat, long code, object message)
    {
        var state = new MatchState(Id, code, Encoding.UTF8.GetBytes(Serialization.Serialize(message)));
        seat.Line?.Follow(Listeners.Frame(SocketEvents.MatchState, state));
    }
}
