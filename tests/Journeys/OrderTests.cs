/*
 * Runs one list of orders without trouble and again under each kind of trouble, and compares the
 * wallet and characters at the end. OrderEverything drives a run: Open leads to the order's page,
 * BadLine stands in for the game's connection and spoils the call, Act taps twice, and the
 * server's count of operations shows whether it was done once. Tap, Victory and Wish are the ways
 * to send an order. The rows build on the same player, purse and tournament, so their sequence
 * matters. Two more tests cover a repeated victory report and a battle left by an earlier game.
 */
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Animals.CardAbility;
using Cowbell.Game.Pages.Blitz;
using Cowbell.Game.Pages.Profile;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using Cowbell.Server.Players;
using Cowbell.Workshop.Trials;
using Newtonsoft.Json.Linq;

namespace Cowbell.Journeys.Tests;

/// <summary>Everything that the player can order, ordered by impatient taps while something goes wrong.</summary>
public sealed class OrderTests : IDisposable
{
    /// <summary>
    /// Onagar's first gear slot is left to the rows that equip and craft, while EnterRich dresses
    /// Dog in six pieces, so that the row UpgradeGearLevel finds gear to upgrade.
    /// </summary>
    private const string Hero = "Onagar", Other = "Dog", Frame = "rope_frame", AgreeButton = "Buttons.1", Tournaments = "blitz_definition.json";

    /// <summary>What each player has in the end. All of them begin at once, each with a server of his own.</summary>
    private static readonly Lazy<Dictionary<Trouble, Task<string>>> _ends = new(static () => Enum.GetValues<Trouble>().ToDictionary(static trouble => trouble, static trouble => Task.Run(() =>
    {
        // Each of the seven runs has an instance of its own, and with it its own folder, purse and
        // order records. Lazy starts them together when the first row of the theory asks; later
        // rows only await tasks that are already under way. If the run for None fails, every row
        // fails with it, because each compares itself with that one.
        using var test = new OrderTests();
        return test.OrderEverything(trouble);
    })));

