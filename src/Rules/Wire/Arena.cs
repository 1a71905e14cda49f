/*
 * Carries the arena's messages between game and server as plain data without logic. A round asks
 * for opponents, starts a match against one of them and reports its end by MatchID;
 * ArenaMatchResponse has room for the match, the new state and the player's amounts in one reply.
 * Requests have setters and can be filled step by step, while the properties of replies can't be
 * reassigned once they are read. The player's own teams travel as CharacterPointerId, but
 * opponents and the line-ups of a match as CharacterDynamicData.
 */
namespace Cowbell.Rules.Wire;

/// <summary>Role is "Attack" or "Defense".</summary>
public sealed record ArenaTeamRequest : RequestDTO
{
    public string? Role { get; set; }
    public List<CharacterPointerId>? Characters { get; set; }
}

[Kept("Sent as agreed, though our server doesn't ask for it.", nameof(RequestID))]
public sealed record ArenaOpponentsRequest : RequestDTO
{
    public bool Refresh { get; set; }
    public string? RequestID { get; set; }
}

/// <summary>
/// OpponentID and SelectionVersion belong together: take both from the same ArenaOpponentsResponse.
/// Ranks move between two lists, and ErrorKeys.ArenaStaleOpponent is there for a choice that no
/// longer holds.
/// </summary>
public sealed record ArenaStartRequest : RequestDTO
{
    public string? RequestID { get; set; }

    /// <summary>The list of opponents from which this one was chosen.</summary>
    public string? SelectionVersion { get; set; }

    public string? OpponentID { get; set; }
    /// <summary>
    /// False unless set, so an entry that costs something has to be asked for on purpose.
    /// </summary>
    public bool AllowPaidEntry { get; set; }
}

public sealed record ArenaFinishRequest : RequestDTO
{
    public string? MatchID { get; set; }
    public bool Won { get; set; }

    /// <summary>What the player did. The server fights the battle again and believes only what comes out.</summary>
    public string? Moves { get; set; }
}

public sealed record ArenaParticipantDTO
{
    public User? User { get; init; }
    public int Rank { get; init; }
    public int TeamPower { get; init; }
    public List<CharacterDynamicData>? Characters { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(Cost), nameof(DefenderRankAfter), nameof(SubmittedAt))]
public sealed record ArenaMatchDTO
{
    public string? ID { get; init; }
    public string? AttackerID { get; init; }
    public string? DefenderID { get; init; }
    public int AttackerRank { get; init; }
    public int DefenderRank { get; init; }
    public List<CharacterDynamicData>? AttackCharacters { get; init; }
    public List<CharacterDynamicData>? DefenseCharacters { get; init; }
    public string? LocationID { get; init; }
    public int Seed { get; init; }
    public long Deadline { get; init; }
    public BankItem? Cost { get; init; }
    public long SubmittedAt { get; init; }
    /// <summary>
    /// A bool can't say "not yet": false stands here for an open match as well as for a lost one,
    /// so read Settled first.
    /// </summary>
    public bool Won { get; init; }
    public bool Settled { get; init; }
    public string? Reason { get; init; }
    public int RankAfter { get; init; }
    public int DefenderRankAfter { get; init; }
}

public sealed record ArenaStateResponse
{
    public bool Initializing { get; init; }
    public long ServerTime { get; init; }
    public int Rank { get; init; }
    public List<CharacterPointerId>? AttackTeam { get; init; }
    public List<CharacterPointerId>? DefenseTeam { get; init; }
    public int AttackPower { get; init; }
    public int DefensePower { get; init; }
    public int Charges { get; init; }
    /// <summary>
    /// This and the other times of the state are to be compared with ServerTime from the same
    /// reply, not with the clock of the device, which may be wrong.
    /// </summary>
    public long RechargeAt { get; init; }
    public long ResetTime { get; init; }
    public BankItem? Cost { get; init; }
    public long NextPayout { get; init; }
    public ArenaMatchDTO? PendingMatch { get; init; }
    public ArenaMatchDTO? LastMatch { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(ServerTime))]
public sealed record ArenaOpponentsResponse
{
    public long ServerTime { get; init; }
    public string? SelectionVersion { get; init; }
    public List<ArenaParticipantDTO> Opponents { get; init; } = [];
    public bool Changed { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(ServerTime))]
public sealed record ArenaLeaderboardResponse
{
    public long ServerTime { get; init; }
    public int Rank { get; init; }
    public List<ArenaParticipantDTO> Top { get; init; } = [];
    /// <summary>
    /// A player near the top may stand in both lists, so don't join them without looking for
    /// doubles.
    /// </summary>
    public List<ArenaParticipantDTO> AroundUser { get; init; } = [];
    public bool Initializing { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(ServerTime))]
public sealed record ArenaMatchResponse : WalletResponse
{
    public long ServerTime { get; init; }
    public ArenaMatchDTO? Match { get; init; }
    public ArenaStateResponse? State { get; init; }
}

/// <summary>The day's pay for one's rank.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(Rank))]
public sealed record ArenaDailyRewardNotification
{
    public string? Day { get; init; }
    public int Rank { get; init; }
    /// <summary>
    /// This record is no WalletResponse and no IBringsPrizes: it tells what was paid but brings no
    /// new amounts.
    /// </summary>
    public List<BankItem> Rewards { get; init; } = [];
    public RichString? Message { get; init; }
}
