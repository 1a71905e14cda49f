/*
 * Holds what the game and its server tell each other about profiles, looks, names and the
 * leaderboard. A player is described in three layers: User for others, FullUser with the profile
 * data, and ProfileSnapshot with the renaming terms on top. Buying a frame and changing the name
 * are named by their own RequestId, which RemoteCalls reads as the operation, and both answer on
 * top of WalletResponse.
 */
namespace Cowbell.Rules.Wire;

/// <summary>A player as others see him.</summary>
public record User
{
    public string? Id { get; init; }
    public string? Username { get; init; }
    public string? DisplayName { get; init; }
    public UserAvatarData? Avatar { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(Level))]
public record FullUser : User
{
    public UserProfileData? Profile { get; init; }
    public long Level { get; init; }
}

/// <summary>
/// Answers both reading a profile and setting its looks. RenameCount may be null here, which is not
/// the same as zero renames; in RenameResponse it is a plain number, and 0 if nobody sets it.
/// </summary>
public sealed record ProfileSnapshot : FullUser
{
    public int? RenameCount { get; init; }
    public BankItem? NextRenamePrice { get; init; }
}

/// <summary>Without an id it asks for one's own.</summary>
public sealed record ProfileRequest(string? UserId) : RequestDTO;

public sealed record ProfileCosmeticsRequest(string? CharacterId, string? FrameId) : RequestDTO;

[Kept("Told as agreed, though no page asks for it.", nameof(CanBuy), nameof(CharacterId), nameof(Cost), nameof(RequiredGearTier))]
public sealed record ProfileCosmeticData
{
    public string? Id { get; init; }
    public string? CharacterId { get; init; }
    public bool IsOwned { get; init; }
    public int RequiredGearTier { get; init; }
    public bool CanBuy { get; init; }
    public BankItem[]? Cost { get; init; }
}

public sealed record ProfileCosmeticsResponse
{
    public UserAvatarData? Avatar { get; init; }
    public int RequiredGearTier { get; init; }
    public List<ProfileCosmeticData> Images { get; init; } = [];
    public List<ProfileCosmeticData> Frames { get; init; } = [];
}

public sealed record AvatarFramePurchaseRequest : RequestDTO
{
    public string? FrameId { get; set; }
    /// <summary>
    /// Set it before the call goes out, and keep it for a repeat: the operation is known by this
    /// id, not by the inherited OperationId.
    /// </summary>
    public string? RequestId { get; set; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(Purchased))]
public sealed record AvatarFramePurchaseResponse : WalletResponse
{
    public bool Purchased { get; init; }
}

public sealed record ChangeDisplayNameRequest(string? DisplayName) : RequestDTO
{
    /// <summary>
    /// Names the renaming, as in AvatarFramePurchaseRequest: a second try with the same id gets the
    /// first answer, a new id is a new renaming.
    /// </summary>
    public string? RequestId { get; set; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(DisplayName), nameof(NextRenamePrice))]
public sealed record RenameResponse : WalletResponse
{
    public bool HasViewedProfileTutorial { get; init; }
    public string? DisplayName { get; init; }
    public int RenameCount { get; init; }
    public BankItem? NextRenamePrice { get; init; }
}

public sealed record ProfileLeaderboardRequest : RequestDTO
{
    public int Type { get; set; }
    public string? Cursor { get; set; }
    public bool AroundMe { get; set; }
    /// <summary>
    /// A request that sets nothing asks for 100 entries of type 0, without a cursor and not around
    /// the player.
    /// </summary>
    public int Limit { get; set; } = 100;
}

public sealed record ProfileLeaderboardEntry
{
    public User? User { get; init; }
    public long Rank { get; init; }
    public long Power { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(OwnEntry), nameof(PreviousCursor))]
public sealed record ProfileLeaderboardResponse
{
    public List<ProfileLeaderboardEntry> Entries { get; init; } = [];
    public ProfileLeaderboardEntry? OwnEntry { get; init; }
    public string? NextCursor { get; init; }
    public string? PreviousCursor { get; init; }
}
