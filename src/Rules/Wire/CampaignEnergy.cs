/*
 * Carries the energy for campaigns, its purchase, the refreshing of a level's tries and the
 * automatic wins of campaigns and challenges. CampaignEnergyStatus is the whole picture, and the
 * replies about campaigns bring a new one. They hand it on through IBringsEnergy, and winnings
 * through IBringsPrizes, so that the game can take them over without knowing which request was
 * answered. Where a property has another name than the interface asks for, an explicit member
 * translates.
 */
using Newtonsoft.Json;

namespace Cowbell.Rules.Wire;

/// <summary>What the next purchase costs.</summary>
public sealed record CampaignEnergyQuote
{
    public string? Currency { get; init; }
    public long Price { get; init; }

    /// <summary>
    /// Built anew from the two fields at every call, and kept out of the JSON because it would
    /// repeat them. The exclamation mark merely quiets the compiler: Currency must be there before
    /// this is read.
    /// </summary>
    [JsonIgnore] public BankItem Item => new(Currency!, Price);
}

/// <summary>One level's cost and what is left of its tries today.</summary>
public sealed record CampaignEnergyNodeStatus
{
    /// <summary>
    /// Campaign and Level together name the level; the number alone repeats from campaign to
    /// campaign.
    /// </summary>
    public string? Campaign { get; init; }
    public int Level { get; init; }
    public long EnergyCost { get; init; }
    public int MaxAttempts { get; init; }
    public int Remaining { get; init; }
    public int Refreshes { get; init; }
    public int RefreshLimit { get; init; }
    /// <summary>
    /// Null when the server quotes no price, so check it before reading its Item.
    /// </summary>
    public CampaignEnergyQuote? Refresh { get; init; }
}

/// <summary>A player's energy with all that is shown beside it.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(CommanderLevel), nameof(DayKey), nameof(PowerCore), nameof(Refill))]
public sealed record CampaignEnergyStatus
{
    public bool Enabled { get; init; }
    public long ServerTS { get; init; }
    public string? DayKey { get; init; }
    public long NextDayTS { get; init; }
    public ulong DefinitionVersion { get; init; }

    /// <summary>Grows with every change: of two, the higher one is newer.</summary>
    public long StateVersion { get; init; }

    public long Energy { get; init; }
    public long Cap { get; init; }
    public int CommanderLevel { get; init; }
    public long NextEnergyTS { get; init; }
    public long FullAtTS { get; init; }
    /// <summary>
    /// In seconds, as the name says. What has grown since the reply is to be counted from ServerTS,
    /// the moment for which Energy was told.
    /// </summary>
    public long RegenIntervalSeconds { get; init; }
    public long Refill { get; init; }
    public long PowerCore { get; init; }
    public int PurchasesToday { get; init; }
    public int PurchaseLimit { get; init; }
    public long PurchaseAmount { get; init; }
    public CampaignEnergyQuote? Purchase { get; init; }
    public long LoginGiftAmount { get; init; }
    public long NextGiftWindowTS { get; init; }
    public int AutoWinMaxBatch { get; init; }
    public int AutoWinRequiredStars { get; init; }
    /// <summary>
    /// The levels that this status speaks of. A reply about a single level has it in its own Node
    /// instead.
    /// </summary>
    public List<CampaignEnergyNodeStatus> Nodes { get; init; } = [];
}

public sealed record GetCampaignEnergyRequest(bool Login, string? Campaign) : RequestDTO;

[Kept("Told as agreed, though no page asks for it.", nameof(LevelUpEnergy), nameof(MidnightRefill), nameof(Regenerated))]
public sealed record GetCampaignEnergyResponse : WalletResponse, IBringsEnergy
{
    public CampaignEnergyStatus? Status { get; init; }
    public long LoginGift { get; init; }
    public long LevelUpEnergy { get; init; }
    public long Regenerated { get; init; }
    public long MidnightRefill { get; init; }

