namespace Cowbell.Rules.Definitions;

/// <summary>How the player, his characters and their cards grow, and what it costs.</summary>
public sealed class UpgradeDefinition : DefinitionObject
{
    public static UpgradeDefinition Instance => Catalogue.Instance.UpgradeDefinition;

    public override string ObjectName => "upgrade_definition";

    public List<LevelUpgradeData?> LevelUpgrades { get; set; } = [];
    public List<XPUpgradeData?> XPUpgrades { get; set; } = [];
    public List<TrainingModuleData?> TrainingModules { get; set; } = [];
    public List<RankUpgradeData?> RankUpgrades { get; set; } = [];
    public List<CardUpgradeData> CardUpgrades { get; set; } = [];

    /// <summary>The profile's level, counted from 0, and the experience at which the next one begins.</summary>
    public (int Level, int Threshold) GetProfileLevel(int xp)
    {
        for (var i = 0; i < LevelUpgrades.Count; i++)
            if (LevelUpgrades[i] is { } next && next.AccumulatedXP > xp) return (i, next.AccumulatedXP);
        return (LevelUpgrades.Count, LevelUpgrades.Count == 0 ? 0 : LevelUpgrades[^1]?.AccumulatedXP ?? 0);
    }

    /// <summary>The experience at which a level of the profile begins, as players count them.</summary>
    public int GetProfileXP(int level) => LevelUpgrades.At(level - 2)?.AccumulatedXP ?? 0;

    /// <summary>How far characters can be trained: at least to level 2, so that beginners can try it.</summary>
    public static int GetTrainingProfileLevel(int profileLevel) => profileLevel < 3 ? 2 : profileLevel;

    /// <summary>The level at which food stops helping a character: the player's own, or the end of the tables.</summary>
    public int GetHighestTraining(CharacterData character, int profileLevel) => Math.Min(GetTrainingProfileLevel(profileLevel), GetLastLevel(character));

    public int GetLastLevel(CharacterData character) => Math.Min(character.XPUpgrades?.Count ?? 0, XPUpgrades.Count);

    /// <summary>The prizes for reaching a level, as players count them.</summary>
    public BankItemList? GetLevelUpPrizes(int level) =>
        LevelUpgrades.Count == 0 ? null : LevelUpgrades[Math.Clamp(level - 1, 0, LevelUpgrades.Count - 1)]?.Rewards;

    /// <summary>Unlike the prizes, the energy stands at the level's own index.</summary>
    public int GetLevelUpEnergyReward(int level) => LevelUpgrades.At(level)?.EnergyReward ?? 0;

    public int GetCharacterXPLevel(int xp)
    {
        var sum = 0L;
        for (var i = 0; i < XPUpgrades.Count; i++)
        {
            sum += XPUpgrades[i]?.RequiredXP ?? 0;
            if (xp < sum) return i;
        }
        return XPUpgrades.Count;
    }

    public int GetAccumulatedCharacterXPForLevel(int xpLevel) => XPUpgrades.Take(xpLevel).Sum(level => level?.RequiredXP ?? 0);

    public TrainingModuleData? GetFood(string? id) => TrainingModules.Find(food => food?.Name == id);

    public RankUpgradeData? GetRankUpgrade(int level) => RankUpgrades.At(level);

    /// <summary>What a card's next level costs; beyond the tables their last entry counts.</summary>
    public CardLevelUpgradeData? GetCardLevelUpgrade(int cardIndex, int levelIndex)
    {
        if (CardUpgrades.Count == 0) return null;
        var levels = CardUpgrades[Math.Clamp(cardIndex, 0, CardUpgrades.Count - 1)].LevelUpgrades;
        return levels.Length == 0 ? null : levels[Math.Clamp(levelIndex, 0, levels.Length - 1)];
    }
}

/// <summary>One profile level.</summary>
public sealed class LevelUpgradeData
{
    /// <summary>All experience together at which the next level begins.</summary>
    public int AccumulatedXP { get; set; }

    public BankItemList? Rewards { get; set; }
    public int EnergyCap { get; set; }
    public int EnergyReward { get; set; }
}

/// <summary>One character level.</summary>
public sealed class XPUpgradeData
{
    public int RequiredXP { get; set; }
}

/// <summary>Food that gives a character experience.</summary>
public sealed class TrainingModuleData
{
    public string Name { get; set; } = "";
    public int XPIncrease { get; set; }
    public BankItem? Cost { get; set; }
}

/// <summary>One star more.</summary>
public sealed class RankUpgradeData
{
    public int RequiredShard { get; set; }
    public BankItem? Cost { get; set; }
}

/// <summary>The levels of the cards in one place of the hand.</summary>
public sealed class CardUpgradeData
{
    public CardLevelUpgradeData?[] LevelUpgrades { get; set; } = [];
}

public sealed class CardLevelUpgradeData
{
    public BankItem?[]? Cost { get; set; }
}
