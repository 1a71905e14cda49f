namespace Cowbell.Rules.Core;

/// <summary>Random picks, and lists copied into lists that exist.</summary>
public static class GameTool
{
    /// <summary>
    /// Moves x elements from source to dest and returns dest; returns source itself, untouched, when x is 0 or all of them.
    /// Hand it a list of your own: it takes the picked ones out.
    /// </summary>
    public static List<T> PickXRandom<T>(List<T> source, List<T> dest, int x, Random rand)
    {
        if (x <= 0 || x >= source.Count) return source;
        dest.Clear();
        for (var picked = 0; picked < x; picked++)
        {
            var i = rand.Next(source.Count);
            dest.Add(source[i]);
            source.RemoveAt(i);
        }

        return dest;
    }

    public static List<T> PickXRandom<T>(Random random, List<T> source, List<T> dest, int x) =>
        PickXRandom(source, dest, x, random);

    /// <summary>Makes dest hold what source holds, without a new list.</summary>
    public static void CloneListRef<T>(List<T> source, List<T> dest)
    {
        dest.Clear();
        dest.AddRange(source);
    }
}
