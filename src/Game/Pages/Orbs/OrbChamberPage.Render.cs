/*
 * Watches and draws the orb page. Update compares Now, a snapshot of the values that change by
 * themselves, with the one stored at the last draw and calls Render when they differ; the page's
 * other parts also call Render when an action begins or ends, a notification arrives or a result
 * is shown. SetOrb swaps the data and the HUD but draws no buttons, so a Render has to follow it.
 */
using System.Globalization;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs;

// What the page shows: all of it follows from the orb, the player's purse and the clock.
public sealed partial class OrbChamberPage
{
    private const double CheckInterval = 0.25;
    /// <summary>
    /// Inclusive limit shared by the bulk button's text and its price. With 4 affordable orbs at 50
    /// each, the button names 4 and the price reads 200; with 11 it offers a choice and shows no
    /// total.
    /// </summary>
    private const int MostWithoutChoice = 10;

    private SceneObject _controls = null!, _sideControls = null!, _openingPanel = null!, _orbPanel = null!, _txtFragmentsPanel = null!;
    private Button _btnOpen = null!, _btnBulk = null!, _btnStore = null!;
    private BankItemView _bulkPrice = null!;
    private Label _txtName = null!, _txtDescription = null!, _txtFragments = null!, _txtCost = null!, _txtAvailable = null!;
    private Image _fragmentIcon = null!;
    private NotifBadge _countBadge = null!;
    private OrbCostView _openCost = null!;
    private (int, long, bool) _rendered;
    private double _nextCheckTime;

    /// <summary>What changes by itself: the free orb's charges, the time to the next, and whether an event's orb can still be had.</summary>
    private (int Charges, long Seconds, bool IsAvailable) Now => IsTimed
        ? (Orbs.TimedCharges, Orbs.TimedCharges > 0 ? 0 : Orbs.TimedSecondsUntilNext, true)
        : (0, 0, _orb is { IsAvailableInSupply: true });

    /// <summary>
    /// Timed orbs count charges and gifts count the orbs held; other orbs bring their own figure,
    /// and no orb gives 0.
    /// </summary>
    private int AffordableCount => IsTimed ? Orbs.TimedCharges : _orb is { IsGift: true } gift ? gift.OrbCount : _orb?.AffordableCount ?? 0;

    /// <summary>
    /// Needs an orb: without one IsTimed is false and the second branch dereferences null.
    /// </summary>
    private string PaymentMethod => IsTimed ? OrbPayment.Timer : _orb!.PaymentMethod;

    protected override void Update()
    {
        if (Clock.Frame.Time < _nextCheckTime) return;
        _nextCheckTime = Clock.Frame.Time + CheckInterval;
        // Tuples compare by value, so a running countdown causes a draw when its whole seconds
        // change, not at each check.
        if (Now != _rendered) Render();
    }

    private void SetOrb(string? id)
    {
        _orb = OrbDefinition.Instance.GetOrbData(id);
        _machine.SetOrb(_orb);
        // Without data the machine is still told, while the HUD keeps its earlier title and
        // balances.
        if (_orb is null) return;
        // Both things that can pay for it.
        HudData!.BankItemIds = [.. new[] { _orb.HasValidCost ? _orb.BankItemId : null, _orb.CurrencyCost?.Id }.OfType<string>()];
        HudController.Instance.SetHudTitle(this, _orb.Title);
    }

