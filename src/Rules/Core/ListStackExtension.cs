namespace Cowbell.Rules.Core;

/// <summary>A list as a stack, its last element on top.</summary>
public static class ListStackExtension
{
    public static void Push<T>(this List<T> list, T item) => list.Add(item);

    public static T Pop<T>(this List<T> list)
    {
        var top = list[^1];
        list.RemoveAt(list.Count - 1);
        return top;
    }

    public static T Peek<T>(this List<T> list) => list[^1];

    public static void BringToTop<T>(this List<T> list, T item)
    {
        list.Remove(item);
        list.Add(item);
    }
}
