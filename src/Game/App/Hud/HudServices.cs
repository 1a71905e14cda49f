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
