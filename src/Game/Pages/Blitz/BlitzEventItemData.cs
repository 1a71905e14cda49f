namespace Cowbell.Game.Pages.Blitz;

/// <summary>A tournament, as all pages about it want to know it.</summary>
public sealed record BlitzEventItemData(BlitzEventSummary Summary)
{
    public string Id => Summary.ID ?? "";
    public BlitzEventDefinition? Definition => BlitzDefinition.Instance.FindEvent(Summary.Name);
    public string Title => DynamicTexts.GetText<BlitzEventDefinition>(Summary.Name, "Blitz_Title_$");
    public string Subtitle => DynamicTexts.GetText<BlitzEventDefinition>(Summary.Name, "Blitz_Subtitle_$");
    public string Description => DynamicTexts.GetText<BlitzEventDefinition>(Summary.Name, "Blitz_Description_$");
    public ImageAsset? Artwork => Definition?.Artwork;
    public bool IsEnded => Summary.IsEnded;
    public bool IsUpcoming => !IsEnded && Summary.StartTime > DateTimePro.UnixNow;

    public string MilestoneLabel => BlitzMilestoneUtility.GetName(Milestone + 1);

    public long Progress => Summary.Score;
    public long Target => Definition?.Milestones?.At(Milestone)?.RequiredScore ?? 0;
    public long EndsAtUnixSeconds => Summary.EndTime;

    /// <summary>The one towards which the player is working; behind the last one it stays that. -1 where there is none.</summary>
    private int Milestone => Math.Min(BlitzMilestoneUtility.GetNextIndex(Definition, Summary.Score), (Definition?.Milestones?.Count ?? 0) - 1);
}
