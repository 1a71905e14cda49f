/*
 * Follows the daily task of putting gear on somebody to the page where its button leads. The test
 * sets up the player's record on the server through ServerPurse and takes the same walk twice with
 * Go, first without a piece and then with one. In between the game must sync its records, because
 * the purse writes past it.
 */
using Cowbell.Game.App;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Journeys.Tests;

/// <summary>From a task of the day to where it is done, with a real server.</summary>
public sealed class ErrandTests : IDisposable
{
    private const string Piece = "bell-1_Gear";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-errands-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>Among his animals nobody found anything to put on them.</summary>
    [Fact]
    public void Who_shall_dress_somebody_is_led_to_a_piece_and_with_one_to_his_animals()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        var purse = new ServerPurse(_folder.FullName, game.Ask(static () => GameServerManager.Instance.User!.UserId));
        game.Ask(() => purse.ChangeRecord(static record =>
        {
            record.MissionPhase = 2;
            return true;
        }));
        Assert.Equal(UIViewName.ShortcutPage, Go());
        purse.Write(new Dictionary<string, long> { [Piece] = 1 });
        Assert.True(game.Play(static () => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
        Assert.Equal(UIViewName.CharactersPage, Go());

        // Starts from the task page anew on each call, so the second walk doesn't depend on where
        // the first one ended, and returns the name of the view it reached.
        int Go()
        {
            Assert.True(game.Play(static () =>
            {
                NavigationController.Instance.StartingViewName = UIViewName.DailyTaskPage;
                return NavigationController.Instance.NavigateToStart();
            }));
            game.Until(static () => DailyTaskPage.Instance is { IsReady: true });
            game.Advance(1);
            // First throws if the day's list has no task for putting on gear, so the record must
            // be prepared before.
            game.Tap(game.Ask(static () => DailyTaskPage.Instance!.Object.All<DailyTaskItem>().First(static slip => slip.Task.Type == DailyTaskType.EquipGear).SelectButton.Object.ScreenPlace));
            game.Advance(0.5);
            game.Tap("_btnGo");
            game.Advance(2);
            return game.Ask(static () => NavigationController.Instance.CurrentViewName);
        }
    }
}
