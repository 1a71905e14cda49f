/*
 * Checks the answers that Growth gives before a character is joined, starred, trained or taught a
 * card: the price, what is missing from the purse and the reason for a refusal. The first test
 * puts these questions in a small invented world of one hare, whose costs are round enough to work
 * out by hand. The second plays the real catalogue level by level and watches the price of
 * training. Growth is handed the purse but finds its definitions through the entered account.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Tests.Player;

/// <summary>A hare and what its growing costs. The wallet is another one than the account's: only what is handed in counts.</summary>
public sealed class GrowthTests
{
    /// <summary>
    /// Two RankUpgrades make two stars the top. Hop's second level needs character level 2, and
    /// Kick stays locked below gear level 2.
    /// </summary>
    private static readonly CharacterData _hare = new()
    {
        Id = "Hare", RequiredShard = 30, UnlockPrice = 100,
        RankUpgrades = [new(), new()], XPUpgrades = [new(), new(), new(), new()],
        Cards = [new CardData { Id = "Hop", Levels = [new(), new() { UnlockLevel = 2 }, new() { UnlockLevel = 3 }] }, new CardData { Id = "Kick", UnlockGearLevel = 2, Levels = [new(), new()] }],
    };

    /// <summary>
    /// A character level costs 100 XP, so level 2 begins at 100. The null in RankUpgrades fills
    /// index 0, and the step from one star to two is paid by entry 1.
    /// </summary>
    private static readonly UpgradeDefinition _upgrades = new()
    {
        XPUpgrades = [new() { RequiredXP = 100 }, new() { RequiredXP = 100 }, new() { RequiredXP = 100 }, new() { RequiredXP = 100 }],
        LevelUpgrades = [new() { AccumulatedXP = 10 }, new() { AccumulatedXP = 20 }, new() { AccumulatedXP = 30 }, new() { AccumulatedXP = 40 }],
        TrainingModules = [new() { Name = "Hay", XPIncrease = 150, Cost = new BankItem("Coin", 10) }],
        RankUpgrades = [null, new() { RequiredShard = 10, Cost = new BankItem("Coin", 50) }],
        CardUpgrades = [new() { LevelUpgrades = [new() { Cost = [new("Hay", 1), new("Coin", 40)] }] }],
    };

    /// <summary>
    /// A refusal still shows its price, except at the top, where there is nothing to buy. One Hay
    /// gives 150 XP: 199 + 150 = 349 passes with no XP in the purse, while 50 + 300 = 350 is warned
    /// about with 0 or 20 and passes with 30. "eat" without a number leaves the portion to Growth,
    /// which names one Hay even though none is held.
    /// </summary>
    [Theory]
    [InlineData("join", 0, 1, "Hare_Shard 30, Coin 100", "", "30 Hare_Shard, 100 Coin", "")]
    [InlineData("join", 0, 1, "Hare_Shard 29, Coin 40", "NotEnoughCurrencyError", "30 Hare_Shard, 100 Coin", "1 Hare_Shard, 60 Coin")]
    [InlineData("star", 0, 1, "Hare_Shard 10, Coin 50", "", "10 Hare_Shard, 50 Coin", "")]
    [InlineData("star", 0, 1, "Hare_Shard 10", "NotEnoughCurrencyError", "10 Hare_Shard, 50 Coin", "50 Coin")]
    [InlineData("star", 0, 2, "Hare_Shard 99, Coin 99", "TopReached", "", "")]
    [InlineData("eat 1", 199, 1, "Hay 1, Coin 10", "", "1 Hay, 10 Coin", "")]
    [InlineData("eat 2", 49, 1, "Hay 2, Coin 10", "NotEnoughCurrencyError", "2 Hay, 20 Coin", "10 Coin")]
    [InlineData("eat 2", 50, 1, "Hay 2, Coin 20", "TrainingModuleWarning", "2 Hay, 20 Coin", "")]
    [InlineData("eat 2", 50, 1, "Hay 2, Coin 20, XP 20", "TrainingModuleWarning", "2 Hay, 20 Coin", "")]
    [InlineData("eat 2", 50, 1, "Hay 2, Coin 20, XP 30", "", "2 Hay, 20 Coin", "")]
    [InlineData("eat", 0, 1, "Coin 10", "NotEnoughCurrencyError", "1 Hay, 10 Coin", "1 Hay")]
    [InlineData("learn Hop", 99, 1, "Hay 1, Coin 40", "RequiredCharacterLevelDesc", "1 Hay, 40 Coin", "")]
    [InlineData("learn Hop", 100, 1, "Hay 1, Coin 39", "NotEnoughCurrencyError", "1 Hay, 40 Coin", "1 Coin")]
    [InlineData("learn Hop", 100, 1, "Hay 1, Coin 40", "", "1 Hay, 40 Coin", "")]
    [InlineData("learn Kick", 100, 1, "Hay 1, Coin 40", "CardIsLockedError", "1 Hay, 40 Coin", "")]
    [InlineData("learn Hop 3", 300, 1, "Hay 1, Coin 40", "TopReached", "", "")]
    public void Growing_has_one_price_and_one_reason_why_not(string question, int xp, int stars, string held, string reason, string price, string missing)
    {
        using var _ = NewAccount().Enter();
        // The purse is written as "Id amount" pairs. Something left out is not held, as in the
        // star row that has shards but lacks all 50 Coin.
        var wallet = new TempWallet(held.Split(", ").Select(item => item.Split(' ')).ToDictionary(item => item[0], item => long.Parse(item[1])));
        var owned = new CharacterDynamicData(_hare, userInteracted: true) { XP = xp, RankLevel = stars };

        var deal = question.Split(' ') switch
        {
            ["join"] => Growth.CanJoin(_hare, wallet),
            ["star"] => Growth.CanAddStar(owned, wallet),
            ["eat", var count] => Growth.CanTrain(owned, [new BankItem("Hay", long.Parse(count))], wallet),
            ["eat"] => Growth.CanTrain(owned, wallet),
            ["learn", var card, .. var level] => Growth.CanImprove(owned, _hare.GetCard(card)!, wallet, level.Length == 0 ? null : int.Parse(level[0])),
            _ => throw new ArgumentException(question),
        };

        Assert.Equal((reason, price, missing), (deal.Reason?.Key ?? "", string.Join(", ", deal.Price), string.Join(", ", deal.Missing)));
        // A deal is open exactly when it has no reason against it.
        Assert.Equal(reason.Length == 0, deal.IsOpen);
    }

    /// <summary>The fourth level took half as much as the third, because a whole portion had been left over.</summary>
    [Fact]
    public void Somebody_who_grows_level_by_level_never_pays_less_than_before()
    {
        using var _ = Game.NewAccount().Enter();
        // The purse is ample and is not reduced in the loop, so a shortage cannot shape the
        // prices.
        var wallet = new TempWallet(new Dictionary<string, long> { ["TrainingModule1"] = 1000, [BankItemId.Coin] = 100_000, [BankItemId.XP] = 1_000_000 });
        var owned = new CharacterDynamicData(CharacterCollection.Instance.GetCharacter("Dog")!, userInteracted: true);
        var prices = new List<long>();
        while (owned.XPLevel < 20)
        {
            var meals = Growth.Serve(owned, owned.XPLevel + 1, wallet);
            prices.Add(Growth.CanTrain(owned, meals, wallet).Price.Single(static part => part.Id == BankItemId.Coin).Value);
            // The full XP of the meals is added, including what goes beyond the next level. That
            // surplus counts towards the following level and is what could make its price dip.
            owned.XP += (int)meals.Sum(static meal => meal.Value * UpgradeDefinition.Instance.GetFood(meal.Id)!.XPIncrease);
        }
        // Comparing the list with its sorted self allows equal neighbours but no drop.
        Assert.Equal(prices.Order(), prices);
    }

    private static Account NewAccount()
    {
        var account = Game.NewAccount();
        // Definitions are swapped as whole objects before the account is entered. Changing the
        // existing ones in place would reach other tests, which share them.
        account.Catalogue.UpgradeDefinition = _upgrades;
        account.Catalogue.Characters = new CharacterCollection { Characters = [_hare] };
        return account;
    }
}
