/*
 * Shows the player's standing in the arena, his tickets and his two teams, and leads to the other
 * arena pages. What is drawn comes mainly from the State of ArenaService: LoadAsync has it
 * refreshed, and Render draws it when a load starts or ends and whenever the service reports a
 * change. Update renews the timers when the server's second changes, and starts a load once the
 * state is old. While _loading is set, Update starts no further load and the buttons that depend
 * on the state are locked.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Arena;

/// <summary>The older way into the arena, with both teams at the wall that they defend and attack. `game_configs.json` can show it instead of <see cref="ArenaMainPage"/>.</summary>
public sealed class ArenaHomePage : UIView
{
    private Label _stats = null!, _entry = null!, _payout = null!, _status = null!;
    private Button _defense = null!, _attack = null!, _opponents = null!, _ranking = null!, _rewards = null!, _refresh = null!, _info = null!;
    private Row _defenseViews = null!, _attackViews = null!;
    private bool _loading;
    private long _lastSecond;

    private static ArenaService Arena => ArenaService.Instance;

    public override void Init() => LoadAsync(Showing).Go();

    protected override void Created()
    {
        base.Created();
        _defense.Tapped += ArenaUIUtility.NavigateToDefenseSelection;
        _attack.Tapped += static () => ArenaUIUtility.NavigateToAttackSelection();
        _opponents.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ArenaOpponentsPage);
        _ranking.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ArenaRankingPage);
        _rewards.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ArenaRewardPage,
            new ArenaRewardPageData(Arena.State?.Rank ?? 0, Arena.State?.DefensePower ?? 0, GameServerManager.Instance.GetDisplayName()));
        _refresh.Tapped += () => LoadAsync(Showing).Go();
        _info.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.ArenaInfoPopUp);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Arena.StateChanged += Render;
        Arena.RewardsChanged += Render;
    }

    protected override void Disabled()
    {
        base.Disabled();
        // Asks without insisting on an instance: when the service is gone already, so are the
        // events to leave.
        if (ArenaService.TryGetInstance is not { } arena) return;
        arena.StateChanged -= Render;
        arena.RewardsChanged -= Render;
    }

    // A ticket that has come back, or a new day, is fetched by itself.
    protected override void Update()
    {
        // Several updates can fall into one second of server time; only the first of them gets
        // past this line.
        if (_lastSecond == Arena.ServerTime) return;
        _lastSecond = Arena.ServerTime;
        RenderTimers();
        if (!_loading && Arena.IsStateOld) LoadAsync(Showing).Go();
    }

    private async Task LoadAsync(CancellationToken showing)
    {
        _loading = true;
        // Drawn before the wait, so that the loading text appears and the buttons lock at once.
        Render();
        await Arena.RefreshMenuStateAsync(showing);
        // A load that was called off leaves _loading alone: by now it may belong to a newer load,
        // which would seem finished too early.
        if (showing.IsCancellationRequested) return;
        _loading = false;
        Render();
    }

    private void Render()
    {
        var state = Arena.State;
        // False while loading, without a state, and while the arena is still being set up. Where
        // it is true the state can't be null, which the check of the rank below relies on.
        var isUsable = !_loading && state is { Initializing: false };
        _defense.Usable = _attack.Usable = _ranking.Usable = isUsable;
        (_opponents.Usable, _refresh.Usable) = (isUsable && state!.Rank > 0, !_loading);
        _stats.Text = DynamicTexts.GetText("Arena_PlayerStats").WithParams(ArenaUIUtility.Rank(state?.Rank), ArenaUIUtility.Number(state?.AttackPower ?? 0), ArenaUIUtility.Number(state?.DefensePower ?? 0));
        // The order counts: loading hides all other messages, and the missing state is dealt with
        // before its members are read. A player with rank 12 gets an empty text, which hides the
        // label.
        _status.Text = _loading ? DynamicTexts.GetText("Arena_Loading")
            : state is null ? DynamicTexts.GetText("Arena_Unavailable")
            : state.Initializing ? DynamicTexts.GetText("Arena_Initializing")
            : state.Rank == 0 ? DynamicTexts.GetText("Arena_SetDefense") : "";
        _status.Object.Shown = _status.Text.Length > 0;
        ArenaUIUtility.ShowTeam(_defenseViews, Own(state?.DefenseTeam), "teal");
        ArenaUIUtility.ShowTeam(_attackViews, Own(state?.AttackTeam), "teal");
        RenderTimers();
    }

    private void RenderTimers()
    {
        var state = Arena.State;
        _entry.Text = DynamicTexts.GetText("Arena_Entry").WithParams($"{state?.Charges ?? 0}", ArenaUIUtility.Number(UserWallet.Instance[BankItemId.PowerCore]), ArenaUIUtility.Remaining(state?.RechargeAt));
        _payout.Text = DynamicTexts.GetText("Arena_PayoutTimer").WithParams(ArenaUIUtility.Remaining(state?.NextPayout), ArenaUIUtility.Remaining(state?.ResetTime));
    }

    /// <summary>
    /// Puts the team in the order of its slots. Members without a record in the collection drop
    /// out, so the row can be shorter than the team; a missing team gives an empty row.
    /// </summary>
    private static IEnumerable<CharacterDynamicData> Own(List<CharacterPointerId>? team) =>
        (team ?? []).OrderBy(static member => member.SlotId).Select(static member => UserCharacterCollection.Instance.GetUserCharacterData(member.CharacterId)).OfType<CharacterDynamicData>();
}
