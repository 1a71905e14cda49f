namespace Cowbell.Game.Core;

/// <summary>A stored record has changed; sent under its object name.</summary>
public sealed record StorageObjectUpdated;

public sealed record AchievementsUpdated;

public sealed record AutoWinCompleted;

public sealed record CampaignEnergyUpdated;

public sealed record ChallengeUpdated;

/// <summary>Something waits behind a door, or no longer; see <see cref="App.Door.Refresh"/>.</summary>
public sealed record DoorsUpdated;

public sealed record LevelUpdated;

public sealed record NotifUpdated;

public sealed record SupplyUpdated;

public sealed record TimedOrbUpdated;

/// <summary>A player's name, picture or level has changed.</summary>
public sealed record ProfileUpdated(string? UserId);

/// <summary>What a reward flies to: the counter of this kind counts along.</summary>
public enum RewardType { Coin = 0, Star = 1, PachinkoToken = 2, Elixir = 3, None = 4, PowerCore = 5, XP = 6 }

public enum SignalType { Freeze = 0, Initialize = 1, ShowToast = 2, Update = 3, Done = 4 }

/// <summary>A step of a reward that flies to its counter: first the whole amount, then one update for each piece that lands.</summary>
public sealed record AnimateRewardUpdate(RewardType RewardType, SignalType SignalType, long Amount = 0, int TotalSteps = 1, bool ShowToast = false);
