using Cowbell.Server.Web;

namespace Cowbell.Server.Matches;

/// <summary>Where players wait for a live match. It lives in memory alone, as the matches do.</summary>
internal sealed class Lobby
{
    /// <summary>How much stronger one of the two may be, as long as there is time for somebody better.</summary>
    private const double FairRatio = 1.5;

    /// <summary>Who has asked and never came for his match is forgotten.</summary>
    private static readonly TimeSpan _patience = TimeSpan.FromMinutes(5);

    /// <summary>On most servers nobody else plays: then the computer comes soon.</summary>
    private static readonly TimeSpan _alone = TimeSpan.FromSeconds(3);

    private readonly Lock _lock = new();
    private readonly Dictionary<string, Waiting> _waiting = [];
    private readonly Rooms _rooms;
    private readonly Listeners _listeners;
    private readonly TimeProvider _clock;

    public Lobby(Rooms rooms, Listeners listeners, TimeProvider clock)
    {
        (_rooms, _listeners, _clock) = (rooms, listeners, clock);
        rooms.Lost += Forget;
        rooms.Take(RemoteCalls.AddMatchmaker, Look);
        rooms.Take(RemoteCalls.RemoveMatchmaker, (user, _, ticket) =>
        {
            lock (_lock)
                if (_waiting.GetValueOrDefault(user) is { } waiting && waiting.Ticket == ticket.Ticket) waiting.Line = null;
        });
    }

    /// <summary>Somebody has fought a match to its end. Whoever hears it keeps nobody waiting.</summary>
    public event Action<string>? Fought;

    private DateTimeOffset Now => _clock.GetUtcNow();

    /// <summary>A place in the queue, instead of an older one.</summary>
    /// <returns>Until when he looks for another player.</returns>
    public DateTimeOffset Enter(Contestant contestant, OnlineBattleSettings settings, Catalogue catalogue, Rules.Core.Random dice)
    {
        lock (_lock) _waiting[contestant.UserId] = new Waiting(contestant, settings, catalogue, dice, Now);
        return Now + (_listeners.IsAlone(contestant.UserId) ? _alone : TimeSpan.FromSeconds(settings.MatchmakingSeconds));
    }

    /// <summary>The match that a player is still in.</summary>
    public LiveBattle? FindMatch(string userId) => FindMatches(userId).OrderBy(static match => match.IsOver).FirstOrDefault();

    /// <summary>He has looked long enough: anybody who waits will do, and at last the computer's.</summary>
    /// <param name="substitute">Null when there is none today.</param>
    public LiveBattle? Settle(string userId, string? queueId, Func<Contestant?> substitute)
    {
        lock (_lock)
        {
            if (_waiting.GetValueOrDefault(userId) is not { } waiting || waiting.Contestant.QueueId != queueId) return FindMatch(userId);
            if (FindRival(waiting, double.MaxValue) is { } rival) return Open(waiting, rival);
            return substitute() is { } computer ? Open(waiting, new Waiting(computer, waiting.Settings, waiting.Catalogue, waiting.Dice, Now)) : null;
        }
    }

    public void Cancel(string userId, string queueId)
    {
        lock (_lock)
            if (_waiting.GetValueOrDefault(userId)?.Contestant.QueueId == queueId) _waiting.Remove(userId);
        foreach (var match in FindMatches(userId))
            match.Enter(() =>
            {
                if (match.CallOff(queueId)) _rooms.Close(match);
            });
    }

    private IEnumerable<LiveBattle> FindMatches(string userId) => _rooms.Find<LiveBattle>().Where(match => match.FindGuest(userId) is not null);

    private MatchmakerTicket Look(string userId, Listener line, MatchmakerAdd wish)
    {
        lock (_lock)
        {
            if (_waiting.GetValueOrDefault(userId) is not { } waiting) throw new Refusal(ErrorKeys.OnlineMatchUnavailable);
            (waiting.Line, waiting.Ticket, waiting.Query) = (line, Guid.NewGuid().ToString("N"), wish.Query);
            if (FindRival(waiting, FairRatio) is { } rival) Open(waiting, rival);
            return new MatchmakerTicket(waiting.Ticket);
        }
    }

    /// <summary>Of those who look for the same kind of match, with the same game, the one who is most like him.</summary>
    private Waiting? FindRival(Waiting waiting, double most) => _waiting.Values
        .Where(other => other != waiting && other.Line is not null && other.Query == waiting.Query && other.Contestant.Group == waiting.Contestant.Group && other.Since + _patience > Now)
        .Select(other => (Rival: other, Ratio: Ratio(waiting.Contestant, other.Contestant)))
        .Where(other => other.Ratio <= most).OrderBy(static other => other.Ratio).FirstOrDefault().Rival;

    private static double Ratio(Contestant one, Contestant other) =>
        (double)Math.Max(one.Preview.TeamPower, other.Preview.TeamPower) / Math.Max(1, Math.Min(one.Preview.TeamPower, other.Preview.TeamPower));

    private LiveBattle Open(Waiting one, Waiting other)
    {
        // Whoever hasn't come to hear how his last match was called off needn't any more, and one that he gave up is of no use.
        foreach (var last in _rooms.Find<LiveBattle>().Where(match => match.IsDone && match.Seats.Any(seat => seat.UserId == one.Contestant.UserId || seat.UserId == other.Contestant.UserId))) _rooms.Close(last);
        using var catalogue = Current.Enter(one.Catalogue);
        var match = new LiveBattle(one.Catalogue, _clock, one.Settings, one.Dice, one.Contestant, other.Contestant);
        match.Fought += players =>
        {
            foreach (var player in players) Fought?.Invoke(player);
        };
        _rooms.Open(match);
        foreach (var waiting in (Waiting[])[one, other])
        {
            _waiting.Remove(waiting.Contestant.UserId);
            waiting.Line?.Follow(Listeners.Frame(SocketEvents.MatchmakerMatched, new MatchmakerMatched(match.Id, waiting.Ticket!, null)));
        }
        return match;
    }

    private void Forget(Listener line)
    {
        lock (_lock)
            foreach (var waiting in _waiting.Values)
                if (waiting.Line == line) waiting.Line = null;
    }

    private sealed class Waiting(Contestant contestant, OnlineBattleSettings settings, Catalogue catalogue, Rules.Core.Random dice, DateTimeOffset since)
    {
        public Contestant Contestant => contestant;
        public OnlineBattleSettings Settings => settings;
        public Catalogue Catalogue => catalogue;
        public Rules.Core.Random Dice => dice;
        public DateTimeOffset Since => since;

        /// <summary>Null while he doesn't look.</summary>
        public Listener? Line { get; set; }

        public string? Ticket { get; set; }

        /// <summary>What both must have asked for: how it is played, and by which build.</summary>
        public string? Query { get; set; }
    }
}
