using Cowbell.Game.Core;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;
using Cowbell.Game.Services;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Economy.Energy;

// What is asked of the server, and what its answers change.
public sealed partial class CampaignEnergyController
{
    private readonly UnansweredRequests _unanswered = new();
    private bool _isWalletUncertain;

    /// <summary>Fetches the newest state, quietly.</summary>
    /// <param name="login">The player has just come: there may be a gift.</param>
    /// <param name="campaignId">Whose levels to fetch along.</param>
    public async Task<bool> RefreshAsync(bool login, string? campaignId = null)
    {
        if (!_isLoggedIn) return false;
        var session = CaptureSession();
        var response = await NetworkCaller.Invoke(ServerRPC.GetCampaignEnergy, new GetCampaignEnergyRequest(login, campaignId ?? _activeCampaign), CallType.NonForceCancel);
        if (!IsCurrentSession(session) || response is not { IsSuccessful: true, Result: { } result }) return false;
        UserWallet.Instance.SyncWallet(result.FinalWallet);
        Apply(result.Status);
        return true;
    }

    /// <summary>Begins a level's battle: the answer names it and its team.</summary>
    public Task<ApiResponse<LevelStartResponse>> StartCampaignLevelAsync(string? campaignId, int level) =>
        Order(ServerRPC.SetLevelStarted, new LevelStartRequest(campaignId, level), campaignId, result =>
        {
            UserWallet.Instance.SyncWallet(result.FinalWallet);
            DailyMissionController.ApplySnapshot(result.MissionSnapshot);
            if (result.Energy is null) return;
            _state.UseAttempt(campaignId, level);
            Apply(result.Energy);
        });

    /// <summary>Takes over what a reply says of energy and tries.</summary>
    internal void Take(IBringsEnergy news)
    {
        _state.ApplyNode(news.Node);
        Apply(news.Energy);
    }

    /// <summary>Takes over what the end of a level has changed.</summary>
    public void ApplyLevelFinish(LevelFinishResponse? result) => Apply(result?.Energy);

    public Task<ApiResponse<PurchaseCampaignEnergyResponse>> PurchaseAsync() => Status is not { Enabled: true, Purchase: not null }
        ? Impossible<PurchaseCampaignEnergyResponse>()
        : Order(ServerRPC.PurchaseCampaignEnergy, new PurchaseCampaignEnergyRequest(), null, result =>
        {
            UserWallet.Instance.SyncWallet(result.FinalWallet);
            Apply(result.Status);
        }, CampaignEnergyErrorKey.InsufficientCurrency);

    /// <summary>Wins a level several times without a fight.</summary>
    public async Task<ApiResponse<CampaignAutoWinResponse>> AutoWinAsync(string? campaignId, int level, int count)
    {
        var session = CaptureSession();
        var response = await Order(ServerRPC.CampaignAutoWin, new CampaignAutoWinRequest(campaignId, level, count), campaignId, static result =>
        {
            LevelUpController.SetReadyToUnlockCharacter(result.Rewards, skipPopUp: true, walletAlreadyUpdated: false);
            UserWallet.Instance.SyncWallet(result.FinalWallet);
        });
        if (response is not { IsSuccessful: true, Result: { } result }) return response;
        if (RewardBankUtility.RequiresBankRefresh(result.Rewards))
        {
            await IBankApi.Instance.EnsureBankReady(reSync: true);
            if (!IsCurrentSession(session)) return ApiResponse.Interrupted<CampaignAutoWinResponse>();
        }
        _state.ApplyNode(result.Node);
        Apply(result.Energy);
        Stage.Messages.Send(new NotifUpdated());
        return response;
    }

    /// <summary>Pays for new attempts at a level.</summary>
    public Task<ApiResponse<CampaignRefreshAttemptsResponse>> RefreshAttemptsAsync(string? campaignId, int level) => GetNode(campaignId, level)?.Refresh is null
        ? Impossible<CampaignRefreshAttemptsResponse>()
        : Order(ServerRPC.RefreshCampaignAttempts, new CampaignRefreshAttemptsRequest(campaignId, level), campaignId, result =>
        {
            UserWallet.Instance.SyncWallet(result.FinalWallet);
            _state.ApplyNode(result.Node);
            Apply(result.Energy);
        }, CampaignEnergyErrorKey.InsufficientCurrency);

    private static Task<ApiResponse<T>> Impossible<T>() => Task.FromResult(ApiResponse.Error<T>(""));

    /// <param name="handledKey">The refusal that the caller explains himself.</param>
    private async Task<ApiResponse<TOut>> Order<TIn, TOut>(
        Func<TIn, Task<ApiResponse<TOut>>> call, TIn order, string? campaignId, Action<TOut> apply, string? handledKey = null) where TIn : RequestDTO
    {
        var session = CaptureSession();
        var request = _unanswered.Take(order);
        var response = await NetworkCaller.Invoke(() => call(request), CallType.ForceCancel,
            isHandledError: handledKey is null ? null : refusal => CampaignEnergyErrorKey.Get(refusal) == handledKey);
        if (!IsCurrentSession(session)) return ApiResponse.Interrupted<TOut>();
        if (!_unanswered.Settle(request, response)) _isWalletUncertain = true;
        else if (response is { IsSuccessful: true, Result: { } result }) apply(result);
        // It was refused for a reason that the pages should know.
        else await RefreshAsync(login: false, campaignId);
        return response;
    }

    /// <summary>A reply was lost, so the server may have taken a price that isn't seen here.</summary>
    private async Task Recover()
    {
        _isWalletUncertain = false;
        var session = CaptureSession();
        if ((await RewardBankUtility.SyncWalletAsync()).IsSuccessful && await RefreshAsync(login: false)) return;
        await Clock.Real.Delay(DayRefreshRetrySeconds, Lifetime);
        _isWalletUncertain |= IsCurrentSession(session);
    }
}
