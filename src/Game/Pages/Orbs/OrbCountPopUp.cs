/*
 * Lets the player pick a number of orbs with a slider and hands it to the view's callback. The
 * slider holds step positions, not counts: SelectedCount turns a position into a number, and
 * Render draws everything from that. Buttons and dragging both change the slider, whose Changed
 * event leads to Render. Confirming closes with the number, going back closes with null.
 */
using System.Globalization;

namespace Cowbell.Game.Pages.Orbs;

/// <param name="Price">Of one.</param>
public sealed record OrbCountPopUpData(OrbData Orb, int Minimum, int Maximum, BankItem Price);

/// <summary>Asks how many orbs shall be opened at once. Its result is the number, or nothing.</summary>
public sealed class OrbCountPopUp : UIView<OrbCountPopUpData>
{
    /// <summary>
    /// Images shown at the slider's start; the rest join with its share. With 8 images and a share
    /// of 0.5 the limit is 3 + 2.5, so six are shown.
    /// </summary>
    private const int SmallestHeap = 3;

    private Image[] _heap = null!;
    private Image _imgOrb = null!;
    private Label _txtTitle = null!, _txtCount = null!, _txtMinimum = null!, _txtMaximum = null!;
    private Slider _slider = null!;
    private OrbCostView _cost = null!;
    private Button _btnPrevious = null!, _btnNext = null!, _btnConfirm = null!, _btnClose = null!;

    /// <summary>From one number that can be chosen to the next.</summary>
    public int Step { get; set; } = 10;

    /// <summary>All steps from the smallest, and the largest whatever it is.</summary>
    private int SelectedCount => Math.Min(Data.Minimum + (int)_slider.Value * Step, Data.Maximum);

    /// <summary>
    /// The number of positions is rounded up so that the maximum can be reached. From 10 to 35 in
    /// steps of 10 the slider runs from 0 to 3 and gives 10, 20, 30 and 35. Step must not be 0,
    /// since it divides.
    /// </summary>
    public override void Init()
    {
        _imgOrb.Art = AssetCollection.GetOrbArt(Data.Orb.Id);
        foreach (var orb in _heap) orb.Art = _imgOrb.Art;
        _txtTitle.Text = Data.Orb.Title;
        (_txtMinimum.Text, _txtMaximum.Text) = (Number(Data.Minimum), Number(Data.Maximum));
        (_slider.Least, _slider.Most, _slider.Step) = (0, (Data.Maximum - Data.Minimum + Step - 1) / Step, 1);
        _slider.SetSilently(0);
        // The slider was set silently, so the first draw is made by hand.
        Render();
    }

    public override void RequestNavigateBack() => Actions.Run(() => Close(null)).Go();

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnConfirm.Runs(() => Close(SelectedCount), Actions);
        _btnPrevious.Tapped += () => _slider.Value--;
        _btnNext.Tapped += () => _slider.Value++;
        _slider.Changed += _ => Render();
    }

    private void Render()
    {
        var count = SelectedCount;
        _txtCount.Text = Number(count);
        _btnConfirm.Text = DynamicTexts.GetText("OrbChamber_OpenAmount").WithParams(Number(count));
        _cost.SetCost(Data.Price.Id, Data.Price.Value * count, UserWallet.Instance[Data.Price.Id]);
        (_btnPrevious.Usable, _btnNext.Usable) = (_slider.Value > _slider.Least, _slider.Value < _slider.Most);
        // The more there are, the higher they lie.
        for (var i = 0; i < _heap.Length; i++) _heap[i].Object.Shown = i < SmallestHeap + _slider.Share * (_heap.Length - SmallestHeap);
    }

    private async Task Close(object? result)
    {
        // Taken before the await, so the answer doesn't depend on what the view holds once it has
        // been left. If leaving fails, nobody is told.
        var told = Callback;
        if (await NavigationController.Instance.NavigateBackFrom(this)) told?.Invoke(result);
    }

    private static string Number(int number) => number.ToString("N0", CultureInfo.InvariantCulture);
}
