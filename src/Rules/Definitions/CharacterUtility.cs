namespace Cowbell.Rules.Definitions;

/// <summary>What a character is worth: its values and its power, from its definition and its owner's progress.</summary>
public static class CharacterUtility
{
    private const float PerMille = 1000f;
    private const float Percent = 100f;

    public static CharacterStat CalculateStats(CharacterData data, CharacterDynamicData? dynamicData)
    {
        var stats = new CharacterStat(data.BaseStats);
        if (dynamicData is null) return stats;

        AddLevels(stats.Primary, data, dynamicData.XPLevel);
        if (GetRankUpgrade(data, dynamicData) is { } rank) Grow(stats.Primary, rank, PerMille);
        AddGear(stats.Primary, data, dynamicData);
        if (dynamicData.Boost is { } boost) Grow(stats.Primary, boost, Percent);
        stats.Speed = Grow(stats.Speed, dynamicData.SpeedBoost, Percent);
        return stats;
    }

    /// <summary>One number by which characters and teams are compared.</summary>
    public static int CalculatePower(CharacterData data, CharacterDynamicData? dynamicData) => CalculatePower(CalculateStats(data, dynamicData).Primary);

    /// <summary>What these values are worth, or add.</summary>
    public static int CalculatePower(CharacterPrimaryStat stats) => (int)MathF.Ceiling(
        0.03f * stats.Health + 0.6f * stats.Damage + 0.7f * stats.Armor + 0.4f * stats.Focus + 0.4f * stats.Resistance);

    /// <summary>How well somebody stands in front, where one is struck first: whoever protects others before all, then who bears most.</summary>
    public static (bool Protects, int Health) CalculateFront(CharacterData data, CharacterDynamicData? dynamicData) => (data.IsProtector, CalculateStats(data, dynamicData).Primary.Health);

    private static void AddLevels(CharacterPrimaryStat stats, CharacterData data, int level)
    {
        for (var i = 0; i < level && i < data.XPUpgrades?.Count; i++) stats.Add(data.XPUpgrades[i]?.Upgrade);
    }

    // Only the current rank's entry counts; it holds the sum of all before it.
    private static CharacterPrimaryStat? GetRankUpgrade(CharacterData data, CharacterDynamicData dynamicData)
    {
        var rank = Math.Max(0, Math.Max(dynamicData.RankLevel, data.InitialRank) - 1);
        return rank < data.RankUpgrades?.Count ? data.RankUpgrades[rank]?.Upgrade : null;
    }

    private static void AddGear(CharacterPrimaryStat stats, CharacterData data, CharacterDynamicData dynamicData)
    {
        stats.Add(data.GetGearUpgrade(dynamicData.GearLevel - 1)?.Stats);
        if (dynamicData.CurrentGears is null || data.GetGearUpgrade(dynamicData.GearLevel) is not { } current) return;
        foreach (var slot in dynamicData.CurrentGears)
            if (current.GetCharacterGearData(slot) is { } gear) stats.Add(GearCollection.Instance.FindGearData(gear.GearId)?.Stats);
    }

    private static void Grow(CharacterPrimaryStat stats, CharacterPrimaryStat by, float unit)
    {
        stats.Health = Grow(stats.Health, by.Health, unit);
        stats.Damage = Grow(stats.Damage, by.Damage, unit);
        stats.Armor = Grow(stats.Armor, by.Armor, unit);
        stats.Focus = Grow(stats.Focus, by.Focus, unit);
        stats.Resistance = Grow(stats.Resistance, by.Resistance, unit);
    }

    private static int Grow(int value, int by, float unit) => UpgradeUtility.GetUpgradedAmount(value, by / unit);
}

public static class UpgradeUtility
{
    /// <summary>The value with a share of itself on top, raised to the next whole number.</summary>
    public static int GetUpgradedAmount(int baseValue, float upgradeAmount) =>
        baseValue + (int)MathF.Ceiling(baseValue * upgradeAmount);
}
