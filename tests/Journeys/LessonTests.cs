/*
 * Plays the tutorial through ConnectedGame and checks that closing the game, leaving the account,
 * a failing step, a lost battle or random taps don't leave the player stuck. Each test works on a
 * temporary folder, which carries progress from one game to the next within that test.
 * Learner.Follow does what the game wants until a condition holds, and fails if that takes too
 * long. The conditions and asserts look at the game's singletons, mostly through Ask. One game is
 * closed before another opens on the same folder.
 */
using System.Numerics;
using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Workshop;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>A new player who taps what he is shown, and plays his cards where nobody leads him.</summary>
public sealed class LessonTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test and each row of a theory, so no case starts with
    /// another's progress.
    /// </summary>
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-lessons-");

    /// <summary>
    /// Runs after the test method has returned, when its using declarations have already closed the
    /// games on this folder.
    /// </summary>
    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He closes the game at each of these moments, and the next start leads him on.</summary>
    [Fact]
    public void From_the_first_start_he_is_led_to_his_first_friend_into_the_tale_and_to_the_first_meal()
    {
        // The order matters: each game goes on from what the one before has left in the folder.
        // The first is closed in the middle of a battle, at ActionNo 2 or later.
        Stop(static () => TutorialController.Instance.IsTutorialActive && GameplayView.TryGetInstance is { ActionNo: > 1 });
        Stop(static () => WinPage.Instance is { WinPageReady: true });
        Stop(static () => IsAt(UIViewName.OrbChamberPage));
        Stop(static () => UserWallet.Instance["Dog_Shard"] > 0);
        Stop(static () => UserCharacterCollection.Instance.Characters!.Count == 2);
        Stop(static () => IsAt(UIViewName.SelectTeamPage));
        Stop(static () => UserProfile.Instance.IsTutorialViewed(2));
        // That battle broke off. The way into the next one is known by now.
        Stop(static () => IsAt(UIViewName.UpgradePage), "CampaignDoor", "_btnStart", "_btnFight", "_btnFight");
        Stop(static () => IsAt(UIViewName.TrainingPage));
        // A TutorialOrb left over or a missing Dog keeps this moment from coming, and Follow then
        // fails after 200 of game time.
        Stop(static () => UserProfile.Instance.IsTutorialViewed(3) && UserCharacterCollection.Instance.GetUserCharacterData("Onagar")!.XPLevel == 1
            && UserCharacterCollection.Instance.GetUserCharacterData("Dog") is not null && UserWallet.Instance["TutorialOrb"] == 0);

        // The using declaration ends with the call, so the game closes as soon as the moment
        // holds. The names in way are tapped first, in their order; without any, Follow takes over
        // at once.
        void Stop(Func<bool> moment, params string[] way)
        {
            using var game = new ConnectedGame(_folder.FullName, learns: true);
            game.Start();
            // Home may lie anywhere in the stack, because another view can already be on top of
            // it.
            game.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null);
            // First the street has gone past the first mark to the gate.
            if (way.Length > 0) game.Advance(3);
            foreach (var button in way)
            {
                // Gives the view behind the last tap time to come up. Four buttons take 4 × 1.5 =
                // 6, so with the 3 above at least 9 of game time pass before Follow begins.
                game.Advance(1.5);
                game.Tap(button);
            }
            // Follow checks the moment before it taps anything, so one that already holds closes
            // the game without another step.
            Follow(game, moment);
        }
    }

    [Fact]
    public void A_prize_tells_what_it_is_while_he_is_led_on_from_a_victory()
    {
        using var game = new ConnectedGame(_folder.FullName, learns: true);
        game.Start();
        // Stops while the pointer is out on the victory page, so that the prize is tapped in the
        // middle of being led.
        Follow(game, static () => Pupil.FindPointer() is not null && WinPage.Instance is not null);
        game.Tap(game.Ask(static () => WinPage.Instance!.FindPrizeItem("TutorialOrb")!.Object.ScreenPlace));
        game.Until(static () => IsAt(UIViewName.GameItemInfoPopUp));
        game.Advance(1);
        game.Tap("_btnClose");
        Follow(game, static () => IsAt(UIViewName.OrbChamberPage));
    }

    /// <summary>Whoever learns by mistake gets out of it in a battle and at home; whoever stays is led on.</summary>
    [Fact]
    public void No_lesson_keeps_a_player_from_his_account()
    {
        // The block closes this game before Return opens its own two, one after the other, on the
        // same folder.
        using (var game = new ConnectedGame(_folder.FullName, learns: true))
        {
            game.Start();
            Follow(game, static () => TutorialController.Instance.IsTutorialActive && GameplayView.TryGetInstance is { ActionNo: > 1 });
            game.Press(Key.Escape);
            // Escape brings up a notice. No keeps him in the battle, and reaching the victory page
            // shows that it went on.
            Answer(game, "No");
            Follow(game, static () => IsAt(UIViewName.WinPage));
        }

        // Level 2 gives three stars to the levels -1, 0 and 1 and marks the lessons below level 2
        // as seen, save those with StartOnFeatureOpen. The empty list leaves the lessons of level
        // 2 unseen, so there is still one to point at something at home.
        using var next = Return(_folder.FullName, level: 2, lessons: [], new() { ["XP"] = 70 });
        Follow(next, static () => IsAt(UIViewName.HomePage) && Pupil.FindPointer() is not null);
        OpenSettings();
        next.Tap("_btnClose");
        // Looking at the settings mustn't end the lesson, so the pointer has to be back once they
        // are closed.
        next.Until(static () => IsAt(UIViewName.HomePage) && Pupil.FindPointer() is not null);
        next.Advance(1);
        OpenSettings();
        next.Tap("_btnLogOut");
        next.Until(() => next.Seen("_btnDeviceLogin") is not null);

        void OpenSettings()
        {
            next.Tap("_btnSettings");
            next.Until(static () => NavigationController.Instance.CurrentView is { ViewName: UIViewName.SettingsPopUp, IsFullyVisible: true });
            next.Advance(1);
        }

        // Finds the button by the text that DynamicTexts gives for the key, among the active ones.
        // First throws if there is none, so a wrong key fails the test instead of tapping
        // elsewhere.
        static void Answer(ConnectedGame game, string key)
        {
            game.Until(static () => NoticePopUp.Instance.IsActive);
            game.Advance(1);
            game.Tap(game.Ask(() => NoticePopUp.Instance.Buttons.First(button => button.Object.Active && button.Text == DynamicTexts.Read(key)).Object.ScreenPlace));
        }
    }

    public enum Trouble { RefusedStart, BrokenStep, LeftAccount, LostBattle }

    /// <summary>Whatever ends a lesson, he can use everything again, and the lesson doesn't count as seen.</summary>
    [Theory, InlineData(Trouble.RefusedStart), InlineData(Trouble.BrokenStep), InlineData(Trouble.LeftAccount), InlineData(Trouble.LostBattle)]
    public void A_lesson_that_fails_gives_everything_back(Trouble trouble)
    {
        using var game = new ConnectedGame(_folder.FullName, learns: true);
        var reported = new List<Exception>();
        // Listens before Start, so that failures during the start count too.
        game.Stage.Failed += reported.Add;
        game.Ask(() =>
        {
            if (trouble == Trouble.RefusedStart) TutorialCollection.Instance.Templates["lessons/first-battle"]["CampaignId"] = "Nowhere";
            if (trouble == Trouble.BrokenStep) TutorialCollection.Instance.Templates["lessons/first-card"]["Step"] = "Nobody";
            return true;
        });
        game.Start();
        if (trouble == Trouble.LostBattle)
        {
            // While the server is still being asked for the battle.
            game.Until(() => TutorialController.Instance.IsBusy);
            // Makes the first opponent of the first stage so strong that the battle is lost, which
            // the wait for LosePage below relies on.
            game.Ask(() => LevelCollection.Instance.TutorialLevel!.OpponentStages![0].Characters![0].Character!.Boost = new() { Health = 9900, Damage = 9900 });
        }
        switch (trouble)
        {
            case Trouble.RefusedStart:
                game.Until(() => NavigationController.Instance.CurrentView is { ViewName: UIViewName.HomePage, IsFullyVisible: true } && !TutorialController.Instance.IsBusy);
                break;
            case Trouble.BrokenStep:
                Follow(game, () => reported.Count > 0);
                break;
            case Trouble.LeftAccount:
                Follow(game, () => TutorialController.Instance.IsTutorialActive);
                game.Ask(() => { GameEntryController.Instance.RestartEntry(); return true; });
                // The lesson gets only this 0.1 to clear away before the checks, which don't wait.
                game.Advance(0.1);
                break;
            case Trouble.LostBattle:
                Follow(game, () => LosePage.Instance is not null);
                Follow(game, () => LosePage.Instance is null);
                break;
        }
        // Only the broken step counts as an error, and it is reported once. A refused start, a
        // restart and a defeat must pass without any report.
        Assert.Equal(trouble == Trouble.BrokenStep ? 1 : 0, reported.Count);
        Assert.Equal((false, false, null, null), game.Ask(() => (TutorialController.Instance.IsTutorialActive, DialogController.Instance.IsDialogActive, FindSkipPanel(), FindPointer())));
        Assert.False(game.Ask(() => UserProfile.Instance.IsTutorialViewed(TutorialType.BattleTutorial)));

        if (trouble == Trouble.RefusedStart)
        {
            // First the street has gone past the first mark to the gate.
            game.Advance(3);
            game.Tap("CampaignDoor");
            game.Until(() => IsAt(UIViewName.CampaignPage));
        }
        else
        {
            // In the battle that goes on, or in the one that comes again.
            var before = trouble == Trouble.BrokenStep ? game.Ask(() => GameplayView.Instance.ActionNo) : 0;
            Follow(game, () => GameplayView.TryGetInstance is { } view && view.ActionNo > before + 1);
        }
    }

    /// <summary>Taps and the key for back, wherever they come: he goes on, and none of what the lessons give is lost or given twice.</summary>
    [Theory, InlineData(1), InlineData(2)]
    public void Whoever_taps_about_wildly_learns_all_the_same(int seed)
    {
        using var game = new ConnectedGame(_folder.FullName, learns: true);
        game.Start();
        // The seed makes the dice fall the same way in each run, so a failing row can be played
        // again.
        var dice = new Random(seed);
        // At 0.1 a round, 6000 rounds allow about 600 of game time. The loop also ends when they
        // run out, which is why the lesson is checked again after it.
        for (var i = 0; i < 6000 && !game.Ask(() => UserProfile.Instance.IsTutorialViewed(2)); i++)
        {
            if (dice.Next(20) == 0) game.Press(Key.Escape);
            else game.Tap(new Vector2(dice.Next(1920), dice.Next(1080)));
            game.Advance(0.1);
            // He would never get anywhere without doing now and then what he is shown.
            if (dice.Next(10) == 0 && game.Ask(Next) is { } place) game.Tap(place);
        }
        Assert.True(game.Ask(() => UserProfile.Instance.IsTutorialViewed(2)), game.Ask(() => $"He is at {NavigationController.Instance.CurrentView?.Object.Name}."));
        // Compares the whole list in order, so a second Dog fails as surely as a missing one.
        Assert.Equal(["Onagar", "Dog"], game.Ask(() => UserCharacterCollection.Instance.Characters!.Select(one => one.Id)));
    }
}
