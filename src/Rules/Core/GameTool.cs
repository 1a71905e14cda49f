using System.Diagnostics.CodeAnalysis;

namespace Cowbell.Rules.Core;

/// <summary>Random picks, random identifiers, and lists copied into lists that exist.</summary>
public static class GameTool
{
    private const string UidChars = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

    public static T? Pick1Random<T>(Random random, IList<T> source) =>
        source.Count == 0 ? default : source[random.Next(0, source.Count)];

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

    public static void CloneList(List<string> source, List<string> dest) => CloneListRef(source, dest);

    /// <summary>Makes dest hold what source holds, without a new list.</summary>
    public static void CloneListRef<T>(List<T> source, List<T> dest)
    {
        dest.Clear();
        dest.AddRange(source);
    }

    public static void CloneListRefNull<T>(List<T>? source, [NotNullIfNotNull(nameof(source))] ref List<T>? dest)
    {
        if (source is null)
        {
            dest = null;
            return;
        }

        CloneListRef(source, dest ??= []);
    }

    public static string GenerateRandomID(Random random, int min, int max)
    {
        var length = Math.Max(0, random.Next(min, max));
        var id = new char[length];
        for (var i = 0; i < length; i++) id[i] = UidChars[random.Next(UidChars.Length)];
        return new string(id);
    }

    public static int GenerateRandomInt(Random random) => random.Next(int.MinValue, int.MaxValue);

    public static ulong GenerateRandomUInt64(Random random)
    {
        var high = (uint)GenerateRandomInt(random);
        var low = (uint)GenerateRandomInt(random);
        return ((ulong)high << 32) | low;
    }
}
