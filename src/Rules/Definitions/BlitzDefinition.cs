/*
 * Holds the settings of the tournaments and the lookups over them: events by id or by a
 * tournament's name, strength settings by tier and level. Tiers, events, levels and milestones may
 * have null entries, so the lookups pass over them and answer null when nothing fits. Callers have
 * to expect that null.
 */
namespace Cowbell.Rules.Definitions;

public enum BlitzRankingRangeType { FixedRank = 0, Percentage = 1 }

/// <summary>The quick tournaments of the week.</summary>
[Kept("For servers on which tournaments take turns or last an hour; on ours each has its days.", nameof(EventQueues), nameof(IsHourlyTestMode))]
[Kept("Ours ranks everybody.", nameof(IndexMaxEntries))]
public sealed class BlitzDefinition : DefinitionObject
{
    /// <summary>Under which a player keeps his team.</summary>
    public const string TeamGroup = "BlitzTeam";

    public static BlitzDefinition Instance => Catalogue.Instance.BlitzDefinition;

    public override string ObjectName => "blitz_definition";

    public List<string> LocationIds { get; set; } = [];
    public int UnlockLevel { get; set; } = 15;
    public int TournamentMaxSize { get; set; }
    public int IndexMaxEntries { get; set; }
    public bool IsHourlyTestMode { get; set; }
    public List<BlitzTierDefinition?> Tiers { get; set; } = [];
    public List<double> OpponentPowerOffsets { get; set; } = [];
    public double SearchTolerancePercent { get; set; }
    public double ExpansionPercent { get; set; }
    public long CooldownSeconds { get; set; } = 3600;
    public int DailyFreeUseLimit { get; set; } = 8;
    public bool FirstDailyUseFree { get; set; } = true;
    public List<int> EnergyCosts { get; set; } = [5, 5, 10, 10, 15, 15, 20];
    public List<BlitzEventDefinition?> Events { get; set; } = [];
    public List<string> ActiveEvents { get; set; } = [];
    public List<BlitzEventQueueDefinition> EventQueues { get; set; } = [];

    public bool IsUnlocked() => ProfileLevel.Reaches(UnlockLevel);

    /// <summary>
    /// For a null id, a null entry compares equal, and the result is null just as when nothing
    /// matches.
    /// </summary>
    public BlitzEventDefinition? FindEvent(string? id) => Events.Find(entry => entry?.Id == id);

    /// <summary>The event to which a tournament belongs, by the tournament's name.</summary>
    public BlitzEventDefinition? FindEventOf(string? tournament) => Events.Find(entry => tournament?.StartsWith($"blitz_{entry?.Id}_", StringComparison.Ordinal) == true);

    /// <summary>
    /// Only the level falls back to a lower one; a missing tier gives null.
    /// </summary>
    public BlitzTierLevelDefinition? GetTierLevel(int tier, int level) => Tiers.At(tier)?.GetLevel(level);

    /// <summary>The events that can be chosen: label and id.</summary>
    public List<(string Label, string Id)> GetEventIds() =>
        [.. Events.Where(entry => !string.IsNullOrWhiteSpace(entry?.Id)).Select(entry => (entry!.Id, entry.Id))];
}

public sealed class BlitzTierDefinition
{
    /// <summary>
    /// An index, not a count: levels run from 0 to 4.
    /// </summary>
    private const int HighestLevel = 4;

    public List<BlitzTierLevelDefinition?>? Levels { get; set; }

    /// <summary>The level, or the nearest below it that is there.</summary>
    public BlitzTierLevelDefinition? GetLevel(int level)
    {
        // A level outside the range gets null and no fallback, even if lower levels exist.
        if (Levels is null || level is < 0 or > HighestLevel) return null;
        // A list shorter than the range starts at its last entry: with three levels, a request for
        // 4 begins at index 2 and goes down past nulls. An empty list starts at −1, so the loop
        // never runs.
        for (var i = Math.Min(level, Levels.Count - 1); i >= 0; i--)
            if (Levels[i] is { } found) return found;
        return null;
    }
}

public sealed class BlitzTierLevelDefinition
{
    public double ScoreMultiplier { get; set; } = 1;
    public double EnemyPowerMultiplier { get; set; } = 1;
}

/// <summary>One tournament, from one day of the week to another.</summary>
public sealed class BlitzEventDefinition
{
    /// <summary>
    /// Part of the tournament's name: "blitz_spring_7" belongs to the event "spring". The
    /// underscore after the id keeps "spring" from claiming the tournaments of "spring2".
    /// </summary>
    public string Id { get; set; } = "";
    /// <summary>
    /// Sunday is 0 in DayOfWeek, so an event from Friday to Monday starts at 5 and ends at 1;
    /// comparing the days as plain numbers isn't enough.
    /// </summary>
    public DayOfWeek StartDay { get; set; }
    public DayOfWeek EndDay { get; set; }

    /// <summary>Where its battles are fought; empty: where all tournaments are.</summary>
    public List<string> LocationIds { get; set; } = [];

    public long MinRankingScore { get; set; }
    /// <summary>
    /// Keep these in ascending order of score, because the next milestone is the first in the list
    /// that asks for more than the score. With 100 and 300, a score of 100 has reached the first
    /// and gives index 1. Claims are kept by index too, so inserting or reordering entries shifts
    /// which ones count as taken.
    /// </summary>
    public List<BlitzMilestoneDefinition?>? Milestones { get; set; }
    public List<BlitzRankingRewardDefinition>? RankingRewards { get; set; }
    public ImageAsset? Artwork { get; set; }
    public ImageAsset? InfoArtwork { get; set; }
}

public sealed class BlitzMilestoneDefinition
{
    public long RequiredScore { get; set; }
    public List<BankItem>? Rewards { get; set; }
}

public sealed class BlitzRankingRewardDefinition
{
    public BlitzRankingRangeType RangeType { get; set; }
    public int From { get; set; } = 1;
    public int To { get; set; } = 1;
    public List<BankItem>? Rewards { get; set; }
}

/// <summary>Events that take turns.</summary>
[Kept("For servers on which tournaments take turns; on ours each has its days.")]
public sealed class BlitzEventQueueDefinition
{
    public string Id { get; set; } = "";
    public List<string> Events { get; set; } = [];

    public static List<(string Label, string Id)> GetEventIds() => BlitzDefinition.Instance.GetEventIds();
}
