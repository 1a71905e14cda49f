/*
 * Carries what the energy offers share: the price, the remaining purchases, a timer loop and the
 * buying itself. Init draws once, asks for fresh data and starts the loop; CampaignEnergyUpdated
 * draws again. Subclasses supply Price, Render and Buy, and call ShowOffer from Render to set the
 * common parts. A tap on the buy button runs Confirm, which checks the wallet, calls Buy and
 * decides whether to close.
 */
using System.Globalization;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Energy;

/// <summary>Sells what the player has used up, a few times a day, and counts the time until there is more.</summary>
public abstract class EnergyOfferPopUp : UIView
{
    private const double TimerInterval = 0.5;

    private SceneObject _limitReachedRoot = null!;
    private Label _remainingText = null!, _resetTimerText = null!;
    private BankItemView _price = null!;
    private Button _btnBuy = null!, _btnClose = null!;

    protected static CampaignEnergyController Energy => CampaignEnergyController.Instance;

    /// <summary>Null while nothing is sold.</summary>
    protected abstract CampaignEnergyQuote? Price { get; }

    /// <summary>The tale whose levels it is about.</summary>
    protected virtual string? CampaignId => null;

    public override void Init()
    {
        Render();
        Energy.RefreshAsync(login: false, CampaignId).Go();
        RunTimers(Showing).Go();
    }

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnBuy.Runs(Confirm, Actions);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<CampaignEnergyUpdated>(_ => Render());
    }

    protected abstract void Render();

    protected virtual void RenderTimers() => _resetTimerText.Text = CampaignEnergyFormat.Timer(Energy.NextDaySeconds);

    protected abstract Task<ApiResponse> Buy();

    /// <param name="remaining">How often he can still buy today.</param>
    protected void ShowOffer(int remaining, bool isSoldOut)
    {
        _remainingText.Text = remaining.ToString(CultureInfo.InvariantCulture);
        _limitReachedRoot.Shown = isSoldOut;
        _btnBuy.Usable = !isSoldOut;
        // A price appears only while something is on sale and the quote names a currency;
        // otherwise null is passed.
        _price.SetItem(!isSoldOut && Price is { Currency: { } currency, Price: var amount } ? new BankItem(currency, amount) : null);
    }

    protected static string NameOf(string currency) => DynamicTexts.GetText<BankItem>(currency, "$_Title");

    private async Task RunTimers(CancellationToken token)
    {
        // The loop has no exit of its own: it ends when the token is cancelled and the delay
        // throws. Until then it draws every half second.
        while (true)
        {
            RenderTimers();
            await Clock.Real.Delay(TimerInterval, token);
        }
    }

    private async Task Confirm()
    {
        // Checked before the request, so that a player who is short goes to the shortage page
        // without asking the server.
        if (Price is { } price && !CampaignEnergyRules.HasEnoughCurrency(price, UserWallet.Instance[price.Currency!]))
        {
            await CampaignEnergyNavigation.OpenResourceShortageAsync(ViewName, price);
            return;
        }
        var response = await Buy();
        var refusal = CampaignEnergyErrorKey.Get(response);
        // The server can still refuse for lack of currency after the check above has passed; that
        // leads to the same page. Refusals not named here leave the offer open.
        if (refusal == CampaignEnergyErrorKey.InsufficientCurrency) await CampaignEnergyNavigation.OpenResourceShortageAsync(ViewName, Price);
        // He may have the tries already.
        else if (response.IsSuccessful || refusal == CampaignEnergyErrorKey.AttemptRefreshNotNeeded) await NavigationController.Instance.NavigateBackFrom(this);
    }
}
