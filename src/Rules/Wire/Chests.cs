/*
 * Carries the opening of chests and orbs and the pachinko game. ChestResponse hands its winnings
 * and new animals to the shared interfaces, while the replies for orbs and pachinko keep theirs in
 * fields that the asking page reads itself.
 */
namespace Cowbell.Rules.Wire;

public sealed record ChestRequest(string? Id) : RequestDTO;

public sealed record ChestResponse : WalletResponse, IBringsPrizes, IBringsFriends
{
    /// <summary>Who joined the player.</summary>
    public List<string> Characters { get; init; } = [];

    public List<BankItem> Currencies { get; init; } = [];

    /// <summary>
    /// The interface calls them Prizes, the message Currencies; this joins the two without a second
    /// field in the JSON.
    /// </summary>
    List<BankItem> IBringsPrizes.Prizes => Currencies;
}

public sealed record OpenOrbRequest : RequestDTO
{
    public string? OrbId { get; set; }
    public int Count { get; set; }
    public string? PaymentMethod { get; set; }
    /// <summary>
    /// The version that the player saw, as OrbResponse told it. ErrorKeys.OrbDefinitionChanged
    /// answers one that is out of date.
    /// </summary>
    public ulong DefinitionVersion { get; set; }
}

/// <summary>Speaks of an earlier opening, by its operation id.</summary>
public sealed record OrbOperationRequest : RequestDTO;

public sealed record OrbOutcome
{
    public string? Id { get; init; }
    public long Value { get; init; }
    public int Occurrences { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(DefinitionVersion), nameof(PaymentMethod))]
public sealed record OrbOperationResult
{
    public string? OperationId { get; init; }
    public string? OrbId { get; init; }
    public ulong DefinitionVersion { get; init; }
    public int Count { get; init; }
    public string? PaymentMethod { get; init; }
    public BankItem? Cost { get; init; }
    /// <summary>
    /// A list for each pillar, with its outcomes inside. What was won stands in Rewards, so it
    /// needn't be worked out from here.
    /// </summary>
    public List<List<OrbOutcome>> Pillars { get; init; } = [];
    public List<BankItem> Rewards { get; init; } = [];
}

public sealed record TimedOrbStatus
{
    public string? OrbId { get; init; }
    public int Charges { get; init; }
    public int MaxCharges { get; init; }
    public long IntervalSeconds { get; init; }
    /// <summary>
    /// Compare it with ServerTime below, which was taken for the same reply.
    /// </summary>
    public long NextChargeAt { get; init; }
    public long ServerTime { get; init; }
}

public sealed record OrbResponse : WalletResponse
{
    public ulong DefinitionVersion { get; init; }
    /// <summary>
    /// Null when the reply tells of no opening, so check it before showing rewards.
    /// </summary>
    public OrbOperationResult? Result { get; init; }
    public TimedOrbStatus? Timed { get; init; }
}

public sealed record ViewOrbInfoDTO(string? OrbId) : RequestDTO;

public sealed record PreparePachinkoRequest : RequestDTO;

public sealed record PachinkoRequest : RequestDTO;

public sealed record PachinkoResponse : WalletResponse
{
    public PachinkoPrize? RawPrize { get; init; }
    public UserChestData? Chest { get; init; }
    public BankItem? Prize { get; init; }
}
