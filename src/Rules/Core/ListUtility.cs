namespace Cowbell.Rules.Core;

/// <summary>Shuffles any list in place.</summary>
public static class ListUtility
{
    /// <summary>Shuffles from the front. <see cref="Random.Shuffle"/> goes from the back: the orders differ.</summary>
    public static TList Shuffle<TList, T>(TList source, Random random) where TList : IList<T>
    {
        for (var i = 0; i < source.Count - 1; i++)
        {
            var j = random.Next(i, source.Count);
            (source[i], source[j]) = (source[j], source[i]);
        }

        return source;
    }

    public static List<T> Shuffle<T>(List<T> source, Random random) => Shuffle<List<T>, T>(source, random);
}
