/*
 * Plays one long visit to the profile pages against a real server in a temporary folder. Guests
 * sign in first to fill the ranking, and the player's purse is written straight into the server's
 * database. From there the test acts mostly by taps and checks what the game shows: a frame is
 * bought and worn, then come the leaderboard, a neighbour's page and the way back. The steps build
 * on one another, so Until holds the test back until the state for the next one is reached.
 */
using Cowbell.Game.App;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Profile;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Server;
using Cowbell.Workshop.Trials;

namespace Cowbell.Journeys.Tests;

/// <summary>The player's own page and the rankings behind it, by hand and with a real server.</summary>
public sealed class ProfileTests : IDisposable
{
    /// <summary>
    /// With the player himself they make up the full ranking: 120 + 60 + 1 = 181 rows.
    /// </summary>
    private const int Neighbours = 120, OfTheComputer = 60;

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-profile-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>He buys a frame and wears it; then he looks where he stands, visits a neighbour, and comes back to the same row.</summary>
    [Fact]
    public async Task A_player_shows_himself_and_looks_at_the_others()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(Shows<Game.Pages.Home.HomePage>);
        var (id, port) = (game.Ask(() => GameServerManager.Instance.User!.UserId), game.Server!.Process!.Port);
        // A guest is disposed right after signing in; the row count further down relies on his
        // staying in the ranking.
        await Task.WhenAll(Enumerable.Range(0, Neighbours).Select(async _ =>
        {
            using var neighbour = new Guest(port, ServerFolder.ReadKey(ConnectedGame.ServerOf(_folder.FullName)));
            await neighbour.SignIn();
        }));
        // This goes past the game into the server's file, so the game learns of the 100 only
        // through the sync that follows.
        new ServerPurse(_folder.FullName, id).Write(new Dictionary<string, long> { [BankItemId.PowerCore] = 100 });
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects([.. Account.Instance.Records])).IsSuccessful);

        Go<ProfilePage>("_btnEdit");
        game.Tap("_copyId");
        Assert.Equal(game.Ask(() => GameServerManager.Instance.User!.Username), game.Stage.Clipboard.Text);

        Go<ProfileCosmeticsPopUp>("_cosmetics");
        game.Tap("frames-tab");
        game.Tap(game.Ask(() => NavigationController.Instance.CurrentView!.Object.All<ProfileCosmeticItem>().Single(static item => item.Id == "rope_frame").Object.ScreenPlace));
        // He looks at a face that isn't his as well. The frame is put on all the same.
        game.Ask(() => { NavigationController.Instance.CurrentView!.Object.All<ProfileCosmeticItem>().Single(static item => item.Id == "Fox").Choose(); return true; });
        game.Tap("_buy");
        game.Until(() => game.Seen("Buttons.1") is not null);
        game.Advance(0.5);
        game.Tap("Buttons.1");
        game.Until(() => game.Seen("_save") is not null);
        Go<ProfilePage>("_save");
        // The purse went from 100 to 0, and the frame is worn although Fox was chosen after it.
        Assert.Equal(("rope_frame", 0), game.Ask(() => (Game.Economy.ProfileController.Instance.Self!.Avatar!.FrameId, (int)UserWallet.Instance[BankItemId.PowerCore])));

        Go<ProfileLeaderboardPage>("_leaderboard");
        game.Until(() => List.Count == 100);
        game.Tap("_around");
        game.Until(() => Rows.Any(row => IsOwn(row) && Math.Abs(row.Object.ScreenPlace.Y - List.Object.ScreenPlace.Y) < List.Size.Y / 2));
        // The same button leads back to the top when the own row is already in view, and the list
        // is at its first 100 rows again.
        game.Tap("_around");
        game.Until(() => List.Count == 100 && List.Position == 0);
        // Going to the end is what brings the other 81 rows: 100 become 181.
        game.Ask(() => List.Position = List.Longest);
        game.Until(() => List.Count == Neighbours + OfTheComputer + 1);

        // The position is kept before leaving, to be compared after the way back. The row must not
        // be his own, because the page it opens is expected to lack the cosmetics button.
        var (place, row) = game.Ask(() => (List.Position, Rows.First(static row => !IsOwn(row)).Object.ScreenPlace));
        game.Tap(row);
        game.Until(Shows<ProfilePage>);
        game.Until(() => game.Seen("_identity") is not null);
        Assert.Null(game.Seen("_cosmetics"));
        game.Press(Key.Escape);
        game.Until(Shows<ProfileLeaderboardPage>);
        Assert.Equal((place, Neighbours + OfTheComputer + 1), game.Ask(() => (List.Position, List.Count)));

        void Go<T>(string button) where T : UIView
        {
            game.Advance(0.5);
            game.Tap(button);
            game.Until(Shows<T>);
        }

        static bool Shows<T>() where T : UIView => NavigationController.Instance.CurrentView is T { IsFullyVisible: true };
    }

    /// <summary>
    /// The own row is known by the name it shows, so no neighbour may show the same one.
    /// </summary>
    private static bool IsOwn(LeaderboardItem row) => row.Object.Find("_name")!.Get<Label>()!.Text == GameServerManager.Instance.GetDisplayName();

    private static IEnumerable<LeaderboardItem> Rows => List.Object.All<LeaderboardItem>(inactiveToo: false);

    private static ScrollList List => NavigationController.Instance.CurrentView!.Object.Below<ScrollList>()!;
}
