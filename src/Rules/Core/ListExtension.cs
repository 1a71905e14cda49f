namespace Cowbell.Rules.Core;

/// <summary>Lists as the game uses them.</summary>
public static class ListExtension
{
    /// <summary>The entry at an index that may lie outside; none there, and none without a list.</summary>
    public static T? At<T>(this IReadOnlyList<T>? list, int index) where T : class? =>
        list is not null && index >= 0 && index < list.Count ? list[index] : null;
}
