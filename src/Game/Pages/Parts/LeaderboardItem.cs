/*
 * Fills one row of a ranking from a user, a rank and a score. SetItemData keeps the user's id, and
 * the handler from Created reads it only when tapped, so a row filled again leads to its new
 * player.
 */
using System.Globalization;
using Cowbell.Game.App.Kit;
using Cowbell.Game.Net;

namespace Cowbell.Game.Pages.Parts;

/// <summary>A player's place in a ranking. A tap opens his page; one's own row stands out.</summary>
public sealed class LeaderboardItem : Component
{
    private const int Crowns = 3;

    private Button _button = null!;
    private UserAvatarView _avatar = null!;
    private Label _name = null!, _rank = null!, _onCrown = null!, _score = null!;
    private Image _crown = null!;
    private SceneObject _powerIcon = null!;
    private string? _userId;

    /// <param name="isPower">Whether the score is strength, and not points.</param>
    public void SetItemData(User? user, long rank, long score, bool isPower)
    {
        _userId = user?.Id;
        // Without the null check, a row with no user would pass for one's own while there is no
        // session, since null equals null.
        var isOwn = _userId is not null && _userId == GameServerManager.Instance.Session?.UserId;
        _button.Look = Stage.Views.Style.Looks[isOwn ? "own-rank" : rank % 2 == 0 ? "even-rank" : "rank"];
        _score.Color = Stage.Views.Style.HueOf(isOwn ? "pomegranate.shade" : "saffron");
        _avatar.SetItemData(user?.Avatar);
        _name.Text = PlayerName.Read(user?.DisplayName);
        // Rank 2 gets crown-2 with its number on the crown and an empty plain label; rank 4, or 0,
        // gets no crown and the plain label.
        var isCrowned = rank is >= 1 and <= Crowns;
        _crown.Art = isCrowned ? new ArtName($"icons/marks/crown-{rank}") : null;
        var place = rank.ToString(CultureInfo.InvariantCulture);
        (_onCrown.Text, _rank.Text) = isCrowned ? (place, "") : ("", place);
        _score.Text = score.ToString("N0", CultureInfo.InvariantCulture);
        _powerIcon.Shown = isPower;
    }

    protected override void Created() => _button.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.ProfilePage, _userId);
}
