/*
 * Carries the start and finish of battles in campaigns, challenges, the death line and events, and
 * the use of elixirs. A start answers with the team and, for levels and challenges, a BattleId
 * that LevelFinishRequest can send back. Replies to levels also bring energy through
 * IBringsEnergy.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Wire;

/// <summary>Begins a level of a campaign, a challenge or the death line; below 0 stands the guided first battle.</summary>
public sealed record LevelStartRequest(string? Campaign, int Level) : RequestDTO;

public sealed record LevelStartResponse : WalletResponse, IBringsEnergy, IBringsTasks
{
    /// <summary>The team with which the battle is fought.</summary>
    public List<CharacterPointerId>? Characters { get; init; }

    /// <summary>Names the battle when it is reported won.</summary>
    public string? BattleId { get; init; }

    public CampaignEnergyStatus? Energy { get; init; }
    public DailyMissionSnapshot? MissionSnapshot { get; init; }
}

/// <summary>
/// BattleId comes from the reply to the start. It is optional, so whoever reads this must expect
/// null.
/// </summary>
public sealed record LevelFinishRequest(string? Campaign, int Level, int Star, int Duration, string? BattleId = null) : RequestDTO;

[Kept("Told as agreed, though no page asks for it.", nameof(BattleId), nameof(XP))]
public sealed record LevelFinishResponse : WalletResponse, IBringsPrizes, IBringsEnergy
{
    public UserChestData? Chest { get; init; }
    /// <summary>
    /// Fills IBringsPrizes directly, as name and type agree. The prizes are in the amounts already
    /// and mustn't be added again.
    /// </summary>
    public List<BankItem> Prizes { get; init; } = [];
    public string? BattleId { get; init; }
    public long XP { get; init; }
    public long LevelUpEnergy { get; init; }
    public CampaignEnergyStatus? Energy { get; init; }
}

/// <summary>
/// Not a WalletResponse: starting a challenge brings no new amounts.
/// </summary>
public sealed record ChallengeStartResponse
{
    public List<CharacterPointerId>? Characters { get; init; }
    public string? BattleId { get; init; }
    public UserChallenge? UserChallenge { get; init; }
}

public sealed record DeathLineRequest(List<CharacterPointerId>? Characters) : RequestDTO;

public sealed record DeathLineStartResponse
{
    public int LevelId { get; init; }
    public List<CharacterPointerId>? Characters { get; init; }
    /// <summary>
    /// The level itself travels with the reply here, whereas LevelStartResponse leaves it to the
    /// game to know its level.
    /// </summary>
    public LevelData? LevelData { get; init; }
}

public sealed record EventStartRequest : RequestDTO
{
    public string? Season { get; set; }
    public int Level { get; set; }
    public string? RequestId { get; set; }
}

public sealed record UseElixirRequest(string? ElixirId) : RequestDTO;

/// <summary>
/// Adds nothing of its own; the changed amounts are the whole answer.
/// </summary>
public sealed record UseElixirResponse : WalletResponse;