    /// <summary>Each needs what those before it have brought.</summary>
    private Order[] AllOrders =>
    [
        new Tap(RemoteCalls.UnlockCharacter, "_btnUnlock", UIViewName.UpgradePage, () => new UpgradePageData(Data("Goat"), null)) { HasPrice = true },
        new Tap(RemoteCalls.UpgradeCharacterXPLevel, "_btnApply", UIViewName.TrainingPage, () => new TrainingPageData(Data(Hero), Record(Hero))) { HasPrice = true, Choose = static _ => TrainingPage.Instance!.SetUpgradeLevel(12) },
        new Tap(RemoteCalls.UpgradeCharacterRankLevel, "_btnRankUpgrade", UIViewName.UpgradePage, () => new UpgradePageData(Data(Hero), Record(Hero))) { HasPrice = true },
        new Tap(RemoteCalls.UpgradeCardLevel, "_btnUpgrade", UIViewName.CardAbilityPopUp, () => new CardAbilityPopUpData(Data(Hero), Data(Hero).Cards[0])) { HasPrice = true },
        new Tap(RemoteCalls.EquipGearItem, "_btnEquip", UIViewName.CraftPage, () => Slot("bell-1_Gear")) { HasPrice = true },
        new Tap(RemoteCalls.BulkUpgradeGearLevel, "_btnConfirm", UIViewName.BulkGearUpgradePopUp, () => new BulkGearUpgradePopUpData(Data(Hero), Record(Hero))) { HasPrice = true },
        new Tap(RemoteCalls.CraftGearItem, "_btnCraft", UIViewName.CraftPage, () => Slot("bell-2_Gear")) { HasPrice = true, Choose = static game => game.Tap("_gear13Main") },
        new Tap(RemoteCalls.UpgradeGearLevel, "_btnGearUpgrade", UIViewName.UpgradePage, () => new UpgradePageData(Data(Other), Record(Other))),
        new Tap(RemoteCalls.SetChallengeLevelStarted, "_btnFight", UIViewName.SelectTeamPage, () => ChallengeMatch.Choose(Challenge, 0)) { Choose = FillTeam },
        new Tap(RemoteCalls.StartEvent, "_btnFight", UIViewName.SelectTeamPage, () => EventMatch.Choose(Season, 0)) { Choose = FillTeam },
        new Tap(RemoteCalls.SetDeathLineCharacters, "_btnContinue", UIViewName.DeathLinePage, static () => new object()) { Choose = static _ => GetOnTheTrain() },
        new Tap(RemoteCalls.SetDeathLineLevelStarted, "_btnStart", UIViewName.DeathLinePage, static () => new object()),
        new Victory(RemoteCalls.SetLevelFinished, LevelType.Campaign, () => "Campaign1", game => game.Play(() => RemoteCalls.SetLevelStarted.Ask(new LevelStartRequest("Campaign1", 3).AtAnyPrice(BankItemId.CampaignEnergy))).Result!.BattleId) { Level = 3, IsDrawn = true },
        new Victory(RemoteCalls.SetChallengeLevelFinished, LevelType.Challenge, () => Challenge.Id, game => game.Play(() => RemoteCalls.SetChallengeLevelStarted.Ask(new LevelStartRequest(Challenge.Id, 0))).Result!.BattleId),
        new Victory(RemoteCalls.FinishEvent, LevelType.Event, () => Season.Id, game => game.Play(() => RemoteCalls.StartEvent.Ask(new EventStartRequest { Season = Season.Id })).Result!.BattleId),
        // The battle at the first stop is still open.
        new Victory(RemoteCalls.SetDeathLineLevelFinished, LevelType.DeathLine, static () => "", static _ => "") { IsDrawn = true },
        new Tap(RemoteCalls.StartBlitzMatch, "_btnFightWithCost", UIViewName.BlitzBattlePage, () => _tournament!) { Costs = true, Prepare = JoinTournament },
        new Victory(RemoteCalls.FinishBlitzMatch, LevelType.Blitz, () => _tournament!.Id, game => game.Ask(() => _purse!.ChangeRecord(static record => record.Blitz.Match?.Id))) { Page = UIViewName.BlitzWinPage },
        new Tap(RemoteCalls.ClaimBlitzMilestone, "_claimButton", UIViewName.BlitzModeInfoPage, () => new BlitzInfoPageData(_tournament!)) { Prepare = _ => _purse!.Score(_tournament!.Id, 250) },
        new Tap(RemoteCalls.CampaignAutoWin, "_btnWin", UIViewName.AutoWinPopUp, static () => Meadow) { HasPrice = true, IsDrawn = true, Prepare = CountEnergy },
        new Tap(RemoteCalls.ChallengeAutoWin, "_btnWin", UIViewName.AutoWinPopUp, () => new ChallengeMission(Challenge, 0)) { IsDrawn = true, Prepare = WinChallenge },
        new Tap(RemoteCalls.PurchaseCampaignEnergy, "_btnBuy", UIViewName.CampaignEnergyPurchasePopUp, static () => new object()) { HasPrice = true, Prepare = CountEnergy },
        new Tap(RemoteCalls.RefreshCampaignAttempts, "_btnBuy", UIViewName.AttemptRefreshPopUp, static () => Meadow) { HasPrice = true, Prepare = UseUpTries },
        // Only a level that was won before costs something in these early ones.
        new Tap(RemoteCalls.SetLevelStarted, "_btnFight", UIViewName.SelectTeamPage, static () => CampaignMatch.Choose(Meadow.Campaign, Meadow.Level)) { Costs = true, Prepare = CountEnergy, Choose = FillTeam },
        // The first victory at the fourth level has brought it.
        new Tap(RemoteCalls.OpenChest, "_btnEgg", UIViewName.EggChestPopUp, () => UserProfile.Instance.GetFirstChest()!) { IsDrawn = true },
        new Tap(RemoteCalls.ClaimLevelUpPrize, "_btnClaim", UIViewName.LevelUpPopUp, () => LevelUpController.GetProfileLevel()) { Choose = static game => game.Stage.Advance(4) },
        new Tap(RemoteCalls.ClaimDailyRewardPrize, "_btnClaim", UIViewName.DailyRewardsPopUp, () => false),
        new Tap(RemoteCalls.ClaimDailyTaskPrize, "_btnClaim", UIViewName.DailyTaskPage, static () => new object()),
        new Tap(RemoteCalls.ClaimInbox, "_claim", UIViewName.InboxMessagePopUp, () => _welcomeGift!),
        new Tap(RemoteCalls.ClaimAchievement, "_btnClaim", UIViewName.AchievementPage, static () => new object()) { Prepare = LeaveOneHonour },
        new Tap(RemoteCalls.ChangeDisplayName, "_btnSave", UIViewName.ChangeDisplayNamePopUp, static () => new object()) { Choose = static _ => NavigationController.Instance.CurrentView!.Object.Below<TextField>()!.Text = "Goli" },
        new Tap(RemoteCalls.BuyAvatarFrame, AgreeButton, UIViewName.ProfileCosmeticsPopUp, static () => new object())
        {
            HasPrice = true,
            Choose = static game =>
            {
                // The frame must be chosen before it can be bought, and _buy only leads to the
                // question. The tap that orders is the one on AgreeButton, which the row's Act
                // makes.
                NavigationController.FindOpen<ProfileCosmeticsPopUp>()!.Object.All<ProfileCosmeticItem>().Single(static item => item.Id == Frame).Choose();
                game.Stage.Advance(0.1);
                game.Tap("_buy");
            },
        },
        new Wish(RemoteCalls.UseElixir, static () => Orders.Send(RemoteCalls.UseElixir, new UseElixirRequest("Healer"), new BankItem("Healer_Elixir", 1))) { HasPrice = true },
        new Tap(RemoteCalls.OpenOrb, "_btnOpen", UIViewName.OrbPage, () => OrbDefinition.Instance.GetOrbData("TutorialOrb")!) { HasPrice = true },
        new Tap(RemoteCalls.RollPachinko, "_btnRoll", UIViewName.PachinkoPage, KnowTheMonkey) { HasPrice = true, IsDrawn = true },
        new Tap(RemoteCalls.OpenOrbs, "_btnOpen", UIViewName.OrbChamberPage, () => TimedOrbDefinition.Instance.OrbId) { IsDrawn = true, IsWrittenDown = true, Pause = 0.4 },
        new Tap(RemoteCalls.RefreshSupply, AgreeButton, UIViewName.SupplyPage, KnowTheShop) { HasPrice = true, IsDrawn = true, Choose = static game => game.Tap("_btnRefresh") },
        new Tap(RemoteCalls.PurchaseSupply, AgreeButton, UIViewName.SupplyPage, KnowTheShop) { HasPrice = true, IsDrawn = true, Choose = static game => game.Tap("_btnPurchase") },
        new Tap(RemoteCalls.ClaimAllDailyTasks, "_btnClaimAll", UIViewName.DailyTaskPage, static () => new object()),
        new Tap(RemoteCalls.StartArenaMatch, "_btnFight", UIViewName.ArenaOpponentsPage, () => new object()) { Costs = true, Prepare = JoinLadder, Ready = ArenaRoad.Challenge, Pause = 1 },
        new Victory(RemoteCalls.FinishArenaMatch, LevelType.Arena, () => _purse!.ChangeRecord(static record => record.Arena.Match?.ID) ?? "", _ => "") { Page = UIViewName.None },
    ];

