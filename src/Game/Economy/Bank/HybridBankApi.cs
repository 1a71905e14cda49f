using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Economy.Bank;

/// <summary>
/// A bank that works on while its server is away. What may be changed on the device is changed there at once and written down; the server
/// hears of it as soon as it can, before anything newer, and each batch under one name until it has answered.
/// </summary>
[Kept("Victories are paid as a whole, and prices by the server.", nameof(Source), nameof(Sink))]
public sealed class HybridBankApi : BankApi
{
    private const double Pause = 5;

    private readonly ExclusiveBlock _requestBlock = new(abortOnBlock: false);

    public HybridBankApi(IConnection connection, UserWallet userWallet, BankDef bankDef) : base(connection, userWallet, bankDef) => ExecuteUpdateTask().Go();

    private static bool IsPlayerHere => GameServerManager.TryGetInstance?.User is not null;

    public override async Task<bool> EnsureBankReady(bool reSync)
    {
        if (!await Connection.EnsureSocket() || !(await ExecutePendingRequests()).IsSuccessful) return false;
        return UserWallet.State == StorageObjectState.Synced && !reSync || await Fetch();
    }

    public override Task<ApiResponse> Source(string id, long value, bool offline) => Source(new BankItem(id, value), offline);
    public override Task<ApiResponse> Source(BankItem item, bool offline) => Source(new BankItemsDTO(item), offline);
    public override Task<ApiResponse> Source(BankItemsDTO items, bool offline) => Change(items, offline, source: true);

    public override Task<ApiResponse> Sink(string id, long value, bool offline) => Sink(new BankItem(id, value), offline);
    public override Task<ApiResponse> Sink(BankItem item, bool offline) => Sink(new BankItemsDTO(item), offline);
    public override Task<ApiResponse> Sink(BankItemsDTO items, bool offline) => Change(items, offline, source: false);

    /// <summary>Tells the server what was written down. What it refuses is given up, and the wallet is as the server has it.</summary>
    public async Task<ApiResponse> ExecutePendingRequests()
    {
        using var _ = await _requestBlock.Lock();
        if (!PendingBankItems.ExistPendingItems()) return ApiResponse.Success();
        var source = await Send(PendingBankItems.GetSourceItemsDTO(), source: true);
        var sink = await Send(PendingBankItems.GetSinkItemsDTO(), source: false);
        // Replies to other calls may have told of amounts without these.
        if (!PendingBankItems.ExistPendingItems()) await Fetch();
        // Whoever spent more than he had has got nothing for it.
        return sink.IsSuccessful || sink.RichMessage?.Key == WalletNegative ? source : sink;
    }

    protected override void FetchUserWallet() => Fetch().Go();

    private async Task<bool> Fetch() => Current.Find<IStorageApi>() is { } storage && (await storage.Get(UserWallet)).IsSuccessful;

    private async Task<ApiResponse> Change(BankItemsDTO items, bool offline, bool source)
    {
        if (items.Items is not { Count: > 0 }) return ApiResponse.Success();
        if (!offline)
        {
            await ExecutePendingRequests();
            if (PendingBankItems.ExistPendingItems()) return ApiResponse.Error(new RichString(ErrorKeys.Network), null);
            using var _ = await _requestBlock.Lock();
            var response = await Ask(items, source);
            // Only the server knows what a parcel holds, or what became of a lost request.
            if (!response.IsRefusal) await Fetch();
            return response;
        }
        var isFirst = !PendingBankItems.ExistPendingItems();
        if (ChangeLocally(items, source) is { } reason)
        {
            OverlayScreen.Instance.ShowError(reason.Text);
            return ApiResponse.Error(reason, null);
        }
        PendingBankItems.AppendPendingItems(items, source);
        var told = isFirst ? await ExecutePendingRequests() : ApiResponse.Success();
        return told.IsRefusal ? told : ApiResponse.Success();
    }

    private async Task<ApiResponse> Send(BankItemsDTO? batch, bool source)
    {
        if (batch is null) return ApiResponse.Success();
        var game = GameContext.Instance.Lifetime;
        var response = await Ask(batch, source);
        // Closed meanwhile: what is written down is told again at the next start, as the same operation.
        game.ThrowIfCancellationRequested();
        if (!response.IsSuccessful && !response.IsRefusal) return response;
        if (source) PendingBankItems.RemoveSourceItems();
        else PendingBankItems.RemoveSinkItems();
        return response;
    }

    private Task<ApiResponse> Ask(BankItemsDTO items, bool source)
    {
        items.OperationId ??= Guid.NewGuid().ToString("D");
        return Connection.RPC((source ? RemoteCalls.SourceItems : RemoteCalls.SinkItems).Name, items);
    }

    /// <summary>Every sign-in may bring another bank; this one then ends.</summary>
    private async Task ExecuteUpdateTask()
    {
        var game = GameContext.Instance.Lifetime;
        do
        {
            await Clock.Real.Delay(Pause, game);
            if (IsPlayerHere && PendingBankItems.ExistPendingItems()) await ExecutePendingRequests();
        } while (Current.Find<IBankApi>() == this);
    }
}
