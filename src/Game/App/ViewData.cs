using Cowbell.Rules.Levels;

namespace Cowbell.Game.App;

/// <summary>Opens the shop at one of its shelves.</summary>
public sealed record SupplyOrbShortcutData(string CategoryId);

/// <summary>What <see cref="UIViewName.RewardPopUp"/> shows.</summary>
public sealed record RewardPopUpData(string Title, string Description, IReadOnlyList<BankItem> Rewards);

/// <summary>What came out of one orb, or out of several at once.</summary>
public sealed record OrbRewardPopUpData(IReadOnlyList<BankItem> Rewards, bool IsBulkOpening);

/// <summary>Opens the shop; the way back from there leads home.</summary>
public sealed record SupplyReturnHomeData;

/// <summary>Why a tale or a stage is closed: its locks, or that it is still being written.</summary>
public sealed record CampaignLockedPopUpData(List<LockData?>? Locks, CampaignLockSource Source, bool IsPreview = false);

public enum CampaignLockSource { Campaign = 0, Event = 1 }
