/*
 * Shows one player's profile, first from what is already known and then from the server's answer.
 * Init picks the known snapshot and passes it to SetData, the one place that fills the view, then
 * starts Load, which calls SetData again with the fresh one. While the page is enabled,
 * ProfileUpdated also leads there if it concerns the player shown. _snapshot ties these together:
 * it decides how Load asks, what a failure does and which name is copied.
 */
using System.Globalization;
using Cowbell.Game.App.Kit;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Pages.Profile;

/// <summary>A player at the photographer's: who he is, and how far he has got. Opened with somebody's id it shows him, else one's own.</summary>
public sealed class ProfilePage : UIView<string>
{
    private const double ReadingTime = 2;

    private SceneObject _identity = null!;
    private UserAvatarView _avatar = null!;
    private Label _name = null!, _id = null!, _level = null!, _teamPower = null!, _characterCount = null!;
    /// <summary>
    /// Filled by position from the values in SetData, so the order of the labels must match theirs.
    /// </summary>
    private Label[] _statistics = null!;
    private Button _rename = null!, _cosmetics = null!, _leaderboard = null!, _copyId = null!, _characters = null!;
    private FigureGroup _characterSlots = null!;
    private ProfileSnapshot? _snapshot;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static ProfilePage? Instance => NavigationController.FindOpen<ProfilePage>();

    public Button RenameButton => _rename;

    private static ProfileController Profiles => ProfileController.Instance;

    /// <summary>
    /// Without an id, or with the player's own, Self is known; for somebody else it is the snapshot
    /// this view last held, if there is one.
    /// </summary>
    public override void Init()
    {
        // What is known already is there at once.
        var known = DataOrDefault is not { } id || id == Profiles.Self?.Id ? Profiles.Self : _snapshot;
        _identity.Shown = known is not null;
        SetData(known);
        // Comes after SetData, because Load reads _snapshot to see whether anything is on show
        // yet.
        Load(Showing).Go();
    }

    public void SetData(ProfileSnapshot? snapshot)
    {
        // Null is kept too, before the early return: Load takes it as a sign that there is nothing
        // to show.
        _snapshot = snapshot;
        if (snapshot is null) return;
        _identity.Shown = true;
        var isOwn = Profiles.IsCurrentProfile(snapshot);
        // Being one's own profile isn't enough: the popup for the name must also be open to the
        // player.
        _rename.Object.Shown = isOwn && NavigationController.Instance.CanOpen(UIViewName.ChangeDisplayNamePopUp);
        (_cosmetics.Object.Shown, _characters.Object.Shown) = (isOwn, isOwn);
        // Nobody can be told whom the computer plays.
        _copyId.Object.Shown = !string.IsNullOrEmpty(snapshot.Username);

        var profile = snapshot.Profile ?? new UserProfileData();
        (_name.Text, _id.Text) = (PlayerName.Read(snapshot.DisplayName), snapshot.Username ?? "");
        // Those of the computer have none.
        _copyId.Object.Shown = _id.Text.Length > 0;
        _avatar.SetItemData(snapshot.Avatar);
        _level.Text = Plain(profile.ProfileLevel);
        _teamPower.Text = DynamicTexts.GetText("Profile_TeamPower").WithParam(Grouped(profile.StrongestTeamPower));
        _characterCount.Text = DynamicTexts.GetText("Profile_Collected").WithParam(Plain(profile.TotalCharactersCollected));
        string[] values =
        [
            Grouped(profile.TotalCollectionPower), Grouped(profile.StrongestTeamPower),
            Rank(profile.BestArenaRank), Rank(profile.CurrentArenaRank), Rank(profile.LatestBlitzRank), Grouped(profile.BlitzWins),
            Plain(profile.TotalCharactersCollected),
            profile.TrackingStartTS < 1 ? "-" : DateTimeUtility.FormatGameDate(profile.TrackingStartTS),
        ];
        // Runs over the labels, not the values: there are eight values, so a ninth label would be
        // out of range, while with fewer labels the last values are left out.
        for (var i = 0; i < _statistics.Length; i++) _statistics[i].Text = values[i];
        // OfType drops the nulls of characters that the collection doesn't find, so no slot is
        // asked to show one.
        _characterSlots.Show(profile.StrongestCharacters.Select(CharacterCollection.Instance.GetCharacter).OfType<CharacterData>());
    }

    protected override void Created()
    {
        _rename.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ChangeDisplayNamePopUp,
            new ChangeDisplayNamePopUpData(RequiresNameChange: TutorialController.TryGetInstance is { IsRenameRequired: true }));
        _cosmetics.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ProfileCosmeticsPopUp);
        _leaderboard.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ProfileLeaderboardPage);
        _characters.Tapped += Door.To(UIViewName.CharactersPage).Enter;
        _copyId.Tapped += CopyId;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<ProfileUpdated>(news =>
        {
            // The news only says whose profile has changed; the data itself is read from Self.
            if (news.UserId == _snapshot?.Id && Profiles.Self is { } self) SetData(self);
        });
    }

    private static string Plain(long number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Groups by thousands whatever the device's language: 1234567 becomes "1,234,567", where Plain
    /// gives "1234567".
    /// </summary>
    private static string Grouped(long number) => number.ToString("N0", CultureInfo.InvariantCulture);

    /// <summary>
    /// Ranks start at 1, so 0 and below are shown as "-".
    /// </summary>
    private static string Rank(long rank) => rank < 1 ? "-" : Plain(rank);

    private async Task Load(CancellationToken showing)
    {
        // Asked silently when a snapshot is already on show.
        var response = await Profiles.RefreshAsync(DataOrDefault, showing, silent: _snapshot is not null, CallType.ForceCancel);
        // A failure leaves a known profile standing; with nothing to show, the page closes itself.
        if (response.IsSuccessful) SetData(response.Result);
        else if (_snapshot is null) await NavigationController.Instance.NavigateBackFrom(this);
    }

    private void CopyId()
    {
        Stage.Clipboard.Text = _snapshot?.Username ?? "";
        OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("Profile_UsernameCopied"), ReadingTime);
    }
}
