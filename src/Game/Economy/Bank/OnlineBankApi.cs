using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Economy.Bank;

/// <summary>The bank of a game with a server: only that one changes amounts. Here they are fetched.</summary>
public sealed class OnlineBankApi(IConnection connection, UserWallet userWallet, BankDef bankDef) : BankApi(connection, userWallet, bankDef)
{
    public override Task<bool> EnsureBankReady(bool reSync) => Task.FromResult(true);

    public override Task<ApiResponse> Source(string id, long value, bool offline) => Source(new BankItem(id, value), offline);
    public override Task<ApiResponse> Source(BankItem item, bool offline) => Source(new BankItemsDTO(item), offline);
    public override Task<ApiResponse> Source(BankItemsDTO items, bool offline) => Task.FromResult(ApiResponse.Error("Can't call Source", 400));

    public override Task<ApiResponse> Sink(string id, long value, bool offline) => Sink(new BankItem(id, value), offline);
    public override Task<ApiResponse> Sink(BankItem item, bool offline) => Sink(new BankItemsDTO(item), offline);
    public override Task<ApiResponse> Sink(BankItemsDTO items, bool offline) => Task.FromResult(ApiResponse.Error("Can't call Sink", 400));

    // Before the first sign-in there is nothing to fetch from.
    protected override void FetchUserWallet() => Current.Find<IStorageApi>()?.Get(UserWallet).Go();
}