    /// <summary>The letter of this player's first day: his letters are gone as soon as he has left.</summary>
    private InboxMessageData? _welcomeGift;

    /// <summary>
    /// EnterRich sets it as its last step. The rows read it inside lambdas that run only when their
    /// order is opened, so AllOrders can also be listed where there is no game and no purse.
    /// </summary>
    private ServerPurse? _purse;
    /// <summary>
    /// JoinTournament sets it while the row StartBlitzMatch is prepared. FinishBlitzMatch and
    /// ClaimBlitzMilestone read it afterwards, so they can't stand above that row.
    /// </summary>
    private BlitzEventItemData? _tournament;

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-orders-");

    /// <summary>To start a server again takes the longest, so two players share that: one server is killed at every second order, the other at those between.</summary>
    public enum Trouble { None, Refused, PriceChanged, ReplyLost, ServerKilled, ServerKilledBetween, PlayerLeft }

    /// <summary>
    /// It is looked up again at each use in the collections of the running game, so it has to be
    /// asked from inside one, through game.Ask or a row's lambda. First throws if no challenge is
    /// active.
    /// </summary>
    private static ChallengeData Challenge => ChallengeCollection.Instance.Challenges!.First(static challenge => challenge.IsChallengeActive());
    /// <summary>
    /// Level 0 is the one that DoTwoTasks has won three times with three stars. The rows for the
    /// automatic win, the used-up attempts and the start that costs energy build on that.
    /// </summary>
    private static CampaignMission Meadow => new(LevelCollection.Instance.GetCampaign("Campaign1")!, 0);
    private static EventSeasonData Season => EventLevelCollection.Instance.Running.First();

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>The player taps until he has what he wants. In the end he has it once, and has paid for it once.</summary>
    [Theory]
    [InlineData(Trouble.Refused)]
    [InlineData(Trouble.PriceChanged)]
    [InlineData(Trouble.ReplyLost)]
    [InlineData(Trouble.ServerKilled)]
    [InlineData(Trouble.ServerKilledBetween)]
    [InlineData(Trouble.PlayerLeft)]
    public async Task Whatever_goes_wrong_everything_is_done_and_paid_once(Trouble trouble) => Assert.Equal(await _ends.Value[Trouble.None], await _ends.Value[trouble]);

    /// <summary>Who deletes his account has nothing left to compare.</summary>
    [Fact]
    public void Every_order_has_its_row_above() =>
        Assert.Equal([RemoteCalls.DeleteAccount.Name], RemoteCalls.All.Where(static call => call.IsOrder).Select(static call => call.Name).Except(AllOrders.Select(static order => order.Call.Name)));

    /// <summary>The server fails when a victory is reported. It is asked again as soon as the player says so, and pays.</summary>
    [Fact]
    public void Whoever_says_again_is_heard()
    {
        using var game = new ConnectedGame(_folder.FullName);
        EnterRich(game);
        // The team is saved first because opening the victory starts a battle in this campaign.
        Assert.True(game.Play(() => RemoteCalls.SetCharacters.Ask(new SetCharacterDTO("Campaign1", [new() { CharacterId = Hero, SlotId = 1 }]))).IsSuccessful);
        var victory = AllOrders.OfType<Victory>().First();
        // The same record has to go through Open and Act, since it keeps the battle's id in
        // between. AllOrders builds new records at each call, so asking it a second time would
        // lose the id.
        Open(game, victory);
        // The battle has begun by now, and only its report is refused, once. The report after the
        // player's answer passes, which makes the two that are counted below.
        var server = game.Ask(() => new Refusing(IConnection.Instance, victory.Call.Name, times: 1));
        using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(server);
        victory.Act(game);
        game.Until(() => NoticePopUp.Instance.IsActive);
        SayAgain(game);
        game.Until(() => WinPage.Instance is { AreRewardsShown: true });
        Assert.Equal(2, server.Asked.Count(call => call == victory.Call.Name));
        Assert.NotNull(game.Ask(() => WinPage.Instance!.FindPrizeItem(BankItemId.Coin)));
    }

    /// <summary>An event's battle that a game of an earlier build has written down, for a server at another port. That can't settle it at this start: the player comes home all the same, and it is settled at the next.</summary>
    [Fact]
    public void What_an_old_game_has_left_holds_up_no_start()
    {
        using (var game = new ConnectedGame(_folder.FullName))
        {
            EnterRich(game);
            var season = game.Ask(() => Season);
            Assert.True(game.Play(() => RemoteCalls.SetCharacters.Ask(new SetCharacterDTO(season.TeamKey, [new() { CharacterId = Hero, SlotId = 1 }]))).IsSuccessful);
            var battle = game.Play(() => RemoteCalls.StartEvent.Ask(new EventStartRequest { Season = season.Id })).Result!.BattleId;
            using var _ = game.Stage.Enter();
            // The key names port 9 and the value is a list with one finish request, for level 0
            // with three stars. The battle in it is real, because the server has just begun it, so
            // a later start is able to settle it.
            Preferences.Instance.Set($"Tavarune.Pending.http://127.0.0.1:9.cowbell.{GameServerManager.Instance.User!.UserId}", Serialization.Serialize<List<LevelFinishRequest>>([new(season.Id, 0, 3, 60, battle)]));
        }
        // Both starts use the folder of the first game, so what the refused start couldn't settle
        // is still there for the second.
        foreach (var isBroken in (bool[])[true, false])
        {
            using var game = new ConnectedGame(_folder.FullName);
            if (isBroken)
                using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(new Refusing(IConnection.Instance, RemoteCalls.FinishEvent.Name, times: int.MaxValue));
            // The line was replaced before this, so that a report sent during the start already
            // meets the refusal.
            game.Start();
            game.Until(() => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null);
            // The refused start must leave this count at 0. After the sound one it is exactly 1,
            // so the battle was settled, and not twice.
            Assert.Equal(isBroken ? 0 : 1, game.Ask(() => UserWallet.Instance[Season.LevelId]));
        }
    }

