/*
 * Carries the settings for campaign energy, its purchase, further attempts and automatic wins. It
 * calculates nothing; code that charges or grants energy has to apply the limits itself. The
 * values given here hold where nothing else is set.
 */
namespace Cowbell.Rules.Definitions;

/// <summary>The energy that campaign levels cost, the tries a day, and winning without a fight.</summary>
public sealed class CampaignEnergyDefinition : DefinitionObject
{
    public static CampaignEnergyDefinition Instance => Catalogue.Instance.CampaignEnergyDefinition;

    public override string ObjectName => "campaign_energy_definition";

    /// <summary>
    /// Off unless the data turns it on.
    /// </summary>
    public bool Enabled { get; set; }
    public long RegenIntervalSeconds { get; set; } = 300;
    public long InitialEnergy { get; set; } = 60;
    public long LoginGiftAmount { get; set; } = 80;
    public List<int> LoginGiftWindowStartHours { get; set; } = [0, 8, 16];
    public long PurchaseAmount { get; set; } = 120;

    /// <summary>The price of each further purchase of the day.</summary>
    public List<long> PurchasePrices { get; set; } =
        [50, 50, 50, 50, 100, 100, 100, 100, 200, 200, 200, 400, 400, 400, 800, 800, 1200, 1200, 1600, 1600, 2400, 2400, 3200, 3200];

    /// <summary>
    /// Six prices stand against a daily limit of 24, so a lookup by the number of refreshes already
    /// made must allow for running past the end of the list.
    /// </summary>
    public List<long> AttemptRefreshCosts { get; set; } = [50, 50, 100, 100, 200, 200];
    public int AttemptRefreshDailyLimit { get; set; } = 24;
    public List<string> PurchaseCurrencies { get; set; } = [BankItemId.CampaignEnergyRefill, BankItemId.PowerCore];
    public string AttemptRefreshCurrency { get; set; } = BankItemId.PowerCore;
    public int AutoWinMaxBatch { get; set; } = 10;
    public int AutoWinRequiredStars { get; set; } = 3;
    public long RefillDisplayCap { get; set; } = 500;
}
