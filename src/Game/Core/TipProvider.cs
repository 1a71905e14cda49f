namespace Cowbell.Game.Core;

/// <summary>Picks a tip for a waiting player, as a rule not one that he has just read.</summary>
public static class TipProvider
{
    private const string RecentTips = "RecentTips";
    private const char RecentSeparator = '|';
    private const int MaxRecentTips = 5;

    /// <summary>A tip for a kind of battle, or for none.</summary>
    public static string? GetRandomTip(LevelType? levelType)
    {
        var available = GetAvailableTips(levelType);
        if (available.Count == 0) return null;

        var recent = GetRecentTips();
        var candidates = available.FindAll(tip => !recent.Contains(tip.TextKey));
        if (candidates.Count == 0) candidates = available;
        var picked = candidates[Stage.Current.Dice.Next(candidates.Count)].TextKey;
        SaveRecentTip(recent, picked, available.Count);
        return DynamicTexts.Instance[picked];
    }

    public static List<TipData> GetAvailableTips(LevelType? levelType)
    {
        var level = ProfileLevel.Index + 1;
        return [.. TipCollection.Instance.Tips.OfType<TipData>().Where(tip => DynamicTexts.Instance.IsValidKey(tip.TextKey) && tip.Matches(levelType, level))];
    }

    /// <summary>The keys read last, the oldest first.</summary>
    public static List<string> GetRecentTips() =>
        [.. Preferences.Instance.GetString(RecentTips).Split(RecentSeparator, StringSplitOptions.RemoveEmptyEntries)];

    public static void SaveRecentTip(List<string> recent, string key, int availableCount)
    {
        recent.Remove(key);
        recent.Add(key);
        // Half of the tips stay free to be picked.
        var keep = Math.Min(MaxRecentTips, availableCount / 2);
        if (recent.Count > keep) recent.RemoveRange(0, recent.Count - keep);
        Preferences.Instance.Set(RecentTips, string.Join(RecentSeparator, recent));
    }
}
