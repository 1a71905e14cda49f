/*
 * Tests the numbers behind a character and its gear. CharacterUtility adds up what levels, stars,
 * gear and food give to the base stats, reading the steps of experience and the gear from the
 * entered catalogue. GearRequirementPlan needs no entered catalogue: it gets a collection and a
 * stock, and keeps count of what is consumed, created and paid over successive calls.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Tests.Definitions;

/// <summary>What a character is worth, and what its gear takes.</summary>
public sealed class CharacterUtilityTests
{
    private static readonly CharacterPrimaryStat _ten = new() { Health = 10, Damage = 10, Armor = 10, Focus = 10, Resistance = 10 };

    [Fact]
    public void Power_is_one_number_for_five()
    {
        var data = new CharacterData { BaseStats = new CharacterStat { Health = 1000, Damage = 100, Armor = 50, Focus = 20, Resistance = 10 } };
        Assert.Equal(137, CharacterUtility.CalculatePower(data, null));
    }

    /// <summary>
    /// From 333 damage, two level upgrades add 20, a finished gear level adds 10 and the bell in a
    /// slot 5 more. A star upgrade of 100 and food of 10 each add a tenth, rounded up to 34. Simply
    /// added, all would give 436; the expected 445 fits levels first (353), then stars (389), gear
    /// (404) and food on top of it all.
    /// </summary>
    [Theory]
    [InlineData("levels", 353)]
    [InlineData("stars", 367)]
    [InlineData("gear level", 343)]
    [InlineData("gear in its slots", 348)]
    [InlineData("food", 367)]
    [InlineData("all", 445)]
    public void Levels_stars_gear_and_food_make_stronger_each_in_its_way(string what, int damage)
    {
        var catalogue = new Catalogue();
        // 15 experience covers these three steps, but the character has only two upgrades, so no
        // more than two count.
        catalogue.UpgradeDefinition.XPUpgrades = [new XPUpgradeData { RequiredXP = 5 }, new XPUpgradeData { RequiredXP = 5 }, new XPUpgradeData { RequiredXP = 5 }];
        catalogue.GearCollection.Items = [new GearData { Id = "bell", Stats = new CharacterPrimaryStat { Damage = 5 } }];
        using var _ = Current.Enter(catalogue);
        var gears = new CharacterGearUpgrade { Gears = [new CharacterGearData { GearId = "bell" }], Stats = _ten };
        var data = new CharacterData
        {
            BaseStats = new CharacterStat { Damage = 333 },
            XPUpgrades = [new CharacterXPUpgrade { Upgrade = _ten }, new CharacterXPUpgrade { Upgrade = _ten }],
            RankUpgrades = [new CharacterRankUpgrade(), new CharacterRankUpgrade { Upgrade = new CharacterPrimaryStat { Damage = 100 } }],
            GearUpgrades = [gears, gears],
        };
        var owned = new CharacterDynamicData();
        if (what is "levels" or "all") owned.XP = 15;
        if (what is "stars" or "all") owned.RankLevel = 2;
        if (what is "gear level" or "gear in its slots" or "all") owned.GearLevel = 1;
        if (what is "gear in its slots" or "all") owned.CurrentGears = [0];
        if (what is "food" or "all") owned.Boost = _ten;
        Assert.Equal(damage, CharacterUtility.CalculateStats(data, owned).Damage);
    }

    [Fact]
    public void Missing_gear_is_made_from_its_parts_and_a_recipe_without_end_fails()
    {
        var collection = new GearCollection
        {
            Items =
            [
                new GearData { Id = "bell", Cost = 10, Parents = [new GearBankItem { Id = "tin", Value = 2 }, new GearBankItem { Id = "rope", Value = 1 }] },
                new GearData { Id = "tin" }, new GearData { Id = "rope" },
                new GearData { Id = "egg", Parents = [new GearBankItem { Id = "hen", Value = 1 }] }, new GearData { Id = "hen", Parents = [new GearBankItem { Id = "egg", Value = 1 }] },
            ],
        };
        // Three bells are wanted and one is in stock, so two are made from 4 tin and 2 rope for 20
        // coins.
        var plan = new GearRequirementPlan(collection, new Dictionary<string, long> { ["bell"] = 1, ["tin"] = 5, ["rope"] = 2 });
        Assert.True(plan.TryConsume("bell", 3));
        Assert.Equal((20, 1, 4, 2), (plan.CoinCost, plan.Consumed["bell"], plan.Consumed["tin"], plan.Consumed["rope"]));
        // The plan remembers the first call: 1 tin and no rope are left, too little for another
        // bell.
        Assert.False(plan.TryConsume("bell", 1));
        // Egg needs hen and hen needs egg, so the search must notice the circle and give up.
        Assert.False(new GearRequirementPlan(collection, new Dictionary<string, long>()).TryConsume("egg", 1));
        // Twice long.MaxValue tin doesn't fit a long; the answer must be false, not an exception
        // or a wrapped number.
        Assert.False(new GearRequirementPlan(collection, new Dictionary<string, long> { ["tin"] = long.MaxValue }).TryConsume("bell", long.MaxValue));

        var output = new GearRequirementPlan(collection, new Dictionary<string, long> { ["bell"] = 1, ["tin"] = 2, ["rope"] = 1 });
        // The bell in stock counts towards the two, so only one is created, for 10 coins.
        Assert.True(output.TryCraftOutput("bell", 2));
        Assert.Equal((1, 10), (output.Created["bell"], output.CoinCost));
    }
}