    private string OrderEverything(Trouble kind)
    {
        using var game = new ConnectedGame(_folder.FullName, content: HoldTournament());
        var purse = EnterRich(game);
        // The lambda looks up the server's process when it is called, not now, so after a restart
        // it kills the one that is running then.
        var line = new BadLine(game.Ask(() => IConnection.Instance), () => game.Server!.Process!.Kill());
        using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(line);

        foreach (var (place, order) in AllOrders.Index())
        {
            // The two kinds of killing share the rows by their place: ServerKilled takes 0, 2, 4
            // and ServerKilledBetween takes 1, 3, 5. At place 3 the left side is false, which
            // equals the right side only for ServerKilledBetween. BadLine therefore never sees
            // ServerKilledBetween. A new row in the middle swaps the two for the rows after it.
            var trouble = kind is not (Trouble.ServerKilled or Trouble.ServerKilledBetween) ? kind
                : place % 2 == 0 == (kind == Trouble.ServerKilled) ? Trouble.ServerKilled : Trouble.None;
            // Without a price there is nothing to make cheaper, and BadLine would fail on the
            // missing list. Such a row runs without trouble.
            if (trouble == Trouble.PriceChanged && !order.IsPaid) trouble = Trouble.None;
            Open(game, order);
            // Both are taken after Open, since preparing an order or beginning its battle may
            // already have changed the record or spent something. Only what Act does counts from
            // here.
            var (before, riches) = (purse.CountOperations(), purse.Read());
            // An empty purse is a reason to refuse; where nothing is paid, the line says no.
            if (trouble == Trouble.Refused && order.HasPrice) purse.Write(riches.Where(static item => item.Key != BankItemId.XP).Select(static item => KeyValuePair.Create(item.Key, 0L)));
            // With an empty purse the refusal has to come from paying, so the line itself stays
            // good. An order that only Costs keeps its purse, because its button can't be reached
            // without the price, and is refused by the line.
            line.Watch(order.Call.Name, trouble == Trouble.Refused && order.HasPrice ? Trouble.None : trouble);
            // The two calls are the double tap. A Tap hits the same place twice, a Wish sends
            // twice, and a Victory has nothing left to report the second time.
            order.Act(game);
            order.Act(game);
            game.Stage.Advance(order.Pause);
            // Either the order has come to its end or the game has stopped to ask the player
            // something. Waiting for the first alone would hang on an open notice.
            game.Until(() => !Orders.Instance.IsBusy || NoticePopUp.Instance.IsActive);
            // A repetition of the same request is not counted again, so this catches a second
            // order made by the second tap, but allows the game to ask again for the first.
            Assert.True(line.Orders == 1, $"{order.Call.Name} was ordered {line.Orders} times.");
            Assert.True(line.HasPrice == order.IsPaid, $"{order.Call.Name} named {(line.HasPrice ? "a" : "no")} price.");
            if (trouble == Trouble.PriceChanged) Assert.True(purse.CountOperations() == before, $"{order.Call.Name} took more than it had shown.");
            if (trouble == Trouble.PlayerLeft) Assert.True(game.Ask(() => UserWallet.Instance.Wallet.Values.Sum()) == 0, $"{order.Call.Name} has left something behind.");

            // The line is back once the game has asked in vain what was done; it asks again later than the player taps.
            game.Stage.Advance(0.05);
            // This also empties the count of orders, so a tap that follows is counted from zero
            // and meets no trouble.
            line.Watch(order.Call.Name, Trouble.None);
            if (game.Ask(() => NoticePopUp.Instance.IsActive)) SayAgain(game);
            else if (trouble == Trouble.ReplyLost)
            {
                // No notice has come up, so the player simply taps once more. If the game has
                // meanwhile learned that the order was done, this must not do it again; the count
                // of operations below would show it.
                game.Stage.Advance(0.5);
                order.Act(game);
            }
            Settle(game);
            Assert.Distinct(game.Ask(static () => (UserProfile.Instance.Chests ?? []).Select(static chest => chest.Id).ToArray()));
            // Whoever has left has no page to compare.
            if (trouble != Trouble.PlayerLeft) order.CompareWithNewPage(game);

            // The purse gets its money back before the reload, so that the second attempt below
            // can pay.
            if (trouble == Trouble.Refused && order.HasPrice) purse.Write(riches);
            Reload(game);
            // An unchanged count means that the trouble kept the order from being done at all.
            // Then it is made once more on a good line; otherwise the first attempt has to be the
            // only one.
            if (purse.CountOperations() == before)
            {
                Assert.True(trouble != Trouble.None, $"{order.Call.Name} was not done.");
                Open(game, order);
                // Opening the page may itself carry out an order that is written down. If the
                // count has risen by now, that was the order, and another tap would make a second
                // one.
                if (!order.IsWrittenDown || purse.CountOperations() == before)
                {
                    // Counted anew, since preparing the order again may have added operations of
                    // its own.
                    before = purse.CountOperations();
                    order.Act(game);
                }
                Settle(game);
                Reload(game);
            }
            // Exactly one operation since the last count: 0 would be a lost order, 2 one that was
            // paid or granted twice.
            Assert.True(purse.CountOperations() == before + 1, $"{order.Call.Name} was done {purse.CountOperations() - before} times.");
            if (!order.IsDrawn) continue;
            // What was drawn differs between runs and would spoil the comparison at the end. Each
            // item goes back to its amount before the order, and one that wasn't there before goes
            // to 0: 40 coins that became 70 are 40 again, and a new shard is gone.
            purse.Write(purse.Read().Keys.Select(item => KeyValuePair.Create(item, riches.GetValueOrDefault(item))));
            Reload(game);
        }
        // Whose victory was refused has fought for another: that costs energy.
        return game.Ask(() => string.Join('\n', UserWallet.Instance.Wallet.Where(static item => item.Value != 0 && item.Key != BankItemId.CampaignEnergy).OrderBy(static item => item.Key, StringComparer.Ordinal))
            + Serialization.Serialize(UserCharacterCollection.Instance.Characters!));
    }

