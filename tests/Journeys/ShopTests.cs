/*
 * Plays a game client against a real server through the shop, the page that lists the ways to an
 * item, and the forge, and checks what the player can do and what he owns afterwards. Each test
 * opens a ConnectedGame on the test's own folder, directly or through Spend. Stocks are changed on
 * the server's side with ServerPurse, and the client learns of them through ReSyncStorageObjects,
 * so that order has to be kept. Client state is read inside game.Ask, and game.Until waits for
 * pages to arrive before the next tap.
 */
using Cowbell.Game.App;
using Cowbell.Game.Data;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Shop;
using Cowbell.Game.Pages.Shop.Shortcut;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Server.Players;

namespace Cowbell.Journeys.Tests;

/// <summary>From what a player lacks to where he gets it, and back, with a real server.</summary>
public sealed class ShopTests : IDisposable
{
    private const string Hero = "Onagar", Agree = "Buttons.1";

    /// <summary>
    /// Gives null while no view is open or the view has no such item yet, so it can be polled while
    /// the page is still building.
    /// </summary>
    private static SupplyShortcutItem? Way => NavigationController.Instance.CurrentView?.Object.Below<SupplyShortcutItem>();

    /// <summary>
    /// Unlike Way, this throws when there is no view or no list in it, so ShortcutPage must be open
    /// before it is used.
    /// </summary>
    private static Scroll Ways => NavigationController.Instance.CurrentView!.Object.Below<Scroll>()!;

    /// <summary>
    /// xUnit makes a new instance of the class for each test case, rows of a theory included, so no
    /// case sees the players of another.
    /// </summary>
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-shop-");

    /// <summary>
    /// Runs after the test method has ended, when its using declaration has already disposed of the
    /// game that worked in the folder.
    /// </summary>
    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>The animal lacks a piece. The sheriff knows the shelf, the piece shines there, it is bought, and at the forge it can be put on.</summary>
    [Fact]
    public void A_missing_piece_is_found_bought_and_worn()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        // The purse needs the id of the user, so the game must have entered first. The coins are
        // written past the client, which still counts the old ones.
        new ServerPurse(_folder.FullName, game.Ask(() => GameServerManager.Instance.User!.UserId)).Write(new Dictionary<string, long> { [BankItemId.Coin] = 1000 });
        // Fetches the records again, so that the wallet knows of the 1000 coins before anything is
        // bought.
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
        using (game.Stage.Enter()) SupplyController.Instance.OnLoggedIn();
        game.Until(() => SupplyController.Instance.FindTab("Main") is not null);

