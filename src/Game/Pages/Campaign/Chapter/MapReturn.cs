namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>What a chapter's map shows when the player comes to it, or back from a battle: where he stood, and where he may go now.</summary>
/// <param name="Chapter">The chapter that is shown first.</param>
/// <param name="Unlocks">The next chapter is opened before his eyes.</param>
/// <param name="Level">The chosen level.</param>
/// <param name="From">The level at which the map begins; it glides from there where <paramref name="Glides"/> says so.</param>
internal readonly record struct MapReturn(int Chapter, bool Unlocks, int Level, int From, bool Glides)
{
    /// <param name="before">The first level not won when he was here last; −1 where he wasn't.</param>
    /// <param name="chosen">The level that was chosen then, or −1.</param>
    /// <param name="now">The first level not won now.</param>
    /// <param name="levels">How many levels there are.</param>
    public static MapReturn Of(int before, int chosen, int now, int levels)
    {
        const int size = ChapterPage.LevelsPerChapter;
        var last = Math.Max(0, (levels + size - 1) / size - 1);
        var current = Math.Clamp(now / size, 0, last);
        var advanced = before >= 0 && now > before;
        if (advanced && before % size == size - 1 && now == before + 1 && current == before / size + 1)
            return new MapReturn(before / size, Unlocks: true, before, before, Glides: false);

        var stays = chosen >= 0 && !advanced;
        var chapter = stays ? Math.Clamp(chosen / size, 0, last) : current;
        // Behind the last chief there is no further level: the player stays with him.
        var level = stays ? chosen : Math.Min(now, Math.Max(0, levels - 1));
        return before < 0 ? new MapReturn(chapter, false, level, chapter * size, Glides: true)
            : advanced ? new MapReturn(chapter, false, level, before, Glides: before / size == chapter)
            : new MapReturn(chapter, false, level, level, Glides: false);
    }
}
