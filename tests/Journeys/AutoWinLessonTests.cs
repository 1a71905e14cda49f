/*
 * Plays the lesson in which a won level wins itself, and checks each way it can go: finished in
 * stages, short of tries, energy or stars, put off, or refused by the server. Begin prepares a
 * player in the test's folder and opens the game on it, ToMap takes him from the home page to the
 * chapter page, and from there the test either lets Follow lead him to a condition or taps for
 * itself. What he has reached stays in the folder, so a second ConnectedGame on it goes on with
 * the same player. The tests end one game before they open the next.
 */
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Lessons;
using Cowbell.Rules.Core;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using Cowbell.Server.Players;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>Whoever has won the fox's level lets it win itself, and the fox joins.</summary>
public sealed class AutoWinLessonTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-auto-win-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He closes the game at each of these moments, and the next start leads him on.</summary>
    [Fact]
    public void Five_wins_bring_the_fox()
    {
        // The braces end this game before Stop opens the next one on the same folder.
        using (var game = Begin(energy: 80))
        {
            ToMap(game);
            Follow(game, static () => IsAt(UIViewName.AutoWinPopUp));
        }
        // The order of the stops is that of the lesson: each one starts from what the one before
        // has left, so a moment that has already passed would be waited for in vain.
        Stop(static () => IsAt(UIViewName.AutoWinResultPopUp));
        Stop(static () => IsAt(UIViewName.CharacterUnlockedPopUp));
        Stop(static () => CharacterUnlockedPage.Instance is not null);
        Stop(static () => UserProfile.Instance.IsTutorialViewed(11));

        void Stop(Func<bool> moment)
        {
            // Opened without Begin, which would prepare the player anew; here he must come as the
            // last game left him.
            using var game = new ConnectedGame(_folder.FullName, learns: true);
            game.Start();
            ToMap(game);
            Follow(game, moment);
        }
    }

    /// <summary>He is told so, and shown where new ones are sold; with them it goes on, and then the tale does.</summary>
    [Fact]
    public void Without_tries_it_waits_until_he_has_some()
    {
        // 80 energy is more than the 50 that the lesson's text asks for, so the used tries alone
        // hold it up.
        using var game = Begin(energy: 80, static record => record.Energy.Levels["Campaign1/5"] = new LevelUse { Attempts = 99 });
        ToMap(game);
        Follow(game, static () => IsAt(UIViewName.AttemptRefreshPopUp));
        game.Advance(1);
        // The lesson must have let go of him by now, because the next tap is the test's own and
        // not one to which he is led.
        Assert.False(game.Ask(static () => TutorialController.Instance.IsTutorialActive || TutorialController.Instance.IsBusy));
        game.Tap("_btnBuy");
        Follow(game, static () => UserCharacterCollection.Instance.GetUserCharacterData("Fox") is not null);
        Assert.Equal(0, game.Ask(static () => UserWallet.Instance[BankItemId.PowerCore]));
        Follow(game, static () => UserProfile.Instance.IsTutorialViewed(11));
        // How many pages lie above the chapter isn't assumed: each Escape gets two seconds before
        // the next look.
        while (!game.Ask(static () => IsAt(UIViewName.ChapterPage)))
        {
            game.Press(Key.Escape);
            game.Advance(2);
        }
        // The map has to stand at the level he must fight next, not at the one that has just won
        // itself.
        Assert.True(game.Ask(static () => ChapterPage.Instance!.SelectedLevel == HomePage.CurrentCampaignLevel));
    }

    /// <summary>With a single star the level doesn't win itself. The button says so, and he is led back into it.</summary>
    [Fact]
    public void With_one_star_he_is_sent_back_for_the_second()
    {
        // Energy is enough and no tries are used, so the single star is all that sets him apart
        // from the player of the first test.
        using var game = Begin(energy: 80, stars: 1);
        ToMap(game);
        Follow(game, static () => IsAt(UIViewName.SelectTeamPage));
        game.Advance(1);
        Assert.False(game.Ask(static () => TutorialController.Instance.IsBusy));
        game.Press(Key.Escape);
        game.Until(static () => IsAt(UIViewName.ChapterPage));
        game.Advance(1);
        // Escape leaves him at the lesson's level, where the star is missing, and not at level 6,
        // where he began.
        Assert.Equal(AutoWinTutorial.LevelIndex, game.Ask(static () => ChapterPage.Instance!.SelectedLevel));
        game.Tap("_btnAutoWin");
        // Looks the words up by their key, so a new wording doesn't break the test, and counts
        // only a label that is active.
        game.Until(static () => OverlayScreen.Instance.Object.All<Label>().Any(static line => line.Object.Active && line.Text == DynamicTexts.GetText("AutoWinLockedError")));
    }

    /// <summary>He stands before the next level again, and is asked another day.</summary>
    [Fact]
    public void Who_says_later_fights_on()
    {
        // The first game is over when the second starts, so the silence checked below shows that
        // his answer outlived it.
        using (var game = Begin(energy: 80)) SayLater(game);
        using var again = new ConnectedGame(_folder.FullName, learns: true);
        again.Start();
        ToMap(again);
        again.Advance(3);
        Assert.False(again.Ask(static () => NoticePopUp.Instance.IsActive));
        // Moves the game's clock on by a day instead of waiting; the notice, absent for three
        // seconds before, must then come back. The lambda returns true only because Ask wants a
        // value.
        again.Ask(static () => { DateTimePro.SetServerTime($"{DateTimePro.UtcNow.AddDays(1):s}"); return true; });
        again.Until(static () => NoticePopUp.Instance.IsActive);
    }

    private static void SayLater(ConnectedGame game)
    {
        ToMap(game);
        game.Until(static () => NoticePopUp.Instance.IsActive);
        game.Advance(1);
        game.Tap(game.Ask(static () => NoticePopUp.Instance.Buttons.First(static button => button.Object.Active).Object.ScreenPlace));
        game.Advance(3);
        // Notice closed, lesson idle and level 6 still chosen. A missing choice becomes -1, so it
        // fails the comparison with a readable value.
        Assert.Equal((false, false, 6), game.Ask(static () => (NoticePopUp.Instance.IsActive, TutorialController.Instance.IsBusy, ChapterPage.Instance!.SelectedLevel ?? -1)));
        game.Tap("_btnFight");
        game.Until(static () => IsAt(UIViewName.SelectTeamPage));
    }

    /// <summary>He hears what it takes. Nobody asks him to agree to what can't be done yet, and nothing keeps him from the next fight.</summary>
    [Theory]
    [InlineData(49, 0)]
    [InlineData(80, 8)]
    public void Without_enough_energy_or_tries_it_keeps_him_from_nothing(int energy, int tried)
    {
        // Each case lacks one thing only: 49 energy is one short of 50 with no tries used, while
        // 80 is enough but 8 tries are used. The words expected below therefore tell which of the
        // two the lesson has noticed.
        using var game = Begin(energy, record => record.Energy.Levels["Campaign1/5"] = new LevelUse { Attempts = tried });
        ToMap(game);
        var words = game.Ask(() => tried > 0 ? DynamicTexts.GetText("Tutorial_AutoWin1_Refresh").WithParam(StringUtility.GetCampaignLevel(AutoWinTutorial.LevelIndex))
            : DynamicTexts.GetText("Tutorial_AutoWin1_Energy").WithParams(StringUtility.GetCampaignLevel(AutoWinTutorial.LevelIndex), "50"));
        game.Until(() => DialogController.Instance.Object.All<Label>().Any(line => line.Object.Active && line.Text == words));
        Assert.False(game.Ask(static () => TutorialController.Instance.IsTutorialActive || TutorialController.Instance.IsBusy));
        game.Tap("_btnFight");
        game.Until(static () => IsAt(UIViewName.SelectTeamPage));
    }

    /// <summary>
    /// The first refusal must bring the pointer back, so that he can try again; the second must end
    /// the lesson's hold on him without counting it as viewed.
    /// </summary>
    [Fact]
    public void A_server_that_gives_no_wins_gives_him_his_freedom()
    {
        using var game = Begin(energy: 80);
        ToMap(game);
        Follow(game, static () => IsAt(UIViewName.AutoWinPopUp) && FindPointer() is not null);
        // Wraps the connection that is in use and puts the wrapper in its place. This waits until
        // the pointer stands in the pop-up, so that signing in and the way there use the ordinary
        // connection.
        using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(new Refusing(IConnection.Instance, RemoteCalls.CampaignAutoWin.Name, times: 2));
        for (var refused = 1; refused <= 2; refused++)
        {
            game.Tap(game.Ask(Next)!.Value);
            game.Until(() => Orders.Instance.Refused == refused);
            game.Advance(1);
            // After refusal 1 it waits for the pointer, which the next round needs for its tap;
            // after refusal 2 for the lesson to be idle, without which Escape below wouldn't be
            // his own.
            game.Until(() => refused == 2 ? !TutorialController.Instance.IsBusy : FindPointer() is not null);
        }
        game.Press(Key.Escape);
        game.Until(static () => IsAt(UIViewName.ChapterPage));
        Assert.False(game.Ask(static () => UserProfile.Instance.IsTutorialViewed(11)));
    }

    /// <summary>
    /// Puts him before level 6 with three stars unless told otherwise. His 5 shards are 25 short of
    /// the 30 at which ToMap stops going to the map.
    /// </summary>
    private ConnectedGame Begin(int energy, Action<PlayerRecord>? change = null, int stars = 3) =>
        Return(_folder.FullName, level: 6, [], new() { ["Fox_Shard"] = 5, [BankItemId.CampaignEnergy] = energy }, record =>
        {
            // Today's gift is spent.
            (record.Energy.Day, record.Energy.GiftTS) = (DateTimePro.DayNumber, DateTimePro.UnixNow);
            // Runs last, so a test can overrule what has been set before it.
            change?.Invoke(record);
        }, stars: stars);

    /// <summary>Nothing leads him there, and the day's gifts may come first. With all shards he has no more to do on the map.</summary>
    private static void ToMap(ConnectedGame game)
    {
        // Looks through the whole stack, because a pop-up may already lie over the home page.
        game.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is { IsFullyVisible: true });
        game.Advance(2);
        // Later stops of the first test come here with the shards complete, and then stay on the
        // home page.
        if (game.Ask(static () => UserWallet.Instance["Fox_Shard"] >= 30)) return;
        // Escape is pressed only if the gifts are really open; otherwise it would go to the home
        // page itself.
        if (game.Ask(static () => IsAt(UIViewName.DailyRewardsPopUp))) game.Press(Key.Escape);
        game.Advance(1);
        game.Tap("CampaignDoor");
        game.Advance(1.5);
        game.Tap("_btnStart");
    }
}
