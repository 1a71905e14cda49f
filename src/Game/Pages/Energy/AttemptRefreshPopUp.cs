using System.Globalization;
using Cowbell.Game.Economy.Energy;

namespace Cowbell.Game.Pages.Energy;

/// <summary>Sells the day's tries at a level anew, or says when they come back by themselves.</summary>
public sealed class AttemptRefreshPopUp : UIView<CampaignMission>
{
    private const double TimerInterval = 0.5;

    private SceneObject _refreshesRoot = null!, _availableRoot = null!, _limitReachedRoot = null!;
    private Label _refreshesText = null!, _descriptionText = null!, _priceText = null!, _resetTimerText = null!;
    private Image _priceIcon = null!;
    private Button _btnConfirm = null!, _btnClose = null!;

    private static CampaignEnergyController Energy => CampaignEnergyController.Instance;

    private CampaignEnergyNodeStatus? Node => Energy.GetNode(Data.CampaignId, Data.Level);

    public override void Init()
    {
        Render();
        Energy.RefreshAsync(login: false, Data.CampaignId).Go();
        RunTimer(Showing).Go();
    }

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnConfirm.Runs(Confirm, Actions);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<CampaignEnergyUpdated>(_ => Render());
    }

    private void Render()
    {
        if (Node is not { } node) return;
        _refreshesRoot.Shown = CampaignEnergyRules.HasRefreshLimit(node);
        _refreshesText.Text = CampaignEnergyRules.GetRemainingRefreshes(node).ToString(CultureInfo.InvariantCulture);
        _limitReachedRoot.Shown = CampaignEnergyRules.IsRefreshLimitReached(node);
        _availableRoot.Shown = !_limitReachedRoot.Shown;
        if (node.Refresh is not { Currency: { } currency } price) return;
        _priceText.Text = price.Price.ToString(CultureInfo.InvariantCulture);
        _priceIcon.Art = CurrencyCollection.GetCurrencyArt(currency);
        _descriptionText.Text = DynamicTexts.GetText("AttemptRefresh_CurrencyDesc").WithParam(DynamicTexts.GetText<BankItem>(currency, "$_Title"));
    }

    private async Task RunTimer(CancellationToken token)
    {
        while (true)
        {
            _resetTimerText.Text = CampaignEnergyFormat.Timer(Energy.NextDaySeconds);
            await Clock.Real.Delay(TimerInterval, token);
        }
    }

    private async Task Confirm()
    {
        if (Node?.Refresh is { } price && !CampaignEnergyRules.HasEnoughCurrency(price, UserWallet.Instance[price.Currency!]))
        {
            await CampaignEnergyNavigation.OpenResourceShortageAsync(ViewName, price);
            return;
        }
        var response = await Energy.RefreshAttemptsAsync(Data.CampaignId, Data.Level);
        var refusal = CampaignEnergyErrorKey.Get(response);
        if (refusal == CampaignEnergyErrorKey.InsufficientCurrency) await CampaignEnergyNavigation.OpenResourceShortageAsync(ViewName, Node?.Refresh);
        else if (response.IsSuccessful || refusal == CampaignEnergyErrorKey.AttemptRefreshNotNeeded) await NavigationController.Instance.NavigateBackFrom(this);
    }
}
