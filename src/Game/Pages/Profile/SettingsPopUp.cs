using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Net;

namespace Cowbell.Game.Pages.Profile;

/// <summary>Sounds, vibration and the account.</summary>
public sealed class SettingsPopUp : UIView
{
    private const float Height = 780, HeightWithoutLeaving = 600;

    private Box _panel = null!;
    private SceneObject _leaving = null!;
    private Button _btnClose = null!;
    private Toggle _musicToggle = null!, _sfxToggle = null!, _battleToggle = null!, _vibrateToggle = null!;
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
        _panel.Height = mayLeave ? Height : HeightWithoutLeaving;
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
    }
}
