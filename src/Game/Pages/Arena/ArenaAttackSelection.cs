using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Arena;

/// <summary>Has the team page choose those who attack, and leads from there into the battle.</summary>
/// <param name="opponentId">Null where the player only chooses them.</param>
internal sealed class ArenaAttackSelection(string? opponentId, string? selectionVersion)
{
    private ArenaStartRequest? _startRequest;
    private ArenaMatchDTO? _match;
    private BankItem? _price;

    public SelectTeamPageData CreateData(IEnumerable<CharacterPointerId>? team) => new()
    {
        LevelType = LevelType.Arena,
        SelectedCharacters = ArenaUIUtility.Shift(team, 1),
        Rival = ArenaService.Instance.FindOpponent(opponentId),
        RequiredCharacterCount = ArenaService.TeamSize,
        OnReadyAsync = SaveAndStartAsync,
        OnReadyCompletedAsync = opponentId is null ? null : EnterMatchAsync,
    };

    private async Task<bool> SaveAndStartAsync(List<CharacterPointerId> team, CancellationToken token)
    {
        // One whose answer got lost is asked for again as it was. What it costs stood on the button that he tapped.
        _price = _startRequest is null ? ArenaService.Instance.EntryPrice : _price;
        if (_startRequest is null)
        {
            if (await ArenaService.Instance.SaveTeamAsync(ArenaService.Attack, ArenaUIUtility.Shift(team, -1), token) is not { IsSuccessful: true } || token.IsCancellationRequested) return false;
            if (opponentId is null) return true;
            _startRequest = new ArenaStartRequest { OpponentID = opponentId, SelectionVersion = selectionVersion };
        }
        if (await ArenaService.Instance.StartMatchAsync(_startRequest, _price!) is not { } response) return false;
        if (response.IsSuccessful) return (_match = response.Result?.Match) is not null && !token.IsCancellationRequested;
        if (response.IsRefusal) _startRequest = null;
        if (!token.IsCancellationRequested) await Explain(response.RichMessage?.Key, token);
        return false;
    }

    private static async Task Explain(string? refusal, CancellationToken token)
    {
        // He has read it; the button says then what it costs by now.
        if (refusal == ErrorKeys.PriceChanged) await ArenaService.Instance.RefreshStateAsync(token);
        if (refusal == ErrorKeys.ArenaInsufficientEnergy) await NavigationController.Instance.NavigateToViewAsync(UIViewName.GotoShopPopUp);
        if (refusal is not (ErrorKeys.ArenaOpponentLocked or ErrorKeys.ArenaStaleOpponent)) return;
        await OverlayScreen.ShowConfirmationAsync(DynamicTexts.Read(refusal), token);
        // Others wait there.
        await NavigationController.Instance.NavigateBack();
    }

    private async Task EnterMatchAsync()
    {
        // Whatever is wrong with it is found before the player leaves the page.
        var input = _match is { Settled: false } ? ArenaService.BuildGameplay(_match) : null;
        await NavigationController.Instance.NavigateBackToViewAsync(UIViewName.ArenaOpponentsPage);
        if (input is null) await ArenaUIUtility.ShowResultAsync(new ArenaFinishPageData(_match!, FromGameplay: false));
        else if (BattleStart.IsPossible(input)) await BattleStart.Open(input);
    }
}