    /// <summary>The written content, with a tournament that began yesterday and runs for a week, and in which each battle costs something: no row depends on the hour.</summary>
    private string HoldTournament() => ChangedContent.Write(_folder, (Tournaments, static blitz =>
    {
        // Adding 6 or 5 and taking the rest by 7 steps back one or two days without going below 0.
        // On a Wednesday, 3, it starts on 2, Tuesday, and ends on 1, Monday. On a Sunday, 0, it
        // starts on 6, Saturday, and ends on 5, Friday. The day is that of UTC.
        var (tournament, today) = (blitz["Events"]![0]!, TimeProvider.System.GetUtcNow().DayOfWeek);
        (blitz["FirstDailyUseFree"], tournament["StartDay"], tournament["EndDay"], blitz["ActiveEvents"]) = (false, $"{(DayOfWeek)(((int)today + 6) % 7)}", $"{(DayOfWeek)(((int)today + 5) % 7)}", new JArray(tournament["Id"]!));
    }));

    private ServerPurse EnterRich(ConnectedGame game)
    {
        game.Enter();
        var purse = new ServerPurse(_folder.FullName, game.Ask(() => GameServerManager.Instance.User!.UserId));
        // This comes before the big purse is written, so the coins and modules spent on the tasks
        // don't change the amounts that the rows begin with.
        DoTwoTasks(game, purse);
        string[] gears = ["bell-1_Gear", "collar-1_Gear", "shoe-1_Gear", "belt-1_Gear", "cloak-1_Gear", "charm-1_Gear"];
        purse.Write(new Dictionary<string, long>(gears.Select(static gear => KeyValuePair.Create(gear, 9L)))
        {
            [BankItemId.XP] = 3300, ["Level"] = 9, [BankItemId.Coin] = 100_000, [BankItemId.PowerCore] = 500, [BankItemId.CampaignEnergy] = 2000, ["Healer_Elixir"] = 3, ["Goat_Shard"] = 50, [Hero + "_Shard"] = 200, ["TrainingModule3"] = 40,
        });
        // The letter is kept now, while the player is still logged in; the row ClaimInbox opens it
        // much later.
        using (game.Stage.Enter()) InboxController.Instance.OnLoggedIn();
        game.Until(() => InboxController.Instance.IsLoaded);
        _welcomeGift = game.Ask(static () => InboxController.Instance.Messages.First(static letter => letter.Kind == InboxMessageKind.Reward));
        // One of them already wears everything.
        Assert.True(game.Play(() => RemoteCalls.UpgradeCharacterXPLevel.Ask(new UpgradeXPRequest { CharacterId = Other, XPModules = [new("TrainingModule3", 2)] }.AtAnyPrice("TrainingModule3", BankItemId.Coin))).IsSuccessful);
        // The place in the list is also the slot: the bell goes to slot 0 and the charm to slot 5.
        // Slot gives Onagar's bells index 0 for the same reason.
        for (var slot = 0; slot < gears.Length; slot++) Assert.True(game.Play(() => RemoteCalls.EquipGearItem.Ask(new EquipGearRequest(Other, slot).AtAnyPrice(gears))).IsSuccessful);
        // The game has to know the new purse and Dog's gear before the first page is opened.
        Reload(game);
        _purse = purse;
        return purse;
    }

    /// <summary>The beginners' tasks are behind him, and of today's he has done two.</summary>
    private static void DoTwoTasks(ConnectedGame game, ServerPurse purse)
    {
        game.Ask(() => purse.ChangeRecord(static record => record.MissionPhase = int.MaxValue));
        // The three modules are just enough for the three rounds below, which use one each.
        purse.Write(new Dictionary<string, long> { ["TrainingModule1"] = 3, [BankItemId.Coin] = 10_000 });
        Assert.True(game.Play(() => RemoteCalls.SetCharacters.Ask(new SetCharacterDTO("Campaign1", [new() { CharacterId = Hero, SlotId = 1 }]))).IsSuccessful);
        // Each round wins level 0 once and trains one animal. The first two modules go to Dog and
        // the third to Onagar. The two tasks finished this way leave work for both rows that claim
        // daily tasks, the single claim and the one for all.
        for (var times = 0; times < 3; times++)
        {
            var battle = game.Play(() => RemoteCalls.SetLevelStarted.Ask(new LevelStartRequest("Campaign1", 0).AtAnyPrice(BankItemId.CampaignEnergy))).Result!.BattleId;
            Assert.True(game.Play(() => RemoteCalls.SetLevelFinished.Ask(new LevelFinishRequest("Campaign1", 0, 3, 60, battle))).IsSuccessful);
            Assert.True(game.Play(() => RemoteCalls.UpgradeCharacterXPLevel.Ask(new UpgradeXPRequest { CharacterId = times < 2 ? Other : Hero, XPModules = [new("TrainingModule1", 1)] }.AtAnyPrice("TrainingModule1", BankItemId.Coin))).IsSuccessful);
        }
    }

