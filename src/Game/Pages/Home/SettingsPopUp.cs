namespace Cowbell.Game.Pages.Home;

/// <summary>Sounds, vibration and the account.</summary>
public sealed class SettingsPopUp : Component
{
    private Button _btnClose = null!, _btnLogOut = null!, _btnDeleteAccount = null!;
    private Toggle _musicToggle = null!, _sfxToggle = null!, _battleToggle = null!, _vibrateToggle = null!;
    private Label _txtUserName = null!;

    /// <summary>Shows whose account it is, and whether it can be left now.</summary>
    public void Show(string userName, bool mayLeave)
    {
        _txtUserName.Text = userName;
        _btnLogOut.Usable = _btnDeleteAccount.Usable = mayLeave;
    }

    /// <summary>Shows what is switched on; nobody is told.</summary>
    public void Show(bool music, bool effects, bool battle, bool vibration)
    {
        _musicToggle.SetSilently(music);
        _sfxToggle.SetSilently(effects);
        _battleToggle.SetSilently(battle);
        _vibrateToggle.SetSilently(vibration);
    }

    protected override void Created() => _btnClose.Tapped += () => Object.Shown = false;
}
