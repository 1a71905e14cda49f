/*
 * Starts the game through MainSceneManager on a stage without a window and checks what comes of a
 * failed, interrupted or repeated start. Each test adds the manager to a scene object while the
 * stage is entered, then lets time pass with Advance, for the start goes on only in steps of that
 * time. The delegate handed to the manager supplies the content, and a counter in it decides which
 * try fails. Results are read from Trouble, IsReady and the NavigationController, or from what is
 * seen on the stage.
 */
using Cowbell.Game.App;
using Cowbell.Game.App.Hud;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Core.Battles;
using Cowbell.Game.Pages.Results;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Texts;
using Cowbell.Workshop.Battles;
using Cowbell.Workshop.Simulation;

namespace Cowbell.Game.Tests.App;

public sealed class StartTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test, so no two tests share this folder. Two starts
    /// within one test do, and the replay test depends on that.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("cowbell").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_start_that_fails_says_so_and_can_be_tried_again()
    {
        using var host = new Headless();
        host.Stage.Log = static _ => { };
        var tries = 0;
        // The counter rises with each call, so the first start and the first retry fail and the
        // second retry gets the content. The second failure carries a cancellation: a start that
        // took every cancellation for the closing of the game would show no trouble here.
        var start = new MainSceneManager(_folder, () => ++tries switch
        {
            1 => Task.FromException<GameContent>(new FileNotFoundException("Expected the texts, found no such file.")),
            2 => Task.FromException<GameContent>(new TaskCanceledException("The disk didn't answer.")),
            _ => Task.FromResult(Shell.Content),
        });
        using (host.Stage.Enter()) new SceneObject("start", host.Stage.Root).Add(start);
        host.Advance(0.5);
        Assert.NotNull(start.Trouble);
        Assert.NotNull(host.Seen("StartTrouble"));

        host.Tap("_btnRetry");
        host.Advance(0.5);
        Assert.NotNull(start.Trouble);
        host.Tap("_btnRetry");
        host.Advance(1);
        Assert.True(start.IsReady);
        Assert.Null(start.Trouble);
        Assert.Null(host.Seen("splash"));
        using var _ = host.Stage.Enter();
        Assert.Equal(UIViewName.LoginPage, NavigationController.Instance.CurrentViewName);
    }

    [Fact]
    public void Whoever_closes_the_game_while_it_starts_hears_of_no_error()
    {
        var errors = new List<Exception>();
        using (var host = new Headless())
        {
            // Subscribed before the start is added, and the list lives outside the block, so that
            // errors raised while the host is being disposed are caught too.
            host.Stage.Failed += errors.Add;
            using var _ = host.Stage.Enter();
            using var read = new ManualResetEventSlim();
            new SceneObject("start", host.Stage.Root).Add(new MainSceneManager(_folder, () =>
            {
                read.Set();
                return Task.FromResult(Shell.Content);
            }));
            // The content is there, and nobody has looked at it yet.
            read.Wait();
            // The delegate sets its signal before it returns, so this short sleep lets its task
            // finish. Nothing advances the host afterwards: the block ends and disposes it with
            // the content still waiting.
            Thread.Sleep(50);
        }
        Assert.Empty(errors);
    }

    [Fact]
    public void A_service_that_fails_leaves_nothing_behind_for_the_next_try()
    {
        var broken = Path.Combine(_folder, "content");
        var views = Directory.CreateDirectory(Path.Combine(broken, "views")).FullName;
        // Everything except the views is linked to the real content. The views are copied, because
        // one of them gets overwritten and a link would carry that into the content the other
        // tests use.
        foreach (var entry in new DirectoryInfo(ContentFolder.Written).EnumerateFileSystemInfos().Where(entry => entry.Name != "views"))
            Directory.CreateSymbolicLink(Path.Combine(broken, entry.Name), entry.FullName);
        // Views from subfolders all land in one folder, by file name alone. Two of the same name
        // would make the copy throw.
        foreach (var file in Directory.EnumerateFiles(Path.Combine(ContentFolder.Written, "views"), "*.xml", SearchOption.AllDirectories))
            File.Copy(file, Path.Combine(views, Path.GetFileName(file)));
        // An empty root element can be read, but the view lacks what its class needs, so the first
        // try fails with a ViewException while the services are being set up, not while content is
        // loaded.
        File.WriteAllText(Path.Combine(views, nameof(HudController) + ".xml"), "<HudController/>");

        using var host = new Headless();
        host.Stage.Log = static _ => { };
        var tries = 0;
        var start = new MainSceneManager(_folder, () => Task.FromResult(++tries == 1 ? GameContent.Open(broken) : Shell.Content));
        using (host.Stage.Enter()) new SceneObject("start", host.Stage.Root).Add(start);
        host.Advance(0.5);
        Assert.IsType<ViewException>(start.Trouble);
        host.Tap("_btnRetry");
        host.Advance(1);
        Assert.True(start.IsReady);
        // The first try got far enough to fail in a view. Had it left its controller in the scene,
        // the second try would make it two.
        Assert.Single(host.Stage.Root.All<NavigationController>());
    }

    [Fact]
    public void The_program_opens_once_with_a_battle_to_be_seen_again()
    {
        var battle = BattleTrial.Level(Shell.Content, "Campaign1", 2, seed: 7)!;
        // The battle is simulated and its log written while the catalogue is entered; the replay
        // reads the file later by its path.
        using (Current.Enter(Shell.Content.Catalogue))
        {
            var run = LevelSimulationRunner.RunOnce(battle, 7, 100);
            File.WriteAllText(Path.Combine(_folder, "saved.log"), GameLogFile.Write(run.History!));
        }
        // The wish is kept in the preferences of this folder, where the next start finds it.
        // Starting twice on the same folder shows that it is used up: first the battle, then the
        // login page.
        ReplayStart.Ask(new Preferences(_folder), Path.Combine(_folder, "saved.log"));

        Assert.Equal(UIViewName.GameplayScreen, StartAndLook(static host =>
        {
            // Its end says what it was, and leads to the game.
            while (host.Ask(static () => NavigationController.Instance.CurrentView is not (WinPage or LosePage))) host.Advance(2);
            host.Advance(4);
            Assert.True(host.Ask(static () => NavigationController.Instance.CurrentView!.Object.All<Label>().Any(static line => line.Object.Active && line.Text == DynamicTexts.GetText("ReplayIsOver"))));
            host.Press(Key.Escape);
            host.Advance(3);
            Assert.Equal(UIViewName.LoginPage, host.Ask(static () => NavigationController.Instance.CurrentViewName));
        }));
        Assert.Equal(UIViewName.LoginPage, StartAndLook());

        int StartAndLook(Action<Headless>? goOn = null)
        {
            using var host = new Headless();
            var start = new MainSceneManager(_folder, () => Task.FromResult(Shell.Content));
            using (host.Stage.Enter()) new SceneObject("start", host.Stage.Root).Add(start);
            host.Advance(20);
            Assert.True(start.IsReady);
            // The page is noted before goOn runs, since that leaves it. On the battle's page at
            // least one action must have been played after 20 seconds, so an open but idle screen
            // doesn't pass.
            var page = host.Ask(static () =>
            {
                if (NavigationController.Instance.CurrentView is GameplayScreen { View: var view }) Assert.True(view.ActionNo > 0);
                return NavigationController.Instance.CurrentViewName;
            });
            goOn?.Invoke(host);
            return page;
        }
    }
}
