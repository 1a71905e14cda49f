/*
 * Takes a learning player through the fights after his first ones and proves that the lessons on
 * gear, the daily prize and the achievements can be finished, in one run or over many restarts.
 * Return sets up the account in a temporary folder, Fight taps the way into a battle against
 * weakened enemies, and Follow carries on until a condition holds. Order matters: each fight leads
 * to the lesson checked after it. The folder is what outlives a closed game, so a restart opens
 * the same account again.
 */
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>Between the third and the fifth fight the village shows what it has for a player who wins.</summary>
public sealed class VillageLessonTests : IDisposable
{
    /// <summary>
    /// Fight passes over a name that is not on screen at its turn, so this list serves from more
    /// than one starting page. The doubled _btnFight is tapped again only if a button of that name
    /// is there after the first tap.
    /// </summary>
    private static readonly string[] _wayToFight = ["_btnHome", "CampaignDoor", "_btnStart", "_btnFight", "_btnFight"];

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-village-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>Once in one go, where the server first says no to each claim, and once he closes the game at each of these moments.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void He_wears_his_first_gear_is_called_home_and_takes_his_first_honour(bool leaves)
    {
        // No using here: Stop puts a new game into this variable, which C# forbids for a using
        // variable, and the finally block closes whichever game came last.
        var game = Return(_folder.FullName, 2, [4, 5], [], static player =>
        {
            player.MissionPhase = 2;
            player.Profile.DailyTasks = [new() { TaskType = DailyTaskType.PlayOrAutoWinCampaign1, Progress = 2 }];
            foreach (var friend in (string[])["Dog", "Goat"]) player.Characters.AddCharacter(friend, userInteracted: true);
            player.Profile.SetCharacters("Campaign1", [.. player.Characters.Characters!.Select(static (friend, seat) => new CharacterPointerId { SlotId = seat + 1, CharacterId = friend.Id })]);
        });
        // Each pass wraps the connection in place at that moment. Only the run in one go is given
        // this, since Stop opens new games without wrapping theirs.
        if (!leaves)
            game.Ask(static () =>
            {
                foreach (var call in (string[])[RemoteCalls.EquipGearItem.Name, RemoteCalls.ClaimDailyTaskPrize.Name, RemoteCalls.ClaimAchievement.Name])
                    GameContext.Instance.Put<IConnection>(new Refusing(IConnection.Instance, call, times: 1));
                return true;
            });
        try
        {
            Fight(game);
            Stop(static () => WinPage.Instance is { AreRewardsShown: true });
            Stop(static () => IsAt(UIViewName.CharactersPage));
            Stop(static () => IsAt(UIViewName.CraftPage));
            Stop(static () => UserCharacterCollection.Instance.GetUserCharacterData("Onagar") is { CurrentGears.Count: 1 });
            Stop(static () => UserProfile.Instance.IsTutorialViewed(6));
            Assert.Equal(0, game.Ask(static () => UserWallet.Instance["bell-1_Gear"]));

            Fight(game);
            Follow(game, static () => WinPage.Instance is { AreRewardsShown: true });
            game.Tap("_btnNext");
            game.Until(static () => IsAt(UIViewName.EggChestPopUp));
            game.Until(() => game.Seen("_btnSkip") is not null);
            game.Tap("_btnSkip");
            Stop(static () => IsAt(UIViewName.DailyTaskPage));
            // Read after Stop, which may have changed the game, and before the prize of lesson 8,
            // so that the rise below comes from there.
            var level = game.Ask(LevelUpController.GetProfileLevel);
            Follow(game, static () => UserProfile.Instance.IsTutorialViewed(8));
            Assert.True(game.Ask(LevelUpController.GetProfileLevel) > level);

            Fight(game);
            Stop(static () => WinPage.Instance is { AreRewardsShown: true });
            Stop(static () => IsAt(UIViewName.AchievementPage));
            // Without a claimable honour the sum below would hold with nothing paid, so one must
            // be there before the counts are taken. Each is worth 10: two of them must add 20.
            game.Until(static () => AchievementController.Instance.ClaimableCount > 0);
            var (gems, honours) = game.Ask(static () => (UserWallet.Instance[BankItemId.PowerCore], AchievementController.Instance.ClaimableCount));
            // One tap takes them all.
            Follow(game, static () => UserProfile.Instance.IsTutorialViewed(9) && AchievementController.Instance.ClaimableCount == 0);
            Assert.Equal(gems + 10 * honours, game.Ask(static () => UserWallet.Instance[BankItemId.PowerCore]));
        }
        finally { game.Dispose(); }

        void Stop(Func<bool> moment)
        {
            Follow(game, moment);
            if (!leaves) return;
            // Closed before the next game opens the same folder.
            game.Dispose();
            game = new ConnectedGame(_folder.FullName, learns: true);
            game.Start();
            // Home may lie beneath another view by now, so the whole stack is searched.
            game.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null);
        }
    }

    /// <summary>A prize waits on the board, and he fights first. His victory has a lesson of its own; at home he is called again, and then it is paid.</summary>
    [Fact]
    public void Whoever_is_called_to_his_prize_may_fight_once_more()
    {
        using var game = Return(_folder.FullName, 4, [], [], static player =>
        {
            player.MissionPhase = 2;
            player.Profile.DailyTasks = [new() { TaskType = DailyTaskType.EquipGear, Progress = 6 }];
        });
        Follow(game, static () => IsAt(UIViewName.HomePage) && FindPointer() is not null);
        Fight(game, "_nextBattle", "_btnFight");
        Follow(game, static () => WinPage.Instance is { AreRewardsShown: true } && FindPointer() is not null);
        Assert.False(game.Ask(static () => UserProfile.Instance.IsTutorialViewed(8)));
        // Lesson 9 is done first, from the victory; only after he taps home does lesson 8 follow.
        Follow(game, static () => UserProfile.Instance.IsTutorialViewed(9));
        game.Advance(1);
        game.Tap("_btnHome");
        Follow(game, static () => UserProfile.Instance.IsTutorialViewed(8));
    }

    // Nobody leads him there any more. The wolves have caught a cold.
    private static void Fight(ConnectedGame game, params string[] way)
    {
        game.Advance(1);
        // The street may still be on its way to the gate.
        game.Until(static () => !OverlayScreen.Instance.IsBlockingActive);
        game.Ask(static () =>
        {
            foreach (var level in LevelCollection.Instance.GetCampaign(0)!.Levels!.Take(5))
                foreach (var wolf in level.GetAllEnemies()) wolf!.Boost = new() { Health = -90, Damage = -90 };
            return true;
        });
        foreach (var button in way.Length > 0 ? way : _wayToFight)
        {
            // Nothing fails here when a button is missing; the caller's next wait has to notice
            // that no battle began.
            if (game.Seen(button) is null) continue;
            game.Tap(button);
            game.Advance(1.5);
        }
    }
}
