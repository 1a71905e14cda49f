/*
 * Takes battles of six kinds from their own pages to their end and checks what the server heard,
 * how far the player came and where he stands. Enter starts the game, fills the purse on the
 * server and puts a recording connection in place; Begin then opens the page of the kind, goes
 * into battle and returns the key under which ReadProgress finds the result. Strength decides the
 * outcome: Prepare, BlitzRoad and ArenaRoad make one side hopeless, and autoplay does the rest.
 * Later tests close the game in the middle and start it again on the same folder, to see that a
 * victory, a payment or a notice is kept. The order Enter, Begin, wait for the battle must stay,
 * since each step builds on the one before.
 */
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Challenges;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.LineUp;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Shop.Shortcut;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Pages.Tower;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

namespace Cowbell.Journeys.Tests;

/// <summary>Each kind of battle, from its own page through every way out of it to where the player came from.</summary>
public sealed class MatchKindTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-kinds-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>
    /// GivenUp means leaving through the pause menu. Prepare makes the team as strong for it as for
    /// Won, so the battle isn't lost before the player leaves.
    /// </summary>
    public enum Way { Won, Lost, GivenUp }

    /// <param name="settlement">What the server hears at the end; null where it needn't know.</param>
    /// <param name="progress">How far the player is then.</param>
    /// <param name="back">Where he is then.</param>
    [Theory]
    [InlineData(LevelType.Campaign, Way.Won, "level/campaign_level_finished", 10, UIViewName.ShortcutPage)]
    [InlineData(LevelType.Campaign, Way.Won, "level/campaign_level_finished", 10, UIViewName.ChapterPage)]
    [InlineData(LevelType.Campaign, Way.Lost, null, 9, UIViewName.ShortcutPage)]
    [InlineData(LevelType.Campaign, Way.GivenUp, null, 9, UIViewName.HomePage)]
    [InlineData(LevelType.Challenge, Way.Won, "challenge/level_finished", 1, UIViewName.ChallengeLevelPage)]
    [InlineData(LevelType.Challenge, Way.Lost, null, 0, UIViewName.ChallengeLevelPage)]
    [InlineData(LevelType.Challenge, Way.Lost, null, 0, UIViewName.ShortcutPage)]
    [InlineData(LevelType.Event, Way.Won, "event/finish", 1, UIViewName.EventStagePage)]
    [InlineData(LevelType.Event, Way.Won, "event/finish", 1, UIViewName.ShortcutPage)]
    [InlineData(LevelType.Event, Way.Lost, "event/finish", 0, UIViewName.EventStagePage)]
    [InlineData(LevelType.Event, Way.GivenUp, "event/finish", 0, UIViewName.EventStagePage)]
    [InlineData(LevelType.DeathLine, Way.Won, "death_line/level_finished", 1, UIViewName.DeathLinePage)]
    [InlineData(LevelType.DeathLine, Way.Lost, null, 0, UIViewName.CharactersPage)]
    [InlineData(LevelType.DeathLine, Way.GivenUp, null, 0, UIViewName.DeathLinePage)]
    [InlineData(LevelType.Blitz, Way.Won, "blitz/finish_match", 100, UIViewName.BlitzBattlePage)]
    [InlineData(LevelType.Blitz, Way.Lost, "blitz/finish_match", 0, UIViewName.BlitzBattlePage)]
    [InlineData(LevelType.Blitz, Way.GivenUp, "blitz/finish_match", 0, UIViewName.BlitzBattlePage)]
    [InlineData(LevelType.Arena, Way.Won, "arena/finish_match", 1, UIViewName.ArenaOpponentsPage)]
    [InlineData(LevelType.Arena, Way.Lost, "arena/finish_match", 0, UIViewName.ArenaOpponentsPage)]
    [InlineData(LevelType.Arena, Way.GivenUp, "arena/finish_match", 0, UIViewName.ArenaOpponentsPage)]
    public async Task A_battle_is_settled_as_its_kind_wants_and_leads_back(LevelType kind, Way way, string? settlement, long progress, int back)
    {
        // Blitz runs on a server that the test opens itself. For the other kinds this is null, no
        // port is handed on, and disposing of null does nothing. The game is declared later and so
        // is disposed before its server.
        await using var ownServer = kind == LevelType.Blitz ? await BlitzRoad.OpenServer(_folder.FullName) : null;
        using var game = new ConnectedGame(_folder.FullName, ownServer?.Port);
        var (purse, server) = Enter(game, way);
        // The two places that are reached from a search need the search page opened first, so that
        // it lies beneath the battle's own pages.
        var level = Begin(game, kind, way, purse, searches: back is UIViewName.ShortcutPage or UIViewName.ChapterPage);
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });

        if (way == Way.GivenUp)
        {
            game.Press(Key.Escape);
            game.Until(() => IsAt(UIViewName.PauseGamePopUp));
            game.Tap("_btnExit");
        }
        else
        {
            // Autoplay is switched on directly instead of by its button. With the strengths set
            // beforehand the outcome is settled, so no retry is needed.
            game.Ask(() => { GameplayView.Instance.SetAutoPlay(true); return true; });
            // Blitz and Arena have result pages of their own; the other kinds end on the win or
            // lose page. On the latter the button must be usable too, or the tap below would do
            // nothing.
            game.Until(() => BlitzRoad.IsResultShown || ArenaRoad.IsResultShown || (way == Way.Won ? WinPage.Instance is { AreRewardsShown: true } : LosePage.Instance is { IsFullyVisible: true, ContinueButton.Usable: true }));
            // Arena has one button for both outcomes. Otherwise a victory goes on by "_btnOnward"
            // to the map or by "_btnNext" back, a lost DeathLine goes by "_btnRooster" to the
            // characters, and other defeats by "_btnContinue". Blitz, for instance, takes
            // "_btnNext" when won and "_btnContinue" when lost.
            game.Tap(kind == LevelType.Arena ? "_continue" : way == Way.Won ? back == UIViewName.ChapterPage ? "_btnOnward" : "_btnNext" : kind == LevelType.DeathLine ? "_btnRooster" : "_btnContinue");
        }
        game.Until(() => IsAt(back));
        // Compares the whole list of finishing calls, so a settlement sent twice fails just as one
        // that is missing, and a kind that needs none must send none.
        Assert.Equal(settlement is null ? [] : [settlement], server.Asked.Where(static call => call.Contains("finish", StringComparison.Ordinal)));
        // Campaign starts from the 9 that Enter wrote, so a victory reads 10 and a defeat 9. The
        // other kinds start from nothing.
        Assert.Equal(progress, ReadProgress(game, purse, kind, level));
        if (kind == LevelType.DeathLine) Assert.Equal(way == Way.Won, game.Ask(static () => UserDeathLine.Instance.CanGoOn()));
        // A missing result gives null, which equals neither true nor false. So a result must have
        // been noted after a defeat and after giving up, too.
        if (kind == LevelType.Campaign) Assert.Equal(way == Way.Won, game.Ask(static () => UserProfile.Instance.LastLevelResult?.Win));
    }

    /// <summary>He has come further, but what he lacks is won at the beginning: there he is led. No new level opens by that, and he looks on.</summary>
    [Fact]
    public void A_search_leads_to_the_level_of_a_challenge_that_gives_it()
    {
        // Written as the challenge's progress, so the level that the search should pick, number 0,
        // differs from the one the player would otherwise be offered.
        const int Reached = 4;
        const string Wanted = "bell-1_Gear";
        // Open whatever day it is.
        var content = ChangedContent.Write(_folder, ("challenge_collection.json", static all =>
        {
            // Gives each challenge the seven names of the week, so the test doesn't depend on the
            // day it runs.
            foreach (var each in all["_challenges"]!) each["ActiveDays"] = new JArray(Enum.GetNames<DayOfWeek>());
        }));
        using var game = new ConnectedGame(_folder.FullName, content: content);
        var (purse, _) = Enter(game, Way.Won);
        // Single fails unless exactly one challenge gives the item; with two, the door could lead
        // elsewhere.
        var challenge = game.Ask(static () => ChallengeCollection.Instance.FindItemInChallenges(Wanted).Single());
        purse.Write(new Dictionary<string, long> { [challenge.LevelId] = Reached });
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(game.Account.Wallet)).IsSuccessful);
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.ShortcutPage, new BankItem(Wanted, 9))));
        game.Until(() => IsAt(UIViewName.ShortcutPage) && FindDoor() is not null);
        game.Advance(1);
        game.Ask(() =>
        {
            // The door may lie outside the visible part of the list. It is scrolled to the middle
            // and the motion ended at once, and its place is read only afterwards, because the tap
            // goes to a point on the screen.
            NavigationController.Instance.CurrentView!.Object.Below<Scroll>()!.Center(Element.Of(FindDoor()!.Object)!, 0).Finish();
            return true;
        });
        game.Advance(0.5);
        game.Tap(game.Ask(() => FindDoor()!.Object.Below<Button>()!.Object.ScreenPlace));
        game.Until(() => IsAt(UIViewName.ChallengeLevelPage));
        game.Advance(1);
        // The chosen board is the one whose "_next" is shown. It must be the first, though the
        // progress is 4; if none were marked, the index would be -1.
        Assert.Equal(0, FindChosen());
        game.Tap(game.Ask(() => Boards[0].Object.Find("_btnFight")!.ScreenPlace));
        Fill(game, Way.Won);
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        game.Ask(() => { GameplayView.Instance.SetAutoPlay(true); return true; });
        game.Until(static () => WinPage.Instance is { AreRewardsShown: true });
        // Read from the server's purse, so the prize has arrived there and isn't just shown.
        Assert.True(purse.Read()[Wanted] > 0);
        Assert.Null(game.Seen("_btnOnward"));
        game.Tap("_btnNext");
        game.Until(() => IsAt(UIViewName.ShortcutPage));

        // Null until the list has been filled, which is why the wait above asks for it together
        // with the page.
        ChallengeShortcutItem? FindDoor() => NavigationController.Instance.CurrentView!.Object.All<ChallengeShortcutItem>().FirstOrDefault();
        int FindChosen() => game.Ask(() => Boards.FindIndex(static board => board.Object.Find("_next")!.Shown));
    }

    /// <summary>
    /// Collected anew at each use, because the boards belong to whichever page is current; call it
    /// inside Ask, as the uses here do.
    /// </summary>
    private static List<ChallengeLevelItem> Boards => [.. NavigationController.Instance.CurrentView!.Object.All<ChallengeLevelItem>()];

    /// <summary>Whatever was fought, its page leads to the prize.</summary>
    [Theory]
    [InlineData(LevelType.Challenge, DailyTaskType.PlayOrAutoWinChallenges)]
    [InlineData(LevelType.Blitz, DailyTaskType.PlayBlitz)]
    [InlineData(LevelType.Arena, DailyTaskType.PlayArena)]
    public async Task A_victory_leads_to_the_task_that_it_has_finished(LevelType kind, DailyTaskType task)
    {
        await using var ownServer = kind == LevelType.Blitz ? await BlitzRoad.OpenServer(_folder.FullName) : null;
        using var game = new ConnectedGame(_folder.FullName, ownServer?.Port);
        var (purse, _) = Enter(game, Way.Won);
        // Changes the server's record before the battle: the list of tasks holds the one task,
        // dated today. The assignment is returned because ChangeRecord and Ask pass a value on.
        game.Ask(() => purse.ChangeRecord(record =>
        {
            (record.MissionPhase, record.Profile.LastDailyTaskReset) = (3, DateTimePro.Today.ToUnixTimeSeconds());
            return record.Profile.DailyMissionTypes = [task];
        }));
        Begin(game, kind, Way.Won, purse);
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        game.Ask(() => { GameplayView.Instance.SetAutoPlay(true); return true; });
        // Waits for the button and not for a result page, since the three kinds end on different
        // pages.
        game.Until(() => game.Seen("_btnTasks") is not null);
        game.Advance(1);
        game.Tap("_btnTasks");
        // A claim button in sight shows that the victory was counted for the task; the page alone
        // would not.
        game.Until(() => IsAt(UIViewName.DailyTaskPage) && game.Seen("_btnClaim") is not null);
    }

    /// <summary>The last victory of a season leads to what was lost, and from there back to its stages.</summary>
    [Fact]
    public void Whoever_wins_a_whole_season_sees_how_its_tale_ends()
    {
        using var game = new ConnectedGame(_folder.FullName);
        var (purse, _) = Enter(game, Way.Won);
        var season = game.Ask(static () => EventLevelCollection.Instance.Running.First());
        // Progress counts the stages won, so one less than their number leaves just the last to
        // fight: of 10 stages, 9 are won.
        purse.Write(new Dictionary<string, long> { [season.LevelId] = season.Levels!.Count - 1, [BankItemId.XP] = 1_000_000 });
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(game.Account.Wallet)).IsSuccessful);
        Begin(game, LevelType.Event, Way.Won, purse);
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        game.Ask(() => { GameplayView.Instance.SetAutoPlay(true); return true; });
        game.Until(static () => WinPage.Instance is { AreRewardsShown: true });
        game.Tap("_btnNext");
        game.Until(() => IsAt(UIViewName.EventStagePage) && game.Seen("_txtFound") is not null);
        Assert.Equal(game.Ask(() => season.FoundText), game.Seen("_txtFound")!.Get<Label>()!.Text);
        game.Tap("_btnStages");
        // Both conditions are needed: the tale must be gone and the list of stages must be there
        // again.
        game.Until(() => game.Seen("_txtFound") is null && game.Seen("_txtWon") is not null);
    }

    /// <summary>The server pays a new day's tickets a moment after midnight, when the open menu has asked already.</summary>
    [Fact]
    public void New_tickets_reach_the_open_arena()
    {
        using var game = new ConnectedGame(_folder.FullName);
        var (purse, _) = Enter(game, Way.Won);
        BlitzRoad.Befriend(game, purse);
        // Three tickets are there before the page opens, so "3/5" is its first reading. The second
        // Receive comes while it stands open, and no navigation follows: the page has to change by
        // itself.
        Receive(3);
        Assert.True(game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.ArenaHomePage)));
        game.Until(() => game.Seen("_go")?.Get<Button>()?.Usable == true && game.Seen("_charges")!.Get<Label>()!.Text == "3/5");
        Receive(5);
        game.Until(() => game.Seen("_charges")?.Get<Label>()?.Text == "5/5");

        void Receive(long tickets)
        {
            // None comes back by itself meanwhile.
            purse.Write(new Dictionary<string, long> { [BankItemId.ArenaCharge] = tickets, [BankItemId.DuePrefix + BankItemId.ArenaCharge] = game.Ask(static () => DateTimePro.UnixNow) + 10_000 });
            // Fetches the account's records, which is how the amount written on the server reaches
            // the game.
            Assert.True(game.Play(static () => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
        }
    }

    /// <summary>The game is closed while the last blow is still to be seen, and its server comes back at another port.</summary>
    /// <param name="unheard">What fails at the next start, after which the player begins another such battle and leaves that, too.</param>
    [Theory]
    [InlineData(LevelType.Campaign, 10, "level/campaign_level_finished")]
    [InlineData(LevelType.Challenge, 1, "challenge/level_finished")]
    [InlineData(LevelType.Event, 1, "event/finish")]
    [InlineData(LevelType.DeathLine, 1, null)]
    [InlineData(LevelType.Blitz, 100, null)]
    [InlineData(LevelType.Arena, 1, null)]
    public async Task A_victory_outlives_the_game_that_is_closed_over_it(LevelType kind, long progress, string? unheard)
    {
        await using var ownServer = kind == LevelType.Blitz ? await BlitzRoad.OpenServer(_folder.FullName) : null;
        ServerPurse purse;
        string level;
        // The block ends the first game as soon as the battle is decided. Purse and level are
        // declared outside, because the later games need them to read the result.
        using (var game = new ConnectedGame(_folder.FullName, ownServer?.Port))
        {
            (purse, var server) = Enter(game, Way.Won);
            level = Begin(game, kind, Way.Won, purse);
            game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
            game.Ask(() => { GameplayView.Instance.SetAutoPlay(true); return true; });
            game.Until(static () => GameplayView.Instance.IsDecided);
            // Proves that the victory has not been reported yet, so whatever the server knows in
            // the end was sent after a new start.
            Assert.DoesNotContain(server.Asked, static call => call.Contains("finish", StringComparison.Ordinal));
        }
        // Without this file the next start can't fall back on the port of the former server.
        File.Delete(Path.Combine(ConnectedGame.ServerOf(_folder.FullName), "server.port"));
        if (unheard is not null)
        {
            using var game = new ConnectedGame(_folder.FullName);
            // Wraps the game's connection and refuses this one call for as long as the second game
            // lives. It must be in place before Enter starts the game, because the waiting victory
            // is sent at the start.
            var server = game.Ask(() => new Refusing(IConnection.Instance, unheard, times: int.MaxValue));
            using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(server);
            Enter(game, Way.GivenUp);
            // Shows that the second start did try to report the victory; otherwise the test would
            // pass without having met the failure.
            Assert.Contains(unheard, server.Asked);
            // The refused report must have been dealt with before another battle of the same kind
            // begins. That battle is cut off as the block ends, and must not displace the victory
            // that still waits.
            game.Until(static () => Orders.Instance.IsSettled);
            Begin(game, kind, Way.GivenUp, purse);
            game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        }
        using var next = new ConnectedGame(_folder.FullName, ownServer?.Port);
        next.Start();
        // Looks for home in the stack and not on top, since a notice or another page may lie over
        // it.
        next.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null);
        // For Campaign 9 has become 10: the first victory counts once, and the battle that was cut
        // off adds nothing.
        Assert.Equal(progress, ReadProgress(next, purse, kind, level));
    }

    /// <summary>
    /// A server leaves the coins of a victory to the game. They are paid once, whether the server hears of it at once, or only when the game is started again;
    /// until then they are in the player's purse all the same.
    /// </summary>
    [Theory]
    [InlineData(BankKind.Hybrid, false)]
    [InlineData(BankKind.Hybrid, true)]
    [InlineData(BankKind.Offline, false)]
    public void What_the_game_pays_is_paid_once(BankKind bank, bool isUnheard)
    {
        // Changes two settings for both starts: which bank is used, and that the game itself may
        // pay out coins.
        var content = ChangedContent.Write(_folder,
            ("game_configs.json", configs => configs["Bank"] = $"{bank}"),
            ("bank_defs.json", static banks => banks["Currencies"]![BankItemId.Coin]!["ClientCanSource"] = true));
        ServerPurse purse;
        long before, won;
        using (var game = new ConnectedGame(_folder.FullName, content: content))
        {
            (purse, _) = Enter(game, Way.Won);
            before = purse.Read()[BankItemId.Coin];
            if (isUnheard)
            {
                // Done after Enter, which needs a server that answers. The refusing connection is
                // put in first and the bank installed after it, so that the bank is set up with
                // that connection in place.
                using var _ = game.Stage.Enter();
                GameContext.Instance.Put<IConnection>(new Refusing(IConnection.Instance, RemoteCalls.SourceItems.Name, times: int.MaxValue));
                BankApi.Install();
            }
            Begin(game, LevelType.Campaign, Way.Won, purse);
            game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
            game.Ask(() => { GameplayView.Instance.SetAutoPlay(true); return true; });
            game.Until(() => WinPage.Instance is { AreRewardsShown: true });
            won = game.Ask(static () => WinPage.Instance!.FindPrizeItem(BankItemId.Coin)!.Data!.Value);
            game.Advance(1);
            // The player has his coins at once in each of the three cases, whether or not the
            // server has heard.
            Assert.Equal(before + won, game.Ask(static () => UserWallet.Instance[BankItemId.Coin]));
            // With 500 before and 120 won, the server holds 620 if it has heard, and still 500 if
            // the call was refused or the bank is offline. The condition before the question mark
            // covers both of the latter.
            Assert.Equal(bank == BankKind.Offline || isUnheard ? before : before + won, purse.Read()[BankItemId.Coin]);
        }
        using var next = new ConnectedGame(_folder.FullName, content: content);
        next.Start();
        next.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null);
        // This start has no refusing connection, so the owed payment can go through. An offline
        // bank tells the server nothing, and the wait ends at once.
        next.Until(() => bank == BankKind.Offline || purse.Read()[BankItemId.Coin] == before + won);
        // Still 620 in the example: a payment made again at the second start would give 740.
        Assert.Equal(before + won, next.Ask(static () => UserWallet.Instance[BankItemId.Coin]));
    }

    /// <summary>Whoever closes the game in a battle that has cost something is told at the next start, in whichever home; whoever has left it knows.</summary>
    [Theory]
    [InlineData(LevelType.Campaign, true, nameof(HomePage))]
    [InlineData(LevelType.Arena, true, nameof(HomePageOld))]
    [InlineData(LevelType.Blitz, true, nameof(HomePage))]
    [InlineData(LevelType.Blitz, false, nameof(HomePage))]
    [InlineData(LevelType.DeathLine, true, nameof(HomePage))]
    public async Task A_battle_that_broke_off_is_told_of(LevelType kind, bool closes, string home)
    {
        await using var ownServer = kind == LevelType.Blitz ? await BlitzRoad.OpenServer(_folder.FullName) : null;
        using (var game = new ConnectedGame(_folder.FullName, ownServer?.Port))
        {
            var (purse, _) = Enter(game, Way.GivenUp);
            Begin(game, kind, Way.GivenUp, purse);
            game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
            if (!closes)
            {
                game.Press(Key.Escape);
                game.Until(() => IsAt(UIViewName.PauseGamePopUp));
                game.Tap("_btnExit");
                // The battle must be gone before the game is closed, or the closing itself would
                // count as breaking off.
                game.Until(static () => GameplayView.TryGetInstance is null);
            }
        }
        // Three starts follow: the first leaves the notice unread, the second reads it, and the
        // third must find none. After a battle that was left properly, none of them shows it.
        Assert.Equal(closes, IsToldAtStart(confirms: false));
        // Closed over the notice as well: it comes again, until he has read it.
        Assert.Equal(closes, IsToldAtStart(confirms: true));
        Assert.False(IsToldAtStart(confirms: false));

        bool IsToldAtStart(bool confirms)
        {
            using var next = new ConnectedGame(_folder.FullName, ownServer?.Port);
            // Set before the start, so that the first home to appear is already the chosen one.
            using (next.Stage.Enter()) GameConfigs.Instance.ChosenPages[nameof(UIViewName.HomePage)] = home;
            next.Start();
            next.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is { IsFullyVisible: true });
            next.Advance(1);
            // Compares with the text of this very kind, so a notice about another kind of battle
            // wouldn't count.
            var isTold = next.Ask(() => Learner.IsTold(MatchKind.Of(kind).BrokenOff));
            if (isTold && confirms)
            {
                next.Tap(next.Ask(static () => NoticePopUp.Instance.Buttons[0].Object.ScreenPlace));
                next.Advance(1);
            }
            return isTold;
        }
    }

    /// <summary>
    /// Starts the game and returns the server's purse and the recording connection. Call it once
    /// per game, before Begin; calls made during the start are not in the list it returns.
    /// </summary>
    private (ServerPurse Purse, Refusing Server) Enter(ConnectedGame game, Way way)
    {
        game.Start();
        game.Until(() => IsAt(UIViewName.HomePage));
        var purse = new ServerPurse(_folder.FullName, game.Ask(() => GameServerManager.Instance.User!.UserId));
        // "Level" 9 is the campaign progress that Begin's default case and the expected 9 and 10
        // rely on.
        purse.Write(new Dictionary<string, long> { [BankItemId.XP] = 5000, [BankItemId.ViewedProfileLevel] = 99, ["Level"] = 9 });
        // The game may fetch its own copy anew at any moment.
        game.Ask(() => purse.ChangeRecord(static record => Explain(record.Profile)));
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(game.Account.Wallet)).IsSuccessful);
        // The strengths are set after the fetch above. With times: 0 the wrapper refuses nothing
        // and serves for its list of calls; it goes around whatever connection is current, so one
        // put in earlier stays at work beneath it.
        return (purse, game.Ask(() =>
        {
            Prepare(way);
            var server = new Refusing(IConnection.Instance, "", times: 0);
            GameContext.Instance.Put<IConnection>(server);
            return server;
        }));
    }

    /// <summary>
    /// Must run again after the characters have been fetched anew, since the boosts exist in the
    /// game's copy alone.
    /// </summary>
    private static void Prepare(Way way)
    {
        Explain(UserProfile.Instance);
        // The records are the game's own copy, so he wins or loses without long fights.
        foreach (var own in UserCharacterCollection.Instance.Characters!) own.Boost = way == Way.Lost ? new() { Health = -99 } : new() { Health = 9900, Damage = 9900 };
    }

    /// <summary>Nobody explains anything any more, and there is no kind word for a first defeat.</summary>
    private static bool Explain(UserProfile profile)
    {
        // Used on the server's record as well as on the game's copy, so a fetch can't bring the
        // lessons back. The return value is there for Ask and ChangeRecord.
        foreach (var lesson in (int[])[TutorialType.ChallengeLevelTutorial, TutorialType.FirstBattleLossDialog, TutorialType.DeathLineTutorial, TutorialType.PotionTutorial]) profile.SetViewedTutorial(lesson);
        return true;
    }

    /// <summary>As the server has it.</summary>
    private static long ReadProgress(ConnectedGame game, ServerPurse purse, LevelType kind, string level)
    {
        switch (kind)
        {
            // The arena has no counter, so the rank is turned into one: with 10 residents, rank 10
            // gives 1 and rank 11 gives 0.
            case LevelType.Arena: return game.Play(static () => RemoteCalls.GetArenaState.Ask(new RequestDTO())).Result!.Rank <= game.Ask(static () => ArenaDefinition.Instance.Residents.Count) ? 1 : 0;
            case LevelType.Blitz: return game.Play(() => RemoteCalls.GetBlitzState.Ask(new BlitzStateRequest(level))).Result!.Score;
            case LevelType.DeathLine:
                // CurrentLevel is read from the game's own copy, so that copy is fetched first,
                // and a failed fetch must not pass for progress.
                Assert.True(game.Play(static () => StorageObjectController.Instance.ReSyncStorageObjects(UserDeathLine.Instance)).IsSuccessful);
                return game.Ask(static () => UserDeathLine.Instance.CurrentLevel);
            // A key that the purse doesn't have gives 0, which is what a challenge or season
            // without a victory is expected to show.
            default: return purse.Read().GetValueOrDefault(level);
        }
    }

    private static bool IsAt(int view) => NavigationController.Instance.CurrentView is { IsFullyVisible: true } current && current.ViewName == view;

    /// <summary>Goes by the player's taps into the battle.</summary>
    /// <returns>What counts the progress.</returns>
    private static string Begin(ConnectedGame game, LevelType kind, Way way, ServerPurse purse, bool searches = false)
    {
        // Opened first, so that the way back from the battle can lead here. What is sought are
        // shards that the campaign can give.
        if (searches) Open(UIViewName.ShortcutPage, new BankItem("Fox_Shard", 30));
        switch (kind)
        {
            case LevelType.Challenge:
                // Takes one that is active now, since challenges have their days.
                var challenge = game.Ask(static () => ChallengeCollection.Instance.Challenges!.First(static one => one.IsChallengeActive()));
                Open(UIViewName.ChallengeLevelPage, challenge);
                game.Tap("_btnFight");
                Fill(game, way);
                return challenge.LevelId;
            case LevelType.Event:
                var season = game.Ask(static () => EventLevelCollection.Instance.Running.First());
                Open(UIViewName.EventStagePage, season);
                game.Tap("_btnFight");
                Fill(game, way);
                return season.LevelId;
            case LevelType.DeathLine:
                Open(UIViewName.DeathLinePage, null);
                game.Tap("_btnSelectTeam");
                game.Until(static () => IsAt(UIViewName.SelectCharacterPage));
                // This kind has a page of its own for the team, without automatic filling: one
                // character is dragged into a free slot, and Esc leads back.
                game.Drag(game.Ask(static () => SelectCharacterPage.Instance!.FindCharacterItem("Onagar")!.Object.ScreenPlace), game.Ask(static () => SelectCharacterPage.Instance!.FindEmptySlot()!.Object.ScreenPlace));
                game.Press(Key.Escape);
                game.Until(static () => IsAt(UIViewName.DeathLinePage));
                game.Tap("_btnContinue");
                game.Until(() => game.Seen("_btnStart") is not null);
                game.Advance(1);
                game.Tap("_btnStart");
                // No purse key belongs to this kind; ReadProgress takes its level from
                // UserDeathLine instead.
                return "";
            case LevelType.Blitz:
                // Here the opponents are changed and not the player's team: weak for Won, strong
                // for Lost and GivenUp.
                return BlitzRoad.Begin(game, purse, opponentsBoost: way == Way.Won ? -99 : 900);
            case LevelType.Arena:
                // The boost for GivenUp is the same as for Lost, so such a battle has to be left
                // before it is decided.
                return ArenaRoad.Begin(game, purse, boost: way == Way.Won ? 9900 : -99);
            default:
                // A level without a story.
                var campaign = game.Ask(static () => LevelCollection.Instance.GetCampaign("Campaign1")!);
                // Number 9 agrees with the progress that Enter wrote, so winning it moves the
                // player on to 10.
                Open(UIViewName.SelectTeamPage, CampaignMatch.Choose(campaign, 9));
                Fill(game, way);
                return campaign.LevelId;
        }

        // Goes straight to a page, where the player would tap his way. The short pause after it
        // lets the page come to rest before the caller taps.
        void Open(int view, object? data)
        {
            Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(view, data)));
            game.Until(() => IsAt(view));
            game.Advance(0.5);
        }
    }

    /// <summary>
    /// Shared by the kinds that use the common team page. It must be ready before it is filled, and
    /// the strengths are set before the fight is started.
    /// </summary>
    private static void Fill(ConnectedGame game, Way way)
    {
        game.Until(static () => NavigationController.Instance.CurrentView is SelectTeamPage { IsReady: true, IsFullyVisible: true });
        game.Ask(() =>
        {
            // Since the start the line may have come, and with it all records anew.
            Prepare(way);
            SelectTeamPage.Instance!.FillCharacterSlotsAutomatically();
            return true;
        });
        game.Tap("_btnFight");
    }
}
