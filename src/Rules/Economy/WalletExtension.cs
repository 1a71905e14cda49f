using Cowbell.Rules.Definitions;

namespace Cowbell.Rules.Economy;

/// <summary>The amounts that the game asks for most, as 32-bit numbers.</summary>
public static class WalletExtension
{
    public static int GetCoin(this UserWallet wallet) => unchecked((int)wallet[BankItemId.Coin]);
    public static int GetXP(this IWallet wallet) => unchecked((int)wallet[BankItemId.XP]);
    public static int GetPachinkoToken(this UserWallet wallet) => unchecked((int)wallet[BankItemId.PachinkoToken]);
    public static int GetTrainingModule1(this UserWallet wallet) => unchecked((int)wallet[BankItemId.TrainingModule1]);
    public static int GetTrainingModule2(this UserWallet wallet) => unchecked((int)wallet[BankItemId.TrainingModule2]);
    public static int GetTrainingModule3(this UserWallet wallet) => unchecked((int)wallet[BankItemId.TrainingModule3]);
    public static int GetTrainingModule4(this UserWallet wallet) => unchecked((int)wallet[BankItemId.TrainingModule4]);
    public static int GetViewedProfileLevel(this UserWallet wallet) => unchecked((int)wallet[BankItemId.ViewedProfileLevel]);
    public static int GetCampaignLevel(this UserWallet wallet, string levelId) => unchecked((int)wallet[levelId]);
    public static int GetShard(this UserWallet wallet, string shardId) => unchecked((int)wallet[shardId]);
    public static int GetElixir(this UserWallet wallet, string elixirId) => unchecked((int)wallet[elixirId]);
}

public static class CapacityExtension
{
    /// <summary>The most that a wallet holds of a currency; the same for every wallet.</summary>
    public static int GetMaxCapacity(this CurrencyDef currency, UserWallet userWallet)
    {
        _ = userWallet;
        return currency.MaxCapacity;
    }
}
