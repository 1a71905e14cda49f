/*
 * Tests the supply shop and the payments that a game reports for itself, by sending requests to
 * Shop and ClientPayments and reading the player's ledger afterwards. Most shop tests first ask
 * for the shelves, since Purchase and Refresh compare what the player says he has seen with what
 * is on offer now. New goods come when _clock moves on by ResetIntervalMinutes, which is how the
 * tests get many fillings from one player. Some tests change definitions in place, which they may
 * do because NewPlayer loads content anew for each player.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Wire;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;

namespace Cowbell.Tests;

public sealed partial class RulesTests
{
    /// <summary>
    /// The tab and the shelf that Shelf reads, and that the purchases here use unless a row asks
    /// for another.
    /// </summary>
    private const string Main = "Main", Gears = "Gears";

    /// <summary>What a player sees is what he gets, once, for the price that he saw; whatever else he asks for he hears why not, and pays nothing.</summary>
    [Theory]
    [InlineData("", null)]
    [InlineData("again", ErrorKeys.SupplyAlreadyPurchased)]
    [InlineData("another thing", ErrorKeys.SupplyOfferChanged)]
    [InlineData("yesterday's price", ErrorKeys.SupplyOfferChanged)]
    [InlineData("more of it", ErrorKeys.SupplyOfferChanged)]
    [InlineData("no such place", ErrorKeys.SupplyOfferChanged)]
    [InlineData("no such shelf", ErrorKeys.InvalidInput)]
    [InlineData("too early", ErrorKeys.SupplyTabLocked)]
    [InlineData("no event", ErrorKeys.SupplyTabLocked)]
    [InlineData("poor", ErrorKeys.NotEnoughCurrency)]
    public async Task AnOfferIsSoldAsItWasSeen(string fault, string? refusal)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Set(BankItemId.Coin, fault == "poor" ? 1 : 10_000);
        // The event's tab gets a shelf of this name so that "no event" is refused because the tab
        // is locked, and not because the shelf is unknown, which would be InvalidInput as for
        // "Attic".
        SupplyDefinition.Instance.Tabs!.Find(tab => tab!.Id == "Event")!.SubTabs!.Add(new SupplySubTabData { Id = Gears });
        var offer = Shelf(player).Offers![0];
        var (item, price) = (offer.Item!, offer.Price!);
        // Starts from a real offer and lets the fault change one point of it, so the refusal can
        // have only that cause. With an empty fault the request is exactly what the shelf shows.
        var request = new PurchaseSupplyRequest(fault switch { "too early" => "Heroes", "no event" => "Event", _ => Main }, fault switch { "no such shelf" => "Attic", "too early" => "Season1", _ => Gears },
            fault == "no such place" ? 99 : 0, fault == "another thing" ? "Cow_Shard" : item.Id)
        {
            // The copy leaves the shop's offer alone; only what the player claims to have seen is
            // altered, for example a price one lower than the real one.
            Seen = offer with
            {
                Item = new BankItem(item.Id, fault == "more of it" ? 100 : item.Value),
                Price = new BankItem(price.Id, fault == "yesterday's price" ? price.Value - 1 : price.Value),
            },
        };
        // The first purchase happens before the balances are noted, so the check below covers the
        // second one alone.
        if (fault == "again") Shop.Purchase(player, request);
        var (coins, held) = (player.Ledger[BankItemId.Coin], player.Ledger[item.Id]);

        if (refusal is not null)
        {
            Assert.Equal(refusal, Refused(() => Shop.Purchase(player, request)));
            // Neither the coins nor the goods may have moved after a refusal.
            Assert.Equal((coins, held), (player.Ledger[BankItemId.Coin], player.Ledger[item.Id]));
            return;
        }
        var reply = Shop.Purchase(player, request);
        Assert.Equal((coins - price.Value, held + item.Value), (player.Ledger[BankItemId.Coin], player.Ledger[item.Id]));
        // The reply carries the shelf as it now is: slot 0 is sold and the other four are still to
        // be had.
        Assert.Equal([true, false, false, false, false], reply.SubTab!.Offers!.Select(known => known.Purchased));
        // The deed is kept under the name of its metric, and one purchase counts once, whatever
        // the amount of goods.
        Assert.Equal(1, player.Record.Deeds[$"{AchievementMetric.SupplyPurchases}"]);
        AssertBalanced(player);
    }

    /// <summary>Each time it costs more, until the shelf stays as it is; with the next goods everything begins anew.</summary>
    [Fact]
    public async Task AShelfIsFilledAnewForAPrice()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Enough of both currencies that no step fails for want of them.
        player.Ledger.Set(BankItemId.PowerCore, 1000);
        player.Ledger.Set(BankItemId.Coin, 1000);
        var costs = SupplyDefinition.Instance.RefreshCosts;
        // The costs are a ladder: the first refill takes the first cost, the second the next, and
        // so on to the end of the list.
        foreach (var cost in costs)
        {
            var shelf = Shelf(player);
            Assert.Equal(cost, shelf.RefreshCost!.Value);
            // Something must be sold before the refill, or the check that nothing is marked as
            // purchased would prove nothing. No Seen is sent, and the purchase is accepted without
            // it.
            Shop.Purchase(player, new PurchaseSupplyRequest(Main, Gears, 2, shelf.Offers![2].Item!.Id));
            // Read after the purchase, so that the difference is the cost of the refill alone.
            var gems = player.Ledger[BankItemId.PowerCore];
            var refilled = Shop.Refresh(player, new RefreshSupplyRequest(Main, Gears) { Seen = shelf.RefreshCost });
            Assert.Equal(gems - cost, player.Ledger[BankItemId.PowerCore]);
            Assert.DoesNotContain(refilled.SubTab!.Offers!, offer => offer.Purchased);
        }
        // When the ladder is used up the shelf names no cost, and a refresh is refused rather than
        // given at the last price.
        Assert.Null(Shelf(player).RefreshCost);
        Assert.Equal(ErrorKeys.SupplyOfferChanged, Refused(() => Shop.Refresh(player, new RefreshSupplyRequest(Main, Gears))));
        // New goods put the ladder back to its first step.
        _clock.Now += TimeSpan.FromMinutes(SupplyDefinition.Instance.ResetIntervalMinutes);
        // He saw the first price before he slept.
        Assert.Equal(ErrorKeys.SupplyOfferChanged, Refused(() => Shop.Refresh(player, new RefreshSupplyRequest(Main, Gears) { Seen = new BankItem(BankItemId.PowerCore, costs[^1]) })));
        // The refused refresh must not have moved the ladder either.
        Assert.Equal(costs[0], Shelf(player).RefreshCost!.Value);
        AssertBalanced(player);
    }

    /// <summary>A beginner can pay for the first shelf with coins, sees no shelf that is empty for him, and finds above all what finishes something that he has begun.</summary>
    [Fact]
    public async Task ShelvesKnowWhatThePlayerHasBegun()
    {
        const int Fillings = 100;
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Three shards make the dog something that he has begun, which the draw should favour.
        player.Ledger.Set("Dog_Shard", 3);
        var (shards, dogs) = (0, 0);
        // Each round moves the clock by one reset interval, so each looks at a new filling.
        for (var filling = 0; filling < Fillings; filling++, _clock.Now += TimeSpan.FromMinutes(SupplyDefinition.Instance.ResetIntervalMinutes))
        {
            var offers = Shop.Get(player, new GetSupplyRequest()).Tabs.Find(static tab => tab.Id == Main)!.FindSubTab("Daily")!.Offers!;
            Assert.All(offers, static offer => Assert.Equal(BankItemId.Coin, offer.Price!.Id));
            Assert.Equal(["Season1"], Shop.Get(player, new GetSupplyRequest()).Tabs.Find(static tab => tab.Id == "Heroes")!.SubTabs!.ConvertAll(static shelf => shelf.Id));
            shards += offers.Count(static offer => offer.Item!.Id.EndsWith("_Shard", StringComparison.Ordinal));
            dogs += offers.Count(static offer => offer.Item!.Id == "Dog_Shard");
        }
        // The shards come to one for each filling on average: 100 fillings, 100 shard offers.
        Assert.Equal(Fillings, shards);
        // The draw is left to chance, so a range is asked for: between 45 and 80 of the 100
        // fillings offer the dog.
        Assert.InRange(dogs, Fillings * 0.45, Fillings * 0.8);
    }

    /// <summary>Nobody is offered shards of an animal that has all its stars, or whose next one is only to be paid; other goods lie there, and none of them twice.</summary>
    [Fact]
    public async Task WhoHasAllStarsIsNotForSale()
    {
        string[] done = ["Onagar", "Dog", "Goat"];
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Set(BankItemId.XP, UpgradeDefinition.Instance.LevelUpgrades[8]!.AccumulatedXP);
        foreach (var animal in done)
        {
            player.Record.Characters.AddCharacter(animal, userInteracted: true);
            // A rank equal to the number of rank upgrades means that no star is left to gain.
            player.Record.Characters.GetUserCharacterData(animal)!.RankLevel = CharacterCollection.Instance.GetCharacter(animal)!.RankUpgrades!.Count;
        }
        // The goat is the second case: it lacks stars, but he holds 1000 shards for the next one
        // and needs no more of them.
        player.Record.Characters.GetUserCharacterData("Goat")!.RankLevel = 1;
        player.Ledger.Set("Goat_Shard", 1000);
        for (var filling = 0; filling < 20; filling++, _clock.Now += TimeSpan.FromMinutes(SupplyDefinition.Instance.ResetIntervalMinutes))
        {
            var offers = Shop.Get(player, new GetSupplyRequest()).Tabs.Find(static tab => tab.Id == "Heroes")!.FindSubTab("Season1")!.Offers!.ConvertAll(static offer => offer.Item!.Id);
            // Five different ids, so the places that these animals leave are filled, and not with
            // doubles.
            Assert.Equal(5, offers.Distinct().Count());
            Assert.DoesNotContain(offers, offer => done.Contains(offer.Replace("_Shard", "")));
        }
    }

    /// <summary>A game that says what it has paid its player is believed only where the currency's definition lets it.</summary>
    [Theory]
    [InlineData(true, true, 5, null, 108)]
    [InlineData(true, false, 5, ErrorKeys.InvalidInput)]
    [InlineData(true, true, -5, ErrorKeys.InvalidInput)]
    [InlineData(false, true, 5, null, 92)]
    [InlineData(false, false, 5, ErrorKeys.InvalidInput)]
    [InlineData(false, true, 500, "WalletNegativeError")]
    public async Task AGameChangesOnlyWhatItMay(bool isSource, bool isAllowed, int amount, string? refusal, int held = 0)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Set(BankItemId.Coin, 100);
        var coin = BankDef.Instance.Currencies[BankItemId.Coin];
        // Both rights are set together; isSource decides which of them the call puts to the test.
        coin.ClientCanSource = coin.ClientCanSink = isAllowed;
        // The same currency stands twice in the batch and must be added up: 3 and 5 make 8, so 100
        // becomes 108 or 92. In the row with -5 the 3 must not hide the negative item.
        var batch = new BankItemsDTO().WithItem(BankItemId.Coin, 3).WithItem(BankItemId.Coin, amount);
        void Change()
        {
            if (isSource) ClientPayments.Source(player, batch);
            else ClientPayments.Sink(player, batch);
        }

        if (refusal is not null)
        {
            Assert.Equal(refusal, Refused(Change));
            // Rows with a refusal give no balance, so the default of held is never read.
            return;
        }
        Change();
        Assert.Equal(held, player.Ledger[BankItemId.Coin]);
    }

    /// <summary>
    /// Asks the shop anew at each call, so the result shows purchases, refills and the clock as
    /// they are at that moment.
    /// </summary>
    private static SupplySubTabStatus Shelf(Player player) => Shop.Get(player, new GetSupplyRequest()).Tabs.Find(tab => tab.Id == Main)!.FindSubTab(Gears)!;
}
