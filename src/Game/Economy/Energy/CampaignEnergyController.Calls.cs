using Cowbell.Game.Net;

namespace Cowbell.Game.Economy.Energy;

// What is asked of the server, and what its answers change.
public sealed partial class CampaignEnergyController
{
    /// <summary>The price can't be paid: the popups with the offers lead on from there.</summary>
    private static readonly OrderTerms _purchase = new() { Explains = static refusal => CampaignEnergyErrorKey.Get(refusal) == CampaignEnergyErrorKey.InsufficientCurrency };

    /// <summary>Where energy or tries are missing, a popup says so and leads on: <see cref="CampaignEnergyNavigation.HandleError"/>.</summary>
    private static bool IsExplained(ApiResponse refusal) => CampaignEnergyErrorKey.Get(refusal) is CampaignEnergyErrorKey.EnergyInsufficient or CampaignEnergyErrorKey.CampaignAttemptsExhausted;

    /// <summary>Fetches the newest state, quietly.</summary>
    /// <param name="login">The player has just come, or another hour has: there may be a gift.</param>
    /// <param name="campaignId">Whose levels to fetch along.</param>
    public async Task<bool> RefreshAsync(bool login, string? campaignId = null)
    {
        if (!_isLoggedIn || await Orders.Fetch(RemoteCalls.GetCampaignEnergy, new GetCampaignEnergyRequest(login, campaignId ?? _activeCampaign)) is not { IsSuccessful: true } reply) return false;
        // Any other reply may already speak of the window after this one.
        if (login) (_untoldGift, _askedWindow, _giftAsked) = (_untoldGift + (reply.Result?.LoginGift ?? 0), Status?.NextGiftWindowTS ?? 0, TimeProvider.System.GetUtcNow().UtcDateTime);
        return true;
    }

    /// <summary>Begins a level's battle: the answer names it and its team.</summary>
    public async Task<ApiResponse<LevelStartResponse>> StartCampaignLevelAsync(string? campaignId, int level)
    {
        var before = GetNode(campaignId, level);
        var response = await Order(RemoteCalls.SetLevelStarted, new LevelStartRequest(campaignId, level), campaignId, OrderTerms.Battle with { Price = PriceOf(campaignId, level), Explains = IsExplained });
        // The reply may leave it to the game to count the tries.
        if (response is { Result.Energy: not null } && ReferenceEquals(GetNode(campaignId, level), before)) _state.UseAttempt(campaignId, level);
        return response;
    }

    /// <summary>Takes over what the end of a level has changed.</summary>
    public void ApplyLevelFinish(LevelFinishResponse? result) => Apply(result?.Energy);

    /// <summary>Takes over what a reply says of energy and tries.</summary>
    internal void Take(IBringsEnergy news)
    {
        _state.ApplyNode(news.Node);
        Apply(news.Energy);
    }

    public Task<ApiResponse<PurchaseCampaignEnergyResponse>> PurchaseAsync() => Status is not { Enabled: true, Purchase: { } price }
        ? Impossible<PurchaseCampaignEnergyResponse>()
        : Order(RemoteCalls.PurchaseCampaignEnergy, new PurchaseCampaignEnergyRequest(), null, _purchase with { Price = [price.Item] });

    /// <summary>Wins a level several times without a fight.</summary>
    public Task<ApiResponse<CampaignAutoWinResponse>> AutoWinAsync(string? campaignId, int level, int count) =>
        Order(RemoteCalls.CampaignAutoWin, new CampaignAutoWinRequest(campaignId, level, count), campaignId, new OrderTerms { Price = PriceOf(campaignId, level, count), Explains = IsExplained });

    /// <summary>Pays for new attempts at a level.</summary>
    public Task<ApiResponse<CampaignRefreshAttemptsResponse>> RefreshAttemptsAsync(string? campaignId, int level) => GetNode(campaignId, level)?.Refresh is not { } price
        ? Impossible<CampaignRefreshAttemptsResponse>()
        : Order(RemoteCalls.RefreshCampaignAttempts, new CampaignRefreshAttemptsRequest(campaignId, level), campaignId, _purchase with { Price = [price.Item] });

    private IReadOnlyList<BankItem> PriceOf(string? campaignId, int level, int times = 1) => GetCost(campaignId, level) is > 0 and var cost ? [new BankItem(BankItemId.CampaignEnergy, cost * times)] : [];

    private static Task<ApiResponse<T>> Impossible<T>() => Task.FromResult(ApiResponse.Error<T>(""));

    private async Task<ApiResponse<TOut>> Order<TIn, TOut>(RemoteCall<TIn, TOut> call, TIn order, string? campaignId, OrderTerms terms) where TIn : RequestDTO
    {
        if (await Orders.Send(call, order, terms) is not { } response) return ApiResponse.Interrupted<TOut>();
        // The popups that open now show the tries at this level.
        if (response.IsRefusal) await RefreshAsync(login: false, campaignId);
        return response;
    }
}
