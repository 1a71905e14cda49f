namespace Cowbell.Rules.Wire;

/// <summary>Who somebody is to the others just now.</summary>
[Kept("Told as agreed; whoever has a line open is there.", nameof(Status))]
public sealed record StatusUpdate(string Status);

/// <summary>Looks for others who want the same.</summary>
[Kept("Told as agreed: all matches are for two, and the query says the properties too.", nameof(MinCount), nameof(MaxCount), nameof(StringProperties), nameof(NumericProperties))]
public sealed record MatchmakerAdd(string Query, int MinCount, int MaxCount)
{
    public Dictionary<string, string> StringProperties { get; init; } = [];
    public Dictionary<string, double> NumericProperties { get; init; } = [];
}

public sealed record MatchmakerTicket(string Ticket);

/// <summary>The others are found: with the token the match can be joined.</summary>
[Kept("Our server knows by the session who may join.", nameof(Token))]
public sealed record MatchmakerMatched(string? MatchId, string Ticket, string? Token);

[Kept("Our server knows by the session who may join.", nameof(Token))]
public sealed record MatchJoin(string? MatchId, string? Token = null);

public sealed record Match(string MatchId);

/// <summary>A message between the players of a match; what it means is theirs to know.</summary>
public sealed record MatchState(string MatchId, long OpCode, byte[] State);

[Kept("Told as agreed; what became of the other one, the battle says.", nameof(MatchId), nameof(Joins), nameof(Leaves))]
public sealed record MatchPresence(string MatchId, List<string>? Joins, List<string>? Leaves);
