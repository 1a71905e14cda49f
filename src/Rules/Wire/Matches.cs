namespace Cowbell.Rules.Wire;

/// <summary>The calls that only the socket carries: who is here, and live matches.</summary>
public static class SocketCalls
{
    /// <summary>Takes a <see cref="StatusUpdate"/>.</summary>
    public const string UpdateStatus = "status/update";

    /// <summary>Takes a <see cref="MatchmakerAdd"/>, gives a <see cref="MatchmakerTicket"/>.</summary>
    public const string AddMatchmaker = "matchmaker/add";

    /// <summary>Takes a <see cref="MatchmakerTicket"/>.</summary>
    public const string RemoveMatchmaker = "matchmaker/remove";

    /// <summary>Takes a <see cref="MatchJoin"/>, gives a <see cref="Match"/>.</summary>
    public const string JoinMatch = "match/join";

    /// <summary>Takes a <see cref="Match"/>.</summary>
    public const string LeaveMatch = "match/leave";

    /// <summary>Takes a <see cref="MatchState"/>, for everybody else in the match.</summary>
    public const string SendMatchState = "match/send_state";
}

public sealed record StatusUpdate(string Status);

/// <summary>Looks for others who want the same.</summary>
public sealed record MatchmakerAdd(string Query, int MinCount, int MaxCount)
{
    public Dictionary<string, string> StringProperties { get; init; } = [];
    public Dictionary<string, double> NumericProperties { get; init; } = [];
}

public sealed record MatchmakerTicket(string Ticket);

/// <summary>The others are found: with the token the match can be joined.</summary>
public sealed record MatchmakerMatched(string? MatchId, string Ticket, string? Token);

public sealed record MatchJoin(string? MatchId, string? Token = null);

public sealed record Match(string MatchId);

/// <summary>A message between the players of a match; what it means is theirs to know.</summary>
public sealed record MatchState(string MatchId, long OpCode, byte[] State);

public sealed record MatchPresence(string MatchId, List<string>? Joins, List<string>? Leaves);
