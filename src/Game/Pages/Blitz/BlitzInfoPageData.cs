namespace Cowbell.Game.Pages.Blitz;

public enum BlitzInfoTab { Milestone = 0, Leaderboard = 1, Ranking = 2 }

/// <summary>A tournament, and where in its page the player begins to read.</summary>
public sealed record BlitzInfoPageData(BlitzEventItemData Event, BlitzInfoTab InitialTab = BlitzInfoTab.Milestone);
