/*
 * Plays a beginner's progress through the real pages: a first fight, eight more victories, an
 * unlocked friend, a stronger hero, and the first level once more. Fight returns the number of
 * turns, and the second must be lower than the first. WinNextLevels speaks to the server directly
 * and syncs afterwards, while MakeStronger and Fight tap their way through the views. The helpers
 * Tap and WaitFor hold these steps together, as each view must be at rest before it is touched. At
 * the end a new game on the same folder must show the same belongings.
 */
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Animals.CardAbility;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Entry;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Team;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Workshop.Trials;

namespace Cowbell.Journeys.Tests;

/// <summary>A beginner wins, makes his animals stronger with what he has won, and wins faster.</summary>
public sealed class GrowthTests : IDisposable
{
    private const string Hero = "Onagar", Friend = "Fox", Campaign = "Campaign1";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-growth-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void What_battles_give_makes_a_team_win_faster_for_good()
    {
        string grown;
        using (var game = new ConnectedGame(_folder.FullName))
        {
            game.Start();
            // Must come before anything is won, as it is the measure for the later fight, and it
            // wins level 0, which WinNextLevels leaves out.
            var before = Fight(game);
            WinNextLevels(game, 8);

            ComeHome(game);
            Tap<HomePage>(game, page => page.RoosterButton);
            Tap<CharactersPage>(game, page => page.GetCharacterItem(Friend)!.SelectButton);
            Tap<UpgradePage>(game, page => page.UnlockButton);
            game.Until(() => NavigationController.Instance.CurrentView is CharacterUnlockedPage { CloseButton.Usable: true });
            Tap<CharacterUnlockedPage>(game, page => page.CloseButton);
            WaitFor<UpgradePage>(game);
            game.Press(Key.Escape);
            Tap<CharactersPage>(game, page => page.GetCharacterItem(Hero)!.SelectButton);
            MakeStronger(game);
            // The friend's name makes Fight check that the unlocked animal stands in the team
            // without having been put there.
            var after = Fight(game, Friend);

            // An equal number of turns fails too: the stronger team has to be really faster.
            Assert.True(after < before, $"It took {before} turns before, and {after} afterwards.");
            Assert.Contains($"\"character_upgrade\",\"character_id\":\"{Hero}\",\"character_level\":6", File.ReadAllText(Path.Combine(_folder.FullName, "events.jsonl")));
            // Taken after the last fight and its rewards, so the second game must find all of it
            // on the server.
            grown = game.Ask(Belongings);
        }

        using var again = new ConnectedGame(_folder.FullName);
        again.Enter();
        Assert.Equal(grown, again.Ask(Belongings));
    }

    /// <summary>
    /// Expects the hero's UpgradePage to be coming up and ends there again. Training, card and gear
    /// follow one another, each through its own page or popup.
    /// </summary>
    private static void MakeStronger(ConnectedGame game)
    {
        Tap<UpgradePage>(game, page => page.TrainingButton);
        // Five taps are gathered and applied once. The event the test looks for in the log names
        // level 6.
        for (var level = 0; level < 5; level++) Tap<TrainingPage>(game, page => page.AddButton);
        Tap<TrainingPage>(game, page => page.ApplyButton);
        Tap<UpgradePopUp>(game, popUp => popUp.ContinueButton);
        Tap<UpgradePage>(game, page => page.Object.Below<Game.Pages.Animals.CardItem>()!.Object.Below<Button>()!);
        Tap<CardAbilityPopUp>(game, popUp => popUp.UpgradeButton);
        // Waits for the new card level in the player's data before Escape closes the popup, so
        // that the upgrade isn't left behind half done.
        game.Until(() => UserCharacterCollection.Instance.GetUserCharacterData(Hero)!.GetCardLevel("Onagar-1") == 1);
        game.Press(Key.Escape);
        Tap<UpgradePage>(game, page => page.FindGearItem("bell-1_Gear")!.SelectButton);
        Tap<CraftPage>(game, page => page.EquipButton);
        WaitFor<UpgradePage>(game);
        Assert.True(game.Ask(() => UpgradePage.Instance!.FindGearItem("bell-1_Gear")!.IsEquipped));
    }

