/*
 * Works out whether the player can lift a character from its present gear level to a target, and
 * at what price. TryCreate copies the wallet's gear amounts into a single GearRequirementPlan, and
 * TryInstall draws the open slots of one level after another from it, so a piece used at one level
 * is gone for the next. The wallet is only read here.
 */
using System.Diagnostics.CodeAnalysis;

namespace Cowbell.Rules.Definitions;

/// <summary>What it takes to lift a character to a gear level, if the player has it.</summary>
public sealed record GearUpgradePlan(int TargetLevel, long CoinCost, IReadOnlyDictionary<string, long> Consumed, int InstalledCount)
{
    /// <inheritdoc cref="GearRequirementPlan.Price"/>
    public IReadOnlyList<BankItem> Price => GearRequirementPlan.PriceOf(Consumed, CoinCost);

    public static bool TryCreate(
        CharacterData? character, CharacterDynamicData? state, int target, [NotNullWhen(true)] out GearUpgradePlan? plan)
    {
        plan = null;
        var collection = GearCollection.Instance;
        if (character?.GearUpgrades is not { } upgrades || state is null || collection.Items is not { } items) return false;
        // Going from level 2 to 4 fills the slots of levels 2 and 3, and needs at least 4 upgrades
        // listed.
        if (state.GearLevel >= target || upgrades.Count < target) return false;

        var inventory = new Dictionary<string, long>();
        foreach (var item in items) inventory[item.Id] = UserWallet.Instance[item.Id];
        var requirement = new GearRequirementPlan(collection, inventory);
        var installed = 0;
        for (var level = state.GearLevel; level < target; level++)
            if (!TryInstall(character.GetGearUpgrade(level), state, level, requirement, ref installed)) return false;

        // Coins are compared last, because making missing pieces at any level can still raise the
        // cost.
        if (UserWallet.Instance[BankItemId.Coin] < requirement.CoinCost) return false;
        plan = new GearUpgradePlan(target, requirement.CoinCost, requirement.Consumed, installed);
        return true;
    }

    private static bool TryInstall(
        CharacterGearUpgrade? upgrade, CharacterDynamicData state, int level, GearRequirementPlan requirement, ref int installed)
    {
        if (upgrade?.Gears is not { Count: CharacterGearUpgrade.SlotCount } gears) return false;
        for (var slot = 0; slot < CharacterGearUpgrade.SlotCount; slot++)
        {
            // Worn gear counts at the present level only; later levels need a piece for every
            // slot.
            if (level == state.GearLevel && state.IsGearEquipped(slot)) continue;
            // XPLevel is compared one higher: gear with UnlockLevel 10 needs an XPLevel of at
            // least 9.
            if (gears[slot] is not { } gear || state.XPLevel + 1 < gear.UnlockLevel) return false;
            if (!requirement.TryConsume(gear.GearId, 1)) return false;
            installed++;
        }

        return true;
    }
}
