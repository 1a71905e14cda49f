using System.Globalization;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Services;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.BattleView.Info;

/// <summary>A break: what the battle is about, the sounds, and the way out.</summary>
public sealed class PauseGamePopUp : UIView<PauseGameData>
{
    private Button _btnClose = null!, _btnExit = null!;
    private Label _txtMissionName = null!, _txtMissionDescription = null!, _txtRemainingEnemies = null!, _txtTip = null!;
    private Row _tipRoot = null!;
    private SettingToggleItem _musicItem = null!, _sfxItem = null!, _battleItem = null!, _vibrateItem = null!;

    private PauseGameData Battle => Data;

    public override void Init()
    {
        var mission = MissionTexts.Of(Battle);
        (_txtMissionName.Text, _txtMissionDescription.Text) = (mission.Title, mission.Description);
        _txtRemainingEnemies.Text = Battle.RemainingEnemies.ToString(CultureInfo.InvariantCulture);

        var tip = TipProvider.GetRandomTip(Battle.LevelType);
        _tipRoot.Object.Shown = !string.IsNullOrEmpty(tip);
        _txtTip.Text = tip ?? "";

        _musicItem.SetItemData(GameSettingsUtility.IsMusicOn, GameSettingsUtility.SetMusicOn);
        _sfxItem.SetItemData(GameSettingsUtility.IsSfxOn, GameSettingsUtility.SetSfxOn);
        _battleItem.SetItemData(GameSettingsUtility.IsBattleOn, GameSettingsUtility.SetBattleOn);
        _vibrateItem.SetItemData(GameSettingsUtility.IsVibrateOn, GameSettingsUtility.SetVibrateOn);
    }

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnExit.Tapped += ExitGameScene;
    }

    private void ExitGameScene()
    {
        var navigation = NavigationController.Instance;
        if (Battle.LevelType == LevelType.Event) LeaveEvent().Go();
        else if (Battle.LevelType == LevelType.Arena) navigation.NavigateBackToViewAsync(UIViewName.ArenaOpponentsPage).Go();
        else if (Current.Find<IGuidedTutorial>() is { IsTutorialExist: true }) OverlayScreen.Instance.ShowError(DynamicTexts.GetText("ExitLocked"));
        else
        {
            if (Battle.LevelType == LevelType.Campaign && LevelCollection.Instance.GetCampaign(Battle.MatchId) is { } campaign)
                AnalyticsManager.SendLevelExit(Battle.LevelId + 1, UserWallet.Instance.GetCampaignLevel(campaign.LevelId) + 1, Battle.LevelType);
            navigation.NavigateBack(2).Go();
        }
    }

    // The server must know before the player goes, or the battle would count as still being fought.
    private async Task LeaveEvent()
    {
        if (!_btnExit.Usable) return;
        _btnExit.Usable = false;
        try
        {
            if (await EventSettlement.FinishAsync(new LevelFinishRequest(Battle.MatchId, Battle.LevelId, Star: 0, Duration: 0, Battle.BattleId)) is { })
                await NavigationController.Instance.NavigateBack(2);
        }
        finally
        {
            _btnExit.Usable = true;
        }
    }
}
