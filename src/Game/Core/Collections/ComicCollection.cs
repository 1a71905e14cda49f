namespace Cowbell.Game.Core;

public enum ComicShowType { LevelStart = 0, LevelEnd = 1 }

/// <summary>A drawn story before or after a level.</summary>
public sealed record ComicData
{
    /// <summary>Whose level it is; none for the first one's.</summary>
    public string? Campaign { get; init; }

    public int Level { get; init; }
    public ComicShowType ShowType { get; init; }

    /// <summary>In the order in which they are read.</summary>
    public List<ComicPageData> Pages { get; init; } = [];
}

/// <summary>A drawn page: its panels are the groups `panel-1`, `panel-2` and so on of its drawing.</summary>
public sealed record ComicPageData
{
    public string Art { get; init; } = "";

    /// <summary>The key of what the teller says to it; none where the pictures are enough.</summary>
    public string? Caption { get; init; }

    public List<ComicSoundData> Sounds { get; init; } = [];

    public List<ComicSpeechData> Speeches { get; init; } = [];
}

/// <summary>A sound in large letters that belongs to the picture of a panel; its middle in the units of the drawing.</summary>
public sealed record ComicSoundData(string Text, int Panel, float X, float Y, float Size, float Angle, string Color);

/// <summary>What is said in a bubble of a panel; its middle in the units of the drawing.</summary>
public sealed record ComicSpeechData(string Text, int Panel, float X, float Y, float Size);

/// <summary>All drawn stories.</summary>
public sealed class ComicCollection
{
    public static ComicCollection Instance => Current.Get<ComicCollection>();

    public List<ComicData> Comics { get; init; } = [];

    /// <param name="campaign">None for the first one.</param>
    public ComicData? GetComic(int level, ComicShowType showType, string? campaign = null) =>
        Comics.Find(comic => comic.Campaign == campaign && comic.Level == level && comic.ShowType == showType);
}
