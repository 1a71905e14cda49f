/*
 * Checks how the game starts and what it keeps, in three tests that share only the small helpers
 * at the end. One changes the team, closes the game and opens it again on the same folder, so
 * whatever is found then has outlived the restart. One steps through the opening picture by hand
 * and notes which views are current behind it. One puts a Refusing connection before the real one
 * and looks at which calls a retry repeats. GoHome has to come before GoToTeam, whose first button
 * is on the home page.
 */
using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Entry;
using Cowbell.Rules.Content;
using Cowbell.Rules.Player;

namespace Cowbell.Journeys.Tests;

/// <summary>The player's road from the first start on, by what he taps and sees.</summary>
public sealed class RoadTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test, so none finds the server data of another.
    /// </summary>
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-road-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_new_player_comes_home_and_changes_his_team_which_is_there_after_a_restart()
    {
        string player;
        using (var game = new ConnectedGame(_folder.FullName))
        {
            GoHome(game);
            player = game.Ask(() => GameServerManager.Instance.User!.UserId);
            GoToTeam(game);
            Assert.Equal(["Dog", "Onagar"], TeamOf(game));

            // Who stands on the first place goes back to the others, and comes to the last one.
            game.Tap("_characterSlots.0");
            // Slots are named from 0 while SlotId counts from 1, so this is the slot with SlotId
            // 5, where Dog is expected below.
            game.Tap("_characterSlots.4");
            game.Tap("Team.CharacterItem");
            game.Tap("_btnHome");
            game.Until(() => At(UIViewName.HomePage));
            Assert.Equal([("Onagar", 2), ("Dog", 5)], Kept(game));
        }

        using var again = new ConnectedGame(_folder.FullName);
        GoHome(again);
        Assert.Equal(player, again.Ask(() => GameServerManager.Instance.User!.UserId));
        Assert.Equal([("Onagar", 2), ("Dog", 5)], Kept(again));
        GoToTeam(again);
        again.Tap("_btnFight");
        // The first battle begins with a story.
        again.Until(() => At(UIViewName.ComicPage) && !OverlayScreen.Instance.IsLoadingActive());
        // The battle screen is already on the stack, with the comic in front of it.
        Assert.NotNull(again.Ask(() => NavigationController.Instance.FindViewInStack(UIViewName.GameplayScreen)));
    }

    [Fact]
    public void Behind_the_first_picture_a_quick_start_shows_home_and_no_other_page()
    {
        using var host = new Headless();
        // The stage stays entered until the method ends, and is left before the host is disposed,
        // as using variables go in reverse order.
        using var _ = host.Stage.Enter();
        LocalServer.Start(ConnectedGame.ServerOf(_folder.FullName));
        var start = new SceneObject("start", host.Stage.Root);
        start.Add(new MainSceneManager(_folder.FullName, static () => Task.FromResult(GameContent.Open(ContentFolder.Written))));

        // Steps of 0.02 catch views that are current only briefly. A view counts as soon as the
        // picture is less than opaque, and the loop gives up at time 120 if the picture stays. As
        // a set, it holds home once however many steps saw it, and any other view makes the
        // comparison fail.
        var seen = new HashSet<int>();
        for (var picture = start.Find("splash")!; picture.Shown && host.Stage.FrameTime.Time < 120; host.Stage.Advance(0.02))
            if (picture.Opacity < 1) seen.Add(NavigationController.Instance.CurrentViewName);
        Assert.Equal([UIViewName.HomePage], seen);
    }

    [Fact]
    public void What_the_server_refuses_is_fetched_again_and_nothing_else()
    {
        using var game = new ConnectedGame(_folder.FullName);
        // The wrapper takes hold of the present connection before it is put in its place, and this
        // happens before Start, so that the loading already goes through it.
        var server = game.Ask(() => new Refusing(IConnection.Instance, "get_mission_collection", times: 4));
        game.Ask(() => { GameContext.Instance.Put<IConnection>(server); return true; });
        game.Start();
        game.Until(() => game.Seen("_loadingFailedPanel") is not null);
        // ToArray runs inside Ask, so the game's own records are not enumerated outside it.
        var missing = game.Ask(() => ((LoadingPage)NavigationController.Instance.CurrentView!).Missing!.Select(record => record.ObjectName).ToArray());
        Assert.Equal(["mission_collection"], missing);

        // Forgets the calls of the first loading, so that only those made from the retry on are
        // compared.
        server.Asked.Clear();
        game.Tap("_btnRetry");
        game.Until(() => At(UIViewName.HomePage));
        // Only fetching calls are compared; other calls may be made on the way home. The list must
        // hold the missing one exactly once, so a second attempt would fail the test too.
        Assert.Equal(["get_mission_collection"], server.Asked.Where(call => call.StartsWith("get_", StringComparison.Ordinal) || call == "wallet_get"));
    }

    /// <summary>
    /// A view that is still coming in doesn't count, so a tap after this wait meets a page that is
    /// fully there.
    /// </summary>
    private static bool At(int view) => NavigationController.Instance.CurrentView is { IsFullyVisible: true } current && current.ViewName == view;

    private static void GoHome(ConnectedGame game)
    {
        game.Start();
        game.Until(() => At(UIViewName.HomePage));
    }

    private static void GoToTeam(ConnectedGame game)
    {
        // Each button is on the page that the one before it opens, so the order can't be changed.
        foreach (var (button, leadsTo) in new[] { ("CampaignDoor", UIViewName.CampaignPage), ("_btnStart", UIViewName.ChapterPage), ("_btnFight", UIViewName.SelectTeamPage) })
        {
            game.Tap(button);
            game.Until(() => At(leadsTo));
        }
    }

    private static IEnumerable<string?> TeamOf(ConnectedGame game) => game.Ask(() => Team().Select(pointer => pointer.CharacterId).ToArray());

    private static IEnumerable<(string, int)> Kept(ConnectedGame game) => game.Ask(() => Team().Select(pointer => (pointer.CharacterId!, pointer.SlotId)).ToArray());

    /// <summary>
    /// Reads the live profile, so callers run it inside Ask and copy what they need before they
    /// leave.
    /// </summary>
    private static List<CharacterPointerId> Team() => UserProfile.Instance.GetGroupCharacters("Campaign1")!;
}
