/*
 * Carries a player's public figures and portrait as plain values, without any rules of its own.
 */
namespace Cowbell.Rules.Player;

/// <summary>What everybody may know about a player.</summary>
public sealed class UserProfileData
{
    /// <summary>
    /// Starts as a blank portrait, so its ids can be read before anything is filled in.
    /// </summary>
    public UserAvatarData Avatar { get; set; } = new();
    public int ProfileLevel { get; set; }
    public long TotalCollectionPower { get; set; }
    public long StrongestTeamPower { get; set; }
    public int TotalCharactersCollected { get; set; }
    public int BestArenaRank { get; set; }
    public int CurrentArenaRank { get; set; }
    public long LatestBlitzRank { get; set; }
    public string? LatestBlitzEventId { get; set; }
    public long LatestBlitzEventEndTS { get; set; }
    public long BlitzWins { get; set; }
    public long TrackingStartTS { get; set; }
    public long JoinedTS { get; set; }
    /// <summary>
    /// Empty rather than null from the start, so it can be looped over at once.
    /// </summary>
    public List<string> StrongestCharacters { get; set; } = [];
}

/// <summary>A portrait in its frame.</summary>
public sealed class UserAvatarData
{
    /// <summary>
    /// Both ids begin as empty text, not null.
    /// </summary>
    public string CharacterId { get; set; } = "";
    public string FrameId { get; set; } = "";
}
