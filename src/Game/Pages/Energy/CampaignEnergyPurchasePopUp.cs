using System.Globalization;
using Cowbell.Game.Economy.Energy;

namespace Cowbell.Game.Pages.Energy;

/// <summary>Sells a portion of energy, or says when there is more to buy.</summary>
public sealed class CampaignEnergyPurchasePopUp : UIView
{
    private const double TimerInterval = 0.5;

    private SceneObject _remainingPurchasesRoot = null!, _limitReachedRoot = null!, _priceLayout = null!;
    private Label _remainingPurchasesText = null!, _descriptionText = null!, _currencyNoticeText = null!, _priceText = null!, _resetTimerText = null!;
    private Image _priceIcon = null!;
    private Button _btnPurchase = null!, _btnClose = null!;

    private static CampaignEnergyController Energy => CampaignEnergyController.Instance;

    public override void Init()
    {
        Render();
        Energy.RefreshAsync(login: false).Go();
        RunTimers(Showing).Go();
    }

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnPurchase.Runs(Purchase, Actions);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<CampaignEnergyUpdated>(_ => Render());
    }

    private void Render()
    {
        if (Energy.Status is not { Enabled: true } status) return;
        _remainingPurchasesText.Text = CampaignEnergyRules.GetRemainingPurchases(status).ToString(CultureInfo.InvariantCulture);
        var quote = status.Purchase;
        var isPurchasable = CampaignEnergyRules.GetPurchaseState(quote) == CampaignEnergyPurchaseState.Purchasable;
        _remainingPurchasesRoot.Shown = _btnPurchase.Usable = _priceLayout.Shown = isPurchasable;
        _limitReachedRoot.Shown = !isPurchasable;
        _currencyNoticeText.Object.Shown = IsUnusual(quote);
        if (quote?.Currency is { } currency)
        {
            _priceText.Text = quote.Price.ToString(CultureInfo.InvariantCulture);
            _priceIcon.Art = CurrencyCollection.GetCurrencyArt(currency);
            _currencyNoticeText.Text = DynamicTexts.GetText("CampaignEnergyPurchase_CurrencyNotice").WithParam(DynamicTexts.GetText<BankItem>(currency, "$_Title"));
        }
        RenderTimers();
    }

    /// <summary>Whether he pays with something else than usually, and can.</summary>
    private static bool IsUnusual(CampaignEnergyQuote? quote) =>
        quote?.Currency is { } currency && CampaignEnergyDefinition.Instance.PurchaseCurrencies is [var usual, ..] && currency != usual && CampaignEnergyRules.HasEnoughCurrency(quote, UserWallet.Instance[currency]);

    private async Task RunTimers(CancellationToken token)
    {
        while (true)
        {
            RenderTimers();
            await Clock.Real.Delay(TimerInterval, token);
        }
    }

    private void RenderTimers()
    {
        if (Energy.Status is not { Enabled: true } status) return;
        _resetTimerText.Text = CampaignEnergyFormat.Timer(Energy.NextDaySeconds);
        _descriptionText.Object.Shown = status.Purchase is not null || !Energy.IsFull;
        _descriptionText.Text = status.Purchase is null ? DynamicTexts.GetText("CampaignEnergyPurchase_None_Desc").WithParam(CampaignEnergyFormat.Duration(Energy.NextEnergySeconds))
            : Energy.IsFull
            ? DynamicTexts.GetText("CampaignEnergyPurchase_Full_Desc").WithParams($"{status.PurchaseAmount}")
            : DynamicTexts.GetText("CampaignEnergyPurchase_Desc").WithParams(CampaignEnergyFormat.Duration(Energy.NextEnergySeconds), $"{status.PurchaseAmount}");
    }

    private async Task Purchase()
    {
        if (Energy.Status?.Purchase is { } price && !CampaignEnergyRules.HasEnoughCurrency(price, UserWallet.Instance[price.Currency!]))
        {
            await CampaignEnergyNavigation.OpenResourceShortageAsync(ViewName, price);
            return;
        }
        var response = await Energy.PurchaseAsync();
        if (CampaignEnergyErrorKey.Get(response) == CampaignEnergyErrorKey.InsufficientCurrency) await CampaignEnergyNavigation.OpenResourceShortageAsync(ViewName, Energy.Status?.Purchase);
        else if (response.IsSuccessful) await NavigationController.Instance.NavigateBackFrom(this);
    }
}
