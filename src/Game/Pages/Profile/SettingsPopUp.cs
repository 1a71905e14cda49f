using Cowbell.Game.Net;

namespace Cowbell.Game.Pages.Profile;

/// <summary>Sounds, vibration, the window and the account.</summary>
public sealed class SettingsPopUp : UIView
{
    private SceneObject _leaving = null!;
    private Button _btnClose = null!, _btnExit = null!;
    private Toggle _musicToggle = null!, _sfxToggle = null!, _battleToggle = null!, _vibrateToggle = null!, _screenToggle = null!;
    private Label _txtUserName = null!;

    public override void Init()
    {
        Show(GameServerManager.Instance.User?.Username ?? "", mayLeave: false);
        Show(GameSettingsUtility.IsMusicOn, GameSettingsUtility.IsSfxOn, GameSettingsUtility.IsBattleOn, GameSettingsUtility.IsVibrateOn);
    }

    /// <summary>Shows whose account it is, and whether it can be left now.</summary>
    public void Show(string userName, bool mayLeave)
    {
        _txtUserName.Text = userName;
        _leaving.Shown = mayLeave;
    }

    /// <summary>Shows what is switched on; nobody is told.</summary>
    public void Show(bool music, bool effects, bool battle, bool vibration)
    {
        _musicToggle.SetSilently(music);
        _sfxToggle.SetSilently(effects);
        _battleToggle.SetSilently(battle);
        _vibrateToggle.SetSilently(vibration);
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
    }

    // There is a key for it too.
    protected override void Update() => _screenToggle.SetSilently(Stage.Screen.IsFull);
}