    private void Render()
    {
        if (!this.Alive()) return;
        // Stored before anything is drawn, so that Update sees this state as done; the countdown
        // text below reads its seconds from the same snapshot.
        _rendered = Now;
        // What is being done is seen; buttons that go grey under the finger would say that something is wrong.
        var isWorking = _turn.IsRunning || Orbs.IsBusy;
        var isUnsettled = !isWorking && Orbs.HasUnresolvedRequest;
        var isSeen = IsResultShown;
        (_openingPanel.Shown, _orbPanel.Shown, _resultPanel.Shown) = (!isSeen, !isSeen, isSeen);
        // A single orb's prizes lie on the machine's pads, so it may rest only while the list is
        // shown instead.
        _machine.Rests = isSeen && _summaryPanel.Shown;
        _btnContinue.Object.Shown = !isWorking;
        // A pending result hides the retry button, because there is something to take first.
        _btnRetry.Object.Shown = !isWorking && Orbs.PendingResult is null && (isUnsettled || Orbs.LastError is not null);
        if (_orb is null) return;

        // The condition before the question mark is "timed or gift": those need at least one in
        // hand. Other orbs only have to be in supply, so the button stays usable even when the
        // player can't pay.
        var isOpen = _orb is { Enabled: true, IsLocked: false } && (IsTimed || _orb.IsGift ? AffordableCount > 0 : _orb.IsAvailableInSupply);
        // Zero charges mean waiting only once the timed status is known.
        var isWaiting = IsTimed && Orbs is { HasTimedStatus: true, TimedCharges: 0 };
        _btnOpen.Usable = isOpen && !isUnsettled;
        _btnStore.Object.Shown = isWaiting && Navigation.CanOpen(UIViewName.SupplyPage);
        // The two buttons replace each other; where the supply page can't be opened, the open
        // button stays visible but unusable.
        _btnOpen.Object.Shown = !_btnStore.Object.Shown;

        // Only fragments open several at once: nobody spends all his gems by a slip of the finger.
        _btnBulk.Usable = _btnOpen.Usable;
        _btnBulk.Object.Shown = !IsTimed && isOpen && _orb.PaymentMethod != OrbPayment.Currency && _orb.AffordableCount > 1;
        // Where he chooses how many, their price stands there.
        _bulkPrice.SetItem(_orb.Cost is { } each && _orb.AffordableCount <= MostWithoutChoice ? new BankItem(each.Id, each.Value * _orb.AffordableCount) : null);
        _btnBulk.Text = _orb.AffordableCount <= MostWithoutChoice ? DynamicTexts.GetText("OrbChamber_OpenAmount").WithParams(Number(_orb.AffordableCount)) : DynamicTexts.GetText("OrbChamber_OpenMany");

        (_txtName.Text, _txtDescription.Text) = (_orb.Title, _orb.Description);
        _countBadge.Show(isWaiting || _orb.IsLocked ? Badge.None : IsTimed ? Orbs.TimedCharges : _orb.OrbCount);
        _txtFragmentsPanel.Shown = _orb.HasValidCost;
        if (_orb.Cost is { } cost)
        {
            _fragmentIcon.Art = CurrencyCollection.GetCurrencyArt(cost.Id);
            _txtFragments.Text = DynamicTexts.GetText("OrbChamber_Fragments").WithParams(Number(_orb.OrbShardCount), Number(cost.Value));
        }
        // Decides where the price stands: a currency price goes to the cost view, any other to the
        // plain text, never to both. SetCost relies on CurrencyCost being present for this payment
        // method.
        var isBought = !IsTimed && !_orb.IsLocked && _orb.PaymentMethod == OrbPayment.Currency;
        _openCost.Object.Shown = isBought;
        if (isBought) _openCost.SetCost(_orb.CurrencyCost!.Id, _orb.CurrencyCost.Value);
        _txtCost.Text = !IsTimed && _orb.SelectedCost is { } price ? DynamicTexts.GetText("OrbChamber_Cost").WithParams(Number(price.Value), NameOf(price.Id)) : "";
        _txtCost.Object.Shown = !_orb.IsLocked && !IsTimed && !isBought;
        _txtAvailable.Object.Shown = _orb.IsLocked || isWaiting;
        _txtAvailable.Text = _orb.IsLocked
            ? DynamicTexts.GetText("OrbChamber_Locked").WithParams(Number(_orb.UnlockLevel))
            : DynamicTexts.GetText("OrbChamber_TimedNext").WithParams(TimeHelper.GetRemainingTimeString(TimeSpan.FromSeconds(_rendered.Item2)));
    }

    private static string Number(long number) => number.ToString("N0", CultureInfo.InvariantCulture);

    private static string NameOf(string item) => DynamicTexts.GetText<BankItem>(item, "$_Title");
}
