using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>How a tournament ended: its best, or those around the player.</summary>
public sealed class BlitzLeaderboardPanel : Component
{
    private ScrollList _content = null!;
    private Button _switchButton = null!;
    private BlitzLeaderboardResponse? _response;
    private bool _showAroundUser;

    public void Render(BlitzLeaderboardResponse response)
    {
        _response = response;
        RenderRows();
    }

    protected override void Created() => _switchButton.Tapped += () =>
    {
        _showAroundUser = !_showAroundUser;
        RenderRows();
    };

    /// <summary>The button names the list to which it leads.</summary>
    private void RenderRows()
    {
        var entries = ((_showAroundUser ? _response?.AroundUser : _response?.Top) ?? []).FindAll(static entry => entry.Score != 0);
        _content.Fill<LeaderboardItem>(entries.Count, (row, index) => row.SetItemData(entries[index].User, ResolveRank(entries[index]), entries[index].Score, isPower: false));
        _switchButton.Text = _showAroundUser ? DynamicTexts.GetText("Blitz_Leaderboard_Top") : DynamicTexts.GetText("Blitz_Leaderboard_AroundMe");
        _switchButton.Object.Shown = _response?.AroundUser.Count > 0;
    }

    /// <summary>Whoever comes without his rank may have it in the list of the best.</summary>
    private long ResolveRank(BlitzLeaderboardEntry entry) =>
        entry.Rank >= 1 || string.IsNullOrEmpty(entry.User?.Id) ? entry.Rank : _response!.Top.Find(best => best.User?.Id == entry.User.Id && best.Rank > 0)?.Rank ?? entry.Rank;
}
