/*
 * Loads the player's state and then the opponents he may challenge, and leads from a chosen poster
 * to the choice of the attacking team. LoadAsync serves both the opening and the refresh button,
 * and _loading blocks any choice until it is through. ChallengeAgain can name an opponent before
 * the posters are there: the wish waits in _wanted, and SelectWanted sends it through the same
 * Select as a tap.
 */
using Cowbell.Game.Matches;
using Cowbell.Game.Services;
using Cowbell.Rules.Battle;

namespace Cowbell.Game.Pages.Arena;

/// <summary>Whom the player may challenge, on posters: each holds a better place than he.</summary>
public sealed class ArenaOpponentsPage : UIView
{
    private ArenaOpponentItem[] _opponents = null!;
    private Label _stats = null!, _charges = null!, _status = null!;
    private Button _refresh = null!;
    private ArenaOpponentsResponse? _selection;
    private bool _loading;
    /// <summary>
    /// The id of an opponent still to be chosen. It is dropped at the first try after loading,
    /// found or not.
    /// </summary>
    private string? _wanted;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static ArenaOpponentsPage? Instance => NavigationController.FindOpen<ArenaOpponentsPage>();

    public override void Init()
    {
        _wanted = null;
        LoadAsync(refresh: false, Showing).Go();
    }

    /// <summary>Leads on to somebody as if the player had tapped his poster, as soon as it hangs there.</summary>
    public void ChallengeAgain(string? opponent)
    {
        _wanted = opponent;
        SelectWanted();
    }

    protected override void Created()
    {
        base.Created();
        _refresh.Tapped += () => LoadAsync(refresh: true, Showing).Go();
    }

    private async Task LoadAsync(bool refresh, CancellationToken showing)
    {
        (_loading, _refresh.Usable) = (true, false);
        foreach (var opponent in _opponents) opponent.Object.Shown = false;
        ShowStatus(DynamicTexts.GetText("Arena_Loading"));
        var arena = ArenaService.Instance;
        // The state known so far fills the lines while the new one is on its way.
        ShowState(arena.State);
        var state = (await arena.RefreshStateAsync(showing)).Result;
        if (showing.IsCancellationRequested) return;
        if (state is not null) ShowState(state);
        // Opponents are asked for only with a finished ladder. A selection that isn't null thus
        // proves that state isn't null either, which the lines below rely on.
        _selection = state is { Initializing: false } ? (await arena.RefreshOpponentsAsync(refresh, showing)).Result : null;
        if (showing.IsCancellationRequested) return;

        (_loading, _refresh.Usable) = (false, true);
        if (_selection is not null) BindOpponents(state!);
        ShowStatus(state is { Initializing: true } ? DynamicTexts.GetText("Arena_Initializing")
            : _selection is null ? DynamicTexts.GetText("Arena_Unavailable")
            : _selection.Opponents.Count > 0 ? ""
            : state!.Rank == 1 ? DynamicTexts.GetText("Arena_NobodyAbove") : DynamicTexts.GetText("Arena_NoOpponents"));
        // Must come after _loading is cleared, or SelectWanted would return and leave the wish
        // waiting.
        SelectWanted();
        if (refresh && _selection is { Opponents.Count: > 0, Changed: false }) OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("Arena_NoReplacements"));
    }

    private void ShowState(ArenaStateResponse? state)
    {
        _stats.Text = state is null ? "" : DynamicTexts.GetText("Arena_PlayerStats")
            .WithParams(ArenaUIUtility.Rank(state.Rank), ArenaUIUtility.Number(state.AttackPower), ArenaUIUtility.Number(state.DefensePower));
        _charges.Text = ArenaUIUtility.Charges(state);
    }

    private void ShowStatus(string text)
    {
        _status.Text = text;
        _status.Object.Shown = text.Length > 0;
    }

    private void BindOpponents(ArenaStateResponse state)
    {
        for (var i = 0; i < _opponents.Length; i++)
        {
            // Past the end of the list this gives null: with two opponents, the poster at index 2
            // is hidden. Opponents beyond the last poster aren't shown.
            var opponent = _selection!.Opponents.ElementAtOrDefault(i);
            _opponents[i].Object.Shown = opponent?.User is not null;
            if (opponent?.User is not null) _opponents[i].SetItemData(opponent, ArenaService.Instance.EntryPrice, Select);
        }
    }

    private void SelectWanted()
    {
        if (_loading || _wanted is not { } wanted) return;
        // Cleared before Select, so that one wish leads on once at most.
        _wanted = null;
        if (_selection?.Opponents.Find(opponent => opponent.User?.Id == wanted) is { } opponent) Select(opponent);
    }

    private void Select(ArenaParticipantDTO opponent)
    {
        var state = ArenaService.Instance.State;
        if (_loading) return;
        // A friend's server may know animals that this game doesn't. That is found before a ticket is paid.
        var team = Duel.Line(opponent.Characters ?? []);
        // This duel is never fought. The opponent's team stands on both sides only to learn
        // whether a battle with its animals can be set up.
        if (!BattleStart.IsPossible(new Duel(team, team, Seed: 1).CreateInput())) return;
        // A charge is enough by itself; without one the wallet must cover the cost. With 0 charges
        // and no cost in the state, the way leads to the shop. The selection's version goes along
        // with the opponent's id.
        if (state is { Charges: > 0 } || (state?.Cost is { } cost && UserWallet.Instance.HasEnoughCurrency(cost))) ArenaUIUtility.NavigateToAttackSelection(opponent.User!.Id, _selection!.SelectionVersion);
        else NavigationController.Instance.NavigateToView(UIViewName.GotoShopPopUp);
    }
}
