/*
 * Checks the pages on which a hero is fed and made stronger, and the ways between them, in a whole
 * game run by Shell. The constructor leaves the player with one hero and the UpgradePage open. A
 * test then fills the wallet, opens a page through the NavigationController, taps or calls the
 * page, and reads the result through Ask. The wallet and the hero's experience are set before the
 * TrainingPage opens, because the page may put food on the plate at once. Chosen reads that plate
 * as the labels of the active items, such as "x2 x1", which tell how many but not of which food.
 */
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Tests.App;
using Cowbell.Game.Tests.Economy;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Pages;

public sealed class GrowthPagesTests : IDisposable
{
    private const string Hero = "Onagar";

    private readonly Shell _game = new();

    public GrowthPagesTests() => _game.Do(() =>
    {
        // The hero is the only one on record and has no experience yet; tests that need a second
        // eater add the goat themselves.
        UserCharacterCollection.Instance.Characters = [new CharacterDynamicData(Hero, userInteracted: true)];
        // The player's own experience limits how far a hero may be fed. Tests about that limit
        // overwrite this number before they open the page.
        UserWallet.Instance[BankItemId.XP] = 3300;
        NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(Data, null));
    });

    private static CharacterData Data => CharacterCollection.Instance.GetCharacter(Hero)!;

    /// <summary>
    /// Looked up anew at each use, so it also shows a record that an answer from the server has put
    /// in place of the old one.
    /// </summary>
    private static CharacterDynamicData Record => UserCharacterCollection.Instance.GetUserCharacterData(Hero)!;

    /// <summary>What lies on the plate.</summary>
    private static string Chosen() => string.Join(' ', TrainingPage.Instance!.Object.All<SelectedModuleItem>().Where(static item => item.Object.Active).Select(static item => item.Object.Below<Label>()!.Text));

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_popup_that_has_nothing_to_show_goes_and_takes_nobody_along()
    {
        // Nobody has any gear for the next tier.
        _game.Do(() => NavigationController.Instance.NavigateToView(UIViewName.BulkGearUpgradePopUp, new BulkGearUpgradePopUpData(Data, Record)));

        // The popup has to close itself alone: the page below it stays, and no error is noted.
        Assert.Equal(UIViewName.UpgradePage, _game.Navigation.CurrentViewName);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void A_page_that_is_opened_with_something_else_says_what_it_wants_and_nobody_finds_it()
    {
        // Gives the page the hero's CharacterData where it wants a TrainingPageData.
        _game.Do(() => NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, Data));

        Assert.Equal(["TrainingPage is opened with TrainingPageData, found CharacterData."], _game.Errors.Select(static error => error.Message));
        // The failed page must not stay behind as Instance, where other code would take it for an
        // open one, and the page before it must still be there.
        Assert.Equal((null, UIViewName.UpgradePage), _game.Ask(() => (TrainingPage.Instance, UpgradePage.Instance!.ViewName)));
    }

    [Theory]
    [InlineData("Goat", "Dog Onagar")]
    [InlineData("Dog", "Onagar")]
    public void Whoever_joins_is_not_among_his_guests(string joining, string guests)
    {
        // The dog is a guest though the constructor has put Onagar alone on record. When the dog
        // himself joins he is left out, which the second row shows.
        _game.Do(() => NavigationController.Instance.NavigateToView(UIViewName.CharacterUnlockedPage, CharacterCollection.Instance.GetCharacter(joining)), 2);

        // The guests are known by their pictures. The name is what follows the first hyphen after
        // the first slash: in "x/friend-Dog" the slash is at 1 and the hyphen at 8, so the text
        // from 9 on is "Dog".
        Assert.Equal(guests, _game.Ask(static () => string.Join(' ', CharacterUnlockedPage.Instance!.Object.All<Image>()
            .Where(static image => image.Object.Shown).Select(static image => $"{image.Art}").Where(static art => art.Contains("/friend-")).Select(static art => art[(art.IndexOf('-', art.IndexOf('/')) + 1)..]))));
    }

    [Fact]
    public void What_a_gear_gives_is_told_of_its_wearer_only()
    {
        _game.Do(() => UpgradePage.Instance!.ShowEquippedStats(new CharacterPrimaryStat { Damage = 4 }), 1);
        Assert.NotNull(_game.Seen("_txtStatsToast"));
        // Going on to the next one must take the toast away, or the numbers would seem to belong
        // to someone else.
        _game.Tap("_btnNext");
        Assert.Null(_game.Seen("_txtStatsToast"));
    }

    /// <summary>Of five small, two larger and one large portion: 60, 200 and 600 experience.</summary>
    [Theory]
    [InlineData(6, "x2 x2")]
    [InlineData(8, "x3 x1")]
    [InlineData(0, "")]
    [InlineData(20, "x5 x2 x1")]
    [InlineData(5, "x4 x1")]
    public void Common_food_is_eaten_first_and_no_portion_in_vain(int level, string chosen)
    {
        _game.Do(() =>
        {
            // Level 5 is served 4 * 60 + 200 = 440 and level 6 2 * 60 + 2 * 200 = 520. For level 8
            // "x3 x1" means three small and the large one, 180 + 600 = 780, with the two of 200
            // left out; one of 200 in its place would make 380, less than level 5 got. Level 20
            // takes all there is, 1300.
            foreach (var (food, count) in new[] { ("TrainingModule1", 5), ("TrainingModule2", 2), ("TrainingModule3", 1) }) UserWallet.Instance[food] = count;
            NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, new TrainingPageData(Data, Record));
        });

        _game.Do(() => TrainingPage.Instance!.SetUpgradeLevel(level));

        Assert.Equal(chosen, _game.Ask(Chosen));
    }

    /// <summary>One champion's bowl is worth some fifteen levels to a beginner, of which his commander allows two. By hand he may have it.</summary>
    [Fact]
    public void Plus_never_takes_a_hero_past_his_commander()
    {
        // With no experience the commander is at his lowest, so the limit is near. There are coins
        // enough, so that money can't be what stops the button.
        _game.Do(() =>
        {
            (UserWallet.Instance[BankItemId.XP], UserWallet.Instance["TrainingModule1"], UserWallet.Instance["TrainingModule4"], UserWallet.Instance[BankItemId.Coin]) = (0, 1, 1, 1000);
            NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, new TrainingPageData(Data, Record));
        });
        // More taps than there are levels to gain, since a tap at the limit must change nothing.
        // Had the bowl been added to the small portion, the plate would read "x1 x1".
        for (var tap = 0; tap < 3; tap++) _game.Tap("_btnAddLevel");

        Assert.Equal("x1", _game.Ask(Chosen));
    }

    /// <summary>One large portion fits in, two would take him past his commander.</summary>
    [Fact]
    public void Plus_takes_nothing_from_the_plate()
    {
        _game.Do(() =>
        {
            var upgrades = UpgradeDefinition.Instance;
            // The level that one large portion of 600 reaches from nothing. The commander is set
            // two levels above it, so there is still room for the button to try, but not for a
            // second portion, which would make 1200.
            var level = upgrades.GetCharacterXPLevel(600);
            (UserWallet.Instance[BankItemId.XP], UserWallet.Instance["TrainingModule3"], UserWallet.Instance[BankItemId.Coin]) = (upgrades.GetProfileXP(level + 2), 2, 1000);
            NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, new TrainingPageData(Data, Record));
            TrainingPage.Instance!.SetUpgradeLevel(level);
        });
        // Nothing more fits, and the portion already chosen has to stay where it is.
        _game.Tap("_btnAddLevel");

        Assert.Equal("x1", _game.Ask(Chosen));
    }

    /// <summary>From the fifth level on each takes about two portions of ten coins.</summary>
    [Theory]
    [InlineData(1000, "x4")]
    [InlineData(39, "x2")]
    public void A_hero_is_served_up_to_the_highest_level_that_can_be_paid(int coins, string chosen)
    {
        _game.Do(() =>
        {
            // The hero stands exactly at the start of the fifth level, so no leftover experience
            // shifts the count of portions.
            Record.XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(5);
            (UserWallet.Instance["TrainingModule1"], UserWallet.Instance[BankItemId.Coin]) = (5, coins);
            NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, new TrainingPageData(Data, Record));
        });
        // Two portions make a level and cost 20 coins. 39 coins would pay for three, but the third
        // makes no level, so two are served; four would cost 40. With 1000 coins four of the five
        // portions are taken, for the fifth would again be half a level.
        _game.Tap("_btnMost");

        Assert.Equal(chosen, _game.Ask(Chosen));
    }

    /// <summary>The next level takes two portions of ten coins each.</summary>
    [Theory]
    [InlineData(20, "x2")]
    [InlineData(19, "x1")]
    [InlineData(9, "")]
    public void What_lies_on_the_plate_can_be_paid(int coins, string served)
    {
        _game.Do(() =>
        {
            Record.XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(5);
            (UserWallet.Instance["TrainingModule1"], UserWallet.Instance[BankItemId.Coin]) = (5, coins);
            NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, new TrainingPageData(Data, Record));
        });

        // Read without a tap: this is what the page serves by itself when it opens. Unlike the
        // button for the most, it also serves a part of a level: 19 coins pay for one portion of
        // the two, and 9 for none.
        Assert.Equal(served, _game.Ask(Chosen));
    }

    /// <summary>The first level takes 60 experience.</summary>
    [Theory]
    [InlineData(60, UIViewName.UpgradePopUp)]
    [InlineData(59, UIViewName.UpgradePage)]
    public void Only_a_meal_that_makes_a_level_is_celebrated(int eaten, int view)
    {
        var server = new HandConnection();
        _game.Do(() =>
        {
            (UserWallet.Instance["TrainingModule1"], UserWallet.Instance[BankItemId.Coin]) = (1, 100);
            // Put in before the page opens, so that the call goes to a connection whose answers
            // the test gives by hand.
            GameContext.Instance.Put<IConnection>(server);
            NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, new TrainingPageData(Data, Record));
        });
        _game.Do(static () => TrainingPage.Instance!.SetUpgradeLevel(1));
        _game.Tap("_btnApply");
        // Single fails unless the tap made exactly one such call. The answer, not the portion on
        // the plate, says how much was eaten, so the same meal of 60 can end one short of the
        // level.
        _game.Do(() => server.Of("character/upgrade_xp_level").Single().Answer.SetResult(new CharacterResponse { Character = new CharacterDynamicData(Hero, userInteracted: true) { XP = eaten } }), 2);

        Assert.Equal(view, _game.Navigation.CurrentViewName);
        // The server's number is kept in both cases, also where there is nothing to celebrate.
        Assert.Equal(eaten, _game.Ask(static () => Record.XP));
    }

    /// <summary>Where the first one has eaten all that he may, the next one is served as much.</summary>
    [Theory]
    [InlineData(2, "x2")]
    [InlineData(1, "x1")]
    public void After_a_meal_the_next_hungry_one_has_his_turn_at_the_table(int levels, string served)
    {
        _game.Do(() =>
        {
            var upgrades = UpgradeDefinition.Instance;
            // The commander stands at level 2, which is as far as anyone may be fed. In the first
            // row the hero is there already, in the second he is one level below.
            UserWallet.Instance[BankItemId.XP] = upgrades.GetProfileXP(2);
            Record.XP = upgrades.GetAccumulatedCharacterXPForLevel(levels);
            UserCharacterCollection.Instance.AddCharacter("Goat", userInteracted: true);
            (UserWallet.Instance["TrainingModule1"], UserWallet.Instance[BankItemId.Coin]) = (5, 1000);
            NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(Data, null));
            // The popup is given a record without experience and the present one, as if the hero
            // had just eaten all he has.
            NavigationController.Instance.NavigateToView(UIViewName.UpgradePopUp, new UpgradePopUpData(Data, new CharacterDynamicData(Hero, userInteracted: true), Record));
        }, 1);
        _game.Tap("_btnNext", 2);

        // The goat starts from nothing and is served up to the level the hero has reached: two
        // portions for level 2, one for level 1.
        Assert.Equal((UIViewName.TrainingPage, "Goat", served), _game.Ask(static () => (NavigationController.Instance.CurrentViewName, TrainingPage.Instance!.Data.Data.Id, Chosen())));
        // Going back has to lead to the goat's own page and not to that of the hero who ate
        // before.
        _game.Back(1);
        Assert.Equal("Goat", _game.Ask(static () => UpgradePage.Instance!.CharacterId));
    }

    /// <summary>Only who has never fed anybody puts the first bite on the plate himself.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(60, true)]
    public void Food_for_the_next_level_lies_ready_also_for_a_new_friend(int eatenByAnother, bool isServed)
    {
        _game.Do(() =>
        {
            UserCharacterCollection.Instance.AddCharacter("Goat", userInteracted: true);
            // The table is laid for Onagar, who has eaten nothing in either row. What counts is
            // whether anybody on record has.
            UserCharacterCollection.Instance.GetUserCharacterData("Goat")!.XP = eatenByAnother;
            (UserWallet.Instance["TrainingModule1"], UserWallet.Instance[BankItemId.Coin]) = (5, 100);
            NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, new TrainingPageData(Data, Record));
        });

        // The button is usable only with something on the plate. Food and coins suffice in both
        // rows, so they can't make the difference.
        Assert.Equal(isServed, _game.Ask(static () => TrainingPage.Instance!.ApplyButton.Usable));
    }

    [Fact]
    public void Whoever_was_looked_for_is_found_and_his_own_page_waits()
    {
        _game.Do(() =>
        {
            // Lays the way of a player who looked for the hero's shards: the search, then the
            // hero's page, then the celebration on top.
            NavigationController.Instance.NavigateToView(UIViewName.ShortcutPage, new BankItem(Data.ShardId, 40));
            NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(Data, Record));
            NavigationController.Instance.NavigateToView(UIViewName.CharacterUnlockedPage, Data);
        }, 3);
        _game.Do(static () => CharacterUnlockedPage.Instance!.RequestNavigateBack(), 2);

        // Going back from the celebration has to end on the hero's page, and the search that led
        // there must be gone from the stack, as it has served its purpose.
        Assert.Equal((Hero, null), _game.Ask(static () => ((NavigationController.Instance.CurrentView as UpgradePage)?.CharacterId, NavigationController.Instance.FindViewInStack(UIViewName.ShortcutPage))));
        Assert.Empty(_game.Errors);
    }

    /// <summary>The headman is silent as long as nothing would make a difference.</summary>
    [Theory]
    [InlineData(0, null)]
    [InlineData(5, Hero)]
    public void Whoever_could_gain_most_is_a_tap_away_from_the_list(int meals, string? named)
    {
        _game.Do(() =>
        {
            (UserWallet.Instance["TrainingModule3"], UserWallet.Instance[BankItemId.Coin]) = (meals, 1000);
            NavigationController.Instance.NavigateToView(UIViewName.CharactersPage);
        }, 2);
        // Without food the button isn't shown and nothing is tapped. The list then stays the
        // current view, the cast gives null, and this is what the first row expects.
        if (_game.Seen("_btnReady") is not null) _game.Tap("_btnReady", 2);

        Assert.Equal(named, _game.Ask(static () => (NavigationController.Instance.CurrentView as UpgradePage)?.CharacterId));
    }
}
