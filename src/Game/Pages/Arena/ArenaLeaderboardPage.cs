/*
 * Keeps one leaderboard answer and shows it as either of two lists, the top or the places around
 * the player. The base page loads the arena's state and then calls RenderAsync, which fetches the
 * answer and begins with the top. Each tap on the find button flips _aroundUser and redraws from
 * the kept answer, with no new request.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Arena;

/// <summary>The ladder alone, from the top or around the player. It can take the place of <see cref="ArenaRankingPage"/>.</summary>
public sealed class ArenaLeaderboardPage : ArenaStandingPage
{
    private ArenaLeaderboardResponse? _leaderboard;
    private bool _aroundUser;

    public override void Init()
    {
        // Who comes back from somebody's page finds his row where it was.
        if (!NavigationController.Instance.IsNavigatingBack || _leaderboard is null) base.Init();
    }

    protected override async Task<string?> RenderAsync(ArenaStateResponse state, CancellationToken token)
    {
        // Null makes the base page say that the ladder is unavailable and offer a retry, while an
        // empty string hides the status.
        if ((await ArenaService.Instance.GetLeaderboardAsync(token)).Result is not { } leaderboard || token.IsCancellationRequested) return null;
        (_leaderboard, _aroundUser) = (leaderboard, false);
        RenderRows();
        return leaderboard.Initializing ? DynamicTexts.GetText("Arena_Initializing") : leaderboard.Top.Count > 0 ? "" : DynamicTexts.GetText("Arena_EmptyRanking");
    }

    protected override void FindCurrentUser()
    {
        _aroundUser = !_aroundUser;
        var rows = RenderRows();
        // The index counts in the filtered rows, the same that fill the list. Back at the top, or
        // with no row of his own, -1 scrolls to the start.
        ScrollToIndex(_aroundUser ? rows.FindIndex(static place => place.User!.Id == GameServerManager.Instance.Session?.UserId) : -1).Go();
    }

    private List<ArenaParticipantDTO> RenderRows()
    {
        FindText = _aroundUser ? DynamicTexts.GetText("Arena_Top100") : DynamicTexts.GetText("Arena_FindMe");
        var rows = (_aroundUser ? _leaderboard!.AroundUser : _leaderboard!.Top).FindAll(static place => place.User is not null);
        Content.Fill<LeaderboardItem>(rows.Count, (row, index) => row.SetItemData(rows[index].User, rows[index].Rank, rows[index].TeamPower, isPower: true));
        return rows;
    }
}
