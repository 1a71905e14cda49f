/*
 * Loads the player's standing in a tournament and leads from there into a battle. Init empties the
 * page and starts LoadStateAsync, which first insists on a full team, then fetches the state and
 * after it the rests of the characters. The chosen opponent is _opponentIndex within
 * _state.Opponents; ShowOpponent redraws what depends on either and lets WeighOpponent raise the
 * difficulty later. StartBattleAsync orders the match and opens it, or loads the state again after
 * a refusal. After a wait for the server, the token of the showing is checked before the page is
 * touched.
 */
using System.Globalization;
using Cowbell.Game.Core.Battles;
using Cowbell.Game.Economy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Rules.Battle;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>The lobby of a tournament: the player's waggon beside that of an opponent, how hard it will be, and the start.</summary>
public sealed class BlitzBattlePage : UIView<BlitzEventItemData>
{
    private const string Unknown = "—";

    private Label _txtTier = null!, _txtMultiplier = null!, _txtTeamPower = null!, _txtPlayerName = null!, _txtOpponentName = null!, _txtOpponentPower = null!, _txtWinPoints = null!, _txtMilestoneProgress = null!;
    private Slider _milestoneProgress = null!;
    private TierSteps _tierProgress = null!;
    private NotifBadge _milestoneNotification = null!;
    private BlitzRider[] _playerCharacterViews = null!, _opponentCharacterViews = null!;
    private Toggle[] _opponentSelectionButtons = null!;
    private Image[] _difficultyImages = null!;
    private SceneObject _difficultyHandle = null!;
    private Button _btnAttack = null!, _btnFightWithCost = null!, _btnRests = null!, _btnChangeTeam = null!, _btnNewOpponent = null!, _btnRewards = null!, _btnInfo = null!;
    private BankItemView _fightCost = null!;
    private BlitzStateResponse? _state;
    /// <summary>
    /// Counts from 0 in _state.Opponents. A reload keeps it, so it may point behind a shorter list;
    /// Opponent is null then, and the page says that there is none.
    /// </summary>
    private int _opponentIndex;
    /// <summary>
    /// Keeps a player who comes back without a full team from being sent to the choice again. Init
    /// leaves it as it is; only a load with a full team clears it.
    /// </summary>
    private bool _teamSelectionOpened;

    private static List<CharacterPointerId> Team => UserProfile.Instance.GetGroupCharacters(BlitzDefinition.TeamGroup) ?? [];

    /// <summary>
    /// True while an order to start a match has no answer yet; StartBattleAsync then neither checks
    /// the wallet again nor reloads the page.
    /// </summary>
    private static bool IsStartOpen => Orders.Instance.IsUnanswered(RemoteCalls.StartBlitzMatch);

    private BlitzOpponent? Opponent => _state?.Opponents.ElementAtOrDefault(_opponentIndex);

    /// <summary>
    /// The old state goes first, because ShowOpponent reads it: with null it writes dashes and
    /// starts no weighing. The team can be shown at once, since it comes from the profile and not
    /// from the answer.
    /// </summary>
    public override void Init()
    {
        (_state, _opponentIndex) = (null, 0);
        _txtPlayerName.Text = PlayerName.Read(GameServerManager.Instance.User?.DisplayName);
        foreach (var label in (Label[])[_txtTier, _txtMultiplier, _txtMilestoneProgress]) label.Text = Unknown;
        (_milestoneProgress.Value, _tierProgress.Value) = (0, 0);
        _milestoneNotification.Show(0);
        ShowTeam();
        ShowOpponent();
        LoadStateAsync(Showing).Go();
    }

