using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Economy.Bank;

/// <summary>Brings the wallet up to date after prizes that a list of amounts can't express.</summary>
public static class RewardBankUtility
{
    /// <summary>True for currencies without end and for parcels.</summary>
    public static bool RequiresBankRefresh(IEnumerable<BankItem>? rewards) => rewards?.Any(reward =>
        !string.IsNullOrEmpty(reward.Id)
        && (reward.Id.StartsWith(BankItemId.InfiniteCurrencyPrefix, StringComparison.Ordinal)
            || Current.Find<Catalogue>()?.BankDef.Bundles.ContainsKey(reward.Id) == true)) == true;

    /// <summary>Fetches the whole wallet.</summary>
    public static async Task<ApiResponse> SyncWalletAsync()
    {
        var fetched = await Current.Get<IStorageApi>().Get(UserWallet.Instance);
        return fetched.IsSuccessful ? ApiResponse.Success() : ApiResponse.Error(fetched.ErrorMessage);
    }
}
