using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Results;

/// <summary>After a battle that wasn't won: tea, and the way back to the map or to the heroes. It is opened with the battle's <see cref="FinishGamePopUpData"/>.</summary>
public sealed class LosePage : ResultPage<FinishGamePopUpData>
{
    private const string Hostess = "Sheep";

    private Button _btnContinue = null!, _btnAgain = null!, _btnRooster = null!;
    private FigureGroup _team = null!;
    private Label _txtAdvice = null!, _txtWay = null!;
    private FinishGamePopUpData _data = null!;
    private MatchKind _kind = null!;
    private CharacterData? _advised;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static LosePage? Instance => NavigationController.FindOpen<LosePage>();

    public Button ContinueButton => _btnContinue;

    public override void Init()
    {
        _data = Data;
        _kind = MatchKind.Of(_data.LevelType);
        Announce(isWon: false);
        // The grandmother is there already, with the tea.
        _team.Show(GetTeam(_data).Where(static animal => animal.Id != Hostess), "Sit");
        (_txtAdvice.Text, _advised) = _data.IsHistoryReplay ? new Advice(DynamicTexts.GetText("ReplayIsOver")) : Advice.For(_data);
        TellWay();
        _btnRooster.Object.Shown = !_data.IsHistoryReplay && NavigationController.Instance.CanOpen(UIViewName.CharactersPage);
        _btnAgain.Object.Shown = !_data.IsHistoryReplay && _kind.ChooseAgain(_data) is not null;
        // Without a way to the heroes there is only the way back.
        _btnContinue.Object.Shown = !_kind.EndsWithDefeat || !_btnRooster.Object.Shown;
        _btnContinue.Usable = true;
        if (_kind.SettlesDefeats) Settle().Go();
    }

    protected override void Update()
    {
        if (_kind is not { EndsWithDefeat: true }) return;
        var next = _data.IsHistoryReplay ? null : _kind.TellNextTry(_data);
        _txtWay.Object.Shown = next is not null;
        if (next is not null) _txtWay.Text = next;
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
        _btnAgain.Runs(FightAgain, Actions);
        _btnRooster.Runs(NavigateToRooster, Actions);
    }

    /// <summary>A defeat is a part of the way, and the next one may be a longer part.</summary>
    private void TellWay()
    {
        var isTold = !_data.IsHistoryReplay && !_kind.EndsWithDefeat && _data.Way > 0;
        _txtWay.Object.Shown = isTold;
        if (!isTold) return;
        var now = LostTry.Of(_data);
        var before = LostTry.Find(_data.LevelType, _data.MatchId, _data.LevelId);
        _txtWay.Text = before is not null && before.Way < now.Way ? DynamicTexts.GetText("LoseWay_Further").WithParams($"{now.Way}", $"{before.Way}") : DynamicTexts.GetText("LoseWay").WithParam(now.Way);
        if (before is null || before.Way <= now.Way) now.Keep(_data);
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

    /// <summary>To the choice of a team for the same battle; from there the way back is the usual one.</summary>
    private async Task FightAgain()
    {
        if (_kind.ChooseAgain(_data) is not { } choice) return;
        var navigation = NavigationController.Instance;
        using var loading = OverlayScreen.Instance.ShowLoading(navigation.Lifetime);
        await _kind.GoBack(_data);
        await navigation.NavigateToViewAsync(UIViewName.SelectTeamPage, choice);
    }

    /// <summary>To whom the advice names, or else to all. From there the way back leads to where the battle was chosen, or home where nothing is left of that.</summary>
    private async Task NavigateToRooster()
    {
        var navigation = NavigationController.Instance;
        using var loading = OverlayScreen.Instance.ShowLoading(navigation.Lifetime);
        if (!_kind.EndsWithDefeat) await _kind.GoBack(_data);
        else if (!await navigation.NavigateToViewAsync(UIViewName.HomePage, clearStack: true)) return;
        if (_advised is { } animal && navigation.CanOpen(UIViewName.UpgradePage))
            await navigation.NavigateToViewAsync(UIViewName.UpgradePage, new UpgradePageData(animal, UserCharacterCollection.Instance.GetUserCharacterData(animal.Id)));
        else await navigation.NavigateToViewAsync(UIViewName.CharactersPage);
    }
}
