/*
 * Shows the player's settings and passes each change straight on to GameSettingsUtility, so there
 * is nothing to save on closing. Created connects the controls, and Init sets the sound and
 * vibration toggles from the stored values. The full screen toggle is instead matched to the
 * window on every Update, as that can change from elsewhere. Logging out and deleting the account
 * run through Actions.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.Pages.Profile;

/// <summary>Sounds, vibration, the window and the account.</summary>
public sealed class SettingsPopUp : UIView
{
    private Button _btnClose = null!, _btnExit = null!, _btnLogOut = null!, _btnDeleteAccount = null!;
    private Toggle _musicToggle = null!, _sfxToggle = null!, _battleToggle = null!, _vibrateToggle = null!, _screenToggle = null!;
    private Label _txtUserName = null!;

    public override void Init()
    {
        _txtUserName.Text = GameServerManager.Instance.User?.Username ?? "";
        // Set silently, so that showing a stored value isn't taken for a change and written back
        // through the Changed handlers.
        _musicToggle.SetSilently(GameSettingsUtility.IsMusicOn);
        _sfxToggle.SetSilently(GameSettingsUtility.IsSfxOn);
        _battleToggle.SetSilently(GameSettingsUtility.IsBattleOn);
        _vibrateToggle.SetSilently(GameSettingsUtility.IsVibrateOn);
    }

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _musicToggle.Changed += GameSettingsUtility.SetMusicOn;
        _sfxToggle.Changed += GameSettingsUtility.SetSfxOn;
        _battleToggle.Changed += GameSettingsUtility.SetBattleOn;
        _vibrateToggle.Changed += GameSettingsUtility.SetVibrateOn;
        _vibrateToggle.Object.Shown = VibrationController.Instance.CanVibrate;
        _screenToggle.Changed += GameSettingsUtility.SetFullScreen;
        _btnExit.Tapped += NavigationController.AskToLeave;
        _btnLogOut.Runs(SignOut.LogOut, Actions);
        // Nothing is deleted by this tap itself: only Yes starts the deletion, and No has no
        // action.
        _btnDeleteAccount.Tapped += () => NoticePopUp.Instance.NewPopUp().WithContent(DynamicTexts.GetText("ConfirmDeleteMessage")).WithCloseButton()
            .WithButton(DynamicTexts.GetText("No"), null, NoticePopUpButtonType.Confirm)
            .WithButton(DynamicTexts.GetText("Yes"), () => Actions.Run(SignOut.DeleteAccount).Go(), NoticePopUpButtonType.Danger);
    }

    // There is a key for it too.
    protected override void Update() => _screenToggle.SetSilently(Stage.Screen.IsFull);
}
