namespace Cowbell.Game.Pages.Blitz;

/// <summary>A tournament, as all pages about it want to know it.</summary>
public sealed record BlitzEventItemData(BlitzEventSummary Summary)
{
    private readonly int _milestone = Math.Min(BlitzMilestoneUtility.GetNextIndex(Find(Summary), Summary.Score), (Find(Summary)?.Milestones?.Count ?? 0) - 1);

    public string Id => Summary.ID ?? "";
    public BlitzEventDefinition? Definition => Find(Summary);
    public string Title => DynamicTexts.GetText<BlitzEventDefinition>(Summary.Name, "Blitz_Title_$");
    public string Subtitle => DynamicTexts.GetText<BlitzEventDefinition>(Summary.Name, "Blitz_Subtitle_$");
    public string Description => DynamicTexts.GetText<BlitzEventDefinition>(Summary.Name, "Blitz_Description_$");
    public ImageAsset? Artwork => Definition?.Artwork;
    public bool IsEnded => Summary.IsEnded;
    public bool IsUpcoming => !IsEnded && Summary.StartTime > DateTimePro.UnixNow;

    /// <summary>The one towards which the player is working; behind the last one it stays that.</summary>
    public string MilestoneLabel => BlitzMilestoneUtility.GetName(_milestone + 1);

    public long Progress => Summary.Score;
    public long Target => Definition?.Milestones?.At(_milestone)?.RequiredScore ?? 0;
    public long EndsAtUnixSeconds => Summary.EndTime;

    private static BlitzEventDefinition? Find(BlitzEventSummary summary) => BlitzDefinition.Instance.FindEvent(summary.Name);
}