    /// <summary>
    /// Explicit, so Json.NET doesn't write the status a second time under another name. Node isn't
    /// declared here, so whoever asks through IBringsEnergy gets its default, null.
    /// </summary>
    CampaignEnergyStatus? IBringsEnergy.Energy => Status;
}

/// <summary>
/// Names neither price nor amount. What is offered stands in Purchase and PurchaseAmount of the
/// status, and the reply tells what was taken and given.
/// </summary>
public sealed record PurchaseCampaignEnergyRequest : RequestDTO;

[Kept("Told as agreed, though no page asks for it.", nameof(Amount), nameof(Currency), nameof(LevelUpEnergy), nameof(Price))]
public sealed record PurchaseCampaignEnergyResponse : WalletResponse, IBringsEnergy
{
    public string? Currency { get; init; }
    public long Price { get; init; }
    public long Amount { get; init; }
    public long LevelUpEnergy { get; init; }
    public CampaignEnergyStatus? Status { get; init; }

    CampaignEnergyStatus? IBringsEnergy.Energy => Status;
}

/// <summary>
/// The limits travel in CampaignEnergyStatus: AutoWinMaxBatch for Count, AutoWinRequiredStars for
/// the level.
/// </summary>
public sealed record CampaignAutoWinRequest(string? Campaign, int Level, int Count) : RequestDTO;

[Kept("Told as agreed, though no page asks for it.", nameof(Campaign), nameof(EnergySpent), nameof(Level), nameof(LevelUpEnergy), nameof(RunRewards))]
public sealed record CampaignAutoWinResponse : WalletResponse, IBringsPrizes, IBringsEnergy
{
    public string? Campaign { get; init; }
    public int Level { get; init; }
    public int Count { get; init; }
    public long EnergySpent { get; init; }
    public long XP { get; init; }
    public long LevelUpEnergy { get; init; }
    public List<BankItem> Rewards { get; init; } = [];
    public List<List<BankItem>> RunRewards { get; init; } = [];
    /// <summary>
    /// Fills IBringsEnergy.Node by its name and type alone. Renamed, it would still compile, but
    /// the interface would fall back to null and the level's tries would no longer be taken over.
    /// </summary>
    public CampaignEnergyNodeStatus? Node { get; init; }
    public CampaignEnergyStatus? Energy { get; init; }

    /// <summary>
    /// RunRewards stays out: it lists winnings run by run, and adding it to Rewards could show the
    /// same things twice.
    /// </summary>
    List<BankItem> IBringsPrizes.Prizes => Rewards;
}

public sealed record CampaignRefreshAttemptsRequest(string? Campaign, int Level) : RequestDTO;

[Kept("Told as agreed, though no page asks for it.", nameof(Campaign), nameof(Currency), nameof(Level), nameof(Price))]
public sealed record CampaignRefreshAttemptsResponse : WalletResponse, IBringsEnergy
{
    public string? Campaign { get; init; }
    public int Level { get; init; }
    public string? Currency { get; init; }
    public long Price { get; init; }
    /// <summary>
    /// Must keep this name and type, as in CampaignAutoWinResponse, or the refreshed tries don't
    /// reach those who read IBringsEnergy.
    /// </summary>
    public CampaignEnergyNodeStatus? Node { get; init; }
    public CampaignEnergyStatus? Energy { get; init; }
}

public sealed record ChallengeAutoWinRequest(string? Campaign, int Level, int Count) : RequestDTO;

/// <summary>
/// Brings no energy, unlike its counterpart for campaigns; the challenge's new standing comes in
/// UserChallenge.
/// </summary>
[Kept("Told as agreed, though no page asks for it.", nameof(Campaign), nameof(Level), nameof(RunRewards))]
public sealed record ChallengeAutoWinResponse : WalletResponse, IBringsPrizes
{
    public string? Campaign { get; init; }
    public int Level { get; init; }
    public int Count { get; init; }
    public long XP { get; init; }
    public List<BankItem> Rewards { get; init; } = [];
    public List<List<BankItem>> RunRewards { get; init; } = [];
    public UserChallenge? UserChallenge { get; init; }

    List<BankItem> IBringsPrizes.Prizes => Rewards;
}
