/*
 * Reads single amounts through the wallet's indexer, which gives 0 for an id that isn't there, and
 * narrows each with Fit.
 */
namespace Cowbell.Rules.Economy;

/// <summary>The amounts that the game asks for most, as 32-bit numbers: larger ones count as the largest of these.</summary>
[Kept("Pages show coins as they stand in the wallet, however many.", nameof(GetCoin))]
public static class WalletExtension
{
    public static int GetCoin(this UserWallet wallet) => Fit(wallet[BankItemId.Coin]);
    /// <summary>
    /// Takes any IWallet, so it also works on a TempWallet.
    /// </summary>
    public static int GetXP(this IWallet wallet) => Fit(wallet[BankItemId.XP]);
    public static int GetPachinkoToken(this UserWallet wallet) => Fit(wallet[BankItemId.PachinkoToken]);
    public static int GetViewedProfileLevel(this UserWallet wallet) => Fit(wallet[BankItemId.ViewedProfileLevel]);
    public static int GetCampaignLevel(this UserWallet wallet, string levelId) => Fit(wallet[levelId]);
    public static int GetShard(this UserWallet wallet, string shardId) => Fit(wallet[shardId]);
    public static int GetElixir(this UserWallet wallet, string elixirId) => Fit(wallet[elixirId]);

    /// <summary>
    /// Clamps before the cast, which alone could drop the high bits: 3,000,000,000 becomes
    /// 2,147,483,647.
    /// </summary>
    private static int Fit(long amount) => (int)Math.Clamp(amount, int.MinValue, int.MaxValue);
}
