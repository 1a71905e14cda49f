/*
 * Plays the campaign pages through a game shell and checks what the player sees and where he is
 * led: the map, the pages after a victory or a defeat, the team choice, the stories. A test writes
 * progress and belongings into the wallet and the character collection, opens a page through the
 * navigation, lets some game time pass and then reads labels, buttons or the current view. As a
 * rule the state comes first, because a page is checked as it stands after opening or after Init.
 * OpenMap is the usual start, and OneAnswer takes the server's place where a page needs a reply.
 */
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Services;
using Cowbell.Game.Tests.App;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Pages;

public sealed class LevelPagesTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance of this class for each test and each data row, so every row has
    /// its own game. The tests reach the game's singletons only inside Do or Ask of this shell.
    /// </summary>
    private readonly Shell _game = new();

    public LevelPagesTests() => _game.Do(StorageApi.Install);

    public void Dispose() => _game.Dispose();

    /// <summary>Back from a battle the map begins where the player stood, and ends where he can go on; after a ninth level that is the next chapter, and after a tale's last the one that he won.</summary>
    [Theory]
    [InlineData(3, 4, 3, 4)]
    [InlineData(8, 9, 8, 9)]
    [InlineData(8, 8, 8, 8)]
    [InlineData(17, 18, 17, 17)]
    public void The_map_goes_on_with_the_player(int before, int now, int firstShown, int chosen)
    {
        // Levels count from zero, so the number of levels won is also the index of the next one.
        // With 8 won the ninth level, index 8, is next; with 9 won the next stands in another
        // chapter.
        OpenMap(before);
        _game.Do(() => NavigationController.Instance.NavigateToView(UIViewName.LosePage, new FinishGamePopUpData()));
        _game.Do(() =>
        {
            // The wallet changes while the defeat page still lies over the map, as it would after
            // a battle. The map learns of it only on the way back.
            UserWallet.Instance["Level"] = now;
            NavigationController.Instance.NavigateBack();
        }, 0.1);
        // Only a tenth of a second has passed, so the map must still show the level where the
        // player stood. In the row 8, 9 that is index 8, although 9 is already next.
        Assert.NotNull(_game.Ask(() => ChapterPage.Instance!.GetLevelButton(firstShown)));
        _game.Advance(3);
        // After three more seconds the marker must stand on the chosen level's button. In the row
        // 17, 18 no level 18 follows, so it stays on 17. Places on the screen are compared,
        // because the marker is an object of its own.
        Assert.Equal(_game.Ask(() => ChapterPage.Instance!.GetLevelButton(chosen)?.Object.ScreenPlace), _game.Seen("_selectedObj")?.ScreenPlace);
        Assert.Empty(_game.Errors);
    }

    /// <summary>"The mill" is where the mill stands, however far one has come.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(4)]
    [InlineData(8)]
    public void A_level_stays_at_its_place(int won)
    {
        OpenMap(won);
        var away = _game.Ask(static () =>
        {
            // Single fails if the chapter has no mill or more than one, so the art's path must
            // stay unique among its props.
            var mill = ChapterPage.Instance!.Object.All<Prop>().Single(static prop => prop.Art == "places/mill/mill");
            // Both places are turned from the screen into the page's own units before they are
            // subtracted, so the scroll position, which depends on the levels won, doesn't count.
            // The button is that of index 4, the fifth level.
            return ChapterPage.Instance.Object.FromScreen(mill.Object.ScreenPlace).X - ChapterPage.Instance.Object.FromScreen(ChapterPage.Instance.GetLevelButton(4)!.Object.ScreenPlace).X;
        });
        Assert.InRange(away, -125, 125);
    }

    /// <summary>A task may lead to the map when the next level has been lost as often as it may be.</summary>
    [Fact]
    public void The_map_chooses_a_level_that_has_tries_left()
    {
        // The three nodes are levels 2, 3 and 4 with 1, 0 and 0 tries left. With four levels won,
        // index 4 would be next but has none, nor has 3, so the map has to go back to 2. The
        // energy state is applied before the map opens and makes its choice.
        _game.Do(static () => CampaignEnergyController.Instance.ApplyLevelFinish(new LevelFinishResponse
        {
            Energy = new CampaignEnergyStatus { Enabled = true, Nodes = [.. new[] { 1, 0, 0 }.Select(static (left, place) => new CampaignEnergyNodeStatus { Campaign = "Campaign1", Level = place + 2, EnergyCost = 10, MaxAttempts = 10, Remaining = left })] },
        }));
        OpenMap(4);
        Assert.Equal(2, _game.Ask(() => ChapterPage.Instance!.SelectedLevel));
    }

    /// <summary>A tale may open before its first battle does: the map says so, and doesn't send anybody into a battle that the server refuses.</summary>
    [Fact]
    public void The_map_names_the_commander_whom_a_level_wants()
    {
        _game.Do(static () =>
        {
            // The first tale keeps its progress under "Level", the second under "Campaign2_Level".
            // With 18 in both, the third tale opens, while the player's XP is still that of a
            // beginner.
            foreach (var tale in (string[])["Level", "Campaign2_Level"]) UserWallet.Instance[tale] = 18;
            NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, LevelCollection.Instance.GetCampaign("Campaign3"));
        }, 2);
        // The panel with the energy price must be missing, and the label asks for commander level
        // 25 in its place.
        Assert.Null(_game.Seen("_energyPanel"));
        Assert.Equal("سطح فرمانده 25", _game.Seen("_txtCommander")!.Get<Label>()!.Text);
        _game.Do(static () =>
        {
            var battle = MissionCollection.Instance.DailyTasks.Find(static task => task.Type == DailyTaskType.PlayCampaign3);
            // The page of daily tasks asks the server for its list, so the reply is put in place
            // before the tap. Its one mission belongs to the third tale, which gives the page a
            // button that leads back to this map.
            GameContext.Instance.Put<IConnection>(new OneAnswer(null, other: new DailyTaskResponse { MissionSnapshot = new DailyMissionSnapshot { Missions = [new() { Task = battle }] } }));
        });
        _game.Tap("_btnTasks");
        Assert.Equal(UIViewName.DailyTaskPage, _game.Navigation.CurrentViewName);

        // From there a task of this tale leads to a level that he can fight.
        _game.Do(static () =>
        {
            UserWallet.Instance[BankItemId.XP] = UpgradeDefinition.Instance.GetProfileXP(26);
            UserWallet.Instance["Campaign3_Level"] = 1;
        });
        _game.Tap("_btnGo", 4);
        // One level of this tale counts as won, so index 1 would be the usual choice. The test
        // expects 0 with the energy panel shown: the map falls back to a level that this commander
        // may fight.
        Assert.Equal(0, _game.Ask(static () => ChapterPage.Instance!.SelectedLevel));
        Assert.NotNull(_game.Seen("_energyPanel"));

        _game.Do(static () =>
        {
            // With XP far beyond the demand, the same map must show the energy and no longer speak
            // of the commander.
            UserWallet.Instance[BankItemId.XP] = 1_000_000;
            NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, LevelCollection.Instance.GetCampaign("Campaign3"));
        }, 2);
        Assert.Null(_game.Seen("_commanderPanel"));
        Assert.NotNull(_game.Seen("_energyPanel"));
    }

    /// <summary>However the server answers, the player gets out of there, and has exactly what he was given.</summary>
    [Theory]
    [InlineData(null, 350)]
    [InlineData(ErrorKeys.BattleNotFound, 0)]
    [InlineData("broken", 0)]
    public void A_victory_always_leads_on(string? trouble, long coins)
    {
        OpenMap(0);
        _game.Do(() =>
        {
            // The connection is replaced before the page opens, because the victory page asks for
            // the prizes by itself. The three rows stand for a proper answer, a refusal with an
            // error key, and an exception out of the call.
            GameContext.Instance.Put<IConnection>(new OneAnswer(trouble));
            NavigationController.Instance.NavigateToView(UIViewName.WinPage, new FinishGamePopUpData { LevelType = LevelType.Campaign, MatchId = "Campaign1", StarCount = 3, BattleId = "battle" });
        }, 6);
        // The page may already have left by itself after a failure. The button is tapped only if
        // it is there and the page is still open; either way the player must end up elsewhere.
        if (_game.Seen("_btnNext") is not null && _game.Navigation.CurrentViewName == UIViewName.WinPage) _game.Tap("_btnNext");
        Assert.NotEqual(UIViewName.WinPage, _game.Navigation.CurrentViewName);
        Assert.Equal(coins, _game.Ask(() => UserWallet.Instance[BankItemId.Coin]));
        // Only the exception may leave an entry among the errors. A refusal by the server is an
        // expected answer and must pass without one.
        Assert.Equal(trouble == "broken" ? 1 : 0, _game.Errors.Count);
    }

    /// <summary>Nobody is told to do what he can't.</summary>
    [Theory]
    [InlineData(0, 0, "LoseAdvice_Order")]
    [InlineData(0, 3, "LoseAdvice_Earlier")]
    [InlineData(5, 3, "LoseAdvice_Feed")]
    [InlineData(5, 3, "LoseAdvice_Idle", "Dog")]
    [InlineData(5, 3, "LoseAdvice_Train", "Onagar", LevelType.DeathLine)]
    [InlineData(5, 3, "LoseAdvice_Auto", "Onagar", LevelType.Challenge)]
    [InlineData(5, 3, "LoseAdvice_Order", "Onagar", LevelType.Event)]
    public void A_defeat_leads_to_what_helps_now(int meals, int level, string advice, string named = "Onagar", LevelType type = LevelType.Campaign)
    {
        OpenMap(3);
        _game.Do(() =>
        {
            // The team holds only Onagar, so any other name stands for somebody who stays at home:
            // in the Dog row the advice has to name the dog. In the other rows Onagar is added
            // twice, which the collection has to bear.
            foreach (var friend in (string[])["Onagar", named]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
            (UserWallet.Instance[BankItemId.TrainingModule1], UserWallet.Instance[BankItemId.Coin]) = (meals, meals * 100);
            NavigationController.Instance.NavigateToView(UIViewName.LosePage, new FinishGamePopUpData
            {
                LevelType = type, MatchId = type == LevelType.Campaign ? "Campaign1" : "MorningPit", LevelId = level, Team = [CharacterCollection.Instance.GetCharacter("Onagar")!], IsAutoPlayed = type == LevelType.Challenge,
            });
        }, 1);
        // The expected sentence is built from the same text source as the page's, so a new wording
        // doesn't break the test, but another choice of advice or of hero does.
        Assert.Equal(_game.Ask(() => DynamicTexts.Read(advice).WithParam(CharacterCollection.Instance.GetCharacter(named)!.Name)), _game.Seen("_txtAdvice")!.Get<Label>()!.Text);
    }

    /// <summary>"You have gear for him" is said of what lies there. What has yet to be made of three others is named with its price, and only to whoever can pay it.</summary>
    [Theory]
    [InlineData("bell-2_Gear", 1, 300, "LoseAdvice_Dress")]
    [InlineData("bell-1_Gear", 3, 300, "LoseAdvice_Make")]
    [InlineData("bell-1_Gear", 3, 299, "LoseAdvice_Earlier")]
    public void Advice_tells_what_is_there_from_what_it_costs(string gear, int count, int coins, string advice)
    {
        OpenMap(3);
        _game.Do(() =>
        {
            UserCharacterCollection.Instance.AddCharacter("Onagar", userInteracted: true);
            var (onagar, own) = (CharacterCollection.Instance.GetCharacter("Onagar")!, UserCharacterCollection.Instance.GetUserCharacterData("Onagar")!);
            (own.GearLevel, own.XP) = (1, UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(6));
            // With every card at its last level, no card is left to be improved, and the advice
            // can turn to the gear.
            foreach (var card in onagar.Cards) own.GetOrAddCard(card.Id).Level = card.Levels.Length - 1;
            (UserWallet.Instance[gear], UserWallet.Instance[BankItemId.Coin]) = (count, coins);
            NavigationController.Instance.NavigateToView(UIViewName.LosePage, new FinishGamePopUpData { LevelType = LevelType.Campaign, MatchId = "Campaign1", LevelId = 3, Team = [onagar] });
        }, 1);
        var name = _game.Ask(static () => CharacterCollection.Instance.GetCharacter("Onagar")!.Name);
        // The advice to make something takes three parameters: the hero's name, the price and the
        // power that the finished bell-2 brings. The others take the name alone.
        Assert.Equal(_game.Ask(() => advice == "LoseAdvice_Make" ? DynamicTexts.Read(advice).WithParams(name, "300", $"{CharacterUtility.CalculatePower(GearCollection.Instance.FindGearData("bell-2_Gear")!.Stats!)}") : DynamicTexts.Read(advice).WithParam(name)), _game.Seen("_txtAdvice")!.Get<Label>()!.Text);
    }

    /// <summary>A boss to whom one loses today is nearer tomorrow, and that is seen: after the defeat, and before the next try.</summary>
    [Fact]
    public void A_defeat_is_a_part_of_the_way()
    {
        OpenMap(12);
        var pit = _game.Ask(static () => ChallengeCollection.Instance.Challenges![0]);
        // The first defeat comes 0.4 of the way and shows 40 alone, as there is nothing to compare
        // it with. The second comes 0.625 of the way and shows 62 beside the earlier 40, so the
        // way has to be remembered between the two pages.
        foreach (var (way, told) in new[] { (.4f, "40"), (.625f, "62 40") })
        {
            _game.Do(() =>
            {
                UserCharacterCollection.Instance.AddCharacter("Dog", userInteracted: true);
                NavigationController.Instance.NavigateToView(UIViewName.LosePage, new FinishGamePopUpData { LevelType = LevelType.Challenge, MatchId = pit.Id, Team = [CharacterCollection.Instance.GetCharacter("Dog")!], Way = way });
            }, 1);
            Assert.Equal(told, Numbers("_txtWay"));
            _game.Do(static () => NavigationController.Instance.NavigateBack().Go(), 1);
        }
        var grown = 0;
        _game.Do(() =>
        {
            var dog = UserCharacterCollection.Instance.GetUserCharacterData("Dog")!;
            // The old power goes in as a negative number and the new one is added after the two
            // ranks, so what remains is the gain. It is worked out from the same dog before and
            // after, hence the order of these lines.
            grown = -CharacterUtility.CalculatePower(dog.GetCharacterData()!, dog);
            dog.RankLevel += 2;
            grown += CharacterUtility.CalculatePower(dog.GetCharacterData()!, dog);
            NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, ChallengeMatch.Choose(pit, 0));
        }, 1);
        // Before the next try the page repeats the last way, 62, and adds by how much the team has
        // grown since that defeat.
        Assert.Equal($"62 {grown}", Numbers("_txtTry"));

        // Reads only the digits 0 to 9 out of a label and joins them with spaces, so the words
        // around them may change. A fraction would fall apart into two numbers.
        string Numbers(string label) => string.Join(' ', System.Text.RegularExpressions.Regex.Matches(_game.Seen(label)!.Get<Label>()!.Text, "[0-9]+"));
    }

    /// <summary>
    /// The link on the campaign page changes with what is left to do: hidden while tales are open,
    /// then the running feast, then the title of the next one, and last the inbox when a letter
    /// with a tale lies there.
    /// </summary>
    [Fact]
    public void Whoever_has_won_all_tales_is_led_on()
    {
        OpenMap(0);
        _game.Do(static () => NavigationController.Instance.NavigateToView(UIViewName.CampaignPage), 2);
        Assert.Null(_game.Seen("_stories"));

        _game.Do(static () =>
        {
            // Progress equal to the number of levels means that a tale is won. The page is already
            // open, so Init has to build it again before the link can appear.
            foreach (var tale in LevelCollection.Instance.Campaigns!) UserWallet.Instance[tale.LevelId] = tale.Levels!.Count;
            UserWallet.Instance[BankItemId.XP] = 1_000_000;
            NavigationController.Instance.CurrentView!.Init();
        }, 2);
        _game.Tap("_stories");
        Assert.Equal(UIViewName.EventHomePage, _game.Navigation.CurrentViewName);

        // Once this feast is over he reads when the next one begins, and as long as the village's tale comes by letter, that too.
        _game.Do(static () =>
        {
            // Every running season is finished in the same way, so that no feast is left to lead
            // to and the link has to name the next one.
            foreach (var season in EventLevelCollection.Instance.Running) UserWallet.Instance[season.LevelId] = season.Levels!.Count;
            NavigationController.Instance.NavigateToView(UIViewName.CampaignPage);
        }, 2);
        Assert.Contains(_game.Ask(static () => EventLevelCollection.Instance.Next!.Title), _game.Seen("_stories")!.Get<Button>()!.Text, StringComparison.Ordinal);
        _game.Do(static () =>
        {
            GameContext.Instance.Put<IConnection>(new OneAnswer(null, other: new InboxListResponse
            {
                Messages = [new InboxMessageData { Id = "tale", Title = new RichString(InboxConfig.Instance.Tale[0].Title), ExpiresAt = long.MaxValue }], ServerTime = DateTimePro.UnixNow,
            }));
            InboxController.Instance.OnLoggedIn();
        }, 1);
        // Init runs in a step of its own, after a second in which the inbox can take in the
        // answer. Built earlier, the page wouldn't know of the letter yet.
        _game.Do(static () => NavigationController.Instance.CurrentView!.Init(), 1);
        _game.Tap("_stories");
        Assert.Equal(UIViewName.InboxPage, _game.Navigation.CurrentViewName);
    }

    /// <summary>Who could eat and hasn't is told so before a fight that is too hard for him, and whoever has grown goes his way.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(20_000, false)]
    public void The_map_says_which_fight_is_hard(int eaten, bool warns)
    {
        _game.Do(() =>
        {
            foreach (var friend in (string[])["Dog", "Onagar"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
            // Both heroes get the same XP: with 0 the fight at index 4 is too hard, with 20,000 it
            // isn't. Meals and coins are there in both rows, so only their strength decides about
            // the warning.
            UserCharacterCollection.Instance.GetUserCharacterData("Dog")!.XP = UserCharacterCollection.Instance.GetUserCharacterData("Onagar")!.XP = eaten;
            (UserWallet.Instance[BankItemId.TrainingModule1], UserWallet.Instance[BankItemId.Coin], UserWallet.Instance[BankItemId.XP]) = (5, 500, 5000);
            // Marks the level that goes with this XP as viewed, so that no level-up is pending to
            // come over the map. It has to follow the XP.
            UserWallet.Instance[BankItemId.ViewedProfileLevel] = ProfileLevel.Index;
        });
        OpenMap(4);
        _game.Advance(3);
        // Label and dialog belong together: the label reads "hard fight" and a dialog is open, or
        // neither is so. Comparing both as a pair catches one without the other.
        Assert.Equal((warns, warns), (_game.Seen("_txtProspects")?.Get<Label>()!.Text == "نبرد سخت", _game.Ask(static () => DialogController.Instance.IsDialogActive)));
    }

    /// <summary>The button to the heroes opens whom the advice names: the weakest who can be helped. From there he comes back to his level.</summary>
    [Fact]
    public void After_a_defeat_the_weakest_is_a_tap_away_and_the_map_another()
    {
        OpenMap(3);
        _game.Do(() =>
        {
            foreach (var friend in (string[])["Dog", "Onagar", "Goat"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
            // Dog and Goat get 2000 XP and Onagar none, which makes him the weakest. He stands in
            // the middle of the team, so neither the first nor the last place would give the right
            // answer by chance.
            UserCharacterCollection.Instance.GetUserCharacterData("Dog")!.XP = UserCharacterCollection.Instance.GetUserCharacterData("Goat")!.XP = 2000;
            (UserWallet.Instance[BankItemId.TrainingModule1], UserWallet.Instance[BankItemId.Coin], UserWallet.Instance[BankItemId.XP]) = (5, 500, 5000);
            UserWallet.Instance[BankItemId.ViewedProfileLevel] = ProfileLevel.Index;
            NavigationController.Instance.NavigateToView(UIViewName.LosePage, new FinishGamePopUpData
            {
                LevelType = LevelType.Campaign, MatchId = "Campaign1", LevelId = 3, BattleId = "battle", Team = [.. ((string[])["Dog", "Onagar", "Goat"]).Select(id => CharacterCollection.Instance.GetCharacter(id)!)],
            });
        }, 2);
        _game.Tap("_btnRooster");
        _game.Advance(3);
        Assert.Equal("Onagar", _game.Ask(static () => UpgradePage.Instance?.CharacterId));
        _game.Do(static () => NavigationController.Instance.CurrentView!.RequestNavigateBack(), 3);
        // One step back from the hero's page leads past the defeat page straight to the map, with
        // the lost level, index 3, chosen again.
        Assert.Equal((UIViewName.ChapterPage, 3), _game.Ask(static () => (NavigationController.Instance.CurrentViewName, ChapterPage.Instance?.SelectedLevel)));
    }

    /// <summary>What a chest brings afterwards is seen too, also where the battle itself gave no coins.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(350)]
    public void The_purse_beside_a_victory_follows_the_wallet(long won)
    {
        OpenMap(0);
        _game.Do(() =>
        {
            GameContext.Instance.Put<IConnection>(new OneAnswer(null, won));
            NavigationController.Instance.NavigateToView(UIViewName.WinPage, new FinishGamePopUpData { LevelType = LevelType.Campaign, MatchId = "Campaign1", StarCount = 3, BattleId = "battle" });
        }, 8);
        // Eight seconds have gone by, and the page has shown its own prizes. The wallet then
        // changes from outside, and the label has to follow without the page being opened anew.
        _game.Do(() => UserWallet.Instance.SyncWallet(new Dictionary<string, long> { [BankItemId.Coin] = 777 }));
        Assert.Equal("777", _game.Seen("_txtAmount")!.Get<Label>()!.Text);
    }

    /// <summary>A frame shows where the next prize comes, and is gone when all are there.</summary>
    [Fact]
    public void A_frame_goes_ahead_of_the_prizes()
    {
        OpenMap(0);
        var moments = new List<bool>();
        _game.Do(() =>
        {
            GameContext.Instance.Put<IConnection>(new OneAnswer(null));
            NavigationController.Instance.NavigateToView(UIViewName.WinPage, new FinishGamePopUpData { LevelType = LevelType.Campaign, MatchId = "Campaign1", StarCount = 3, BattleId = "battle" });
        });
        // Looks every 0.05 seconds, at most 200 times, so a button that never comes ends the loop
        // after ten seconds of game time instead of hanging the test.
        while (_game.Seen("_btnNext") is null && moments.Count < 200)
        {
            _game.Advance(0.05);
            moments.Add(_game.Seen("cursor") is not null);
        }
        Assert.Contains(true, moments);
        // The last look falls into the same moment as the button's first appearance, so the frame
        // must be gone by the time the player can go on.
        Assert.False(moments[^1]);
        Assert.Empty(_game.Errors);
    }

    /// <summary>The first time he reads to the end, page by page or by the key for back; afterwards he may skip it.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_story_holds_up_nobody_twice(bool turnsPages)
    {
        OpenMap(0);
        ReadStory();
        Assert.Null(_game.Seen("_btnSkip"));
        // The key for back doesn't leave an unread story; it leads to its end, where the button to
        // close stands. The other row gets there with two taps on the pages.
        if (!turnsPages) _game.Back(1);
        for (var page = 0; turnsPages && page < 2; page++) _game.Tap("_scrollRect");
        _game.Tap("_btnClose");
        Assert.Equal(UIViewName.ChapterPage, _game.Navigation.CurrentViewName);
        // The same comic is opened a second time in the same game, and now the button to skip has
        // to be there.
        ReadStory();
        _game.Tap("_btnSkip");
        Assert.Equal(UIViewName.ChapterPage, _game.Navigation.CurrentViewName);

        void ReadStory() => _game.Do(() => NavigationController.Instance.NavigateToView(UIViewName.ComicPage, ComicCollection.Instance.GetComic(0, ComicShowType.LevelStart)), 2);
    }

    /// <summary>
    /// Sets the progress of the first tale and opens its map, with two seconds for it to settle. As
    /// levels count from zero, the argument is also the index of the level that comes next.
    /// </summary>
    private void OpenMap(int won) => _game.Do(() =>
    {
        UserWallet.Instance["Level"] = won;
        NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, LevelCollection.Instance.GetCampaign("Campaign1"));
    }, 2);

    /// <summary>
    /// Gives the same reply to every typed request. The constructor's values are tried in order:
    /// trouble first, then the other answer, and without both a finished level with its coins.
    /// </summary>
    private sealed class OneAnswer(string? trouble, long coins = 350, object? other = null) : IConnection
    {
        public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => Task.FromResult(ApiResponse.Success());

        public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false)
        {
            // The method isn't async, so the exception leaves the call itself and not a task. That
            // is the harshest failure that a page can meet here.
            if (trouble == "broken") throw new InvalidOperationException("An answer that nobody can read.");
            if (trouble is not null) return Task.FromResult(ApiResponse.Error<T>(new RichString(trouble, "gone"), null));
            // A prepared answer serves only requests for its own type; all others get a network
            // error, so pages that ask for more in passing must cope with that.
            if (other is not null) return Task.FromResult(other is T fitting ? ApiResponse.Success(fitting) : ApiResponse.Error<T>(new RichString(ErrorKeys.Network), null));
            // With 0 coins the list of prizes is empty, but the final wallet still names the coins
            // and one level won. This answer fits only requests that expect a LevelFinishResponse,
            // as the cast below demands.
            object answer = new LevelFinishResponse { Prizes = coins > 0 ? [new(BankItemId.Coin, coins)] : [], FinalWallet = new() { [BankItemId.Coin] = coins, ["Level"] = 1 } };
            return Task.FromResult(ApiResponse.Success((T?)answer));
        }

        public Task<bool> EnsureSocket() => Task.FromResult(false);
    }
}
