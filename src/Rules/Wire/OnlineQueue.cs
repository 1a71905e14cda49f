namespace Cowbell.Rules.Wire;

/// <summary>Saves the team for live matches, or asks for an opponent with it.</summary>
public sealed record OnlinePrepareRequest : RequestDTO
{
    public List<CharacterPointerId>? Team { get; set; }
}

public sealed record OnlineQueueRequest : RequestDTO
{
    public string? QueueId { get; set; }
}

/// <summary>A place in the queue; after waiting in vain, a match with whomever the server offers.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(ExpiresAt), nameof(Player))]
public sealed record OnlineQueueResponse
{
    public bool NoOpponent { get; init; }
    public string? QueueId { get; init; }
    public int Protocol { get; init; }
    public long ExpiresAt { get; init; }
    public int BalanceGroup { get; init; }
    public long FallbackAt { get; init; }
    public long ServerTime { get; init; }
    public string? MatchId { get; init; }
    public OnlinePlayerPreview? Player { get; init; }
    public OnlineBattleSettings? Settings { get; init; }
}

/// <summary>The match that a player is still in, if any.</summary>
public sealed record OnlineResumeResponse
{
    public string? MatchId { get; init; }
    public string? QueueId { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(MatchmakingSensitiveToABGroups))]
public sealed record OnlineBattleSettings
{
    public ulong Version { get; init; }
    public bool MatchmakingSensitiveToABGroups { get; init; }
    public long MatchmakingSeconds { get; init; }
    public long MatchSeconds { get; init; }
    public long TurnSeconds { get; init; }
    public long FirstTurnExtraSeconds { get; init; }
}

/// <summary>What the other player sees of one before the match.</summary>
public sealed record OnlinePlayerPreview
{
    public string? UserId { get; init; }
    public string? Name { get; init; }
    public UserAvatarData? Avatar { get; init; }
    public int TeamPower { get; init; }
    public List<CharacterDynamicData>? Characters { get; init; }
    public bool Bot { get; init; }
}
