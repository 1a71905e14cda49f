/*
 * Tests battles, chests, names, energy, teams, the ledger, gifts, challenges and events by calling
 * the server's rules directly, with no network between. NewPlayer makes a welcomed player with
 * content of his own, and the test then enters his account and keeps it entered to its end. Win
 * plays a battle from start to report, Refused turns a refusal into its key, and AssertBalanced
 * compares the wallet with the ledger's entries; the tests of orbs, shop and tasks use them too.
 * All time comes from _clock, which stands still until a test moves it.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;

namespace Cowbell.Tests;

/// <summary>The server's rules, without a server: a player and a request in, a changed player and a reply out.</summary>
public sealed partial class RulesTests
{
    /// <summary>
    /// xUnit makes a new instance for each test and each row, so a clock moved in one test is back
    /// at its start in the next.
    /// </summary>
    private readonly HandClock _clock = new();

    /// <summary>
    /// The same level is won twice, and the difference between the two lists of prizes must be
    /// exactly what the first win adds.
    /// </summary>
    [Fact]
    public async Task ABattleGivesItsPrizesOnceAndTheFirstWinMore()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var level = LevelCollection.Instance.GetLevel("Campaign1", 0)!;

        var first = Win(player, 0);
        var second = Win(player, 0);

        // Two wins of one level move the campaign on by one step only.
        Assert.Equal(1, player.Ledger["Level"]);
        Assert.Equal(3, player.Profile.GetLevelStarCount("Campaign1", 0));
        // The first-time rewards may name a currency more than once, so they are added up by id
        // before the comparison.
        foreach (var extra in Aggregator.Aggregate(level.FirstTimeRewards!.SelectMany(static list => list!.Items ?? [])))
            Assert.Equal(extra.Value, Amount(first, extra.Id) - Amount(second, extra.Id));
        // The second win gives the guaranteed rewards and nothing more; the sums are compared, not
        // the ids.
        Assert.Equal(Aggregator.Aggregate(level.GuaranteedRewards!.Items!).Sum(item => item.Value), second.Sum(item => item.Value));
        // The report itself is well formed, but no battle has the id "again".
        Assert.Equal(ErrorKeys.BattleNotFound, Refused(() => CampaignLevels.Finish(player, new LevelFinishRequest("Campaign1", 0, 3, 60, "again"))));
        AssertBalanced(player);
    }

    /// <summary>The first levels cost nothing until they are won. Whoever begins one ten times has won it once all the same.</summary>
    [Fact]
    public async Task WhatWasBegunForNothingPaysOnce()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Profile.SetCharacters("Campaign1", [new() { CharacterId = "Dog", SlotId = 1 }]);
        // ToList starts all ten battles here and now; a lazy sequence would start them only when
        // it is read.
        var battles = Enumerable.Range(0, 10).Select(_ => CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0)).BattleId).ToList();
        Assert.NotEmpty(Report(battles[4]).Prizes);
        // The one that was paid is among the ten, and the nine others are gone with it, though
        // they were never reported.
        Assert.All(battles, battle => Assert.Equal(ErrorKeys.BattleNotFound, Refused(() => Report(battle))));
        // From now on he pays for it.
        Assert.NotEmpty(Report(CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0)).BattleId).Prizes);

        LevelFinishResponse Report(string? battle) => CampaignLevels.Finish(player, new LevelFinishRequest("Campaign1", 0, 3, 60, battle));
    }

    [Fact]
    public async Task AChestComesWithAFirstWinAndOpensOnce()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var level = ChestCollection.Instance.Chests![0].FirstWins![0];
        // The campaign is set to just before the level that brings the chest, so the next win is
        // its first.
        player.Ledger.Set("Level", level);
        Win(player, level);
        Win(player, level);

        // Two wins and one chest: the second victory must not bring another.
        var chest = Assert.Single(player.Profile.Chests!);
        // Read after both wins, so the difference below comes from the chest alone.
        var coins = player.Ledger["Coin"];
        var content = Chests.Open(player, new ChestRequest(chest.Id));
        Assert.Equal(coins + Amount(content.Currencies, "Coin"), player.Ledger["Coin"]);
        // An opened chest is gone, so its id is as unknown as one that never was.
        Assert.Equal(ErrorKeys.ChestNotFound, Refused(() => Chests.Open(player, new ChestRequest(chest.Id))));
        AssertBalanced(player);
    }

    /// <summary>Two white eggs running held the same, for a purple one had come between them.</summary>
    [Fact]
    public async Task OfOneKindNoTwoChestsRunningHoldTheSame()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // A kind with a single filling can't help repeating itself, so only those with more are
        // looked at.
        var kinds = ChestCollection.Instance.Chests!.FindAll(static chest => chest.Fillings is { Count: > 1 });
        // With one kind alone nothing could come between two of its chests, and the loop would
        // miss the case that it is for.
        Assert.True(kinds.Count > 1);
        foreach (var kind in kinds.Take(2))
            for (var (round, last) = (0, ""); round < 30; round++)
            {
                // One chest of every other kind goes in between, so what was held last must be
                // remembered for each kind and not just for the last chest.
                foreach (var other in kinds.Where(other => other != kind)) Chests.Give(player, other);
                // The currency prizes are joined into one text in their order; prizes of another
                // type are left out of the comparison.
                var held = string.Join(' ', player.Profile.GetChest(Chests.Give(player, kind).Id!)!.Prizes!.OfType<CurrencyItem>().Select(static item => $"{item.Prize}"));
                Assert.NotEqual(last, held);
                last = held;
            }
    }

    /// <summary>The first name is free; what others wear must be one's own.</summary>
    [Fact]
    public async Task NamesAndLooksArePaidAndOwned()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Enough for one paid change at 200 but not for two, and the free one must leave it whole.
        player.Ledger.Set(BankItemId.PowerCore, 350);
        string Named(string name) => Refused(() => Appearance.Rename(player, new ChangeDisplayNameRequest(name)));

        Assert.Equal("UsernameTooLongError", Named(new string('x', 13)));
        // To the eye this is one letter, but it carries 60 combining accents. The length of the
        // raw text has to be limited too, not only the number of visible signs.
        Assert.Equal("UsernameTooLongError", Named("x" + new string('\u0301', 60)));
        Assert.Equal("UsernameNotAllowedError", Named("  "));
        // Zero-width signs alone look like no name at all, though the text isn't empty.
        Assert.Equal("UsernameNotAllowedError", Named("\u200C\u200C"));
        Assert.Equal("UsernameNotAllowedError", Named("The ADMIN"));
        // Dots, dashes and spaces between the letters must not hide the word, and neither must
        // capitals in the row before.
        Assert.Equal("UsernameNotAllowedError", Named("a.d-m i n"));
        // The same kind of word in Persian, drawn out with the joining stroke that changes its
        // look and not its meaning.
        Assert.Equal("UsernameNotAllowedError", Named("مـديـر"));
        Assert.Equal("UsernameNotAllowedError", Named("<b>Reza"));
        // The sign at the end turns the direction of writing and would disturb whatever text
        // follows the name.
        Assert.Equal("UsernameNotAllowedError", Named("Reza\u202E"));
        // Half of a surrogate pair, which is no whole character.
        Assert.Equal("UsernameNotAllowedError", Named("Reza\uD83D"));
        var first = Appearance.Rename(player, new ChangeDisplayNameRequest(" Reza "));
        // The blanks around the name are cut off, nothing is paid, and the reply already names the
        // price of the next change.
        Assert.Equal(("Reza", 200, 350), (first.DisplayName, first.NextRenamePrice!.Value, player.Ledger[BankItemId.PowerCore]));
        Appearance.Rename(player, new ChangeDisplayNameRequest("Sara"));
        // 350 less the 200 that was announced.
        Assert.Equal(150, player.Ledger[BankItemId.PowerCore]);

        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Appearance.SetCosmetics(player, new ProfileCosmeticsRequest("Dog", null))));
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Appearance.SetCosmetics(player, new ProfileCosmeticsRequest("Onagar", "rope_frame"))));
        Assert.True(Appearance.BuyFrame(player, new AvatarFramePurchaseRequest { FrameId = "rope_frame" }).Purchased);
        // Buying a frame again is no error; the reply only says that nothing was purchased.
        Assert.False(Appearance.BuyFrame(player, new AvatarFramePurchaseRequest { FrameId = "rope_frame" }).Purchased);
        // The same request was refused before the frame was bought.
        Appearance.SetCosmetics(player, new ProfileCosmeticsRequest("Onagar", "rope_frame"));
        Assert.Equal("rope_frame", player.Record.Avatar.FrameId);
        AssertBalanced(player);
    }

    /// <summary>Whatever is wrong with a won battle's report, the game must hear that the battle isn't there; else it asks for ever.</summary>
    [Theory]
    [InlineData("Campaign1", 1, 3, 60, true)]
    [InlineData("Campaign2", 0, 3, 60, true)]
    [InlineData("Campaign1", 0, 4, 60, true)]
    [InlineData("Campaign1", 0, 0, 60, true)]
    [InlineData("Campaign1", 0, 3, -1, true)]
    [InlineData("Campaign1", 0, 3, 60, false)]
    public async Task AFalseReportWinsNothing(string campaign, int level, int stars, int duration, bool ownBattle)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // A real battle for level 0 is open in every row, so the refusal comes from the one thing
        // in the report that doesn't fit it: another level or campaign, 4 or 0 stars, a negative
        // duration, or a foreign id.
        var battle = CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0));
        var before = player.Ledger.Entries.Count;

        Assert.Equal(ErrorKeys.BattleNotFound, Refused(() => CampaignLevels.Finish(player,
            new LevelFinishRequest(campaign, level, stars, duration, ownBattle ? battle.BattleId : Guid.NewGuid().ToString()))));
        // Start may have written entries of its own, which is why they are counted after it.
        Assert.Equal(before, player.Ledger.Entries.Count);
    }

    /// <summary>Whether he has learned in it or not.</summary>
    /// <summary>Also for a learner whom something has kept from that battle: he has it with his first own victory.</summary>
    [Theory]
    [InlineData(-1, -1)]
    [InlineData(0, 1, -1)]
    public async Task TheGuidedBattleGivesOneOrbInALife(params int[] levels)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Without the mark that he has seen the lesson he counts as a learner; the welcomed player
        // has it already.
        player.Profile.ViewedTutorials!.Remove(TutorialType.BattleTutorial);
        player.Ledger.Set("TutorialOrb", 0);
        // Level -1 is the guided battle. The first row wins it twice; the second wins two ordinary
        // levels before it, and the orb that came with them must not come again.
        foreach (var level in levels) Win(player, level);
        Assert.Equal(1, player.Ledger["TutorialOrb"]);
    }

    /// <summary>
    /// Goes through the refusals of a start. Where several reasons hold at once the expected key
    /// also fixes which check comes first: the player's level is asked before the team.
    /// </summary>
    [Fact]
    public async Task OnlyOpenLevelsAndReadyTeamsBegin()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        string Start(string campaign, int level) => Refused(() => CampaignLevels.Start(player, new LevelStartRequest(campaign, level)));

        Assert.Equal(ErrorKeys.LevelIsLocked, Start("Campaign1", 1));
        Assert.Equal(ErrorKeys.LevelIsLocked, Start("Campaign2", 0));
        Assert.Equal(ErrorKeys.InvalidInput, Start("Campaign1", 99));
        // A name that looks like a path is just an unknown campaign.
        Assert.Equal(ErrorKeys.InvalidInput, Start("../Campaign1", 0));
        Assert.Equal(ErrorKeys.InvalidInput, Start("Campaign2", -1));
        // The next campaign opens, but its first level asks for a higher player.
        player.Ledger.Set("Level", 18);
        Assert.Equal(ErrorKeys.RequireProfileLevel, Start("Campaign2", 0));
        // Whoever has won it fights it again, whatever it asks for by now.
        player.Ledger.Set("Campaign2_Level", 1);
        Assert.Equal(ErrorKeys.RequireProfileLevel, Start("Campaign2", 1));
        // Level 0 is won and so passes the check of the player's level; the next obstacle is the
        // missing team, since only Campaign1 was given one.
        Assert.Equal(ErrorKeys.CharacterNotSelected, Start("Campaign2", 0));
        // An empty team is refused like one that was never set.
        player.Profile.SetCharacters("Campaign1", []);
        Assert.Equal(ErrorKeys.CharacterNotSelected, Start("Campaign1", 0));
    }

    /// <summary>One run a day: it is lost from the start of a battle until that is won, also past midnight.</summary>
    [Fact]
    public async Task TheDeathLineRunsOnceADayAndUntilADefeat()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        DeathLineRequest team = new([new() { SlotId = 1, CharacterId = "Onagar" }]);
        // Begin expects a refusal; where a start must succeed, DeathLine.Start is called directly.
        string Begin(int stop) => Refused(() => DeathLine.Start(player, new LevelStartRequest("", stop)));
        // Hides the class's Win inside this test. It reports only and sends no battle id, so the
        // battle must have been started before.
        LevelFinishResponse Win(int stop) => DeathLine.Finish(player, new LevelFinishRequest("", stop, 3, 60));

        Assert.Equal(ErrorKeys.RequireProfileLevel, Refused(() => DeathLine.Board(player, team)));
        player.Ledger.Set(BankItemId.XP, 100_000);
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => DeathLine.Board(player, new([new() { SlotId = 1, CharacterId = "Cow" }]))));
        // Who hasn't boarded hears the same key as one whose run is over.
        Assert.Equal(ErrorKeys.DeathLineHasLeft, Begin(0));
        DeathLine.Board(player, team);
        // A second boarding on the same day is refused even before the first battle.
        Assert.Equal(ErrorKeys.DeathLineHasLeft, Refused(() => DeathLine.Board(player, team)));
        // Nobody waits at every other stop.
        Assert.All(player.Record.DeathLine.Levels!.SelectMany(static level => level.OpponentStages![0]!.Characters!).GroupBy(static one => one!.Character!.Id), static met => Assert.InRange(met.Count(), 1, 2));

        Assert.Equal(ErrorKeys.BattleNotFound, Refused(() => Win(0)));
        // The stops go in order, so stop 1 can't be begun while stop 0 isn't won.
        Assert.Equal(ErrorKeys.InvalidInput, Begin(1));
        DeathLine.Start(player, new LevelStartRequest("", 0));
        // From its start the battle counts as lost until it is won, so it can't be begun a second
        // time for a better try.
        Assert.Equal(ErrorKeys.DeathLineHasLeft, Begin(0));
        Win(0);
        Assert.Equal(ErrorKeys.BattleNotFound, Refused(() => Win(0)));
        DeathLine.Start(player, new LevelStartRequest("", 1));
        // Midnight falls between start and victory. The battle still pays, but the run belongs to
        // the day before, and its next stop is closed.
        _clock.Now += TimeSpan.FromDays(1);
        Assert.NotEmpty(Win(1).Prizes);
        Assert.Equal(ErrorKeys.DeathLineHasLeft, Begin(2));

        // The new day allows a new run, which begins at stop 0 again.
        DeathLine.Board(player, team);
        DeathLine.Start(player, new LevelStartRequest("", 0));
        Assert.Equal(ErrorKeys.DeathLineHasLeft, Begin(0));
        AssertBalanced(player);
    }

    /// <summary>
    /// The prizes of several levels are claimed in one call, after experience has come all at once.
    /// </summary>
    [Fact]
    public async Task EveryLevelReachedIsPaidOnce()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var upgrades = UpgradeDefinition.Instance;
        // The sum in the third entry reaches through level 3, so prizes for levels 1, 2 and 3 are
        // due.
        player.Ledger.Give(new BankItem(BankItemId.XP, upgrades.LevelUpgrades[2]!.AccumulatedXP));
        var expected = Aggregator.Aggregate(Enumerable.Range(1, 3).SelectMany(level => upgrades.GetLevelUpPrizes(level)!.Items!));

        var claimed = Profiles.ClaimLevelUps(player);

        // Items are compared as pairs of id and value, and in order; the reply must be added up by
        // currency just as expected is.
        Assert.Equal(expected.Select(item => (item.Id, item.Value)), claimed.Rewards.Select(item => (item.Id, item.Value)));
        // This balance remembers how far he has been paid, which is why the second claim finds
        // nothing.
        Assert.Equal(3, player.Ledger[BankItemId.ViewedProfileLevel]);
        Assert.Empty(Profiles.ClaimLevelUps(player).Rewards);
        AssertBalanced(player);
    }

    /// <summary>
    /// Follows energy through a day: the login gift, the cost of a battle, the slow refill and the
    /// full one after midnight.
    /// </summary>
    [Fact]
    public async Task EnergyIsChargedGrowsAndComesBackOverNight()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var level = LevelCollection.Instance.GetLevel("Campaign1", 0)!;
        // A star makes the level count as won; before that it would cost neither energy nor a try.
        player.Profile.SetLevelStarCount("Campaign1", 0, 1);
        GetCampaignEnergyResponse Get(bool login = false) => CampaignEnergy.Get(player, new GetCampaignEnergyRequest(login, "Campaign1"));

        Assert.Equal(80, Get(login: true).LoginGift);
        // The gift is given once a day, however often he logs in.
        Assert.Equal(0, Get(login: true).LoginGift);
        // Leaves exactly the level's cost and 1 more, so one battle can be paid, 1 is left, and
        // the second must be refused.
        player.Ledger.Take(new BankItem(BankItemId.CampaignEnergy, player.Ledger[BankItemId.CampaignEnergy] - level.Energy - 1));
        var status = CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0)).Energy!;
        Assert.Equal((1, level.DailyAttempts - 1), (status.Energy, status.Nodes[0].Remaining));
        Assert.Equal(ErrorKeys.EnergyInsufficient, Refused(() => CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0))));

        _clock.Now += TimeSpan.FromMinutes(14);
        // The 14 minutes bring 2, so 1 has become 3.
        Assert.Equal(3, Get().Status!.Energy);
        _clock.Now += TimeSpan.FromDays(1);
        status = Get().Status!;
        // A whole day fills the energy to its cap and not beyond, and gives all the tries back.
        Assert.Equal((status.Cap, level.DailyAttempts), (status.Energy, status.Nodes[0].Remaining));
        // The balance holds only if energy that came with time is written to the ledger like any
        // other.
        AssertBalanced(player);
    }

    /// <summary>He may lose the first level, or leave it, as often as he likes: nothing keeps him from his lessons until tomorrow.</summary>
    [Fact]
    public async Task ALevelOfTheLessonsTakesNothingUntilItIsWon()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var level = LevelCollection.Instance.GetLevel("Campaign1", 0)!;
        var energy = player.Ledger[BankItemId.CampaignEnergy];
        var begun = new LevelStartResponse();
        // Three times as many starts as a won level would allow in a day.
        for (var time = 0; time < 3 * level.DailyAttempts; time++) begun = CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0));
        Assert.Equal((energy, 0, level.DailyAttempts), (begun.Energy!.Energy, begun.Energy.Nodes[0].EnergyCost, begun.Energy.Nodes[0].Remaining));

        var won = CampaignLevels.Finish(player, new LevelFinishRequest("Campaign1", 0, 3, 60, begun.BattleId));
        // The victory ends the free time: the level now names its real cost, while the tries used
        // before it don't count.
        Assert.Equal((level.Energy, level.DailyAttempts), (won.Energy!.Nodes[0].EnergyCost, won.Energy.Nodes[0].Remaining));
    }

    /// <summary>Whoever can't pay hears the key on which the game leads him to the shop.</summary>
    [Fact]
    public async Task EnergyAndTriesAreSoldOnlyToThoseWhoNeedAndCanPayThem()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Changes this player's own definitions; it is set back at once, for all that follows
        // needs the sale to be open.
        CampaignEnergyDefinition.Instance.Enabled = false;
        Assert.Equal(ErrorKeys.EnergyDisabled, Refused(() => Purchase()));
        CampaignEnergyDefinition.Instance.Enabled = true;
        // All the currencies that could pay are emptied, not just the first.
        foreach (var currency in CampaignEnergyDefinition.Instance.PurchaseCurrencies) player.Ledger.Set(currency, 0);
        Assert.Equal(ErrorKeys.InsufficientCurrency, Refused(() => Purchase()));
        // He can't pay either, yet hears that there is no need, so the need must be checked before
        // the price.
        Assert.Equal(ErrorKeys.AttemptRefreshNotNeeded, Refused(() => Refresh()));

        player.Ledger.Set(BankItemId.PowerCore, 100);
        var (energy, definition) = (player.Ledger[BankItemId.CampaignEnergy], CampaignEnergyDefinition.Instance);
        var bought = Purchase();
        // One purchase costs 50 of the 100, which leaves just enough for the refresh further down.
        Assert.Equal((energy + definition.PurchaseAmount, 1, 50), (player.Ledger[BankItemId.CampaignEnergy], bought.Status!.PurchasesToday, player.Ledger[BankItemId.PowerCore]));

        // Plenty of energy, so that the tries are the only thing that can run out.
        player.Ledger.Set(BankItemId.CampaignEnergy, 10_000);
        player.Profile.SetLevelStarCount("Campaign1", 0, 1);
        var tries = LevelCollection.Instance.GetLevel("Campaign1", 0)!.DailyAttempts;
        for (var i = 0; i < tries; i++) CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0));
        // The refresh is called before the balance is read, since a tuple is evaluated from left
        // to right: all tries are back and the last 50 are spent.
        Assert.Equal((tries, 0), (Refresh().Node!.Remaining, player.Ledger[BankItemId.PowerCore]));
        for (var i = 0; i < tries; i++) CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0));
        // Now the need is there, and only the money is lacking.
        Assert.Equal(ErrorKeys.InsufficientCurrency, Refused(() => Refresh()));
        AssertBalanced(player);

        PurchaseCampaignEnergyResponse Purchase() => CampaignEnergy.Purchase(player, new PurchaseCampaignEnergyRequest());
        CampaignRefreshAttemptsResponse Refresh() => CampaignEnergy.RefreshAttempts(player, new CampaignRefreshAttemptsRequest("Campaign1", 0));
    }

    /// <summary>
    /// Two things in one test: shelves stay the same for their time, and the lesson's shelf is
    /// prepared once, for a player who has come far enough.
    /// </summary>
    [Fact]
    public async Task TheShopKeepsItsShelvesUntilTheirTimeIsOver()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // The whole reply as text, so that a change in any offer, price or slot is noticed.
        string Shelves() => Call.Text(Shop.Get(player, new GetSupplyRequest()).Tabs);

        var before = Shelves();
        _clock.Now += TimeSpan.FromHours(3);
        Assert.Equal(before, Shelves());
        // Eleven hours after the first look the goods must have changed; after three they must
        // not.
        _clock.Now += TimeSpan.FromHours(8);
        Assert.NotEqual(before, Shelves());

        // The request is no error for a beginner; it is only answered with false.
        Assert.False(Shop.Get(player, new GetSupplyRequest { PrepareTutorial = true }).TutorialPrepared);
        player.Ledger.Give(new BankItem(BankItemId.XP, 1000));
        var prepared = Shop.Get(player, new GetSupplyRequest { PrepareTutorial = true });
        Assert.Contains(prepared.Tabs.Find(tab => tab.Id == "Heroes")!.FindSubTab("Season1")!.Offers!, offer => offer.Item!.Id == "Cow_Shard" && offer.Slot == 1);
        // What he needs for the lesson is given with the first preparation; asking again must not
        // give it twice.
        Assert.NotEmpty(prepared.PreparationRewards);
        Assert.Empty(Shop.Get(player, new GetSupplyRequest { PrepareTutorial = true }).PreparationRewards);
    }

    /// <summary>
    /// The first row is a proper team. The others break one rule in turn: an animal twice, a place
    /// twice, the places 0 and 6, an animal that he can't use, no animal at all, and a group that
    /// doesn't exist.
    /// </summary>
    [Theory]
    [InlineData(0, "Onagar", 1, "Dog", 2, true)]
    [InlineData(0, "Onagar", 1, "Onagar", 2, false)]
    [InlineData(0, "Onagar", 1, "Dog", 1, false)]
    [InlineData(0, "Onagar", 0, "Dog", 6, false)]
    [InlineData(0, "Onagar", 1, "Wolf", 2, false)]
    [InlineData(0, "Onagar", 1, null, 2, false)]
    [InlineData(1, "Onagar", 1, "Dog", 2, false)]
    public async Task TeamsAreOwnedAnimalsInPlacesOfTheirOwn(int group, string first, int firstSlot, string? second, int secondSlot, bool isTeam)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        void Set() => Teams.Set(player, new SetCharacterDTO(group == 0 ? "Campaign1" : "Nowhere",
            [new CharacterPointerId { CharacterId = first, SlotId = firstSlot }, new CharacterPointerId { CharacterId = second, SlotId = secondSlot }]));

        // Set throws when it refuses, so for a proper team it is enough that it returns.
        if (isTeam) Set();
        else Assert.Equal(ErrorKeys.InvalidInput, Refused(Set));
    }

    /// <summary>
    /// Covers the ledger's limits: the largest amount, a price in several currencies, and negative
    /// amounts.
    /// </summary>
    [Fact]
    public async Task APriceIsTakenWhollyOrNotAtAll()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Give(new BankItem("Blossom", long.MaxValue - 1));
        // Adding 5 would overflow; the balance stops at the largest value and doesn't turn
        // negative.
        player.Ledger.Give(new BankItem("Blossom", 5));
        Assert.Equal(long.MaxValue, player.Ledger["Blossom"]);

        // Each 60 alone could be paid from 100 coins, but together they are 120. The same currency
        // must be added up before the check, and the Blossom named first must not be taken on the
        // way.
        Assert.Equal(ErrorKeys.NotEnoughCurrency, Refused(() => player.Ledger.Take(new BankItem("Blossom", 1), new BankItem("Coin", 60), new BankItem("Coin", 60))));
        Assert.Equal((long.MaxValue, 100), (player.Ledger["Blossom"], player.Ledger["Coin"]));
        // A negative amount is a mistake of the calling code and not of the player, so it is an
        // ordinary exception and no Refusal.
        Assert.Throws<ArgumentOutOfRangeException>(() => player.Ledger.Take(new BankItem("Coin", -5)));
        Assert.Throws<ArgumentOutOfRangeException>(() => player.Ledger.Give(new BankItem("Coin", -5)));
    }

    /// <summary>The fox's level gives fragments of him until he has all his stars, and says so before the battle.</summary>
    [Fact]
    public async Task WhoeverHasAllStarsGetsVouchersForMoreFragments()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Opens the way to level 5, since each win unlocks the next.
        for (var level = 0; level < 5; level++) Win(player, level);
        var fragments = Amount(Win(player, 5), "Fox_Shard");
        // A rank far above any number of stars, so the fox surely has them all.
        player.Record.Characters.UpdateCharacterData(new CharacterDynamicData("Fox", userInteracted: true) { RankLevel = 99 });

        var prizes = Win(player, 5);

        Assert.True(fragments > 0);
        // Four vouchers take the place of one fragment; for example, 5 fragments would become 20
        // vouchers.
        Assert.Equal((0, fragments * 4), (Amount(prizes, "Fox_Shard"), Amount(prizes, BankItemId.ShopCredit)));
        // The preview must show the exchange as well, so that the map promises what the battle
        // then gives.
        Assert.Equal(fragments * 4, Amount(LevelCollection.Instance.GetLevel("Campaign1", 5)!.GetAggregatedPrizes(excludeFirstTimeRewards: true), BankItemId.ShopCredit));
        AssertBalanced(player);
    }

    /// <summary>As long as somebody can still eat, there is food; then coins for it, and the map says so.</summary>
    [Fact]
    public async Task WhoseAnimalsAreAllGrownGetsCoinsForFood()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var level = LevelCollection.Instance.GetLevel("Campaign1", 1)!;
        // The first wins are used up here, so the lists compared below hold no first-time rewards.
        for (var first = 0; first < 2; first++) Win(player, first);
        // All animals but the first are grown, so one can still eat and the next win must still
        // give food.
        foreach (var one in player.Record.Characters.Characters!.Skip(1)) one.XP = int.MaxValue;
        // The win is played before the last animal grows, and food is the one guaranteed prize
        // that GetFood knows.
        var (before, food) = (Win(player, 1), level.GuaranteedRewards!.Items!.Single(static prize => UpgradeDefinition.Instance.GetFood(prize.Id) is not null));
        player.Record.Characters.Characters![0].XP = int.MaxValue;

        var prizes = Win(player, 1);

        Assert.Equal((food.Value, 0), (Amount(before, food.Id), Amount(prizes, food.Id)));
        // The coins of the last win, and on top of them twice the food's cost for each piece.
        Assert.Equal(Amount(before, BankItemId.Coin) + food.Value * UpgradeDefinition.Instance.GetFood(food.Id)!.Cost!.Value * 2, Amount(prizes, BankItemId.Coin));
        Assert.DoesNotContain(level.GetAggregatedPrizes(excludeFirstTimeRewards: false), prize => prize.Id == food.Id);
        AssertBalanced(player);
    }

    /// <summary>
    /// Starts a level of Campaign1 and reports it at once with three stars in 60 seconds. A locked
    /// level or a missing team throws a Refusal out of Start, so a test has to prepare both first.
    /// </summary>
    private static List<BankItem> Win(Player player, int level)
    {
        var battle = CampaignLevels.Start(player, new LevelStartRequest("Campaign1", level));
        return CampaignLevels.Finish(player, new LevelFinishRequest("Campaign1", level, 3, 60, battle.BattleId)).Prizes;
    }

    /// <summary>
    /// Reads only the first item with this id, so the list must already be added up by currency. An
    /// absent one counts as 0.
    /// </summary>
    private static long Amount(List<BankItem> items, string id) => items.Find(item => item.Id == id)?.Value ?? 0;

    /// <summary>
    /// Fails the test if nothing is thrown or if it is another exception: Assert.Throws accepts
    /// exactly this type. The result is the key by which the game tells refusals apart.
    /// </summary>
    private static string Refused(Action action) => Assert.Throws<Refusal>(action).Error.RichMessage!.Key!;

    /// <summary>
    /// Adds up all changes in the ledger by currency and compares them with the wallet, so a
    /// balance changed without an entry is found. A currency without entries must be 0. Amounts
    /// that a test sets through Ledger.Set are entered too and don't disturb the sum.
    /// </summary>
    private static void AssertBalanced(Player player)
    {
        var sums = player.Ledger.Entries.GroupBy(entry => entry.Item).ToDictionary(entries => entries.Key, entries => entries.Sum(entry => entry.Change));
        Assert.All(player.Account.Wallet.Wallet, held => Assert.Equal(held.Value, sums.GetValueOrDefault(held.Key)));
    }

    /// <summary>One gift a day from each calendar that is open, in its order.</summary>
    [Fact]
    public async Task AGiftADay()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var calendar = MissionCollection.Instance.GetDailyReward("NewUserReward")!;
        // The clock moves one day with each gift, so the calendar is followed without a gap.
        foreach (var gift in calendar.Rewards!)
        {
            var held = player.Ledger[gift.Id];
            Assert.Equal(gift.Value, Claim().Rewards.Single().Value);
            Assert.Equal(held + gift.Value, player.Ledger[gift.Id]);
            // The second claim on the same day is refused, whatever gift would come next.
            Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Claim()));
            _clock.Now += TimeSpan.FromDays(1);
        }
        // It is a new day, but the calendar has come to its end and doesn't begin again.
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Claim()));
        AssertBalanced(player);

        DailyRewardResponse Claim() => DailyRewards.Claim(player, new ClaimDailyRewardRequest(calendar.Id));
    }

    /// <summary>Only on its days, so often a day, and paid once; a beaten first time gives more.</summary>
    [Fact]
    public async Task AChallengeIsPlayedOnItsDays()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var challenge = ChallengeCollection.Instance.Challenges![0];
        Assert.Equal(ErrorKeys.RequireProfileLevel, Refused(() => Start()));
        player.Ledger.Set(BankItemId.XP, 1_000_000);
        // He is high enough now, so the next check is reached: a challenge needs a team of its
        // own, and Campaign1's doesn't count for it.
        Assert.Equal(ErrorKeys.CharacterNotSelected, Refused(() => Start()));
        player.Profile.SetCharacters(challenge.Id, player.Profile.GetGroupCharacters("Campaign1")!);

        // Each start uses up a try, though none of these battles has been finished yet.
        for (var play = 1; play <= ChallengeCollection.Instance.ChallengePerDay; play++) Assert.Equal(play, Start().UserChallenge!.PlayCount);
        Assert.Equal(ErrorKeys.NoChallengeAttemptsLeft, Refused(() => Start()));
        // No tries are left either, yet he hears that the level is locked, so that check comes
        // first.
        Assert.Equal(ErrorKeys.LevelIsLocked, Refused(() => Start(1)));
        Assert.NotEmpty(Finish().Prizes);
        // The progress of the challenge is kept in the ledger under its LevelId.
        Assert.Equal(1, player.Ledger[challenge.LevelId]);
        // Several battles were begun, but one victory settles them all.
        Assert.Equal(ErrorKeys.BattleNotFound, Refused(() => Finish()));

        _clock.Now += TimeSpan.FromDays(1);
        Assert.Equal(ErrorKeys.ChallengeClosed, Refused(() => Start()));
        // Two days after the first plays it is open again: the count starts from 1, and the level
        // behind the one he won can be begun.
        _clock.Now += TimeSpan.FromDays(1);
        Assert.Equal(1, Start(1).UserChallenge!.PlayCount);
        AssertBalanced(player);

        ChallengeStartResponse Start(int level = 0) => Challenges.Start(player, new LevelStartRequest(challenge.Id, level));
        LevelFinishResponse Finish() => Challenges.Finish(player, new LevelFinishRequest(challenge.Id, 0, 2, 60));
    }

    /// <summary>Once one battle of each kind was kept, under its own name.</summary>
    [Fact]
    public void ABattleOfAnOldSaveIsStillOpen()
    {
        var record = Serialization.Deserialize<PlayerRecord>("""{"Battle":{"Id":"a","Campaign":"Campaign1","Level":4},"ChallengeBattle":null,"EventBattle":{"Id":"b","Campaign":"Yalda","Level":1}}""")!;
        // Written and read once more, so the battles must also survive in the form in which they
        // are saved now.
        record = Serialization.Deserialize<PlayerRecord>(Serialization.Serialize(record))!;
        // The field that was null adds no battle, and the others keep their order.
        Assert.Equal(["a", "b"], record.Battles.Select(static battle => battle.Id));
    }

    /// <summary>A lost stage can be tried again, a won one leads to the next.</summary>
    [Fact]
    public async Task AnEventIsWonStageByStage()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var season = EventLevelCollection.Instance.Running.First();
        // An event reads its team under a key of its own, so the campaign's team is copied there.
        player.Profile.SetCharacters(season.TeamKey, player.Profile.GetGroupCharacters("Campaign1")!);
        player.Ledger.Set(BankItemId.XP, 1_000_000);
        Assert.Equal(ErrorKeys.LevelIsLocked, Refused(() => Start(0)));
        // Takes away what still keeps him out, so that the stages alone decide from here on.
        season.Locks = [];

        // A battle that is begun and not reported; its id is used after the stage has been won.
        var unheard = Start(0).BattleId;
        // No stars is a proper report of a defeat and not an error: it gives nothing and leaves
        // the stage open.
        Assert.Empty(Finish(0, stars: 0).Prizes);
        Assert.NotEmpty(Finish(0, stars: 3).Prizes);
        // A won stage is closed, unlike a campaign level, which can be fought again.
        Assert.Equal(ErrorKeys.LevelIsLocked, Refused(() => Start(0)));
        // The early battle was begun in time, but its stage has been paid since.
        Assert.Equal(ErrorKeys.BattleNotFound, Refused(() => Events.Finish(player, new LevelFinishRequest(season.Id, 0, 3, 60, unheard))));
        Assert.NotEmpty(Finish(1, stars: 1).Prizes);
        AssertBalanced(player);

        LevelStartResponse Start(int stage) => Events.Start(player, new EventStartRequest { Season = season.Id, Level = stage });
        // Start is evaluated first, as an argument of the report, so each call fights a new
        // battle.
        LevelFinishResponse Finish(int stage, int stars) => Events.Finish(player, new LevelFinishRequest(season.Id, stage, stars, 60, Start(stage).BattleId));
    }

    /// <summary>What is won in an event is forgotten when it comes again, and not before; out of its weeks nobody fights there.</summary>
    [Fact]
    public async Task AnEventBeginsAnewWhenItComesAgain()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var season = EventLevelCollection.Instance.Seasons.Find(static season => !season.IsRunning)!;
        // With the locks gone, the season's time is the only reason left for the refusal below.
        season.Locks = [];
        player.Ledger.Set(BankItemId.XP, 1_000_000);
        player.Profile.SetCharacters(season.TeamKey, player.Profile.GetGroupCharacters("Campaign1")!);
        Assert.Equal(ErrorKeys.LevelIsLocked, Refused(() => Start()));

        // An hour after the season's start, turned into universal time, which is what the clock
        // gives out.
        _clock.Now = season.Start!.Value.AddHours(1).ToUniversalTime();
        var battle = Start().BattleId;
        Events.Finish(player, new LevelFinishRequest(season.Id, 0, 3, 60, battle));
        // The pauses add up to 1, 21, 221 and 366 days. The victory is remembered at 1 and 21 and
        // forgotten at 221 and 366, when the season runs again.
        foreach (var (days, reached) in ((int, int)[])[(1, 1), (20, 1), (200, 0), (145, 0)])
        {
            _clock.Now += TimeSpan.FromDays(days);
            // Brings the ledger up to the new time before the level is read.
            player.Ledger.Fill();
            Assert.Equal(reached, season.CurrentLevel);
        }
        Assert.NotNull(Start().BattleId);
        AssertBalanced(player);

        LevelStartResponse Start() => Events.Start(player, new EventStartRequest { Season = season.Id, Level = 0 });
    }

    /// <summary>A beginner with a team, and with rules of his own: a test may change them.</summary>
    private async Task<Player> NewPlayer()
    {
        // Content is loaded for each player, so definitions that a test changes don't reach the
        // others.
        var content = await TestServer.NewContent();
        var clock = new GameClock(_clock);
        // Set before the player is made, so that his first day already begins and ends by the
        // game's own time zone.
        clock.SetZoneOffset(content.Catalogue.GameConfigs.TimeZoneOffset);
        var player = new Player("1", new PlayerRecord(), [], content, clock);
        // The account is left again when this method returns, which is why each test enters it
        // once more.
        using var _ = player.Account.Enter();
        // The full name is needed, because inside this class NewPlayer alone means the method.
        Cowbell.Server.Players.NewPlayer.Welcome(player, 1);
        Teams.Set(player, new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Onagar" }]));
        return player;
    }

    /// <summary>
    /// A clock that shows what it was last told. Adding to Now is how the tests let hours or days
    /// pass without waiting.
    /// </summary>
    private sealed class HandClock : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2026, 3, 21, 6, 0, 0, TimeSpan.Zero);

        public override DateTimeOffset GetUtcNow() => Now;
    }
}
