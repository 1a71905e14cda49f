namespace Cowbell.Game.Core;

/// <summary>A stored record has changed; sent under its object name.</summary>
public sealed record StorageObjectUpdated;

public sealed record AchievementsUpdated;

public sealed record AutoWinCompleted;

public sealed record CampaignEnergyUpdated;

public sealed record ChallengeUpdated;

public sealed record LevelUpdated;

public sealed record NotifUpdated;

public sealed record SupplyUpdated;

public sealed record TimedOrbUpdated;
