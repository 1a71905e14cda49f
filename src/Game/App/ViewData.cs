namespace Cowbell.Game.App;

/// <summary>Opens the shop at one of its shelves.</summary>
public sealed record SupplyOrbShortcutData(string CategoryId);

/// <summary>What <see cref="UIViewName.RewardPopUp"/> shows.</summary>
public sealed record RewardPopUpData(string Title, string Description, IReadOnlyList<BankItem> Rewards);

/// <summary>What came out of one orb, or out of several at once.</summary>
public sealed record OrbRewardPopUpData(IReadOnlyList<BankItem> Rewards, bool IsBulkOpening);
