using Cowbell.Rules.Core;

namespace Cowbell.Game.Core;

public enum ComicShowType { LevelStart = 0, LevelEnd = 1 }

/// <summary>A drawn story before or after a level.</summary>
public sealed record ComicData
{
    public int Level { get; init; }
    public ComicShowType ShowType { get; init; }

    /// <summary>The drawings, in the order in which they are read.</summary>
    public List<string> Pages { get; init; } = [];
}

/// <summary>All drawn stories.</summary>
public sealed class ComicCollection
{
    public static ComicCollection Instance => Current.Get<ComicCollection>();

    public List<ComicData> Comics { get; init; } = [];

    public ComicData? GetComic(int level, ComicShowType showType) => Comics.Find(comic => comic.Level == level && comic.ShowType == showType);
}
