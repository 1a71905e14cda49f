using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Levels;

/// <summary>One season of an event: its levels in order.</summary>
[Kept("The page names the first thing that is missing.", nameof(GetLockDescription))]
public sealed class EventSeasonData
{
    /// <summary>What the names of all events' teams begin with.</summary>
    internal const string TeamPrefix = "Event:";

    public string Id { get; set; } = "";

    /// <summary>The wallet's entry that counts how far the player has come.</summary>
    public string LevelId { get; set; } = "";

    /// <summary>The first and the last of the days on which it comes, every year: month and day of the game's calendar, such as 09/20. Without them it is always there.</summary>
    public string? FirstDay { get; set; }

    /// <inheritdoc cref="FirstDay"/>
    public string? LastDay { get; set; }

    public ImageAsset? Artwork { get; set; }

    /// <summary>What its story is about, as it is seen when all stages are won.</summary>
    public ImageAsset? Found { get; set; }

    public List<LockData?>? Locks { get; set; } = [];
    public List<LevelData>? Levels { get; set; } = [];

    /// <summary>The name under which the player's team for this season is kept.</summary>
    public string TeamKey => $"{TeamPrefix}{Id}";

    public string Title => DynamicTexts.GetText<EventSeasonData>(Id, "$_Title");
    public string Subtitle => DynamicTexts.GetText<EventSeasonData>(Id, "$_Subtitle");

    /// <summary>What is said instead when all stages are won.</summary>
    public string FoundText => DynamicTexts.GetText<EventSeasonData>(Id, "$_Found");

    public string Description => DynamicTexts.GetText<EventSeasonData>(Id, "$_Desc");

    public int CurrentLevel => UserWallet.Instance.GetCampaignLevel(LevelId);
    public bool IsCompleted => Levels is { Count: > 0 } && CurrentLevel >= Levels.Count;

    /// <summary>Whether these are its weeks.</summary>
    public bool IsRunning => FindRun(DateTimePro.ZoneNowOffset, MissionCollection.Instance.CalendarType) is not { } run || run.Start <= DateTimePro.ZoneNowOffset;

    /// <summary>When it begins, this time or the next; null for one that is always there.</summary>
    public DateTimeOffset? Start => FindRun(DateTimePro.ZoneNowOffset, MissionCollection.Instance.CalendarType)?.Start;

    /// <summary>From when to when it is there this time, or else the next time.</summary>
    /// <param name="now">In the game's zone.</param>
    public (DateTimeOffset Start, DateTimeOffset End)? FindRun(DateTimeOffset now, CalendarType calendar) => FirstDay is { } first && LastDay is { } last
        ? DateTimeUtility.FindDaysOfYear(first, last, now, calendar) : null;

    public bool IsUnlocked() => Locks.AreOpen();
    public bool CanContinue() => IsRunning && IsUnlocked() && Levels.At(CurrentLevel)?.CanEnter() == true;

    /// <summary>All that a stage asks for, met or not.</summary>
    public List<LockData> GetRequirements(int stage)
    {
        List<LockData> all = [.. (Locks ?? []).OfType<LockData>(), .. (Levels.At(stage)?.Locks ?? []).OfType<LockData>()];
        if (Levels.At(stage)?.RequiredLevel is > 0 and var level) all.Add(new ProfileLevelLock { Level = level });
        return all;
    }

    /// <summary>What is still missing.</summary>
    public string GetLockDescription() =>
        string.Join("\n", (Locks ?? []).OfType<LockData>().Where(entry => !entry.IsUnlocked()).Select(entry => entry.GetLockDescription()));
}
