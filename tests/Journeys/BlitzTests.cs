/*
 * Takes a player through two won battles of a tournament to the prize of its first milestone, and
 * checks that the coins arrive both in the server's record and in the game's wallet. BlitzRoad
 * opens the server and leads into the battles, Win plays each one to its end, and ServerPurse
 * reads and changes the player's record beside the game. Between the battles the team must be
 * exchanged, as the first five are resting.
 */
using Cowbell.Game.App;
using Cowbell.Game.App.Hud;
using Cowbell.Game.BattleView;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Blitz;
using Cowbell.Game.Services;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;

namespace Cowbell.Journeys.Tests;

/// <summary>A tournament as a player goes through it, on a real server.</summary>
public sealed class BlitzTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-blitz-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>From the list through two battles with two teams to the prize of the first milestone.</summary>
    [Fact]
    public async Task Two_victories_reach_a_milestone_that_is_claimed_once()
    {
        // The test runs this server itself and hands its port to the game. Declared first, it is
        // disposed last, after the game that plays on it.
        await using var server = await BlitzRoad.OpenServer(_folder.FullName);
        using var game = new ConnectedGame(_folder.FullName, server.Port);
        game.Start();
        game.Until(static () => NavigationController.Instance.CurrentView is { ViewName: UIViewName.HomePage, IsFullyVisible: true });
        // Only possible after the home page has appeared, since the user's id is known only once
        // he has signed in.
        var purse = new ServerPurse(_folder.FullName, game.Ask(static () => GameServerManager.Instance.User!.UserId));

        // Opponents are weakened by 99 percent, so that automatic play can be expected to win.
        BlitzRoad.Begin(game, purse, opponentsBoost: -99);
        Win(game);
        // They rest now, and nobody can pay for another battle with them: the other five take their seats.
        game.Until(() => !BlitzRoad.CanAttack(game));
        game.Advance(1);
        game.Tap("_btnChangeTeam");
        game.Until(static () => BlitzSelectTeamPage.Instance is { IsReady: true, IsFullyVisible: true });
        // The seats are copied into a list first, because each round's taps change the page that
        // is being searched.
        foreach (var seat in game.Ask(static () => BlitzSelectTeamPage.Instance!.Object.All<BlitzCharacterSlotItem>().ToList()))
        {
            game.Tap(seat.Object.ScreenPlace);
            game.Advance(0.2);
            // Takes the first visible animal without a cooldown; one that has just fought has an
            // end time other than 0 and is passed over.
            game.Tap(game.Ask(static () => BlitzSelectTeamPage.Instance!.Object.All<BlitzCharacterItem>().First(static tile => tile is { Object.Active: true, Usage.CooldownEndTime: 0 }).Object.ScreenPlace));
            game.Advance(0.2);
        }
        // Nobody loses his choice by a look for more fireworks.
        game.Tap(game.Ask(static () => HudController.Instance.Object.All<BankItemHud>().First(static hud => hud is { Object.Active: true, LeadsToShop: true }).Object.ScreenPlace));
        game.Until(static () => NavigationController.Instance.CurrentView is { ViewName: UIViewName.ShortcutPage, IsFullyVisible: true });
        game.Press(Key.Escape);
        // The page must be ready again with its choice intact, for the fight button is tapped
        // without choosing anew.
        game.Until(static () => BlitzSelectTeamPage.Instance is { IsReady: true, IsFullyVisible: true });
        game.Tap("_btnFight");
        game.Until(() => BlitzRoad.CanAttack(game));
        BlitzRoad.Attack(game, purse, opponentsBoost: -99);
        Win(game);

        game.Until(static () => BlitzRewardController.Instance.GetClaimableCount() == 1);
        // Read after both victories and before the claim, so coins from the battles are already in
        // it and only the milestone's are added. Paying twice or not at all would miss the sum.
        var coins = purse.Read()[BankItemId.Coin] + game.Ask(static () => BlitzDefinition.Instance.Events[0]!.Milestones![0]!.Rewards!.First(static prize => prize!.Id == BankItemId.Coin)!.Value);
        game.Tap("_btnRewards");
        game.Until(() => game.Seen("_claimButton")?.Get<Button>()?.Usable == true);
        game.Advance(0.5);
        game.Tap("_claimButton");
        // Waits until nothing is left to claim before comparing; the server's record and the
        // game's wallet must then agree on the same sum.
        game.Until(static () => BlitzRewardController.Instance.GetClaimableCount() == 0);
        Assert.Equal(coins, purse.Read()[BankItemId.Coin]);
        Assert.Equal(coins, game.Ask(static () => UserWallet.Instance[BankItemId.Coin]));
    }

    private static void Win(ConnectedGame game)
    {
        // Automatic play is switched on only when the battle is ready and at rest.
        game.Until(static () => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        game.Ask(static () => { GameplayView.Instance.SetAutoPlay(true); return true; });
        game.Until(static () => BlitzRoad.IsResultShown);
        // The wait before accepts any result page; this demands the exact type of the won one, so
        // a defeat fails here and not at a later step.
        Assert.IsType<BlitzWinPage>(game.Ask(static () => NavigationController.Instance.CurrentView));
        game.Tap("_btnNext");
        game.Until(static () => NavigationController.Instance.CurrentView is BlitzBattlePage { IsFullyVisible: true });
        game.Advance(0.5);
    }
}
