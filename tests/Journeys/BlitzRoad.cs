using Cowbell.Game.App;
using Cowbell.Game.Data;
using Cowbell.Game.Pages.Blitz;
using Cowbell.Rules.Content;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Server;
using Cowbell.Tests;

namespace Cowbell.Journeys.Tests;

/// <summary>By the player's taps into a tournament and its battles.</summary>
internal static class BlitzRoad
{
    public static readonly string[] Friends = ["Dog", "Onagar", "Goat", "Fox", "Sheep", "Cow", "Monkey", "Pig", "WildGoat", "Ibis"];

    /// <summary>A server on which a tournament runs, whatever the hour is here.</summary>
    public static async Task<GameServer> OpenServer(string folder)
    {
        var clock = new MovableClock();
        clock.GoToSunday();
        return await GameServer.Start(ConnectedGame.ServerOf(folder), 0, clock, Task.Run(static () => GameContent.Open(ContentFolder.Written)), new ServerOptions(Flushes: false));
    }

    public static bool IsResultShown => NavigationController.Instance.CurrentView is BlitzResultPage { IsFullyVisible: true, LeaveButton.Usable: true };

    public static bool CanAttack(ConnectedGame game) => FindAttack(game)?.Get<Button>()?.Usable == true;

    private static void TapAttack(ConnectedGame game) => game.Tap(FindAttack(game)!.ScreenPlace);

    private static SceneObject? FindAttack(ConnectedGame game) => game.Seen("_btnAttack") ?? game.Seen("_btnFightWithCost");

    /// <summary>From wherever he is into his first battle.</summary>
    /// <param name="opponentsBoost">In percent. They are the server's own, so that it sees the same battle.</param>
    /// <returns>The tournament's name.</returns>
    public static string Begin(ConnectedGame game, ServerPurse purse, int opponentsBoost)
    {
        Befriend(game, purse);
        Open(game);
        game.Until(static () => NavigationController.Instance.CurrentView is BlitzSelectTeamPage { IsReady: true, IsFullyVisible: true });
        game.Tap("_btnFight");
        game.Until(() => CanAttack(game));
        return Attack(game, purse, opponentsBoost);
    }

    /// <summary>Gives him ten animals, and the game what the server has.</summary>
    public static void Befriend(ConnectedGame game, ServerPurse purse)
    {
        game.Ask(() => purse.ChangeRecord(static record =>
        {
            foreach (var friend in Friends) record.Characters.AddCharacter(friend, userInteracted: true);
            // No kind word for a first defeat.
            record.Profile.SetViewedTutorial(TutorialType.FirstBattleLossDialog);
            return true;
        }));
        purse.Write(new Dictionary<string, long> { [BankItemId.XP] = 20_000, [BankItemId.ViewedProfileLevel] = 99, [BankItemId.Level] = 9 });
        Assert.True(game.Play(static () => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
    }

    /// <summary>Through the list of the tournaments to the first one.</summary>
    public static void Open(ConnectedGame game)
    {
        Assert.True(game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.BlitzHomePage)));
        game.Until(() => game.Seen("_btnPlay") is not null);
        game.Advance(0.5);
        game.Tap("_btnPlay");
    }

    /// <summary>Weakens or strengthens those who wait in the lobby, and attacks the second.</summary>
    public static string Attack(ConnectedGame game, ServerPurse purse, int opponentsBoost)
    {
        var tournament = game.Ask(() => purse.ChangeRecord(record =>
        {
            foreach (var animal in record.Blitz.Offer!.Opponents.SelectMany(static opponent => opponent.Characters!)) animal.Boost = new() { Health = opponentsBoost, Damage = opponentsBoost };
            return record.Blitz.Tournament!;
        }));
        // He looks in again.
        game.Press(Key.Escape);
        game.Until(() => game.Seen("_btnPlay") is not null);
        game.Advance(0.5);
        game.Tap("_btnPlay");
        game.Until(() => CanAttack(game));
        game.Advance(0.5);
        game.Tap("_btnNewOpponent");
        TapAttack(game);
        return tournament;
    }
}
