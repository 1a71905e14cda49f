/*
 * Shows the winner of a tournament and opens its info page on the tab that belongs to the tapped
 * button. Init draws everything from Data without asking the server, and Created wires the two
 * buttons.
 */
using Cowbell.Game.App.Kit;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>A tournament that is over: who won it, and the ways to the others and to the prizes.</summary>
public sealed class BlitzFinishPage : UIView<BlitzEventItemData>
{
    private Label _winnerNameText = null!;
    private UserAvatarView _winnerAvatar = null!;
    private Button _rankingButton = null!, _leaderboardButton = null!;

    public override void Init()
    {
        var winner = Data.Summary.Winner?.User;
        _winnerAvatar.Object.Shown = winner is not null;
        _winnerAvatar.SetItemData(winner?.Avatar);
        // The end is tested before the winner: a tournament still running reads as unavailable,
        // even if a winner is already known, and both buttons stay unusable.
        _winnerNameText.Text = !Data.IsEnded ? DynamicTexts.GetText("Blitz_Finish_Unavailable") : winner is null ? DynamicTexts.GetText("Blitz_Finish_NoWinner") : PlayerName.Read(winner.DisplayName);
        _rankingButton.Usable = _leaderboardButton.Usable = Data.IsEnded;
    }

    protected override void Created()
    {
        base.Created();
        _rankingButton.Tapped += () => OpenInfo(BlitzInfoTab.Ranking);
        _leaderboardButton.Tapped += () => OpenInfo(BlitzInfoTab.Leaderboard);
    }

    private void OpenInfo(BlitzInfoTab tab) => NavigationController.Instance.NavigateToView(UIViewName.BlitzModeInfoPage, new BlitzInfoPageData(Data, tab));
}
