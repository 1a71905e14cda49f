/*
 * Plays campaign levels and tower floors in a running game by tapping its buttons, then checks
 * what was paid, told and opened. A test builds a ConnectedGame on a temporary folder, waits with
 * Until until a page stands ready, and then taps. Fight leads from the map through the choice of a
 * team into FightOn, which lets the battle play itself, kills the server process once the battle
 * is finished and returns whether a story came first. At is the test of place that these waits
 * share. Where a test starts the game twice, both run on the same folder, so the second finds what
 * the first has left.
 */
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Tower;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Journeys.Tests;

/// <summary>From home through the tales into a battle, and back to a map that goes one level further.</summary>
public sealed class LevelRoadTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance of the class for each test, so no test sees another's saved
    /// game. The games are disposed when the test method ends, before Dispose deletes the folder
    /// under them.
    /// </summary>
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-levels-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_won_level_is_paid_once_and_opens_the_next_though_the_server_dies_at_the_last_blow()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(() => At(UIViewName.HomePage));
        game.Tap("CampaignDoor");
        game.Until(() => At(UIViewName.CampaignPage));
        game.Tap("_btnStart");
        game.Until(() => At(UIViewName.ChapterPage) && ChapterPage.Instance!.IsLevelScrollSettled);
        // Read before the first fight, so the sum at the end counts whatever the battles paid,
        // lost ones included.
        var coins = game.Account.Wallet[BankItemId.Coin];

        // Whoever loses tries again, and isn't told the story again.
        var stories = 0;
        // Adds 1 for a round that began with a story. Two defeats and a victory give 1 + 0 + 0 =
        // 1; a story told at each try would give 3.
        do stories += Fight(game) ? 1 : 0;
        while (!game.Ask(() => At(UIViewName.WinPage)));
        Assert.Equal(1, stories);

        // The first victory also lifts the player to the next level, and tells of it.
        game.Until(() => WinPage.Instance is { AreRewardsShown: true } && !LevelUpController.HasPendingLevelUpReward);
        game.Advance(2);
        // Items that are hidden don't count. The values are copied into an array while the page
        // stands, because the next tap leaves it and the sum is needed afterwards.
        var won = game.Ask(() => WinPage.Instance!.Object.All<GameItemView>(inactiveToo: false).Where(item => item.Data!.Id == BankItemId.Coin).Select(item => item.Data!.Value).ToArray());
        Assert.Equal(2, won.Length);
        game.Tap("_btnNext");
        game.Until(() => At(UIViewName.ChapterPage));
        // Fetches the wallet anew, so the next comparison is with the server's figures. With 500
        // coins before and prizes of 100 and 50 it must read 650; a second payment would show as
        // more.
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(game.Account.Wallet)).IsSuccessful);
        Assert.Equal((1, coins + won.Sum()), (game.Account.Wallet.GetCampaignLevel("Level"), game.Account.Wallet[BankItemId.Coin]));
        game.Until(() => ChapterPage.Instance!.IsLevelScrollSettled);
        // Levels count from 0 here, so after one victory button 1 is the second level, and the
        // mark must lie exactly on it.
        Assert.Equal(game.Ask(() => ChapterPage.Instance!.GetLevelButton(1)!.Object.ScreenPlace), game.Seen("_selectedObj")!.ScreenPlace);
    }

    /// <summary>The first level costs nothing until it is won.</summary>
    [Fact]
    public void Who_closes_the_game_over_a_battle_that_cost_nothing_reads_of_no_loss()
    {
        using (var game = new ConnectedGame(_folder.FullName))
        {
            game.Start();
            game.Until(static () => At(UIViewName.HomePage));
            // The second "_btnFight" is the one on the team page. The game is closed as soon as
            // the battle or its story is on the screen.
            foreach (var button in (string[])["CampaignDoor", "_btnStart", "_btnFight", "_btnFight"])
            {
                game.Advance(1.5);
                game.Tap(button);
            }
            game.Until(static () => At(UIViewName.GameplayScreen) || At(UIViewName.ComicPage));
        }
        using var next = new ConnectedGame(_folder.FullName);
        next.Start();
        next.Until(static () => At(UIViewName.HomePage));
        // A notice that must not come can't be waited for, so the game gets some time in which it
        // could have appeared.
        next.Advance(2);
        Assert.False(next.Ask(static () => Learner.IsTold(DynamicTexts.GetText("BattleBrokenOff"))));
    }

    /// <summary>The server may choose the earlier home. There the same levels are the floors of a tower, and one climbs from floor to floor.</summary>
    [Fact]
    public void From_the_loom_one_climbs_the_tower()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        // Must be set before the navigation that follows, which asks for HomePage and is expected
        // to bring up HomePageOld.
        using (game.Stage.Enter()) GameConfigs.Instance.ChosenPages[nameof(UIViewName.HomePage)] = nameof(HomePageOld);
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.HomePage, clearStack: true)));
        game.Until(() => HomePageOld.Instance is { UnderAnimate: false, IsFullyVisible: true });
        game.Tap("_btnPlay");
        game.Until(IsOnFloor);
        using (game.Stage.Enter()) UserProfile.Instance.SetCharacters("", [new CharacterPointerId { SlotId = 1, CharacterId = "Dog" }, new CharacterPointerId { SlotId = 3, CharacterId = "Onagar" }]);
        // After a defeat FightOn comes back with the floor in view, so the start button can be
        // tapped again; after a victory it stops at the win page and the loop ends.
        do
        {
            game.Tap("_btnStartLevel");
            FightOn(game, IsOnFloor);
        }
        while (!game.Ask(() => At(UIViewName.WinPage)));

        game.Tap("_btnNext");
        game.Until(IsOnFloor);
        // The track counts from 0 and the label from 1: one victory gives level 1, shown as "2/9".
        Assert.Equal(1, game.Ask(() => TowerTrack.Level));
        Assert.Contains("2/9", game.Seen("_txtLevel")!.Get<Label>()!.Text, StringComparison.Ordinal);

        // The last battle played itself; the next one is the player's own.
        game.Tap("_btnStartLevel");
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false, GameplayFinished: false });
        Assert.False(game.Ask(() => GameplayView.Instance.IsAutoPlay(GameplayView.Instance.PlayerId)));

        static bool IsOnFloor() => At(UIViewName.SelectLevelPage) && !SelectLevelPage.Instance!.UnderAnimate;
    }

    /// <summary>From the map to the end of a battle that plays itself; a lost one leads back to the map.</summary>
    /// <returns>Whether it began with a story.</returns>
    private static bool Fight(ConnectedGame game)
    {
        // Both pages have a button of this name. Without the wait between them the second tap
        // could hit the map's button again.
        game.Tap("_btnFight");
        game.Until(() => At(UIViewName.SelectTeamPage));
        game.Tap("_btnFight");
        return FightOn(game, () => At(UIViewName.ChapterPage) && ChapterPage.Instance!.IsLevelScrollSettled);
    }

    /// <param name="isBack">Whether the player stands where he began.</param>
    private static bool FightOn(ConnectedGame game, Func<bool> isBack)
    {
        game.Until(() => (At(UIViewName.ComicPage) && !OverlayScreen.Instance.IsBlockingActive) || GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        // Noted before the story is closed, since afterwards nothing on the screen tells of it.
        var isTold = game.Ask(() => At(UIViewName.ComicPage));
        if (isTold)
        {
            game.Press(Key.Escape);
            game.Advance(1);
            game.Tap("_btnClose");
        }
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        // Kept in a variable, so that the wait for the end asks this very battle.
        var view = game.Ask(() => GameplayView.Instance);
        game.Ask(() =>
        {
            view.SetGameplaySpeed(3);
            UserProfile.Instance.SetViewedTutorial(-9);
            return true;
        });
        game.Tap("_autoPlayToggle");
        game.Until(() => view.GameplayFinished);
        // The battle is decided, but its result page has not been waited for yet. Killed here, the
        // server is missing just when the result has to reach it.
        game.Server!.Process?.Kill();
        game.Until(() => At(UIViewName.LosePage) || WinPage.Instance is { AreRewardsShown: true });
        // A victory stays on its page for the caller to look at. A defeat is left by its button,
        // and the method returns once the player is back.
        if (game.Ask(() => At(UIViewName.WinPage))) return isTold;
        game.Tap("_btnContinue");
        game.Until(isBack);
        return isTold;
    }

    /// <summary>
    /// False while a page is still coming or going, and when there is no current view.
    /// </summary>
    private static bool At(int view) => NavigationController.Instance.CurrentView is { IsFullyVisible: true } current && current.ViewName == view;
}
