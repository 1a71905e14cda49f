/*
 * Plays the lesson about daily tasks on a real server, from a won battle over the prize to the
 * friend who joins the team. Return prepares a player, with Half giving him two heroes and a
 * finished task, and WinFromHome takes him to his next victory. Follow then obeys the lesson until
 * a condition holds, and plain taps are used where the player goes his own way. Several tests
 * close the game and open another on the same folder, so what was saved decides where the lesson
 * goes on.
 */
using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>A player with one battle of the tale behind him learns of the day's tasks, and whom he can let in.</summary>
public sealed class TaskLessonTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-tasks-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He closes the game at each of these moments, and the next start leads him on.</summary>
    [Fact]
    public void A_task_leads_into_a_battle_is_paid_and_a_friend_joins_for_the_next_one()
    {
        using (var game = Return(_folder.FullName, level: 1, lessons: [3], new() { ["XP"] = 70 }, Half))
        {
            WinFromHome(game);
            // The victory has told of the new level, and asks for no tap of its own.
            Assert.False(game.Ask(static () => LevelUpController.HasPendingLevelUpReward));
        }
        // The order of these stops is that of the lesson. Each one starts from what the last has
        // saved, so they can't be exchanged.
        Stop(static () => IsAt(UIViewName.DailyTaskPage));
        Stop(static () => DailyMissionController.Snapshot is { TutorialPhase: 2 });
        Stop(static () => IsAt(UIViewName.CharacterUnlockedPopUp));
        Stop(static () => IsAt(UIViewName.CharacterUnlockedPage));
        Stop(static () => IsAt(UIViewName.ChapterPage));
        // Until the bell's lesson is over, nobody leaves his team to itself.
        using (var game = new ConnectedGame(_folder.FullName, learns: true))
        {
            game.Start();
            // There is no battle view until the fight has begun, and the pattern simply fails till
            // then.
            Follow(game, static () => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
            game.Tap("_autoPlayToggle");
            game.Advance(1);
            // The tap on the toggle must have had no effect while the lesson runs.
            Assert.False(game.Ask(static () => GameplayView.Instance.IsAutoPlay(GameplayView.Instance.PlayerId)));
            // Ends with the anger ready and the fight still going, so that the next game has to
            // lead him back to this moment.
            Follow(game, static () => TutorialController.Instance.IsTutorialActive && GameplayView.Instance.UIController.IsPlayerAngerReady);
        }
        // He may know a better card than the bell's.
        using (var game = new ConnectedGame(_folder.FullName, learns: true))
        {
            game.Start();
            Follow(game, static () => TutorialController.Instance.IsTutorialActive && GameplayView.TryGetInstance is { UIController.IsPlayerAngerReady: true });
            game.Advance(1);
            // Picks a card that is ready and needs no anger, so it isn't the one that the lesson
            // waits for. Lesson 5 must count as viewed even so.
            game.Tap(game.Ask(static () => GameplayView.Instance.Cards.First(static card => card is { IsReady: true, NeedsAnger: false }).Object.ScreenPlace));
            game.Until(static () => UserProfile.Instance.IsTutorialViewed(5));
            // Half put two heroes into the team, so the third is the friend who has joined.
            Assert.Equal(3, game.Ask(static () => UserProfile.Instance.GetGroupCharacters("Campaign1")?.Count));
        }

        // The game is closed as soon as the moment comes, without any step to save or finish
        // first.
        void Stop(Func<bool> moment)
        {
            using var game = new ConnectedGame(_folder.FullName, learns: true);
            game.Start();
            Follow(game, moment);
        }
    }

    /// <summary>Nobody fetches him, neither from the map nor from home, where he hears of his prize. If he wins another level before, he has that one's lesson.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Whoever_goes_on_to_the_next_level_takes_his_prize_when_he_likes(bool fightsFirst)
    {
        using var game = Return(_folder.FullName, level: 1, lessons: [3], new() { ["XP"] = 70 }, Half);
        // Ends on the page of the victory, from where GoOn takes him to the map.
        WinFromHome(game);
        GoOn();
        if (fightsFirst)
        {
            // With two heroes he might lose.
            game.Ask(static () => LevelCollection.Instance.GetCampaign(0)!.Levels![2].GetAllEnemies().Select(static enemy => enemy!.Boost = new() { Damage = -90 }).Count());
            // The name stands here twice because two pages in a row have a button of that name:
            // the first tap opens the next page, the second starts the fight.
            foreach (var button in (string[])["_btnFight", "_btnFight"])
            {
                game.Tap(button);
                game.Advance(1.5);
            }
            Follow(game, static () => WinPage.Instance is { AreRewardsShown: true } && FindPointer() is not null);
            GoOn();
        }
        game.Tap("_btnHome");
        game.Until(static () => IsAt(UIViewName.HomePage) && FindPointer() is not null);
        // The arrow may point at the door, but six seconds later he must still be at home: it
        // invites him and doesn't take him along.
        game.Advance(6);
        Assert.True(game.Ask(static () => IsAt(UIViewName.HomePage)));
        // After another fight he opens the tasks himself and claims the prize by hand. Without it
        // he follows the arrow, and lesson 5 must be viewed as well. Either way he ends up with
        // the Goat.
        if (fightsFirst)
        {
            game.Tap("DailyTasksDoor");
            game.Until(static () => DailyTaskPage.Instance is { IsReady: true });
            game.Advance(1);
            game.Tap("_btnClaim");
            Follow(game, static () => UserCharacterCollection.Instance.GetUserCharacterData("Goat") is not null);
        }
        else Follow(game, static () => UserProfile.Instance.IsTutorialViewed(5) && UserCharacterCollection.Instance.GetUserCharacterData("Goat") is not null);

        // Goes from the victory to the map and waits there. After the popup, if there is one, has
        // been closed, the map must still be open, with no arrow and no step of a lesson.
        void GoOn()
        {
            game.Tap("_btnOnward");
            game.Until(static () => IsAt(UIViewName.ChapterPage));
            game.Advance(3);
            // Who could join says so on the map, too.
            if (game.Ask(static () => IsAt(UIViewName.CharacterUnlockedPopUp))) game.Tap("_btnClose");
            game.Advance(6);
            Assert.Equal((UIViewName.ChapterPage, null, null), game.Ask(static () => (NavigationController.Instance.CurrentViewName, FindPointer()?.TargetName, TutorialController.Instance.CurrentStep)));
        }
    }

    /// <summary>Asked again and again for nothing, he gets everything back, and the lesson comes at the next start.</summary>
    [Fact]
    public void A_task_that_the_server_does_not_pay_keeps_nobody()
    {
        using (var game = Return(_folder.FullName, level: 2, lessons: [], new() { ["ViewedProfileLevel"] = 9 }, static record => Half(record, 2)))
        {
            Follow(game, static () => IsAt(UIViewName.DailyTaskPage) && FindPointer() is not null);
            // Set up when the arrow is already there and before the first claim, so that both
            // claims below meet a refusal.
            using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(new Refusing(IConnection.Instance, RemoteCalls.ClaimDailyTaskPrize.Name, times: 2));
            for (var refused = 0; refused < 2; refused++)
            {
                // The arrow has to come back after the first refusal, or there would be nothing to
                // follow in the second round.
                game.Until(static () => FindPointer() is not null);
                game.Tap(game.Ask(Next)!.Value);
                game.Advance(1);
            }
            // After the second refusal the lesson lets go of him, and Escape must bring him home.
            game.Until(static () => !TutorialController.Instance.IsBusy);
            game.Press(Key.Escape);
            game.Until(static () => IsAt(UIViewName.HomePage));
            // The lesson stays unviewed, which is why the next start can bring it again.
            Assert.False(game.Ask(static () => UserProfile.Instance.IsTutorialViewed(5)));
        }
        using var again = new ConnectedGame(_folder.FullName, learns: true);
        again.Start();
        // The new game has no refusals set up, so the same claim now gets through and the phase
        // moves on to 2.
        Follow(again, static () => DailyMissionController.Snapshot is { TutorialPhase: 2 });
    }

    /// <summary>Two tasks are done. He may take both at once or look at others first; what doesn't answer makes the arrow hop.</summary>
    [Fact]
    public void The_lesson_goes_on_when_all_is_paid_in_whatever_order()
    {
        // Starts in phase 2 with two tasks far enough to be paid, and with lessons 4, 5 and 6
        // behind him.
        using var game = Return(_folder.FullName, level: 4, lessons: [4, 5, 6], [], static record =>
        {
            record.MissionPhase = 2;
            record.Profile.DailyTasks = [new() { TaskType = DailyTaskType.PlayOrAutoWinCampaign1, Progress = 4 }, new() { TaskType = DailyTaskType.EquipGear, Progress = 6 }];
        });
        Follow(game, static () => IsAt(UIViewName.DailyTaskPage) && FindPointer() is not null);
        game.Advance(1);
        // The place where the arrow rests, kept to measure the hop against.
        var rest = game.Ask(static () => FindPointer()!.Object.ScreenPlace);
        // Taps a spot near the top of the screen where nothing answers.
        game.Tap(new Vector2(960, 40));
        game.Advance(0.1);
        // A tenth of a second later the arrow must be more than 20 away from its place, and after
        // another second exactly there again.
        Assert.True((game.Ask(static () => FindPointer()!.Object.ScreenPlace) - rest).Length() > 20);
        game.Advance(1);
        Assert.Equal(rest, game.Ask(static () => FindPointer()!.Object.ScreenPlace));

        // Chooses a slip that isn't done, so the page shows a task without a prize and the arrow
        // has a reason to lead him back.
        game.Tap(game.Ask(static () => DailyTaskPage.Instance!.Object.All<DailyTaskItem>().First(static slip => !slip.State.IsCompleted).SelectButton.Object.ScreenPlace));
        game.Advance(0.5);
        Assert.False(game.Ask(static () => DailyTaskPage.Instance!.CompletedTaskItem!.State.IsCompleted));
        // The arrow leads back to a slip with a prize, and from there to the prize.
        game.Tap(game.Ask(Next)!.Value);
        game.Advance(0.5);
        Assert.True(game.Ask(static () => DailyTaskPage.Instance!.CompletedTaskItem!.State.IsClaimable));
        game.Tap("_btnClaimAll");
        game.Until(static () => IsAt(UIViewName.RewardPopUp));
        game.Advance(1);
        game.Tap("_btnClose");
        Follow(game, static () => UserProfile.Instance.IsTutorialViewed(8));
        // One tap on the button for all must have paid both tasks, not just the one that was
        // selected.
        Assert.Equal(2, game.Ask(static () => DailyMissionController.Snapshot!.Missions.Count(static mission => mission.IsClaimed)));
    }

    /// <summary>
    /// Needs a player for whom a new level is waiting at the start, as its popup is awaited first.
    /// It stops when the rewards are shown and leaves the page of the victory open.
    /// </summary>
    private static void WinFromHome(ConnectedGame game)
    {
        Follow(game, static () => IsAt(UIViewName.LevelUpPopUp));
        Follow(game, static () => IsAt(UIViewName.HomePage));
        // Taps while the overlay blocks the screen wouldn't reach the buttons.
        game.Until(static () => !OverlayScreen.Instance.IsBlockingActive);
        foreach (var button in (string[])["_nextBattle", "_btnFight"])
        {
            game.Advance(1.5);
            game.Tap(button);
        }
        Follow(game, static () => WinPage.Instance is { AreRewardsShown: true });
    }

    /// <summary>
    /// Has the one parameter that Return expects of its callback, so it can be handed over by name,
    /// for a single fight.
    /// </summary>
    private static void Half(Server.Players.PlayerRecord record) => Half(record, 1);

    /// <summary>
    /// The number of fights becomes the progress of the task: 1 after the first battle, 2 for the
    /// player who starts at level 2. The Dog must belong to him before he is placed beside the
    /// Onagar.
    /// </summary>
    private static void Half(Server.Players.PlayerRecord record, int fights)
    {
        record.Characters.AddCharacter("Dog", userInteracted: true);
        record.Profile.SetCharacters("Campaign1", [new() { SlotId = 1, CharacterId = "Dog" }, new() { SlotId = 2, CharacterId = "Onagar" }]);
        record.Profile.DailyTasks = [new() { TaskType = DailyTaskType.PlayCampaign1, Progress = fights }];
    }
}
