namespace Cowbell.Rules.Wire;

/// <summary>One tab of the shop as it is for this player.</summary>
public sealed record SupplyTabStatus
{
    public string? Id { get; init; }
    public bool Locked { get; init; }
    public int UnlockLevel { get; init; }
    public List<SupplySubTabStatus>? SubTabs { get; init; }

    public SupplySubTabStatus? FindSubTab(string? subTabId) => SubTabs?.Find(subTab => subTab.Id == subTabId);
}

[Kept("Told as agreed, though no page asks for it.", nameof(RefreshCount))]
public sealed record SupplySubTabStatus
{
    public string? Id { get; init; }
    public int RefreshCount { get; init; }

    /// <summary>None when the offers can't be changed for a price.</summary>
    public BankItem? RefreshCost { get; init; }

    public List<SupplyOffer>? Offers { get; init; }
}

public sealed record SupplyOffer
{
    public int Slot { get; init; }
    public BankItem? Item { get; init; }
    public BankItem? Price { get; init; }
    public bool Purchased { get; init; }

    /// <summary>Whether the player can buy it.</summary>
    public Deal CanBuy(IWallet wallet) => new(wallet, Price is null ? [] : [Price], Purchased ? new RichString(ErrorKeys.SupplyAlreadyPurchased) : null);
}

public sealed record GetSupplyRequest : RequestDTO
{
    public bool PrepareTutorial { get; set; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(PreparationRewards), nameof(RefreshCurrency))]
public sealed record GetSupplyResponse : WalletResponse
{
    public bool EventActive { get; init; }
    public long NextEventChangeTS { get; init; }
    public ulong DefinitionVersion { get; init; }
    public List<SupplyTabStatus> Tabs { get; init; } = [];
    public string? RefreshCurrency { get; init; }
    public long NextResetTS { get; init; }
    public bool TutorialPrepared { get; init; }
    public bool TutorialPurchased { get; init; }
    public List<BankItem> PreparationRewards { get; init; } = [];
}

public sealed record PurchaseSupplyRequest(string? TabId, string? SubTabId, int Slot, string? ItemId) : RequestDTO
{
    /// <summary>What the player agreed to. Where it is set, nothing else is sold to him.</summary>
    public SupplyOffer? Seen { get; init; }
}

public sealed record PurchaseSupplyResponse : RewardResponse
{
    public SupplySubTabStatus? SubTab { get; init; }
    public long NextResetTS { get; init; }
    public bool TutorialPrepared { get; init; }
    public bool TutorialPurchased { get; init; }
}

public sealed record RefreshSupplyRequest(string? TabId, string? SubTabId) : RequestDTO
{
    /// <summary>The price that the player agreed to. Where it is set, he pays no other.</summary>
    public BankItem? Seen { get; init; }
}

public sealed record RefreshSupplyResponse : WalletResponse
{
    public SupplySubTabStatus? SubTab { get; init; }
    public long NextResetTS { get; init; }
    public bool TutorialPrepared { get; init; }
    public bool TutorialPurchased { get; init; }
}
