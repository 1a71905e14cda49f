using Cowbell.Game.Net;

namespace Cowbell.Game.Economy.Bank;

/// <summary>What features ask of the bank.</summary>
public interface IBankApi
{
    static IBankApi Instance => Current.Get<IBankApi>();

    /// <summary>Whether the wallet can be relied on.</summary>
    /// <param name="reSync">After prizes that a list of amounts can't express.</param>
    Task<bool> EnsureBankReady(bool reSync);

    Task<ApiResponse> Source(BankItem item, bool offline);

    Task<ApiResponse> Source(BankItemsDTO items, bool offline);
}
