using System.Globalization;
using Cowbell.Game.App.Audio;
using Cowbell.Game.Matches;

namespace Cowbell.Game.BattleView.Info;

/// <summary>A break: what the battle is about, the sounds, and the way out.</summary>
public sealed class PauseGamePopUp : UIView<PauseGameData>
{
    private Button _btnClose = null!, _btnExit = null!;
    private Label _txtMissionName = null!, _txtMissionDescription = null!, _txtRemainingEnemies = null!, _txtTip = null!, _txtWarning = null!;
    private Row _tipRoot = null!;
    private SettingToggleItem _musicItem = null!, _sfxItem = null!, _battleItem = null!, _vibrateItem = null!, _screenItem = null!;

    private PauseGameData Battle => Data;

    private MatchKind Kind => MatchKind.Of(Battle.LevelType);

    public override void Init()
    {
        AudioManager.DuckMusic(-8, Showing);
        _txtMissionName.Text = Kind.Describe(Battle).Title;
        _txtRemainingEnemies.Text = Battle.RemainingEnemies.ToString(CultureInfo.InvariantCulture);

        var tip = TipProvider.GetRandomTip(Battle.LevelType);
        // As long as it would only be refused it doesn't look like the way out, and says why.
        _btnExit.Tone = Stage.Views.Style.Tones[Kind.IsLesson ? "away" : "red"];
        if (Kind.IsLesson) _txtWarning.Text = DynamicTexts.GetText("ExitLocked");
        _tipRoot.Object.Shown = !string.IsNullOrEmpty(tip);
        _txtTip.Text = tip ?? "";

        _musicItem.SetItemData(GameSettingsUtility.IsMusicOn, GameSettingsUtility.SetMusicOn);
        _sfxItem.SetItemData(GameSettingsUtility.IsSfxOn, GameSettingsUtility.SetSfxOn);
        _battleItem.SetItemData(GameSettingsUtility.IsBattleOn, GameSettingsUtility.SetBattleOn);
        _vibrateItem.SetItemData(GameSettingsUtility.IsVibrateOn, GameSettingsUtility.SetVibrateOn);
        _screenItem.SetItemData(Stage.Screen.IsFull, GameSettingsUtility.SetFullScreen);
        // There is room for four.
        _vibrateItem.Object.Shown = VibrationController.Instance.CanVibrate;
        _screenItem.Object.Shown = !VibrationController.Instance.CanVibrate;
    }

    // In some battles time runs on meanwhile.
    protected override void Update() => _txtMissionDescription.Text = Kind.Describe(Battle).Description;

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnExit.Runs(() => Kind.GiveUp(Battle));
    }
}
