using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Game.Pages.Animals;

/// <summary>How much stronger somebody would be if he got all that lies ready for him. A star isn't among it: it takes most of the player's coins, and he may save them for somebody else.</summary>
internal static class Potential
{
    /// <summary>For less nobody needs to be reminded.</summary>
    private const double Much = .05;

    /// <summary>Whoever would gain most, if that is much: he stands at the end of every list that begins with the strongest. Null where everybody is cared for.</summary>
    public static CharacterData? FindGreatest(IEnumerable<CharacterData> among) =>
        among.Select(static data => (Data: data, Own: UserCharacterCollection.Instance.GetUserCharacterData(data.Id))).Where(static hero => hero is { Own: not null, Data.RequiresVisualUpdate: false })
            .Select(static hero => (hero.Data, Now: CharacterUtility.CalculatePower(hero.Data, hero.Own), Then: CharacterUtility.CalculatePower(hero.Data, Grow(hero.Data, hero.Own!))))
            .Where(static hero => IsMuch(hero.Then - hero.Now, hero.Now)).OrderByDescending(static hero => hero.Then - hero.Now).Select(static hero => hero.Data).FirstOrDefault();

    /// <summary>Whether the player would feel it in a battle.</summary>
    public static bool IsMuch(int gain, CharacterData data, CharacterDynamicData own) => IsMuch(gain, CharacterUtility.CalculatePower(data, own));

    private static bool IsMuch(int gain, int power) => gain > power * Much;

    /// <summary>How much stronger somebody gets by one thing.</summary>
    public static int Gain(CharacterData data, CharacterDynamicData own, Action<CharacterDynamicData> grow)
    {
        var grown = BattleCopy.CopyCharacterData(own);
        grow(grown);
        return CharacterUtility.CalculatePower(data, grown) - CharacterUtility.CalculatePower(data, own);
    }

    private static CharacterDynamicData Grow(CharacterData data, CharacterDynamicData own)
    {
        var (grown, upgrades, wallet) = (BattleCopy.CopyCharacterData(own), UpgradeDefinition.Instance, UserWallet.Instance);
        if (Growth.CanTrain(own, wallet).IsOpen)
        {
            var food = upgrades.TrainingModules.OfType<TrainingModuleData>().Sum(food => wallet[food.Name] * food.XPIncrease);
            var full = upgrades.GetAccumulatedCharacterXPForLevel(upgrades.GetHighestTraining(data, ProfileLevel.Index));
            grown.XP = (int)Math.Max(own.XP, Math.Min(full, own.XP + food));
        }
        // Whole tiers, where his things are enough for them, else what he can put on.
        var tier = own.GearLevel;
        while (tier < (data.GearUpgrades?.Count ?? 0) && GearUpgradePlan.TryCreate(data, own, tier + 1, out _)) tier++;
        if (tier > own.GearLevel) (grown.GearLevel, grown.CurrentGears) = (tier, []);
        else grown.CurrentGears = [.. own.CurrentGears ?? [], .. GearSlot.AllOf(data, own).Index().Where(static slot => slot.Item is { IsAtHand: true, IsTooEarly: false }).Select(static slot => slot.Index)];
        return grown;
    }
}
