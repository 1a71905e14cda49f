namespace Cowbell.Rules.Wire;

/// <summary>The amounts that a call changed, as they are now. What isn't named stays as it was.</summary>
public record WalletResponse
{
    public Dictionary<string, long>? FinalWallet { get; init; }
}

/// <summary>What a call gave, and the wallet after it.</summary>
public record RewardResponse : WalletResponse, IBringsPrizes
{
    public List<BankItem> Rewards { get; init; } = [];

    List<BankItem> IBringsPrizes.Prizes => Rewards;
}