    private static void Open(ConnectedGame game, Order order)
    {
        // Each order begins from the same page, so nothing that the last one left open is in the
        // way.
        Assert.True(game.Play(() =>
        {
            NavigationController.Instance.StartingViewName = UIViewName.CharactersPage;
            return NavigationController.Instance.NavigateToStart();
        }));
        // The steps depend on each other: Prepare changes what the page will read, Open shows it,
        // Ready may walk on to a page behind it, and Choose sets what the button will order. An
        // order that is opened again goes through all of them, so Prepare must bear being run
        // twice.
        order.Prepare(game);
        order.Open(game);
        Settle(game);
        order.Ready(game);
        // Choose works on the page's own objects, so it runs inside the stage.
        using (game.Stage.Enter()) order.Choose(game);
        game.Stage.Advance(0.5);
    }

    private static void Settle(ConnectedGame game)
    {
        // A tap on a page that still moves, or under the blocking overlay, might hit nothing. The
        // orders have to be settled too, or the next row would begin while the last is still being
        // asked about.
        game.Until(() => Orders.Instance.IsSettled && !OverlayScreen.Instance.IsBlockingActive && NavigationController.Instance is { NavigationAvailable: true, CurrentView: { Animator.IsUnderAnimation: false } });
        // The last popup is still going, power counts up, and a page may walk to its first missing part.
        game.Stage.Advance(1);
    }

