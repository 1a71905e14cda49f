namespace Cowbell.Rules.Wire;

/// <summary>Who somebody is to the others just now.</summary>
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
