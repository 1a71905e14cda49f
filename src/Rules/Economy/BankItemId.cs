namespace Cowbell.Rules.Economy;

/// <summary>The ids that the game itself speaks of.</summary>
public static class BankItemId
{
    public const string Coin = "Coin";
    public const string Level = "Level";
    public const string PachinkoToken = "PachinkoToken";
    public const string XP = "XP";
    public const string TrainingModule1 = "TrainingModule1";
    public const string TrainingModule2 = "TrainingModule2";
    public const string TrainingModule3 = "TrainingModule3";
    public const string TrainingModule4 = "TrainingModule4";
    public const string ViewedProfileLevel = "ViewedProfileLevel";
    public const string BlitzCharge = "BlitzCharge";
    public const string ArenaCharge = "ArenaCharge";
    public const string PowerCore = "PowerCore";
    public const string ShopCredit = "ShopCredit";
    public const string CampaignEnergy = "CampaignEnergy";
    public const string CampaignEnergyRefill = "CampaignEnergyRefill";

    /// <summary>Stands before a currency of which there is no end for a while.</summary>
    public const string InfiniteCurrencyPrefix = "Infinite";

    /// <summary>Stands before a currency that fills up by itself, for the second in which its next unit is due.</summary>
    public const string DuePrefix = "Due";
}
