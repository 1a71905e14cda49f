/*
 * Carries the player's letters: a list read page by page, and single letters named by MessageId.
 * InboxMessageData serves both for showing a letter and for the reply to claiming it, and the
 * amounts it brings tell the two apart.
 */
namespace Cowbell.Rules.Wire;

/// <summary>
/// Begins at 1, so a letter that came without its kind reads as 0 and matches none of these.
/// </summary>
public enum InboxMessageKind { Announcement = 1, LinkAnnouncement = 2, Reward = 3, RewardReceipt = 4 }

public enum InboxButtonType { NoButton = 0, Blitz = 1, Arena = 2, LinkWithText = 3 }

public enum InboxTransactionState { None = 0, Pending = 1, Claimed = 2, AutoClaimed = 3, Granted = 4 }

/// <summary>Cursor is where the last page said that it goes on.</summary>
public sealed record InboxListRequest : RequestDTO
{
    public string? Cursor { get; set; }
    /// <summary>
    /// Stays 100 when the message leaves it out; a 0 that is sent replaces it.
    /// </summary>
    public int Limit { get; set; } = 100;
}

public sealed record InboxMessageRequest : RequestDTO
{
    public string? MessageId { get; set; }
}

public sealed record InboxListResponse
{
    public List<InboxMessageData> Messages { get; init; } = [];
    public long ServerTime { get; init; }
    public string? NextCursor { get; init; }
}

/// <summary>One letter. A claimed one also brings the amounts that its prizes have changed.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(Source))]
public sealed record InboxMessageData : WalletResponse, IBringsPrizes
{
    public string? Id { get; init; }
    public InboxMessageKind Kind { get; init; }
    public RichString? Title { get; init; }
    public RichString? Message { get; init; }
    public long SentAt { get; init; }
    public long ExpiresAt { get; init; }
    public ImageAsset? HeaderImage { get; init; }
    public InboxButtonType ButtonType { get; init; }
    public string? Url { get; init; }
    public RichString? ButtonText { get; init; }
    public List<BankItem>? Resources { get; init; }
    public string? Source { get; init; }

    /// <summary>0 while nobody read it.</summary>
    public long ReadAt { get; init; }

    public InboxTransactionState TransactionState { get; init; }
    public string? Data { get; init; }

    /// <summary>
    /// Resources are there before the claim too. Without this test, merely listing an unclaimed
    /// letter would announce its prizes as won: with FinalWallet null the answer is null, and with
    /// amounts it is Resources.
    /// </summary>
    List<BankItem>? IBringsPrizes.Prizes => FinalWallet is null ? null : Resources;
}
