/*
 * Fills the energy offer with the campaign energy's own quote, texts and purchase call. The base
 * class drives it: it calls Render on opening and on each update, RenderTimers on each tick, and
 * Buy once the price has been checked. Both drawing methods leave the texts here alone while the
 * status is missing or disabled.
 */
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;

namespace Cowbell.Game.Pages.Energy;

/// <summary>Sells a portion of energy, or says when there is more to buy.</summary>
public sealed class CampaignEnergyPurchasePopUp : EnergyOfferPopUp
{
    private SceneObject _remainingPurchasesRoot = null!;
    private Label _descriptionText = null!, _currencyNoticeText = null!;

    protected override CampaignEnergyQuote? Price => Energy.Status?.Purchase;

    protected override void Render()
    {
        if (Energy.Status is not { Enabled: true } status) return;
        var isPurchasable = CampaignEnergyRules.GetPurchaseState(Price) == CampaignEnergyPurchaseState.Purchasable;
        ShowOffer(CampaignEnergyRules.GetRemainingPurchases(status), !isPurchasable);
        _remainingPurchasesRoot.Shown = isPurchasable;
        // The notice shows only if the quote's currency differs from the first in
        // PurchaseCurrencies and the wallet covers the price.
        _currencyNoticeText.Object.Shown = IsUnusual(Price);
        if (Price?.Currency is { } currency) _currencyNoticeText.Text = DynamicTexts.GetText("CampaignEnergyPurchase_CurrencyNotice").WithParam(NameOf(currency));
        // The description depends on the status too, so it is drawn now instead of at the next
        // tick.
        RenderTimers();
    }

    protected override void RenderTimers()
    {
        base.RenderTimers();
        if (Energy.Status is not { Enabled: true } status) return;
        if (Energy.IsFull)
        {
            _descriptionText.Text = DynamicTexts.GetText("CampaignEnergyPurchase_Full_Desc").WithParam(status.Cap);
            // Appending is harmless on repeated ticks, because the line above has just set the
            // text afresh.
            if (status.Purchase is not null) _descriptionText.Text += $" {DynamicTexts.GetText("CampaignEnergyPurchase_More_Desc").WithParam(status.PurchaseAmount)}";
        }
        else _descriptionText.Text = status.Purchase is null
            ? DynamicTexts.GetText("CampaignEnergyPurchase_None_Desc").WithParam(CampaignEnergyFormat.Duration(Energy.NextEnergySeconds))
            : DynamicTexts.GetText("CampaignEnergyPurchase_Desc").WithParams(CampaignEnergyFormat.Duration(Energy.NextEnergySeconds), $"{status.PurchaseAmount}");
    }

    /// <summary>
    /// The base class judges the answer: success closes the page, and a lack of currency leads to
    /// the shortage page.
    /// </summary>
    protected override async Task<ApiResponse> Buy() => await Energy.PurchaseAsync();

    /// <summary>Whether he pays with something else than usually, and can.</summary>
    private static bool IsUnusual(CampaignEnergyQuote? quote) =>
        quote?.Currency is { } currency && CampaignEnergyDefinition.Instance.PurchaseCurrencies is [var usual, ..] && currency != usual && CampaignEnergyRules.HasEnoughCurrency(quote, UserWallet.Instance[currency]);
}