        var animal = game.Ask(() => CharacterCollection.Instance.GetCharacter(Hero)!);
        // ConvertAll keeps the order, so a position in this list is also the position among the
        // animal's gears; CraftPageData gets its Index from it below.
        var gears = game.Ask(() => animal.GetGearUpgrade(0)!.Gears!.ConvertAll(static gear => gear.GearId));
        // Takes the first offer on the shelf that this animal can use. If the shelf has none,
        // First throws and the test ends here.
        var piece = game.Ask(() => SupplyController.Instance.FindTab("Main")!.FindSubTab("Gears")!.Offers!.Select(static offer => offer.Item!.Id).First(gears.Contains));
        Assert.True(game.Play(() =>
        {
            NavigationController.Instance.StartingViewName = UIViewName.CharactersPage;
            return NavigationController.Instance.NavigateToStart();
        }));
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.CraftPage, new CraftPageData
        {
            Data = animal, DynamicData = UserCharacterCollection.Instance.GetUserCharacterData(Hero)!, GearData = GearCollection.Instance.FindGearData(piece)!, Index = gears.IndexOf(piece),
        })));

        // The view's name can change before its contents are there, so the wait also asks for a
        // first way to tap.
        TapOn("_btnFind", UIViewName.ShortcutPage, static () => Way is not null);
        game.Tap(game.Ask(() => Way!.Object.Below<Button>()!.Object.ScreenPlace));
        // The pattern lets the wait run on while the page or the card is missing, and ends it when
        // the right card shines, not just when the shop is open.
        game.Until(() => SupplyPage.Instance?.FindItem(piece) is { } card && card.Object.Find("_shortcutShine")?.Shown == true);
        game.Stage.Advance(1);
        game.Tap(game.Ask(() => SupplyPage.Instance!.FindItem(piece)!.Object.Find("_btnPurchase")!.ScreenPlace));
        game.Stage.Advance(1);
        game.Tap(Agree);
        // Two signs are awaited together: the wallet holds exactly one piece, and the shelf no
        // longer offers it.
        game.Until(() => UserWallet.Instance[piece] == 1 && SupplyPage.Instance!.FindItem(piece) is null);
        game.Stage.Advance(1);

        // The way back is the way there reversed: from the shop to the list of ways, and from
        // there to the forge.
        TapOn("_btnBack", UIViewName.ShortcutPage, static () => true);
        TapOn("_btnBack", UIViewName.CraftPage, static () => true);
        Assert.NotNull(game.Seen("_btnEquip"));

        // A second passes before the tap and another after the arrival, so calls can follow one
        // another without waits between them.
        void TapOn(string button, int view, Func<bool> isThere)
        {
            game.Stage.Advance(1);
            game.Tap(button);
            game.Until(() => NavigationController.Instance.CurrentViewName == view && isThere());
            game.Stage.Advance(1);
        }
    }

    /// <summary>He bought a piece and forgot it: where another one lies, the shop speaks of his own, and leads to who can put it on.</summary>
    [Fact]
    public void Nobody_buys_twice_what_he_could_put_on()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        using (game.Stage.Enter()) SupplyController.Instance.OnLoggedIn();
        game.Until(() => SupplyController.Instance.FindTab("Main") is not null);
        // Looks for a piece that somebody can wear now or one level later: a wearer of level 4
        // passes for a place of level 5, but not for one of level 6.
        var piece = game.Ask(() => SupplyController.Instance.FindTab("Main")!.FindSubTab("Gears")!.Offers!.Select(static offer => offer.Item!.Id)
            .First(static gear => GearCollection.FindWearers(gear).Exists(static place => place.Wearer.XPLevel + 1 >= place.Level)));
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.SupplyPage)));
        game.Until(() => SupplyPage.Instance is { IsSuppliesOpen: true });
        TurnTo("Gears");
        // As long as he has no such piece, the text on the card contains a plus and there is no
        // button that leads on. Both are the measure for the check after the purse is filled.
        Assert.Contains("+", Use(), StringComparison.Ordinal);
        Assert.Null(game.Seen("_btnNext"));

        new ServerPurse(_folder.FullName, game.Ask(() => GameServerManager.Instance.User!.UserId)).Write(new Dictionary<string, long> { [piece] = 1 });
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
        // Gears is still selected, so turning to it at once would meet TurnTo's wait without any
        // change. The detour over Daily makes the shelf open again after the new stock has
        // arrived.
        TurnTo("Daily");
        TurnTo("Gears");
        Assert.DoesNotContain("+", Use(), StringComparison.Ordinal);
        game.Tap("_btnNext");
        // Any wearer of the piece will do, as several animals may share it; the test doesn't
        // demand the one that matched the level above.
        game.Until(() => NavigationController.Instance.CurrentView is UpgradePage { Data: { } shown } && GearCollection.FindWearers(piece).Exists(place => place.Wearer.Id == shown.Data.Id));

        string Use() => game.Ask(() => SupplyPage.Instance!.FindItem(piece)!.Object.Find("_txtUse")!.Get<Label>()!.Text);

        void TurnTo(string shelf)
        {
            game.Stage.Advance(1);
            game.Tap(game.Ask(() => SupplyPage.Instance!.FindSubTabButton(shelf)!.Object.ScreenPlace));
            game.Until(() => SupplyPage.Instance!.SelectedSubTabId == shelf);
            game.Stage.Advance(1);
        }
    }

    /// <summary>He had looked through all ways to it, went one of them, and back he stood before the first again.</summary>
    [Fact]
    public void Who_comes_back_to_the_ways_finds_them_where_he_left_them()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        using (game.Stage.Enter()) SupplyController.Instance.OnLoggedIn();
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.ShortcutPage, new BankItem(BankItemId.Coin, 300))));
        // With a list that fits on the page, the end would be position 0, and coming back to the
        // top would pass for coming back to the same place.
        game.Until(() => Ways.Longest > 0);
        game.Stage.Advance(1);
        // The value of the assignment is what was assigned, so left holds the far end of the list
        // without a second reading.
        var left = game.Ask(() => Ways.Position = Ways.Longest);
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.CharactersPage)));
        game.Stage.Advance(1);
        game.Tap("_btnBack");
        game.Until(() => NavigationController.Instance.CurrentViewName == UIViewName.ShortcutPage);
        game.Stage.Advance(2);
        Assert.Equal(left, game.Ask(() => Ways.Position));
    }

    /// <summary>Every level said "Go" to somebody without energy or tries, and the way ended at a price that he couldn't pay.</summary>
    [Theory]
    [InlineData(0, 0, 0, false)]
    [InlineData(0, 0, 50, true)]
    [InlineData(100, 99, 0, false)]
    [InlineData(100, 0, 0, true)]
    public void A_level_is_a_way_only_to_whom_it_lets_in(long energy, int tried, long gems, bool isOpen)
    {
        // The rows in turn: no energy and no gems keeps the levels shut, 50 gems open them, 99
        // tries shut them in spite of 100 energy, and energy with unused tries opens them without
        // a gem.
        using var game = Spend(energy, tried, gems);
        using (game.Stage.Enter()) CampaignEnergyController.Instance.OnLoggedIn();
        Assert.True(game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.ShortcutPage, new BankItem(BankItemId.Coin, 300))));
        // Assert.All passes on an empty list, so without at least one level on the page the check
        // below would prove nothing.
        game.Until(static () => NavigationController.Instance.CurrentView!.Object.Below<ChapterUnlockLevelItem>() is not null);
        game.Stage.Advance(1);
        // Button and text must be opposites: an open level has an active button and an empty text,
        // a closed one has no active button and a text in its place.
        Assert.All(game.Ask(static () => NavigationController.Instance.CurrentView!.Object.All<ChapterUnlockLevelItem>().Select(static level => (Go: level.Object.Find("_btnGo")!.Active, When: level.Object.Find("_txtReturn")!.Get<Label>()!.Text)).ToArray()),
            way => Assert.Equal((isOpen, !isOpen), (way.Go, way.When.Length > 0)));
    }

    /// <summary>A line lay over the popup that said the same.</summary>
    [Theory]
    [InlineData(0, 0, UIViewName.CampaignEnergyPurchasePopUp)]
    [InlineData(100, 99, UIViewName.AttemptRefreshPopUp)]
    public void Where_a_popup_tells_what_is_missing_no_line_does(long energy, int tried, int popup)
    {
        using var game = Spend(energy, tried, gems: 0);
        // Level 9 is the highest one that Spend gives stars and tries, so the tries of the row
        // count for it.
        Assert.True(game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.SelectTeamPage, CampaignMatch.Choose(LevelCollection.Instance.GetCampaign("Campaign1")!, 9))));
        game.Until(static () => NavigationController.Instance.CurrentView is SelectTeamPage { IsReady: true, IsFullyVisible: true });
        // The team is filled before the tap, so that no empty slot is what holds up the fight.
        using (game.Stage.Enter()) SelectTeamPage.Instance!.FillCharacterSlotsAutomatically();
        game.Tap("_btnFight");
        // Without energy the popup that sells energy is expected, and with energy but 99 tries the
        // one that renews tries.
        game.Until(() => NavigationController.Instance.CurrentViewName == popup);
        Assert.False(game.Ask(static () => OverlayScreen.Instance.IsTelling));
    }

    /// <summary>On the way to a shard a piece is to be made, and coins are missing for that: the forge says so and leads to them, and back one is still looking for the shard.</summary>
    [Fact]
    public void A_search_leads_back_to_the_one_before()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        // The 10 coins are too few, while the three pieces of bell-1_Gear are there, so that it is
        // the coins that the forge misses.
        new ServerPurse(_folder.FullName, game.Ask(() => GameServerManager.Instance.User!.UserId)).Write(new Dictionary<string, long> { [BankItemId.Coin] = 10, ["bell-1_Gear"] = 3 });
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
        // The first search has to stand below the forge in the stack, since the test comes back to
        // it at the end.
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.ShortcutPage, new BankItem("Fox_Shard", 30))));
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.CraftPage, new CraftPageData
        {
            Data = CharacterCollection.Instance.GetCharacter(Hero)!, DynamicData = UserCharacterCollection.Instance.GetUserCharacterData(Hero)!, GearData = GearCollection.Instance.FindGearData("bell-2_Gear")!, Index = 0,
        })));
        game.Stage.Advance(2);

        game.Tap("_btnCraft");
        game.Until(() => NoticePopUp.Instance.IsActive);
        game.Stage.Advance(1);
        game.Tap(Agree);
        // The search has changed from the shard to 300 coins. The page is of the same kind as the
        // one before, so its name alone wouldn't show this.
        game.Until(() => ShortcutPage.TrackingItem is { Id: BankItemId.Coin, Value: 300 });
        // The first step back leaves the search for coins, the second leaves the forge.
        foreach (var view in (int[])[UIViewName.CraftPage, UIViewName.ShortcutPage])
        {
            game.Stage.Advance(1);
            game.Tap("_btnBack");
            game.Until(() => NavigationController.Instance.CurrentViewName == view);
        }
        // Both searches use ShortcutPage, so the item and its amount must tell which of them is
        // open again.
        Assert.Equal(("Fox_Shard", 30), game.Ask(() => (ShortcutPage.TrackingItem!.Id, ShortcutPage.TrackingItem.Value)));
    }

    /// <summary>A game that is set to pay by itself finds a server that doesn't let it: the player has what he had.</summary>
    [Fact]
    public void Nobody_pays_himself()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        var coins = game.Ask(() => UserWallet.Instance[BankItemId.Coin]);
        // The kind of bank is set before Install, and the payment is asked of the instance that is
        // there afterwards.
        var answer = game.Play(() =>
        {
            GameConfigs.Instance.Bank = BankKind.Hybrid;
            BankApi.Install();
            return IBankApi.Instance.Source(new BankItem(BankItemId.Coin, 5000), offline: true);
        });
        Assert.True(answer.IsRefusal);
        Assert.Equal(coins, game.Ask(() => UserWallet.Instance[BankItemId.Coin]));
        // After the refusal the bank must still be able to sync with the server.
        Assert.True(game.Play(() => IBankApi.Instance.EnsureBankReady(reSync: true)));
    }

    /// <summary>Somebody with so much left, after as many tries at each level.</summary>
    private ConnectedGame Spend(long energy, int tried, long gems)
    {
        // The game is returned open, and the caller disposes of it.
        var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        var purse = new ServerPurse(_folder.FullName, game.Ask(static () => GameServerManager.Instance.User!.UserId));
        purse.Write(new Dictionary<string, long> { ["Level"] = 9, [BankItemId.XP] = 3300, [BankItemId.CampaignEnergy] = energy, [BankItemId.PowerCore] = gems });
        game.Ask(() => purse.ChangeRecord(record =>
        {
            // No gift and no new day fills it up.
            (record.Energy.Day, record.Energy.GrownTS, record.Energy.GiftTS, record.Energy.PaidLevel) = (DateTimePro.DayNumber, DateTimePro.UnixNow, DateTimePro.UnixNow, 99);
            // Covers levels 0 to 9 with three stars each. With tried at 99, the entries from
            // Campaign1/0 to Campaign1/9 all have 99 attempts.
            for (var level = 0; level < 10; level++)
            {
                record.Profile.SetLevelStarCount("Campaign1", level, 3);
                record.Energy.Levels[$"Campaign1/{level}"] = new LevelUse { Attempts = tried };
            }
            return true;
        }));
        // Comes after both changes, so that one sync brings the client the stock as well as the
        // record.
        Assert.True(game.Play(static () => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
        return game;
    }
}
