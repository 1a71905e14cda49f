using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Definitions;

/// <summary>The milestones of a tournament: how they are called, which comes next, and which wait to be taken.</summary>
public static class BlitzMilestoneUtility
{
    public static string GetName(int milestoneNumber) => GetText("Blitz_Home_Milestone", milestoneNumber);
    public static string GetNextName(int milestoneNumber) => GetText("Blitz_Result_NextMilestone", milestoneNumber);

    /// <summary>The first milestone that the score hasn't reached; their number when there is none.</summary>
    public static int GetNextIndex(BlitzEventDefinition? definition, long score)
    {
        var milestones = definition?.Milestones ?? [];
        var next = milestones.FindIndex(milestone => milestone?.RequiredScore > score);
        return next < 0 ? milestones.Count : next;
    }

    public static int GetClaimableCount(BlitzEventDefinition? definition, long score, IReadOnlyCollection<int>? claimed) =>
        definition?.Milestones?.Where((milestone, i) => milestone?.RequiredScore <= score && claimed?.Contains(i) != true).Count() ?? 0;

    private static string GetText(string key, int milestoneNumber) =>
        milestoneNumber < 1 ? "" : DynamicTexts.Instance[key].WithParam(milestoneNumber) ?? "";
}
