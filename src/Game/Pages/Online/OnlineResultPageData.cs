using Cowbell.Game.BattleView;

namespace Cowbell.Game.Pages.Online;

/// <summary>How a live match has ended for the player.</summary>
/// <param name="Players">Both of them, as the server knows them.</param>
/// <param name="IsDisconnected">Nobody knows; the line was lost.</param>
/// <param name="Reason">The key of a text that says why.</param>
public sealed record OnlineResultPageData(GameResultState State, List<OnlinePlayerPreview> Players, List<OnlineTeamResult> TeamResults, bool IsDisconnected = false, string? Reason = null)
{
    /// <summary>How many the player has won in a row, with this one.</summary>
    public int Streak { get; init; }
}
