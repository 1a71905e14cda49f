/*
 * Refuses direct changes of amounts and sends parcel requests to the server. The Source and Sink
 * overloads all end in an error with code 400, without a call. The bundle methods go through One,
 * which holds _requestBlock during the RPC and UpdateWallet, so they run one after another in
 * order of arrival.
 */
using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Economy.Bank;

/// <summary>The bank of a game with a server: only that one changes amounts. Here they are fetched, and parcels opened.</summary>
[Kept("It only says that the server pays and takes everything.", nameof(Source), nameof(Sink))]
[Kept("A parcel opens after a while; so far nobody gives any.", nameof(BundleActivate), nameof(BundleForceOpen), nameof(BundleOpen), nameof(BundleReduceUnlockTime), nameof(BundleSource), nameof(UpdateWallet))]
public sealed class OnlineBankApi(IConnection connection, UserWallet userWallet, BankDef bankDef) : BankApi(connection, userWallet, bankDef)
{
    /// <summary>
    /// With abortOnBlock false a second request waits for its turn instead of being cancelled.
    /// </summary>
    private readonly ExclusiveBlock _requestBlock = new(abortOnBlock: false);

    public override Task<bool> EnsureBankReady(bool reSync) => Task.FromResult(true);

    public override Task<ApiResponse> Source(string id, long value, bool offline) => Source(new BankItem(id, value), offline);
    public override Task<ApiResponse> Source(BankItem item, bool offline) => Source(new BankItemsDTO(item), offline);
    public override Task<ApiResponse> Source(BankItemsDTO items, bool offline) => Task.FromResult(ApiResponse.Error("Can't call Source", 400));

    public override Task<ApiResponse> Sink(string id, long value, bool offline) => Sink(new BankItem(id, value), offline);
    public override Task<ApiResponse> Sink(BankItem item, bool offline) => Sink(new BankItemsDTO(item), offline);
    public override Task<ApiResponse> Sink(BankItemsDTO items, bool offline) => Task.FromResult(ApiResponse.Error("Can't call Sink", 400));

    public Task<ApiResponse<string>> BundleSource(BundleSourceDTO dto) => One(() => Connection.RPC<string>("bundles_source", dto), source: true);
    public Task<ApiResponse> BundleOpen(string id) => One(() => Connection.RPC("bundles_open", id));
    public Task<ApiResponse> BundleForceOpen(string id) => One(() => Connection.RPC("bundles_force_open", id));
    public Task<ApiResponse> BundleActivate(string id) => One(() => Connection.RPC("bundles_activate", id));
    public Task<ApiResponse> BundleReduceUnlockTime(ReduceTimeDTO dto) => One(() => Connection.RPC("bundles_reduce_time", dto));

    /// <summary>Takes over what a successful call has moved, and tells the player when he couldn't pay.</summary>
    public T UpdateWallet<T>(T response, BankItemsDTO? dto, bool source) where T : ApiResponse
    {
        // Failures other than a negative wallet show nothing here; the caller has to look at the
        // returned response.
        if (response.IsSuccessful)
        {
            // A null dto moves no amounts, yet the signal below still goes out. With a dto, a
            // value of 20 and source false turn 50 into 30.
            foreach (var item in dto?.Items ?? []) UserWallet[item.Id] += source ? item.Value : -item.Value;
            UserWallet.Instance.PublishSignal();
        }
        else if (response.RichMessage?.Key == WalletNegative) OverlayScreen.Instance.ShowError(response.RichMessage.Text);
        return response;
    }

    // Before the first sign-in there is nothing to fetch from.
    protected override void FetchUserWallet() => Current.Find<IStorageApi>()?.Get(UserWallet).Go();

    /// <summary>
    /// Takes a delegate, not a task, so that the RPC starts only once the lock is held. T keeps the
    /// caller's response type, such as the string result of BundleSource.
    /// </summary>
    private async Task<T> One<T>(Func<Task<T>> call, bool source = false) where T : ApiResponse
    {
        // The handle is disposed even when the call throws, otherwise the requests queued behind
        // it would wait forever.
        using var _ = await _requestBlock.Lock();
        return UpdateWallet(await call(), null, source);
    }
}
