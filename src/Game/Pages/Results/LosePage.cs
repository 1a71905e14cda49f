using Cowbell.Game.App;
using Cowbell.Game.App.Audio;
using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Pages.Results;

/// <summary>After a battle that wasn't won: tea, and the way back to the map or to the heroes. It is opened with the battle's <see cref="FinishGamePopUpData"/>.</summary>
public sealed class LosePage : UIView<FinishGamePopUpData>
{
    private Button _btnContinue = null!, _btnRooster = null!;
    private FinishGamePopUpData _data = null!;
    private bool _leaving;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static LosePage? Instance => NavigationController.FindOpen<LosePage>();

    public Button ContinueButton => _btnContinue;

    public override void Init()
    {
        _data = Data;
        DialogController.TryGetInstance?.DisposeAllDialogs();
        AudioManager.Instance.PlayMusic("defeat");
        _btnRooster.Object.Shown = NavigationController.Instance.CanOpen(UIViewName.CharactersPage);
        // The day's journey ends with a defeat; without a way to the heroes there is only the way back.
        _btnContinue.Object.Shown = _data.LevelType != LevelType.DeathLine || !_btnRooster.Object.Shown;
        _btnContinue.Usable = true;
        if (_data.LevelType == LevelType.Event && _data.Counts()) Settle().Go();
    }

    public override void RequestNavigateBack()
    {
        if (_btnContinue is { Usable: true, Object.Shown: true }) Leave(() => BattleExit.Leave(_data)).Go();
    }

    public override void RequestNavigateHome() { }

    protected override void Created()
    {
        base.Created();
        _btnContinue.Tapped += RequestNavigateBack;
        _btnRooster.Tapped += () => Leave(NavigateToRooster).Go();
    }

    // Only events count defeats.
    private async Task Settle()
    {
        _btnContinue.Usable = false;
        try
        {
            await LevelSettlement.SendLevelFinishRequest(_data);
        }
        finally
        {
            _btnContinue.Usable = true;
        }
    }

    private async Task Leave(Func<Task> way)
    {
        if (_leaving) return;
        _leaving = true;
        try
        {
            await way();
        }
        finally
        {
            _leaving = false;
        }
    }

    /// <summary>The way back from the heroes leads home, not into the lost battle.</summary>
    private static async Task NavigateToRooster()
    {
        var navigation = NavigationController.Instance;
        using var loading = OverlayScreen.Instance.ShowLoading(navigation.Lifetime);
        if (await navigation.NavigateToViewAsync(UIViewName.HomePage, clearStack: true)) await navigation.NavigateToViewAsync(UIViewName.CharactersPage);
    }
}
