namespace Cowbell.Game.App.Hud;

/// <summary>The energy that campaign levels cost.</summary>
public interface ICampaignEnergy
{
    bool IsEnabled { get; }
    bool IsFull { get; }
    long Energy { get; }
    long Cap { get; }
    void OpenPurchase();
}

/// <summary>What the player can fetch at home.</summary>
public interface IClaimableMissions
{
    int ClaimableCount { get; }
}
