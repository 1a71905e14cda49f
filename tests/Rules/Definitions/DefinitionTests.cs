/*
 * Tests what the definitions answer about a player: the level, where an item can be found, what
 * the shop, orbs and events offer, and whether gear can be made. Most tests build a small
 * definition by hand, so the expected numbers follow from the values in the test itself. Where the
 * answer depends on the player, the account is entered and its wallet filled first, as progress,
 * fragments and coins are all read from there. Definitions reached through Instance are put into
 * the account's catalogue before they are asked.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Tests.Definitions;

public sealed class DefinitionTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each case, so changes to the wallet or catalogue
    /// don't reach the next one.
    /// </summary>
    private readonly Account _account = Game.NewAccount();

    /// <summary>
    /// The thresholds are totals, and reaching one is enough: 99 is still level 0, 100 is level 1.
    /// Past the last one the level stays 3 and the last threshold, 600, is given as the next.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 100)]
    [InlineData(99, 0, 100)]
    [InlineData(100, 1, 300)]
    [InlineData(700, 3, 600)]
    public void Experience_gives_the_players_level(int xp, int level, int next)
    {
        var upgrades = new UpgradeDefinition { LevelUpgrades = [new() { AccumulatedXP = 100 }, new() { AccumulatedXP = 300 }, new() { AccumulatedXP = 600 }] };
        Assert.Equal((level, next), upgrades.GetProfileLevel(xp));
    }

    [Fact]
    public void A_level_offers_what_it_can_still_give()
    {
        using var _ = _account.Enter();
        // The campaign's LevelId names the wallet entry that counts the levels won, here the first
        // two.
        _account.Wallet["Level"] = 2;
        LevelData First(string id) => new() { FirstTimeRewards = [new() { Items = [new(id, 1)] }] };
        LevelData Always(string id) => new() { GuaranteedRewards = new() { Items = [new(id, 1)] } };
        var campaign = new CampaignData { Id = "Tale", LevelId = "Level", Levels = [First("Bell"), Always("Bell"), First("Bell"), Always("Bell")] };
        _account.Catalogue.LevelCollection = new() { Campaigns = [campaign] };

        // Level is an index from 0. Level 0 has given its one bell and is missing, level 1 gives
        // again, level 2 is next to be played, and level 3 is listed but still locked.
        Assert.Equal([(1, true), (2, true), (3, false)], LevelCollection.Instance.FindItemInCampaign("Bell").Select(found => (found.Level, found.IsUnlocked)));
        // Nobody is sent into a battle that waits for a higher commander.
        campaign.Levels[2].RequiredLevel = 99;
        Assert.Equal([1], LevelCollection.Instance.FindItemInCampaign("Bell").Where(found => found.IsUnlocked).Select(found => found.Level));
        // A preview lists its levels, but none of them counts as unlocked.
        campaign.IsPreview = true;
        Assert.DoesNotContain(LevelCollection.Instance.FindItemInCampaign("Bell"), found => found.IsUnlocked);
    }

    /// <param name="won">Of four levels. The first gives its bell once, the third always, and the last waits for a higher commander.</param>
    [Theory]
    [InlineData(0, "Bell", true)]
    [InlineData(1, "Bell", false)]
    [InlineData(2, "Bell", true)]
    [InlineData(3, "Bell", true)]
    [InlineData(3, "Medal", false)]
    public void A_challenge_offers_what_can_be_reached(int won, string wanted, bool isOffered)
    {
        using var _ = _account.Enter();
        // The wallet entry is the challenge's id followed by _Level. With 0 won the first bell is
        // in reach. With 1 it is gone, the next level has no prize, and the third isn't reached
        // yet. With 2 the third is next, and with 3 it can be repeated. The medal is then next in
        // turn, but its lock keeps it away.
        _account.Wallet["Pit_Level"] = won;
        _account.Catalogue.ChallengeCollection = new()
        {
            Challenges =
            [
                new()
                {
                    Id = "Pit",
                    Levels =
                    [
                        new() { FirstTimeRewards = [new() { Items = [new("Bell", 1)] }] }, new(),
                        new() { GuaranteedRewards = new() { Items = [new("Bell", 1)] } },
                        new() { Locks = [new ProfileLevelLock { Level = 99 }], GuaranteedRewards = new() { Items = [new("Medal", 1)] } },
                    ],
                },
            ],
        };
        Assert.Equal(isOffered, ChallengeCollection.Instance.FindItemInChallenges(wanted).Count > 0);
    }

    /// <summary>
    /// A slot uses the pool with the highest MinLevel that the player has reached, in whatever
    /// order the pools are listed. At 12, Season1 has moved on from early to late and no longer
    /// sells the Cow, while Season2 has just begun with early. At 25 both have moved on to other
    /// pools.
    /// </summary>
    [Theory]
    [InlineData(5, "Season1")]
    [InlineData(12, "Season2")]
    [InlineData(25, "")]
    public void The_shop_fills_its_shelves_by_the_players_level(int profileLevel, string subTabs)
    {
        var supply = new SupplyDefinition
        {
            Pools = [Pool("early", "Cow"), Pool("late", "Fox"), Pool("last", "Pig")],
            Tabs =
            [
                new() { Id = "Heroes", SubTabs = [SubTab("Season1", (1, "early"), (10, "late")), SubTab("Season2", (20, "last"), (10, "early"))] },
                new() { Id = "Closed", Disabled = true, SubTabs = [SubTab("Season1", (1, "early"))] },
            ],
        };
        Assert.Equal(subTabs, string.Join(",", supply.FindItemInSupply("Cow", profileLevel).Select(found => found.SubTabId)));

        static SupplyPoolData Pool(string id, string item) => new() { Id = id, Entries = [new() { Item = new(item, 1), Price = new("Coin", 1) }] };
        static SupplySubTabData SubTab(string id, params (int Level, string Pool)[] pools) =>
            new() { Id = id, Slots = [new() { Pools = [.. pools.Select(pool => new SupplySlotPoolData { MinLevel = pool.Level, Pool = pool.Pool })] }] };
    }

    /// <summary>
    /// 25 fragments at 10 each make 2 orbs, and fragments go before currency. With 5 there is no
    /// orb, so 100 cores at 30 each buy 3. A negative balance gives 0 orbs and not a negative
    /// count.
    /// </summary>
    [Theory]
    [InlineData(25, 0, 2, "Fragments", 2)]
    [InlineData(5, 100, 0, "Currency", 3)]
    [InlineData(-5, 0, 0, "Currency", 0)]
    public void An_orb_is_opened_with_fragments_or_bought(int fragments, int cores, int orbs, string payment, int affordable)
    {
        using var _ = _account.Enter();
        (_account.Wallet["Fragment"], _account.Wallet["PowerCore"]) = (fragments, cores);
        var orb = new OrbData { Id = "orb", Cost = new("Fragment", 10), CurrencyCost = new("PowerCore", 30) };
        Assert.Equal((orbs, payment, affordable), (orb.OrbCount, orb.PaymentMethod, orb.AffordableCount));
    }

    /// <summary>30 and 10 are three quarters and one; the same prize in both groups counts twice in the end. A dog with all stars needs no more fragments.</summary>
    [Fact]
    public void Odds_add_up_over_the_groups_of_a_place()
    {
        using var _ = _account.Enter();
        _account.Characters.UpdateCharacterData(new CharacterDynamicData("Dog", userInteracted: true) { RankLevel = 99 });
        OrbPillarItem Group(float chance, params WeightedBankItem[] prizes) => new() { Chance = chance, PossibleRewards = [.. prizes] };
        // The weight of 0 and the fragments of the finished Dog drop out, which leaves 4 as the
        // sum of weights: 3 for the coins, 75 percent, and 1 for the experience, 25 percent. The
        // two entries of 100 Coin become one line.
        var first = Group(30, new("Coin", 100, 1), new("Coin", 100, 2), new("XP", 5, 1), new("XP", 9, 0), new("Dog_Shard", 5, 4));
        // The missing group and the one without chance or prizes must be passed over without
        // failing.
        var pillar = new OrbPillarData { Items = [first, null, Group(10, new("Coin", 100, 1), new("Coin", 200, 1)), Group(0)] };

        // The coins' final odds are 0.75 × 75 + 0.25 × 50 = 68.75. 200 Coin isn't listed, as only
        // the prizes of the first group are asked for.
        Assert.Equal("100 Coin 75 68.75, 5 XP 25 18.75", string.Join(", ", OrbOdds.Of(pillar, first).Select(odds => FormattableString.Invariant($"{odds.Prize} {odds.InGroup} {odds.Final}"))));
        // When the only prize is ruled out, shop credit takes its place, so the group isn't left
        // empty.
        Assert.Equal([BankItemId.ShopCredit], Group(1, new WeightedBankItem("Dog_Shard", 5, 1)).OpenRewards.Select(reward => reward.Id));
    }

    /// <summary>
    /// The time asked about is 100. An end of 0 means no end, and the end itself is already
    /// outside, so 0 to 100 is over. The next change is the coming start or end; 0 says that none
    /// will come, as for a disabled event or one that ends before it starts.
    /// </summary>
    [Theory]
    [InlineData(true, 0, 0, true, 0)]
    [InlineData(true, 50, 200, true, 200)]
    [InlineData(true, 150, 200, false, 150)]
    [InlineData(true, 0, 100, false, 0)]
    [InlineData(true, 200, 50, false, 0)]
    [InlineData(false, 0, 0, false, 0)]
    public void An_event_runs_between_its_times(bool enabled, long start, long end, bool active, long next)
    {
        var supplyEvent = new SupplyEventData { Enabled = enabled, StartTS = start, EndTS = end };
        Assert.Equal((active, next), (supplyEvent.IsActive(100), supplyEvent.NextChangeTS(100)));
    }

    /// <summary>
    /// Both ends belong to a band, so 1-10 and 10-20 share rank 10. Null means that the bands are
    /// sound, and the messages count bands from 1.
    /// </summary>
    [Theory]
    [InlineData("1-10 11-20", null)]
    [InlineData("0-10", "Daily reward band 1: From must be at least 1 (currently 0).")]
    [InlineData("1-3 5-4", "Daily reward band 2: To (4) must be greater than or equal to From (5).")]
    [InlineData("1-10 10-20", "Daily reward bands 1 (1–10) and 2 (10–20) overlap. Rank ranges include both endpoints. Use separate ranges such as 1–10 and 11–20.")]
    public void Ranks_get_one_prize_each(string bands, string? error) => Assert.Equal(error, ArenaDefinition.GetDailyRewardRangeError(
        [.. bands.Split(' ').Select(band => band.Split('-')).Select(ends => new ArenaRewardBand { From = int.Parse(ends[0]), To = int.Parse(ends[1]) })]));

    [Fact]
    public void Gear_is_made_when_parts_and_coins_are_there()
    {
        using var _ = _account.Enter();
        _account.Catalogue.GearCollection = new()
        {
            Items = [new() { Id = "A" }, new() { Id = "B", Cost = 10, Parents = [new() { Id = "A", Value = 2 }] }, new() { Id = "C", Cost = 5, Parents = [new() { Id = "B", Value = 1 }] }],
        };
        var gears = GearCollection.Instance;

        _account.Wallet["A"] = 2;
        // C needs one B for 5 coins, and B needs two A for 10, so the cost of 15 runs through the
        // whole recipe. It is told even when only the coins are missing.
        Assert.Equal((false, 15), gears.CanCraftGear("C", 1));
        _account.Wallet[BankItemId.Coin] = 15;
        Assert.Equal((true, 15), gears.CanCraftGear("C", 1));
        // Two C would need four A. When parts are missing, the cost is given as 0.
        Assert.Equal((false, 0), gears.CanCraftGear("C", 2));
        // A is a part of C only by way of B, so the search goes through all steps, and in one
        // direction only.
        Assert.True(gears.IsGearExistsInParents("C", "A"));
        Assert.False(gears.IsGearExistsInParents("A", "C"));
    }
}
