/*
 * Lets the player pick a target gear level on a slider and pay for all the steps up to it with one
 * order. Init takes over the animal and its state and calls Refresh, which searches for the
 * highest possible target and redraws everything; the slider, the arrows and the storage messages
 * lead back to Refresh too. GearUpgradePlan.TryCreate decides what is possible, both for the
 * display and again in Confirm. After a successful order the popup closes and UpgradePopUp shows
 * the state before and after.
 */
using System.Globalization;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Animals;

/// <summary>Fills all open slots and goes on, as many gear tiers as the player's things are enough for.</summary>
public sealed class BulkGearUpgradePopUp : UIView<BulkGearUpgradePopUpData>
{
    private SceneObject _panel = null!, _targetPanel = null!;
    private Slider _targetSlider = null!;
    private Label _txtLevel = null!, _txtLevelMin = null!, _txtLevelMax = null!, _txtPowerBefore = null!, _txtPowerAfter = null!;
    private BankItemView _txtCost = null!;
    private CharacterSummaryView _characterView = null!;
    private Grid _materialContent = null!;
    private Scroll _materialScrollRect = null!;
    private Button _btnClose = null!, _btnConfirm = null!, _btnPreviousTarget = null!, _btnNextTarget = null!;
    private CharacterData _character = null!;
    private CharacterDynamicData _state = null!;
    /// <summary>
    /// The highest target found by the last Refresh; never below GearLevel + 1, even if no plan
    /// exists for that one.
    /// </summary>
    private int _maxTarget;

    public bool IsOpen => _panel.Active;

    /// <summary>
    /// Counted from 0 like GearLevel; the labels add one, so 4 is shown as 5.
    /// </summary>
    private int Target => (int)_targetSlider.Value;

    public override void Init()
    {
        var data = Data;
        (_character, _state) = (data.Character, data.State);
        (_targetSlider.Least, _targetSlider.Most) = (_state.GearLevel, Math.Max(_state.GearLevel, _character.GearUpgrades?.Count ?? 0));
        // The range has to be set first, as Refresh reads the target back from the slider. Refresh
        // then narrows this provisional range to what is possible.
        _targetSlider.SetSilently(_state.GearLevel + 1);
        Refresh();
    }

    public override void RequestNavigateBack() => Close();

    protected override void Created()
    {
        _btnClose.Tapped += Close;
        _btnConfirm.Runs(Confirm, Actions);
        _btnPreviousTarget.Tapped += SelectPreviousTarget;
        _btnNextTarget.Tapped += SelectNextTarget;
        _targetSlider.Changed += OnTargetChanged;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Stage.Messages.Listen<StorageObjectUpdated>(this, UserWallet.Instance.ObjectName, _ => FollowRecords());
        // Wallet and collection both feed the plan, so a change in either can move the highest
        // target.
        Stage.Messages.Listen<StorageObjectUpdated>(this, UserCharacterCollection.Instance.ObjectName, _ => FollowRecords());
    }

    private void FollowRecords()
    {
        if (UserCharacterCollection.Instance.GetUserCharacterData(_character.Id) is not { } state)
        {
            Close();
            return;
        }
        _state = state;
        Refresh();
    }

    private void Refresh()
    {
        // The first step is taken unchecked and the search stops at the first target without a
        // plan. At gear level 3 it starts with 4; if 5 and 6 can be planned but 7 can't, the
        // result is 6.
        _maxTarget = _state.GearLevel + 1;
        while (GearUpgradePlan.TryCreate(_character, _state, _maxTarget + 1, out _)) _maxTarget++;
        (_targetSlider.Least, _targetSlider.Most) = (_state.GearLevel, _maxTarget);
        // The lower bound can't exceed the upper one, which Math.Clamp would answer with an
        // exception.
        _targetSlider.SetSilently(Math.Clamp(Target, _state.GearLevel + 1, _maxTarget));
        if (!GearUpgradePlan.TryCreate(_character, _state, Target, out var plan))
        {
            // What it was opened for isn't possible any more.
            Close();
            return;
        }

        _characterView.SetData(_character, _state);
        // Sorting by id keeps the pieces in a steady order while the target changes.
        _materialContent.Fill<GameItemView, BankItem>(
            plan.Consumed.Where(static piece => piece.Value > 0).OrderBy(static piece => piece.Key, StringComparer.Ordinal).Select(static piece => new BankItem(piece.Key, piece.Value)),
            static (item, piece) => item.SetItemData(piece));
        _materialScrollRect.Position = 0;
        (_txtLevel.Text, _txtLevelMin.Text, _txtLevelMax.Text) = (Number(plan.TargetLevel + 1), Number(_state.GearLevel + 1), Number(_maxTarget + 1));
        _txtPowerBefore.Text = Power(_state);
        // The preview is a separate state that differs in its gear level, so _state keeps the real
        // one.
        _txtPowerAfter.Text = Power(new CharacterDynamicData(_character, _state.UserInteracted)
        {
            XP = _state.XP, RankLevel = _state.RankLevel, Boost = _state.Boost, SpeedBoost = _state.SpeedBoost, Cards = _state.Cards, GearLevel = plan.TargetLevel,
        });
        _txtCost.ShowCoins(plan.CoinCost);
        // With a single step there is nothing to choose.
        _targetPanel.Shown = _btnPreviousTarget.Object.Shown = _btnNextTarget.Object.Shown = _maxTarget > _state.GearLevel + 1;
        _btnPreviousTarget.Usable = Target > _state.GearLevel + 1;
        _btnNextTarget.Usable = Target < _maxTarget;
    }

    private void OnTargetChanged(float target) => Refresh();

    /// <summary>
    /// Setting Value rather than SetSilently raises Changed, and that brings the Refresh.
    /// </summary>
    private void SelectPreviousTarget() => _targetSlider.Value = Math.Max(Target - 1, _state.GearLevel + 1);

    private void SelectNextTarget() => _targetSlider.Value = Math.Min(Target + 1, _maxTarget);

    private void Close() => Actions.Run(() => NavigationController.Instance.NavigateBackFrom(this)).Go();

    private async Task Confirm()
    {
        // Planned afresh from the current state; if that fails, nothing is sent.
        if (!GearUpgradePlan.TryCreate(_character, _state, Target, out var plan)) return;
        // Kept in locals because FollowRecords can replace _state while the order is under way,
        // and the celebration needs the old one.
        var (data, before) = (_character, _state);
        if (await Orders.Send(RemoteCalls.BulkUpgradeGearLevel, new BulkUpgradeGearRequest(data.Id, Target), plan.Price) is not { Result.Character: { } after } || !this.Alive()) return;
        CraftPage.EquipSFX.Play();
        // The new tier is celebrated like one that was reached piece by piece.
        if (await NavigationController.Instance.NavigateBackFrom(this)) NavigationController.Instance.NavigateToView(UIViewName.UpgradePopUp, new UpgradePopUpData(data, before, after) { IsGearUpgrade = true });
    }

    private string Power(CharacterDynamicData state) => CharacterUtility.CalculatePower(_character, state).ToString("N0", CultureInfo.InvariantCulture);

    private static string Number(int value) => value.ToString(CultureInfo.InvariantCulture);
}
