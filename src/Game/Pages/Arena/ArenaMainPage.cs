/*
 * Shows the arena's state and opens the ways into its other pages. Init, the retry button and
 * Update all go through LoadAsync, which sets the two loading flags, refreshes the state in
 * ArenaService and draws before and after. Render also runs on the service's StateChanged while
 * the page is enabled, so it reads the shared state and the flags afresh and takes no arguments.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Arena;

/// <summary>The house of strength: the player's place, his tickets, and those who fight for him. Everything of the arena begins here.</summary>
public sealed class ArenaMainPage : UIView
{
    private Label _rank = null!, _payout = null!, _charges = null!, _status = null!;
    private Button _defense = null!, _rewards = null!, _store = null!, _ranking = null!, _go = null!, _info = null!, _retry = null!;
    private CharacterSlotItem[] _attackSlots = null!;
    private SceneObject _drummer = null!;
    private ArenaStateResponse? _renderedState;
    private bool _loading, _loadFailed;
    private long _lastSecond;

    private static ArenaService Arena => ArenaService.Instance;

    /// <summary>
    /// A state from an earlier load isn't enough: while a load runs, or after one has failed, this
    /// is false although Arena.State may still be there.
    /// </summary>
    private bool IsReady => !_loading && !_loadFailed && Arena.State is { Initializing: false };

    public override void Init() => LoadAsync(Showing).Go();

    protected override void Created()
    {
        base.Created();
        _defense.Tapped += ArenaUIUtility.NavigateToDefenseSelection;
        _rewards.Tapped += ShowRewards;
        _store.Tapped += static () => Door.To(UIViewName.SupplyPage).Enter();
        _ranking.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ArenaRankingPage);
        _go.Tapped += ShowOpponents;
        _info.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ArenaInfoPopUp);
        _retry.Tapped += () => LoadAsync(Showing).Go();
    }

    protected override void Enabled()
    {
        base.Enabled();
        Arena.StateChanged += Render;
    }

    protected override void Disabled()
    {
        base.Disabled();
        // The service may already be gone when the page is disabled, and then there is nothing to
        // unsubscribe from.
        if (ArenaService.TryGetInstance is { } arena) arena.StateChanged -= Render;
    }

    // A ticket that has come back, or a new day, is fetched by itself.
    protected override void Update()
    {
        // The rest runs only when the server's second has changed, not at every update.
        if (_lastSecond == Arena.ServerTime) return;
        _lastSecond = Arena.ServerTime;
        _payout.Text = ArenaUIUtility.Remaining(Arena.State?.NextPayout);
        // LoadAsync sets _loading before it first waits, so IsReady keeps a second load from
        // starting here. After a failure it stays false too, and only the retry button or a new
        // Init asks again.
        if (IsReady && Arena.IsStateOld) LoadAsync(Showing).Go();
    }

    private async Task LoadAsync(CancellationToken showing)
    {
        (_loading, _loadFailed) = (true, false);
        Render();
        var response = await Arena.RefreshMenuStateAsync(showing);
        // The flags are left alone once the showing is over, as a newer load may own them by then.
        if (showing.IsCancellationRequested) return;
        (_loading, _loadFailed) = (false, response.Result is null);
        Render();
        ArenaResultPopUp.ShowMissed(response.Result?.LastMatch);
    }

    private void Render()
    {
        var state = Arena.State;
        _defense.Usable = _ranking.Usable = _rewards.Usable = _go.Usable = IsReady;
        // This also covers a ladder that is still being set up: the load succeeded, but
        // Initializing keeps IsReady false, so the player can ask again.
        _retry.Object.Shown = !_loading && !IsReady;
        _rank.Text = ArenaUIUtility.Rank(state?.Rank);
        _charges.Text = ArenaUIUtility.Charges(state);
        _status.Text = _loading ? DynamicTexts.GetText("Arena_Loading")
            : state is null || _loadFailed ? DynamicTexts.GetText("Arena_Unavailable")
            : state.Initializing ? DynamicTexts.GetText("Arena_Initializing")
            : state.Rank == 0 ? DynamicTexts.GetText("Arena_SetDefense") : "";
        // Whoever comes back sees them at once; only what is really gone is waited for.
        _status.Object.Shown = _status.Text.Length > 0 && (!_loading || state is null);
        // What stands above depends on the loading flags and must be set at each call. The slots
        // depend on the state alone and are refilled only for another one, or while there is none.
        if (state == _renderedState && _renderedState is not null) return;
        _renderedState = state;
        _drummer.Shown = Sleeper.IsIdle(state?.AttackTeam?.Select(static member => member.CharacterId) ?? []);
        for (var i = 0; i < _attackSlots.Length; i++)
        {
            _attackSlots[i].SetCharacterData(state?.AttackTeam?.Find(member => member.SlotId == i)?.GetCharacterData(), EditAttack);
            _attackSlots[i].SetSelectionActive(false);
        }
    }

    private void EditAttack(CharacterSlotItem slot)
    {
        // Render switches the buttons off but not the slots, so a tap on a slot is checked here.
        if (IsReady) ArenaUIUtility.NavigateToAttackSelection();
    }

    /// <summary>Whoever has no place yet gets one by his defence.</summary>
    private static void ShowOpponents()
    {
        if (Arena.State?.Rank == 0) ArenaUIUtility.NavigateToDefenseSelection();
        else NavigationController.Instance.NavigateToView(UIViewName.ArenaOpponentsPage);
    }

    private static void ShowRewards() => NavigationController.Instance.NavigateToView(UIViewName.ArenaRewardPage,
        new ArenaRewardPageData(Arena.State?.Rank ?? 0, Arena.State?.DefensePower ?? 0, GameServerManager.Instance.GetDisplayName()));
}
