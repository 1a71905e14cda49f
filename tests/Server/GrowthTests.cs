/*
 * Checks prices and limits of growing: unlocking, stars, food, cards and gear. No server runs
 * here; the tests call Characters and Gears directly on a Player made by NewPlayer, and read the
 * result from his ledger and his record. Each test enters the account before it touches the player
 * and stays inside until its end. Refusals are caught by Refused, which gives back the error's
 * key, and the balances afterwards show whether the price was taken.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;

namespace Cowbell.Tests;

/// <summary>What a player gives so that his animals grow: the whole price, once, and nothing for what can't be.</summary>
public sealed class GrowthTests
{
    private const string Hero = "Onagar";

    /// <summary>
    /// The price is 30 shards: with 29 he is refused, and of 29 + 11 = 40 there are 10 left. This
    /// also shows that the refused attempt took nothing.
    /// </summary>
    [Fact]
    public async Task AHeroJoinsForHisShardsAndOnlyOnce()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Give(new BankItem("Fox_Shard", 29));
        Assert.Equal(ErrorKeys.NotEnoughCurrency, Refused(() => Characters.Unlock(player, new("Fox"))));
        player.Ledger.Give(new BankItem("Fox_Shard", 11));

        var reply = Characters.Unlock(player, new("Fox"));

        Assert.Equal(("Fox", 1, 10L), (reply.Character!.Id, reply.Character.RankLevel, player.Ledger["Fox_Shard"]));
        // A second unlocking is invalid in itself and not a question of money, though the ten
        // shards left would not pay for it either.
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Characters.Unlock(player, new("Fox"))));
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Characters.Unlock(player, new("Wolf"))));
    }

    [Fact]
    public async Task AStarTakesShardsAndCoinsUntilThereAreNoMore()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // The expected price comes from the definitions, so the test stays right when the prices
        // change.
        var star = UpgradeDefinition.Instance.GetRankUpgrade(1)!;
        player.Ledger.Give([new(Hero + "_Shard", 10_000), new(BankItemId.Coin, 1_000_000)]);
        // Read after the gift, because a new player may already own some of both.
        var (shards, coins) = (player.Ledger[Hero + "_Shard"], player.Ledger[BankItemId.Coin]);

        Characters.AddStar(player, new(Hero));

        Assert.Equal((shards - star.RequiredShard, coins - star.Cost!.Value), (player.Ledger[Hero + "_Shard"], player.Ledger[BankItemId.Coin]));
        while (Record(player).RankLevel < Record(player).GetCharacterData()!.RankUpgrades!.Count) Characters.AddStar(player, new(Hero));
        // Shards and coins were given in plenty, so what stops him here is the last star and not
        // the price.
        Assert.Equal(ErrorKeys.TopReached, Refused(() => Characters.AddStar(player, new(Hero))));
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Characters.AddStar(player, new("Wolf"))));
    }

    /// <summary>A beginner's animals may reach index 2, at 120 experience: two meals of 60, and not one more.</summary>
    [Theory]
    [InlineData("TrainingModule1", 1, null, 60)]
    [InlineData("TrainingModule1", 2, null, 120)]
    [InlineData("TrainingModule1", 3, "TrainingModuleWarning", 0)]
    [InlineData("TrainingModule1", 6, "NotEnoughCurrencyError", 0)]
    [InlineData("TrainingModule1", long.MaxValue, "NotEnoughCurrencyError", 0)]
    [InlineData("TrainingModule1", -1, "InvalidInputError", 0)]
    [InlineData("Coin", 1, "InvalidInputError", 0)]
    public async Task FoodIsEatenAsFarAsItHelps(string food, long count, string? refusal, int gained)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Exactly five meals, which parts the cases: 3 are there but would go past 120 experience,
        // 6 are more than he has. The largest long must be refused as unpayable too, without
        // overflowing into a small price, and -1 must not become a gift.
        player.Ledger.Set("TrainingModule1", 5);
        var coins = player.Ledger[BankItemId.Coin];
        void Train() => Characters.Train(player, new UpgradeXPRequest { CharacterId = Hero, XPModules = [new BankItem(food, count)] });

        if (refusal is null) Train();
        else Assert.Equal(refusal, Refused(Train));

        // The refused cases expect 0, so a refusal must not feed him part of the way.
        Assert.Equal(gained, Record(player).XP);
        // Each meal gives 60 experience and costs 10 coins. For 120 gained that is two meals: 3 of
        // 5 remain and 20 coins are gone. For a refusal both sums stay as they were.
        Assert.Equal((5 - gained / 60, coins - 10 * (gained / 60)), (player.Ledger["TrainingModule1"], player.Ledger[BankItemId.Coin]));
    }

    [Fact]
    public async Task ACardImprovesWhenItsOwnerIsReadyAndPaysEverything()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Sets a price of two kinds, 40 coins and 3 cores, so that the test can let one of them
        // run short while the other suffices.
        UpgradeDefinition.Instance.GetCardLevelUpgrade(0, 0)!.Cost = [new(BankItemId.Coin, 40), new(BankItemId.PowerCore, 3)];
        var improve = new UpgradeCardRequest { CharacterId = Hero, CardId = "Onagar-1" };
        // The level is looked at before the price: he has too little experience, and that is the
        // error he hears.
        Assert.Equal(ErrorKeys.RequiredCharacterLevel, Refused(() => Characters.ImproveCard(player, improve)));
        Record(player).XP = 5000;
        // One core short. The coins alone must not be enough.
        player.Ledger.Set(BankItemId.PowerCore, 2);
        Assert.Equal(ErrorKeys.NotEnoughCurrency, Refused(() => Characters.ImproveCard(player, improve)));
        player.Ledger.Set(BankItemId.PowerCore, 3);
        var coins = player.Ledger[BankItemId.Coin];

        Assert.Equal(1, Characters.ImproveCard(player, improve).Character!.GetCardLevel("Onagar-1"));
        Assert.Equal((0, coins - 40), (player.Ledger[BankItemId.PowerCore], player.Ledger[BankItemId.Coin]));
        // The card belongs to another animal, so it can't be improved through this one.
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Characters.ImproveCard(player, new UpgradeCardRequest { CharacterId = Hero, CardId = "Dog-1" })));
    }

    [Fact]
    public async Task GearIsMadeFromPartsWornOnceAndUsedUpByTheNextTier()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // The numbers give the prices: two better bells take 6 of 7 bells and 600 of 1000 coins,
        // that is 3 bells and 300 coins each.
        player.Ledger.Set(BankItemId.Coin, 1000);
        player.Ledger.Set("bell-1_Gear", 7);

        // Six bells make two better ones; the seventh is put on.
        Gears.Craft(player, new CraftGearRequest("bell-2_Gear", 2));
        Assert.Equal((1, 2, 400), (player.Ledger["bell-1_Gear"], player.Ledger["bell-2_Gear"], player.Ledger[BankItemId.Coin]));
        // One bell is left where three are needed; the 400 coins would have been enough.
        Assert.Equal(ErrorKeys.NotEnoughCurrency, Refused(() => Gears.Craft(player, new CraftGearRequest("bell-2_Gear", 1))));
        // A piece of the first tier isn't made from others, so asking for it is invalid and not
        // too dear.
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Gears.Craft(player, new CraftGearRequest("bell-1_Gear", 1))));
        Gears.Equip(player, new EquipGearRequest(Hero, 0));
        Assert.Equal(0, player.Ledger["bell-1_Gear"]);
        // Place 0 is taken now. This is refused as invalid, not for want of another bell.
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Gears.Equip(player, new EquipGearRequest(Hero, 0))));
        // With one piece worn the tier is not complete, so it can't be raised.
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Gears.RaiseTier(player, new(Hero))));

        // The fifth and sixth piece want a higher level.
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Gears.Equip(player, new EquipGearRequest(Hero, 5))));
        // Enough experience for the pieces that were refused above.
        Record(player).XP = 2000;
        foreach (var kind in (string[])["collar", "shoe", "belt", "cloak", "charm"]) player.Ledger.Set($"{kind}-1_Gear", 1);
        // The five other pieces still lie in the ledger: raising to tier 1 puts them on by itself
        // and uses them up together with the bell, so nothing is worn afterwards.
        var reply = Gears.RaiseTiers(player, new(Hero, 1));
        Assert.Equal((1, 0), (reply.Character!.GearLevel, reply.Character.CurrentGears!.Count));
        Assert.Equal(0, player.Ledger["charm-1_Gear"]);
        // For tier 2 the pieces are missing, and here that counts as not being able to pay.
        Assert.Equal(ErrorKeys.NotEnoughCurrency, Refused(() => Gears.RaiseTiers(player, new(Hero, 2))));
    }

    /// <summary>
    /// Looks the animal up anew each time, so the tests see the present state and not an earlier
    /// copy.
    /// </summary>
    private static CharacterDynamicData Record(Player player) => player.Record.Characters.GetUserCharacterData(Hero)!;

    /// <summary>
    /// Throws accepts exactly a Refusal: any other exception, or none, fails the test.
    /// </summary>
    private static string Refused(Action action) => Assert.Throws<Refusal>(action).Error.RichMessage!.Key!;

    private static async Task<Player> NewPlayer()
    {
        var content = await TestServer.NewContent();
        var player = new Player("1", new PlayerRecord(), [], content, new Cowbell.Rules.Core.GameClock(TimeProvider.System));
        // Held just for the welcome and released on return, which is why each test enters the
        // account again itself.
        using var _ = player.Account.Enter();
        // Written with its full name because inside this class NewPlayer means the method.
        Cowbell.Server.Players.NewPlayer.Welcome(player, 1);
        return player;
    }
}
