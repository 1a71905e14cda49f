using Cowbell.Game.App;
using Cowbell.Game.Pages.Arena;
using Cowbell.Game.Pages.Team;

namespace Cowbell.Journeys.Tests;

/// <summary>By the player's taps into the arena and its battles.</summary>
internal static class ArenaRoad
{
    public static bool IsResultShown => NavigationController.Instance.CurrentView is ArenaFinishPage { IsFullyVisible: true };

    /// <summary>Through the menu, which chooses his teams, to the first opponent.</summary>
    /// <param name="boost">How much stronger his animals are, in percent: also for the server, which sees the same battle.</param>
    public static string Begin(ConnectedGame game, ServerPurse purse, int boost)
    {
        game.Ask(() => purse.ChangeRecord(record =>
        {
            foreach (var friend in BlitzRoad.Friends) record.Characters.AddCharacter(friend, userInteracted: true);
            foreach (var animal in record.Characters.Characters!) animal.Boost = new() { Health = boost, Damage = boost };
            return true;
        }));
        BlitzRoad.Befriend(game, purse);
        Assert.True(game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.ArenaHomePage)));
        game.Until(() => game.Seen("_go")?.Get<Button>()?.Usable == true);
        game.Advance(0.5);
        game.Tap("_go");
        Challenge(game);
        game.Tap("_btnFight");
        return "";
    }

    /// <summary>Takes down the first poster; the team stands ready then, and sees whom it will meet.</summary>
    public static void Challenge(ConnectedGame game)
    {
        game.Until(() => game.Seen("_battle") is not null);
        game.Advance(0.8);
        game.Tap("_battle");
        game.Until(static () => NavigationController.Instance.CurrentView is SelectTeamPage { IsReady: true, IsFullyVisible: true, FightButton.Usable: true });
        Assert.Equal(5, game.Ask(static () => SelectTeamPage.Instance!.Object.All<ArenaFace>(inactiveToo: false).Count()));
    }
}
