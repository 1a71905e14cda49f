/*
 * Applies gains and costs on the device alone. The Source and Sink overloads wrap their arguments
 * into a BankItemsDTO and end in Change, which has ChangeLocally try them and then adds them to
 * PendingBankItems. All of it runs before the call returns, so the tasks come back completed and
 * the offline argument changes nothing.
 */
using Cowbell.Game.Net;

namespace Cowbell.Game.Economy.Bank;

/// <summary>A bank that never asks a server. What it changes is written down for a <see cref="HybridBankApi"/> of another day.</summary>
[Kept("Victories are paid as a whole, and prices by the server.", nameof(Source), nameof(Sink))]
public sealed class OfflineBankApi(IConnection connection, UserWallet userWallet, BankDef bankDef) : BankApi(connection, userWallet, bankDef)
{
    public override Task<bool> EnsureBankReady(bool reSync) => Task.FromResult(true);

    public override Task<ApiResponse> Source(string id, long value, bool offline) => Source(new BankItem(id, value), offline);
    public override Task<ApiResponse> Source(BankItem item, bool offline) => Source(new BankItemsDTO(item), offline);
    public override Task<ApiResponse> Source(BankItemsDTO items, bool offline) => Task.FromResult(Change(items, source: true));

    public override Task<ApiResponse> Sink(string id, long value, bool offline) => Sink(new BankItem(id, value), offline);
    public override Task<ApiResponse> Sink(BankItem item, bool offline) => Sink(new BankItemsDTO(item), offline);
    public override Task<ApiResponse> Sink(BankItemsDTO items, bool offline) => Task.FromResult(Change(items, source: false));

    protected override void FetchUserWallet() { }

    private ApiResponse Change(BankItemsDTO items, bool source)
    {
        // A reason means refusal: the early return keeps the refused items out of the pending
        // sums.
        if (ChangeLocally(items, source) is { } reason)
        {
            OverlayScreen.Instance.ShowError(reason.Text);
            return ApiResponse.Error(reason, null);
        }
        // Sums are kept per id, so for an ordinary currency 50 won and then 20 spent leave 30
        // pending.
        PendingBankItems.AppendPendingItems(items, source);
        return ApiResponse.Success();
    }
}