    protected override void Created()
    {
        base.Created();
        _btnChangeTeam.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.BlitzSelectTeamPage);
        _btnInfo.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.BlitzInfoPopUp);
        _btnRewards.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.BlitzModeInfoPage, new BlitzInfoPageData(Data));
        // Goes round: with three opponents, index 2 leads to (2 + 1) % 3 = 0. Switching on the
        // toggle makes the choice, through its Changed handler. _state isn't null here, as
        // ShowOpponent makes this button usable only for more than one opponent.
        _btnNewOpponent.Tapped += () => _opponentSelectionButtons[(_opponentIndex + 1) % _state!.Opponents.Count].IsOn = true;
        for (var i = 0; i < _opponentSelectionButtons.Length; i++)
        {
            // Each handler needs a variable of its own; they would all share i, which equals the
            // array's length once the loop is over.
            var index = i;
            _opponentSelectionButtons[i].Changed += isOn => SelectOpponent(index, isOn);
        }
        _btnAttack.Runs(StartBattleAsync, Actions);
        _btnFightWithCost.Runs(StartBattleAsync, Actions);
    }

    private async Task LoadStateAsync(CancellationToken showing)
    {
        // The page is the current one only then.
        await Frames.Next(showing);
        if (Team.Count != BlitzSelectTeamPage.TeamSize)
        {
            _txtOpponentName.Text = DynamicTexts.GetText("Blitz_Battle_ChooseTeam");
            if (_teamSelectionOpened) return;
            _teamSelectionOpened = true;
            NavigationController.Instance.NavigateToView(UIViewName.BlitzSelectTeamPage, new BlitzSelectTeamPageData { SelectedCharacters = SelectTeamPage.FindTeamOfTales(), ShouldFillAutomatically = true });
            return;
        }
        _teamSelectionOpened = false;
        var response = await BlitzRewardController.Instance.GetStateAsync(Data.Id, showing);
        // HandleEventEnded comes before the test of the result, since it must also see answers
        // that bring none.
        if (showing.IsCancellationRequested || HandleEventEnded(response) || response.Result is not { } state) return;
        _state = state;
        ShowStanding(state);
        ShowOpponent();
        // Asked only once the state is on show. Without a result, ShowTeam gets null and gives
        // everybody 0 as the end of the rest.
        var usage = await NetworkCaller.Invoke(static () => RemoteCalls.GetBlitzCharacterUsage.Ask(new BlitzCharacterUsageRequest()), CallType.NonForceCancel, showing);
        if (!showing.IsCancellationRequested) ShowTeam(usage.Result?.Characters);
    }

    private void ShowStanding(BlitzStateResponse state)
    {
        _txtTier.Text = (state.TierIndex + 1).ToString(CultureInfo.InvariantCulture);
        _txtMultiplier.Text = FormatMultiplier(BlitzDefinition.Instance.GetTierLevel(state.TierIndex, state.LevelIndex)?.ScoreMultiplier ?? 1);
        _tierProgress.Value = state.LevelIndex;
        var definition = BlitzDefinition.Instance.FindEvent(state.EventName);
        _milestoneNotification.Show(BlitzMilestoneUtility.GetClaimableCount(definition, state.Score, state.ClaimedMilestones));
        // Becomes 0 without a definition, without milestones or behind the last one. The score
        // then stands alone and the bar is full, which also avoids a division by zero. With 300 of
        // 1,200 points the bar stands at 0.25.
        var next = definition?.Milestones?.At(BlitzMilestoneUtility.GetNextIndex(definition, state.Score))?.RequiredScore ?? 0;
        _txtMilestoneProgress.Text = next < 1 ? Format(state.Score) : string.Create(CultureInfo.InvariantCulture, $"{state.Score:N0}/{next:N0}");
        _milestoneProgress.Value = next < 1 ? 1 : (float)state.Score / next;
    }

    /// <param name="usage">Who of them rests.</param>
    private void ShowTeam(List<BlitzCharacterUsage>? usage = null)
    {
        var team = BlitzTeamSlots.GetOrderedCharacters(Team);
        for (var i = 0; i < _playerCharacterViews.Length; i++)
        {
            var id = team.At(i)?.CharacterId;
            _playerCharacterViews[i].SetData(UserCharacterCollection.Instance.GetUserCharacterData(id));
            _playerCharacterViews[i].SetCooldown(usage?.Find(use => use.CharacterID == id)?.CooldownEndTime ?? 0);
        }
    }

    private void SelectOpponent(int index, bool isOn)
    {
        if (!isOn) return;
        _opponentIndex = index;
        ShowOpponent();
    }

    private void ShowOpponent()
    {
        var count = _state?.Opponents.Count ?? 0;
        for (var i = 0; i < _opponentSelectionButtons.Length; i++)
        {
            // Set silently, because an ordinary change would come back through SelectOpponent into
            // this method.
            _opponentSelectionButtons[i].SetSilently(i == _opponentIndex);
            _opponentSelectionButtons[i].Usable = i < count;
        }
        _btnNewOpponent.Usable = count > 1;
        _txtTeamPower.Text = _state is null ? Unknown : Format(_state.TeamPower);
        _txtOpponentName.Text = Opponent?.Name ?? (_state is null ? Unknown : DynamicTexts.GetText("Blitz_Battle_NoOpponent"));
        _txtOpponentPower.Text = Opponent is { } opponent ? Format(opponent.TeamPower) : Unknown;
        _txtWinPoints.Text = Opponent is { } worth ? $"+{Format(worth.WinPoints)}" : Unknown;
        for (var i = 0; i < _opponentCharacterViews.Length; i++) _opponentCharacterViews[i].SetData(Opponent?.Characters?.At(i));
        UpdateDifficulty(_state?.TeamPower ?? 0, Opponent?.TeamPower ?? 0);
        if (_state is { } state && Opponent is { } rival) WeighOpponent(state, rival, Showing).Go();
        UpdateAttackButtons(Opponent is not null);
    }

    /// <summary>A team may win more than its power says: where the player would lose, nobody calls it easy.</summary>
    private async Task WeighOpponent(BlitzStateResponse state, BlitzOpponent opponent, CancellationToken showing)
    {
        var battle = BlitzMatch.BuildInput(state, opponent, null, null);
        // The lambda tells Weigh whether this opponent is still the chosen one. A null result
        // leaves the estimate from the powers standing; any other becomes the lower limit of the
        // level.
        if (BattleInput.FindFault(battle) is null && await Prospects.Weigh(battle, () => Opponent == opponent, showing) is { } lost)
            UpdateDifficulty(state.TeamPower, opponent.TeamPower, (float)lost);
    }

    /// <summary>From 60 % of the player's strength, where the needle leans to the easy side, to 140 %.</summary>
    /// <param name="least">So far it stands from the easy end at least.</param>
    private void UpdateDifficulty(int playerPower, int opponentPower, float least = 0)
    {
        // Equal powers give (1 - 0.6) / 0.8 = 0.5, which puts the handle at angle 0. The lower
        // limit mustn't exceed 1, or Math.Clamp throws. Where the player has no power there is
        // nothing to divide by, and the level is 0.
        var level = playerPower < 1 ? 0 : Math.Clamp(((float)opponentPower / playerPower - 0.6f) / (1.4f - 0.6f), least, 1);
        // The added 1 lights the first picture already at level 0, and Math.Min holds level 1 at
        // the last. With five pictures, level 0.5 lights (int)2.5 + 1 = 3. If either power is
        // below 1, none is lit.
        var lit = playerPower < 1 || opponentPower < 1 ? 0 : Math.Min((int)(level * _difficultyImages.Length) + 1, _difficultyImages.Length);
        for (var i = 0; i < _difficultyImages.Length; i++) _difficultyImages[i].Object.Shown = i < lit;
        _difficultyHandle.Angle = 55 - 110 * level;
    }

    /// <summary>Nobody pays for a battle into which a tired team isn't let.</summary>
    protected override void Update()
    {
        var rest = _playerCharacterViews.Max(static rider => rider.Rest);
        if (rest > 0) _btnRests.Text = TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(rest));
        // The comparison with 0 binds first, so the buttons are set anew only when resting begins
        // or ends, not on each call.
        if (rest > 0 != _btnRests.Object.Shown) UpdateAttackButtons(Opponent is not null);
    }

    private void UpdateAttackButtons(bool canAttack)
    {
        // Exactly one of the three buttons is shown: rest goes before price, and price decides
        // between the other two. A cost of 0 counts as free.
        var (isPaid, rests) = (_state?.Cost is { Value: > 0 }, Array.Exists(_playerCharacterViews, static rider => rider.Rest > 0));
        (_btnRests.Object.Shown, _btnAttack.Object.Shown, _btnFightWithCost.Object.Shown) = (rests, !rests && !isPaid, !rests && isPaid);
        _btnAttack.Usable = _btnFightWithCost.Usable = canAttack;
        if (isPaid) _fightCost.SetItem(_state!.Cost);
    }

    private async Task StartBattleAsync()
    {
        // Both are held in locals, so the battle opened after the wait is built from the state and
        // opponent that were ordered, even if the player chooses another meanwhile.
        if (_state is not { } state || Opponent is not { } opponent || !BattleStart.IsPossible(BlitzMatch.BuildInput(state, opponent, null, null))) return;
        if (state.Cost is { Value: > 0 } cost && !IsStartOpen && !UserWallet.Instance.HasEnoughCurrency(cost))
        {
            TellShortage(cost.Id);
            return;
        }
        var showing = Showing;
        var response = await Orders.Send(RemoteCalls.StartBlitzMatch, new BlitzMatchStartRequest(state.EventID, opponent.ID), OrderTerms.Battle with { Price = state.Cost is { } price ? [price] : [], Explains = IsPowerCoreShortage });
        if (response is null || showing.IsCancellationRequested || HandleEventEnded(response)) return;
        if (response.Result is { } started)
        {
            await BattleStart.Open(BlitzMatch.BuildInput(state, opponent, started.MatchID, started.LocationId));
            return;
        }
        if (IsPowerCoreShortage(response)) TellShortage(BankItemId.PowerCore);
        // Whatever was wrong, the page shows what is true now. But a battle whose start got no answer may be waiting: the same tap leads into it.
        if (!IsStartOpen) await LoadStateAsync(showing);
    }

    private static void TellShortage(string currency)
    {
        if (currency == BankItemId.PowerCore) NavigationController.Instance.NavigateToView(UIViewName.GotoShopPopUp);
        else OverlayScreen.Instance.ShowError(DynamicTexts.GetText("BlitzInsufficientEnergyError"));
    }

    /// <summary>
    /// Both parts must match: the key tells that something is short, ServerErrorMessage which
    /// currency it is.
    /// </summary>
    private static bool IsPowerCoreShortage(ApiResponse response) => response is { RichMessage.Key: ErrorKeys.BlitzInsufficientEnergy, ServerErrorMessage: BankItemId.PowerCore };

    /// <summary>There is nothing left to do here then.</summary>
    private bool HandleEventEnded(ApiResponse response)
    {
        // True tells LoadStateAsync and StartBattleAsync to stop, because the page is already
        // being left; any other error stays with them.
        if (response.RichMessage?.Key != ErrorKeys.BlitzEventEnded) return false;
        UpdateAttackButtons(false);
        NavigationController.Instance.NavigateBackFrom(this).Go();
        return true;
    }

    internal static string FormatMultiplier(double multiplier) => DynamicTexts.GetText("Blitz_Result_Multiplier").WithParam(multiplier.ToString("0.##", CultureInfo.InvariantCulture))!;

    private static string Format(long number) => number.ToString("N0", CultureInfo.InvariantCulture);
}
