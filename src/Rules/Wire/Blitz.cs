/*
 * Carries the messages of the Blitz events between game and server, from the list of events to the
 * prize for the final rank. EventID ties them together: it comes with BlitzEventSummary and goes
 * back in the requests for state, leaderboard, milestones and matches. A match is started against
 * an opponent from BlitzStateResponse, and the MatchID of that reply is sent again when it is
 * finished. The requests are positional records, so the order of their parameters matters to
 * whoever constructs them.
 */
namespace Cowbell.Rules.Wire;

/// <summary>
/// Records compare their lists by reference: two requests with the same animals in different lists
/// aren't equal.
/// </summary>
public sealed record BlitzSaveTeamRequest(List<CharacterPointerId>? Characters) : RequestDTO;

public sealed record BlitzStateRequest(string? EventID) : RequestDTO;

public sealed record BlitzEventsRequest : RequestDTO;

public sealed record BlitzLeaderboardRequest(string? EventID) : RequestDTO;

/// <summary>
/// Index counts as ClaimedMilestones does, by the place in the event's list. Reordering that list
/// during an event would make both point at other milestones.
/// </summary>
public sealed record BlitzClaimMilestoneRequest(string? EventID, int Index) : RequestDTO;

public sealed record BlitzMatchStartRequest(string? EventID, string? OpponentID) : RequestDTO;

public sealed record BlitzCharacterUsageRequest : RequestDTO;

/// <param name="Moves">What the player did. The server fights the battle again and believes only what comes out.</param>
[Kept("Sent as agreed, though our server doesn't ask for it.", nameof(EventID))]
public sealed record BlitzMatchFinishRequest(string? EventID, bool Won, string? MatchID, string? Moves = null) : RequestDTO;

[Kept("Told as agreed, though no page asks for it.", nameof(TeamPower))]
public sealed record BlitzTeamResponse
{
    public int TeamPower { get; init; }
}

public sealed record BlitzEventSummary
{
    public string? ID { get; init; }
    public string? Name { get; init; }
    public long StartTime { get; init; }
    public long EndTime { get; init; }
    /// <summary>
    /// Told beside EndTime, so that a page needn't decide by its own clock whether the event is
    /// over.
    /// </summary>
    public bool IsEnded { get; init; }
    public long Score { get; init; }

    /// <summary>By their places in the event's list.</summary>
    public List<int> ClaimedMilestones { get; init; } = [];

    /// <summary>
    /// Null where there is nobody to name, so check it before showing a winner, even for an event
    /// that has ended.
    /// </summary>
    public BlitzLeaderboardEntry? Winner { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(ServerTime))]
public sealed record BlitzEventsResponse
{
    public long ServerTime { get; init; }
    public List<BlitzEventSummary> Events { get; init; } = [];
    /// <summary>
    /// Coming events share the type of the others. What makes no sense for them yet, such as Score
    /// or ClaimedMilestones, stays 0 or empty if the server leaves it out.
    /// </summary>
    public List<BlitzEventSummary> UpcomingEvents { get; init; } = [];
}

[Kept("Told as agreed, though no page asks for it.", nameof(IsBot))]
public sealed record BlitzOpponent
{
    public string? ID { get; init; }
    public string? Name { get; init; }
    public bool IsBot { get; init; }
    public int TeamPower { get; init; }
    public long WinPoints { get; init; }
    public List<CharacterDynamicData>? Characters { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(ScoreMultiplier))]
public sealed record BlitzStateResponse
{
    public string? EventID { get; init; }
    public string? EventName { get; init; }
    /// <summary>
    /// No server time comes with this reply, unlike BlitzEventsResponse; a countdown needs the
    /// server's clock from elsewhere.
    /// </summary>
    public long EventEndTime { get; init; }
    public int TierIndex { get; init; }
    public int LevelIndex { get; init; }
    public long Score { get; init; }
    public double ScoreMultiplier { get; init; }
    public List<int> ClaimedMilestones { get; init; } = [];
    public int TeamPower { get; init; }
    public List<BlitzOpponent> Opponents { get; init; } = [];
    public BankItem? Cost { get; init; }
}

public sealed record BlitzLeaderboardEntry
{
    public User? User { get; init; }
    public long Rank { get; init; }
    public long Score { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(EventID))]
public sealed record BlitzLeaderboardResponse
{
    public string? EventID { get; init; }
    public List<BlitzLeaderboardEntry> Top { get; init; } = [];
    /// <summary>
    /// May overlap with Top, when the player himself stands high.
    /// </summary>
    public List<BlitzLeaderboardEntry> AroundUser { get; init; } = [];
}

[Kept("Told as agreed, though no page asks for it.", nameof(EventID))]
public sealed record BlitzClaimMilestoneResponse : RewardResponse
{
    public string? EventID { get; init; }
    public List<int> ClaimedMilestones { get; init; } = [];
}

/// <summary>
/// The request for these names no event, so they can't be told apart by event either.
/// </summary>
[Kept("Told as agreed, though no page asks for it.", nameof(CanUseForFree), nameof(DailyUses))]
public sealed record BlitzCharacterUsage
{
    public string? CharacterID { get; init; }
    public int DailyUses { get; init; }
    public long CooldownEndTime { get; init; }
    public bool CanUseForFree { get; init; }
    /// <summary>
    /// A bare amount without its currency, unlike the BankItem costs of the other replies here.
    /// </summary>
    public long Cost { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(ServerTime))]
public sealed record BlitzCharacterUsageResponse
{
    public long ServerTime { get; init; }
    public List<BlitzCharacterUsage> Characters { get; init; } = [];
}

/// <summary>
/// A WalletResponse, since a start can cost something and the amounts shown must follow. It brings
/// no line-up: the opponent's animals came with BlitzOpponent.
/// </summary>
[Kept("Told as agreed, though no page asks for it.", nameof(Cost), nameof(EventID))]
public sealed record BlitzMatchStartResponse : WalletResponse
{
    /// <summary>
    /// Spelled LocationId here but LocationID in ArenaMatchDTO. Json.NET writes a property under
    /// its C# name unless told otherwise, so evening out the spelling changes the message.
    /// </summary>
    public string? LocationId { get; init; }
    public string? MatchID { get; init; }
    public string? EventID { get; init; }
    public BankItem? Cost { get; init; }
}

/// <summary>
/// The pairs of Before and After let a page show the way from the old standing to the new one
/// without having kept the old. With LevelIndexBefore 1 and LevelIndexAfter 2, for example, it can
/// show a step up. No amounts come with it, as it isn't a WalletResponse.
/// </summary>
[Kept("Told as agreed, though no page asks for it.", nameof(MatchID), nameof(PointsAwarded))]
public sealed record BlitzMatchFinishResponse
{
    public string? MatchID { get; init; }
    public string? EventID { get; init; }
    public bool Won { get; init; }
    public long PointsAwarded { get; init; }
    public long ScoreBefore { get; init; }
    public long ScoreAfter { get; init; }
    public long TotalScoreBefore { get; init; }
    public long TotalScoreAfter { get; init; }
    public int TierIndexBefore { get; init; }
    public int TierIndexAfter { get; init; }
    public int LevelIndexBefore { get; init; }
    public int LevelIndexAfter { get; init; }
    public double ScoreMultiplierBefore { get; init; }
    public double ScoreMultiplierAfter { get; init; }
}

/// <summary>The prize for an event's final rank.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(Rank))]
public sealed record BlitzRankingRewardNotification
{
    public string? EventID { get; init; }
    public long Rank { get; init; }
    public RichString? Message { get; init; }
    public List<BankItem> Rewards { get; init; } = [];
}
