using Cowbell.Game.App.Audio;
using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Pages.Results;

/// <summary>After a battle that wasn't won: tea, and the way back to the map or to the heroes. It is opened with the battle's <see cref="FinishGamePopUpData"/>.</summary>
public sealed class LosePage : UIView<FinishGamePopUpData>
{
    private const string Hostess = "Sheep";

    private Button _btnContinue = null!, _btnRooster = null!;
    private FigureGroup _team = null!;
    private Label _txtAdvice = null!;
    private FinishGamePopUpData _data = null!;
    private MatchKind _kind = null!;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static LosePage? Instance => NavigationController.FindOpen<LosePage>();

    public Button ContinueButton => _btnContinue;

    public override void Init()
    {
        _data = Data;
        _kind = MatchKind.Of(_data.LevelType);
        DialogController.TryGetInstance?.DisposeAllDialogs();
        AudioManager.Instance.PlayMusic("defeat");
        // The grandmother is there already, with the tea.
        _team.Show((_data.Team.Count > 0 ? _data.Team : FigureGroup.Strongest).Where(static animal => animal.Id != Hostess), "Sit");
        _txtAdvice.Text = _data.IsHistoryReplay ? DynamicTexts.GetText("ReplayIsOver") : Advice.For(_data);
        _btnRooster.Object.Shown = !_data.IsHistoryReplay && NavigationController.Instance.CanOpen(UIViewName.CharactersPage);
        // Without a way to the heroes there is only the way back.
        _btnContinue.Object.Shown = !_kind.EndsWithDefeat || !_btnRooster.Object.Shown;
        _btnContinue.Usable = true;
        if (_kind.SettlesDefeats) Settle().Go();
    }

    public override void RequestNavigateBack()
    {
        if (_btnContinue is { Usable: true, Object.Shown: true }) Actions.Run(() => _kind.GoBack(_data)).Go();
    }

    public override void RequestNavigateHome() { }

    protected override void Created()
    {
        base.Created();
        _btnContinue.Tapped += RequestNavigateBack;
        _btnRooster.Runs(NavigateToRooster, Actions);
    }

    private async Task Settle()
    {
        _btnContinue.Usable = false;
        try
        {
            await _kind.Settle(_data);
        }
        finally
        {
            _btnContinue.Usable = true;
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