    private static void Reload(ConnectedGame game) => Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);

    private static void SayAgain(ConnectedGame game)
    {
        game.Stage.Advance(0.5);
        // Who lacks the price is asked whether he wants to look for it. This one knows where he gets it.
        var again = game.Ask(() => NoticePopUp.Instance.Buttons.First(static button => button.Text == DynamicTexts.GetText("RetryRPC") || button.Text == DynamicTexts.GetText("OrbChamber_Cancel")).Object.ScreenPlace);
        // The tap goes to the button's place on the screen, the way a player's would, and not to
        // the button itself.
        game.Tap(again);
    }

    private static void FillTeam(ConnectedGame game) => SelectTeamPage.Instance!.FillCharacterSlotsAutomatically();

    private static void CountEnergy(ConnectedGame game)
    {
        using (game.Stage.Enter()) CampaignEnergyController.Instance.OnLoggedIn();
        game.Until(static () => CampaignEnergyController.Instance.IsEnabled);
    }

    private static void UseUpTries(ConnectedGame game)
    {
        // Each success uses up an attempt, and the first refusal ends the loop. When the row is
        // opened again the first request is refused at once, and nothing more is used.
        while (game.Play(static () => RemoteCalls.SetLevelStarted.Ask(new LevelStartRequest("Campaign1", 0).AtAnyPrice(BankItemId.CampaignEnergy))).IsSuccessful) { }
        CountEnergy(game);
    }

    /// <summary>With all stars, and with every play of the day left.</summary>
    private void WinChallenge(ConnectedGame game)
    {
        // The id is read inside the game first, because the challenge comes from its collections;
        // the change of the record then needs only the text.
        var id = game.Ask(static () => Challenge.Id);
        game.Ask(() => _purse!.ChangeRecord(record =>
        {
            record.Profile.SetLevelStarCount(id, 0, 3);
            // A new entry takes the place of the old one, and with it goes what was played today,
            // including the battle of the row SetChallengeLevelFinished.
            record.Profile.UpdateUserChallenge(id, new UserChallenge());
            return true;
        }));
        Reload(game);
    }

    /// <summary>One tap takes all steps that lie ready, each with an order of its own. Here he has one.</summary>
    private void LeaveOneHonour(ConnectedGame game)
    {
        // The list of achievements must be fresh, since the change below takes both the claimable
        // ones and their progress from it.
        Assert.True(game.Play(static () => AchievementController.Instance.RefreshAsync(CallType.NonForceCancel)));
        game.Ask(() => _purse!.ChangeRecord(static record =>
        {
            foreach (var (place, honour) in AchievementController.Instance.Achievements.Where(static honour => honour.IsClaimable).Index())
            {
                // The steps reached are those whose target is no higher than the progress. With
                // targets 10, 20 and 50 and a progress of 25, that is 2.
                var reached = AchievementDefinition.Instance.Achievements.First(known => known.Id == honour.Id).Tiers.Count(step => step.Target <= honour.Progress);
                // The first achievement is written one step short, so 2 reached steps become 1
                // claimed and one stays open. The others are written as fully claimed. CountedFrom
                // is kept, or is 0 where there was no entry yet.
                record.Achievements[honour.Id!] = new AchievementProgress(place == 0 ? reached - 1 : reached, record.Achievements.GetValueOrDefault(honour.Id!)?.CountedFrom ?? 0);
            }
            return true;
        }));
        Reload(game);
    }

    private static void GetOnTheTrain()
    {
        // The choice is made in the game alone. The order that tells the server is the tap on
        // _btnContinue, and the message lets the open page notice the change before it.
        UserDeathLine.Instance.SetUserCharacters([new() { CharacterId = Hero, SlotId = 1 }]);
        Stage.Current.Messages.Send(new NotifUpdated());
    }

    /// <summary>Five of his animals sit in the cart of the tournament that runs today.</summary>
    private void JoinTournament(ConnectedGame game)
    {
        game.Ask(() => _purse!.ChangeRecord(static record =>
        {
            // Animals that he already has are passed over, so a second run of this step adds
            // nobody twice.
            foreach (var friend in (string[])["Goat", "Fox", "Sheep"])
                if (record.Characters.GetUserCharacterData(friend) is null) record.Characters.AddCharacter(friend, userInteracted: true);
            return true;
        }));
        // The seats of this team run from 1 to 5, while the arena's team in JoinLadder runs from 0
        // to 4.
        var team = ((string[])[Other, Hero, "Goat", "Fox", "Sheep"]).Select(static (friend, seat) => new CharacterPointerId { CharacterId = friend, SlotId = seat + 1 }).ToList();
        Assert.True(game.Play(() => RemoteCalls.SaveBlitzTeam.Ask(new BlitzSaveTeamRequest(team))).IsSuccessful);
        // The tournament is asked from the server after the team is saved, and it is the only
        // source of the id that the later blitz rows use.
        _tournament = new BlitzEventItemData(game.Play(static () => RemoteCalls.GetBlitzEvents.Ask(new BlitzEventsRequest())).Result!.Events[0]);
        Reload(game);
    }

    /// <summary>He is old enough for the arena, and his team of the tournament holds his place there.</summary>
    private void JoinLadder(ConnectedGame game)
    {
        _purse!.Write(new Dictionary<string, long> { [BankItemId.XP] = 8000 });
        // Goat, Fox and Sheep have joined him in JoinTournament, so the arena rows need the
        // tournament's row before them.
        var team = ((string[])[Other, Hero, "Goat", "Fox", "Sheep"]).Select(static (friend, place) => new CharacterPointerId { CharacterId = friend, SlotId = place }).ToList();
        // Attack and defence are saved separately, each with the same five animals.
        foreach (var role in (string[])[ArenaService.Attack, ArenaService.Defense]) Assert.True(game.Play(() => RemoteCalls.SaveArenaTeam.Ask(new ArenaTeamRequest { Role = role, Characters = team })).IsSuccessful);
        Reload(game);
    }

    private static object KnowTheMonkey()
    {
        // The tutorial is marked as seen before the page opens, or it could stand between the
        // player and the button. The returned object is only there because the page's data can't
        // be left out of a Tap.
        UserProfile.Instance.SetViewedTutorial(TutorialType.PachinkoTutorial);
        return new object();
    }

    private static object KnowTheShop()
    {
        // It runs while the page's data are made, just before the navigation, so the shop's
        // controller is ready when the page asks it. The page then opens at the tab for gears.
        SupplyController.Instance.OnLoggedIn();
        return new SupplyShortcutData { TabId = "Main", SubTabId = "Gears" };
    }

    private static CharacterData Data(string id) => CharacterCollection.Instance.GetCharacter(id)!;

    /// <summary>
    /// The record is looked up at each call, and a reload between two openings therefore shows in
    /// the second one. For an animal that he doesn't own there is none.
    /// </summary>
    private static CharacterDynamicData Record(string id) => UserCharacterCollection.Instance.GetUserCharacterData(id)!;

    private static CraftPageData Slot(string gear) => new() { Data = Data(Hero), DynamicData = Record(Hero), Index = 0, GearData = GearCollection.Instance.FindGearData(gear)! };

    private abstract record Order(RemoteCall Call)
    {
        /// <summary>
        /// Set where the button can be reached with an empty purse. A refused run then empties the
        /// purse and leaves it to the game and the server to say no.
        /// </summary>
        public bool HasPrice { get; init; }

        /// <summary>The same, but whoever can't pay doesn't come as far as this button.</summary>
        public bool Costs { get; init; }

        /// <summary>
        /// An order that is paid must name a price above zero, and one that isn't must name none;
        /// OrderEverything checks this against what BadLine has seen.
        /// </summary>
        public bool IsPaid => HasPrice || Costs;

        /// <summary>What it brings is another thing each time, and is taken away again.</summary>
        public bool IsDrawn { get; init; }

        /// <summary>Whatever became of it, its page sees to it that it is done.</summary>
        public bool IsWrittenDown { get; init; }

        /// <summary>Seconds from the tap to the order.</summary>
        public double Pause { get; init; }

        /// <summary>Before its page is opened.</summary>
        public Action<ConnectedGame> Prepare { get; init; } = static _ => { };

        public Action<ConnectedGame> Choose { get; init; } = static _ => { };

        /// <summary>Where the order stands on a page behind the first.</summary>
        public Action<ConnectedGame> Ready { get; init; } = static _ => { };

        public virtual void Open(ConnectedGame game) { }

        public abstract void Act(ConnectedGame game);

        public virtual void CompareWithNewPage(ConnectedGame game) { }
    }

    /// <summary>A button on a page.</summary>
    private sealed record Tap(RemoteCall Call, string Button, int View, Func<object> Data) : Order(Call)
    {
        /// <summary>
        /// The place of the last button found, where the default means that none has been looked
        /// for since the page was opened.
        /// </summary>
        private System.Numerics.Vector2 _place;

        public override void Open(ConnectedGame game)
        {
            Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(View, Data())));
            // A page that is opened again may have its button elsewhere, so the old place is
            // forgotten.
            _place = default;
        }

        /// <summary>Where it was: the second tap of a double tap doesn't look.</summary>
        public override void Act(ConnectedGame game)
        {
            // Only the first tap looks for the button. After it the button may be hidden or
            // covered by a popup, and a second search would throw where a real second tap would
            // just land on whatever is there.
            if (_place == default) _place = (game.Seen(Button) ?? throw new InvalidOperationException($"{Call.Name}: there is no {Button} to tap.")).ScreenPlace;
            game.Tap(_place);
        }

        /// <summary>What stands on an animal's page after the trouble is what a new one reads from the server.</summary>
        public override void CompareWithNewPage(ConnectedGame game)
        {
            // Only orders on characters are compared, and only while their page is still the one
            // in front; a popup that closed itself has nothing to read.
            if (!Call.Name.StartsWith("character/", StringComparison.Ordinal) || game.Ask(() => NavigationController.Instance.CurrentViewName) != View) return;
            // Read before the reload, since this is the page as the trouble has left it. The new
            // one is read after the server's records have come in and the whole way to the page
            // was walked again.
            var found = game.Ask(Look);
            Reload(game);
            OrderTests.Open(game, this);
            Assert.Equal(game.Ask(Look), found);

            // Each visible label gives its text, and each button its name and whether it can be
            // used. A stale price and a button that stayed locked would both show as a difference.
            static string[] Look() => [.. Everything(NavigationController.Instance.CurrentView!.Object)
                .SelectMany(static thing => new[] { thing.Get<Label>()?.Text, thing.Get<Button>() is { } button ? $"{thing.Name} {button.Usable}" : null }).OfType<string>()];
        }

        /// <summary>
        /// A hidden object ends the walk, so nothing below it is compared. The others come before
        /// their children, which keeps the order the same for two equal pages.
        /// </summary>
        private static IEnumerable<SceneObject> Everything(SceneObject thing) => thing.Active ? thing.Children.SelectMany(Everything).Prepend(thing) : [];
    }

    /// <summary>The end of a battle, which its result page reports by itself.</summary>
    private sealed record Victory(RemoteCall Call, LevelType Kind, Func<string> Match, Func<ConnectedGame, string?> Begin) : Order(Call)
    {
        /// <summary>
        /// The id of a battle that is begun but not yet reported. Null means that there is nothing
        /// to report.
        /// </summary>
        private string? _battle;

        public int Level { get; init; }

        public int Page { get; init; } = UIViewName.WinPage;

        /// <summary>
        /// No page is opened here, since the result page sends the report as soon as it appears;
        /// that is left to Act.
        /// </summary>
        public override void Open(ConnectedGame game) => _battle = Begin(game);

        public override void Act(ConnectedGame game)
        {
            if (_battle is null) return;
            var result = new FinishGamePopUpData { LevelType = Kind, MatchId = game.Ask(Match), LevelId = Level, StarCount = 3, BattleId = _battle, BlitzMatchId = _battle };
            // The id is given up before the page opens, so the second Act of a double tap returns
            // at once. Only another Open can fill it again.
            _battle = null;
            if (Page == UIViewName.None)
            {
                // It is settled before there is a page.
                using (game.Stage.Enter()) MatchKind.Of(Kind).ShowResult(result).Go();
                // The result was only set going, not awaited, so the stage has to move a little
                // before its order is on the line.
                game.Stage.Advance(0.1);
                return;
            }
            Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(Page, result)));
            game.Stage.Advance(0.1);
        }
    }

    /// <summary>An order that no single tap makes.</summary>
    private sealed record Wish(RemoteCall Call, Func<Task> Send) : Order(Call)
    {
        public override void Act(ConnectedGame game)
        {
            // It isn't awaited, so that the second Act can come while the first order is still on
            // its way, as with a double tap.
            using (game.Stage.Enter()) Send().Go();
            game.Stage.Advance(0.05);
        }
    }

    /// <summary>A line on which one order gets lost, or its server, or its player.</summary>
    private sealed class BadLine(IConnection good, Action kill) : IConnection
    {
        /// <summary>
        /// Requests are compared by reference, because two orders with equal content are still two
        /// orders, and a record's own equality would count them as one.
        /// </summary>
        private readonly HashSet<object> _orders = new(ReferenceEqualityComparer.Instance);
        private string _order = "";
        private Trouble _trouble;

        /// <summary>How many have come this far. One that is repeated is the same.</summary>
        public int Orders => _orders.Count;

        /// <summary>Whether the last one said what it costs.</summary>
        public bool HasPrice { get; private set; }

        public void Watch(string order, Trouble trouble)
        {
            (_order, _trouble) = (order, trouble);
            // Each watch counts from nothing, and the rule for ReplyLost that silences the other
            // calls also starts over.
            _orders.Clear();
        }

        public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => good.RPC(name, payload, compress, encrypt);

        public async Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false)
        {
            // The name alone decides, so other calls pass untouched, apart from those that follow
            // a lost reply.
            var isOrder = name == _order;
            // The request is noted before its price may be exchanged below, so a repetition is
            // still known by the object that the game holds.
            var isFirst = isOrder && _orders.Add(payload!);
            if (isOrder)
            {
                // A price whose amounts are all 0 counts as none, so an order that happens to be
                // free doesn't pass for a paid one.
                HasPrice = payload is RequestDTO { Price: { } price } && price.Any(static item => item.Value > 0);
                // On the page it was a bit cheaper.
                if (_trouble == Trouble.PriceChanged) payload = (RequestDTO)payload! with { Price = [.. ((RequestDTO)payload).Price!.Select(static item => new BankItem(item.Id, item.Value - 1))] };
            }
            // This refusal never reaches the server, so no operation is counted there.
            if (_trouble == Trouble.Refused && isOrder) return ApiResponse.Error<T>(new RichString(ErrorKeys.InvalidInput), null);
            // Once the order has been sent, the game's questions about it fail as well, until
            // Watch is called again. Calls before it still get through, or the page could not have
            // come as far as the order.
            if (_trouble == Trouble.ReplyLost && Orders > 0 && !isOrder) return ApiResponse.Error<T>("no line");
            // The call is begun but not awaited yet, so the server can be killed while it is still
            // on its way. Whether the order was written down before that is left open, and both
            // outcomes must end well.
            var reply = good.RPC<T>(name, payload, compress, encrypt, ignoreSocket);
            // Only the first sending kills the server. If a repetition did so too, the order could
            // never arrive.
            if (_trouble == Trouble.ServerKilled && isFirst) kill();
            await reply;
            // The player leaves after the server has answered but before the game sees the reply,
            // so the reply comes to a game that no longer has this user. Nothing of it may end up
            // in the wallet.
            if (_trouble == Trouble.PlayerLeft && isOrder) GameServerManager.Instance.ResetUser();
            // The server has done the order by now, and only the answer is withheld. The game must
            // find out by asking again, and not by ordering again.
            return _trouble == Trouble.ReplyLost && isOrder ? ApiResponse.Error<T>("no line") : await reply;
        }

        public Task<bool> EnsureSocket() => good.EnsureSocket();
    }
}