    /// <summary>From home through the first level, which plays itself, and home again.</summary>
    /// <param name="joins">Has taken a place in the team by himself.</param>
    /// <returns>How many turns the victory took.</returns>
    private static int Fight(ConnectedGame game, string? joins = null)
    {
        // The second battle shall have no better luck than the first.
        game.LoadDice();
        ComeHome(game);
        game.Tap("CampaignDoor");
        WaitFor<CampaignPage>(game);
        game.Tap("_btnStart");
        WaitFor<ChapterPage>(game);
        // After the victories in between, the page may open on a later chapter, where level 0 has
        // no button and the lookup gives null. One step back is enough here.
        if (game.Ask(() => ChapterPage.Instance!.GetLevelButton(0)) is null) game.Tap("_btnPrevious");
        // A button's place is read once and then tapped, so the list must have stopped moving, or
        // the tap would land beside it.
        game.Until(() => ChapterPage.Instance!.IsLevelScrollSettled);
        Tap<ChapterPage>(game, page => page.GetLevelButton(0)!);
        Tap<ChapterPage>(game, page => page.FightButton);
        WaitFor<SelectTeamPage>(game);
        if (joins is not null) Assert.Contains(joins, game.Ask(() => SelectTeamPage.Instance!.Object.All<CharacterSlotItem>().Select(slot => slot.CharacterItem?.Data.Id)));
        Tap<SelectTeamPage>(game, page => page.FightButton);
        // Either the story comes first or the battle starts at once, so both end the wait and the
        // next lines find out which it was.
        game.Until(() => NavigationController.Instance.CurrentView is ComicPage || GameplayView.TryGetInstance is { TutorialController.IsReady: true });
        if (game.Ask(() => NavigationController.Instance.CurrentView is ComicPage))
        {
            WaitFor<ComicPage>(game);
            game.Press(Key.Escape);
            game.Advance(1);
            // Whoever sees the story for the first time is asked to go on.
            if (game.Seen("_btnClose") is not null) game.Tap("_btnClose");
        }
        // Asked again because after the story the battle still has to get ready, and its opening
        // animation must be over before speed and auto play are set.
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        var view = game.Ask(() => GameplayView.Instance);
        using (game.Stage.Enter())
        {
            view.SetGameplaySpeed(3);
            view.SetAutoPlay(true);
            UserProfile.Instance.SetViewedTutorial(-9);
        }
        // A defeat ends this wait as well, but the next step needs the WinPage, so no number of
        // turns is ever returned for a lost fight.
        game.Until(() => WinPage.Instance is { AreRewardsShown: true } || NavigationController.Instance.CurrentView is LosePage);
        // Read before the WinPage is left, while the battle's view is still there to be asked.
        var turns = game.Ask(() => view.ActionNo);
        Tap<WinPage>(game, page => page.TowerButton);
        WaitFor<ChapterPage>(game);
        // The first victory lifts the player to a new level.
        game.Stage.Advance(3);
        // Only some victories bring this popup, so it is looked for and not waited for. Its intro
        // must be finished before the prize is claimed.
        if (game.Ask(() => NavigationController.Instance.CurrentView is LevelUpPopUp))
        {
            game.Until(() => NavigationController.Instance.CurrentView is LevelUpPopUp { IsIntroFinished: true });
            game.Tap("_btnClaim");
        }
        WaitFor<ChapterPage>(game);
        return turns;
    }

    /// <summary>Home greets with gifts and news. They can wait.</summary>
    private static void ComeHome(ConnectedGame game)
    {
        game.Until(() => NavigationController.Instance.CurrentView is { IsFullyVisible: true } and not LoginPage and not LoadingPage && !OverlayScreen.Instance.IsBlockingActive);
        // Home lies in the stack beneath another page. If it isn't in the stack at all, or is
        // already active, the pattern doesn't match and nothing is tapped.
        if (game.Ask(() => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is { Active: false })) game.Tap("_btnHome");
        game.Stage.Advance(2);
        // Closes one thing after another, since the number of greetings differs. The pause lets
        // the next one appear before the view is asked again.
        while (game.Ask(() => NavigationController.Instance.CurrentView is not HomePage))
        {
            game.Press(Key.Escape);
            game.Stage.Advance(2);
        }
    }

    /// <summary>The other levels go by as the server sees them.</summary>
    private static void WinNextLevels(ConnectedGame game, int count)
    {
        // Levels count from 0, and Fight has won that one, so a count of 8 wins levels 1 to 8.
        for (var level = 1; level <= count; level++)
        {
            var battle = game.Play(() => RemoteCalls.SetLevelStarted.Ask(new LevelStartRequest(Campaign, level).AtAnyPrice(BankItemId.CampaignEnergy)));
            Assert.True(battle.IsSuccessful, $"{battle.RichMessage}");
            // The finish must name the battle that the start has opened, so each level takes two
            // calls in this order.
            Assert.True(game.Play(() => RemoteCalls.SetLevelFinished.Ask(new LevelFinishRequest(Campaign, level, 3, 60, battle.Result!.BattleId))).IsSuccessful);
        }
        // The fox comes to whoever wins his level again.
        Assert.True(game.Play(() => RemoteCalls.CampaignAutoWin.Ask(new CampaignAutoWinRequest(Campaign, 5, 5).AtAnyPrice(BankItemId.CampaignEnergy))).IsSuccessful);
        // The prizes of new levels have a popup of their own.
        Assert.True(game.Play(() => RemoteCalls.ClaimLevelUpPrize.Ask(new RequestDTO())).IsSuccessful);
        // These calls went past the pages, so wallet and profile are fetched before the game shows
        // or spends anything of them.
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(UserWallet.Instance, UserProfile.Instance)).IsSuccessful);
    }

    /// <summary>
    /// Gives one text to compare before and after. The wallet is sorted by key, so only its amounts
    /// count and not the order in which they were loaded.
    /// </summary>
    private static string Belongings() => string.Join('\n', UserWallet.Instance.Wallet.OrderBy(static item => item.Key, StringComparer.Ordinal))
        + Serialization.Serialize(UserCharacterCollection.Instance.Characters!);

    /// <summary>Waits until a view is there and can be touched, and taps something on it.</summary>
    private static void Tap<T>(ConnectedGame game, Func<T, Button> find) where T : UIView
    {
        // Makes the cast below valid, because the current view has just been seen to be a T.
        WaitFor<T>(game);
        // The button is looked up on the game's side, but what is tapped is its place on the
        // screen, as a player would do it.
        game.Tap(game.Ask(() => find((T)NavigationController.Instance.CurrentView!).Object.ScreenPlace));
    }

    private static void WaitFor<T>(ConnectedGame game) where T : UIView
    {
        // A view can already be current while it still fades in, moves or lies under the blocking
        // overlay, so all of this must be over.
        game.Until(() => NavigationController.Instance.CurrentView is T { IsFullyVisible: true, Animator.IsUnderAnimation: false } && !OverlayScreen.Instance.IsBlockingActive);
        // The last popup and its dimming are still going.
        game.Stage.Advance(0.4);
    }
}
