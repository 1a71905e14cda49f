namespace Cowbell.Rules.Economy;

/// <summary>The amounts that the game asks for most, as 32-bit numbers.</summary>
public static class WalletExtension
{
    public static int GetCoin(this UserWallet wallet) => unchecked((int)wallet[BankItemId.Coin]);
    public static int GetXP(this IWallet wallet) => unchecked((int)wallet[BankItemId.XP]);
    public static int GetPachinkoToken(this UserWallet wallet) => unchecked((int)wallet[BankItemId.PachinkoToken]);
    public static int GetViewedProfileLevel(this UserWallet wallet) => unchecked((int)wallet[BankItemId.ViewedProfileLevel]);
    public static int GetCampaignLevel(this UserWallet wallet, string levelId) => unchecked((int)wallet[levelId]);
    public static int GetShard(this UserWallet wallet, string shardId) => unchecked((int)wallet[shardId]);
    public static int GetElixir(this UserWallet wallet, string elixirId) => unchecked((int)wallet[elixirId]);
}
