/*
 * Plays one player through a bulk opening of orbs and reads the server's own purse to see what was
 * taken. The test fills the purse, lets the game read it, opens the orb chamber and then calls
 * Choose twice. The first choice is cancelled and must cost nothing; the second runs to its end
 * and must be paid. The waits for fully visible pages hold the taps in this order.
 */
using Cowbell.Game.App;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Services.Orbs;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Journeys.Tests;

/// <summary>Many orbs at once, by hand and with a real server.</summary>
public sealed class OrbTests : IDisposable
{
    private const string Fragment = "OrbFragment-bell";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-orbs-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He chooses all that he can, changes his mind in the last second, and then opens them after all.</summary>
    [Fact]
    public void Many_are_chosen_cancelled_and_opened()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        var purse = new ServerPurse(_folder.FullName, game.Ask(() => GameServerManager.Instance.User!.UserId));
        purse.Write(new Dictionary<string, long> { [Fragment] = 287, [BankItemId.XP] = 6000 });
        // The purse was written without the game's knowledge, so the game has to read its records
        // again before it can offer the 287 fragments.
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);
        using (game.Stage.Enter()) NavigationController.Instance.StartingViewName = UIViewName.CharactersPage;
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToStart()));
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.OrbChamberPage, "orb-bell")));

        Choose();
        game.Tap("_btnCancel");
        game.Until(() => IsOpen<OrbChamberPage>());
        Assert.Equal(287, purse.Read()[Fragment]);

        Choose();
        game.Until(() => IsOpen<OrbRewardPopUp>());
        // An orb costs 5 fragments here: 57 orbs take 285 of the 287, and the 2 that are left
        // can't buy another.
        Assert.Equal((2, 57), (purse.Read()[Fragment], game.Ask(() => OrbController.Instance.PendingResult!.Count)));
        game.Tap("_btnClose");
        game.Until(() => IsOpen<OrbChamberPage>() && OrbController.Instance is { PendingResult: null, IsBusy: false });
        // This refresh must not bring back the result that closing the popup has just put away.
        Assert.True(game.Play(() => OrbController.Instance.RefreshAsync()));
        Assert.Null(game.Ask(() => OrbController.Instance.PendingResult));

        void Choose()
        {
            game.Until(() => IsOpen<OrbChamberPage>() && !OrbController.Instance.IsBusy);
            game.Advance(0.5);
            game.Tap("_btnBulk");
            game.Until(() => IsOpen<OrbCountPopUp>());
            for (var step = 0; step < 5; step++) game.Tap("_btnNext");
            game.Tap("_btnConfirm");
            game.Until(() => IsOpen<OrbOpeningPopUp>());
        }

        static bool IsOpen<T>() where T : UIView => NavigationController.Instance.CurrentView is T { IsFullyVisible: true };
    }
}
