using Cowbell.Game.App;
using Cowbell.Rules.Content;

namespace Cowbell.Game.Tests.App;

public sealed class StartTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("cowbell").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_start_that_fails_says_so_and_can_be_tried_again()
    {
        using var host = new Headless();
        host.Stage.Log = static _ => { };
        var tries = 0;
        var start = new MainSceneManager(_folder, () => ++tries < 3
            ? Task.FromException<GameContent>(new FileNotFoundException("Expected the texts, found no such file."))
            : Task.FromResult(Shell.Content));
        using (host.Stage.Enter()) new SceneObject("start", host.Stage.Root).Add(start);
        host.Advance(0.5);
        Assert.NotNull(start.Trouble);
        Assert.NotNull(host.Seen("StartTrouble"));

        host.Tap("_btnRetry");
        host.Advance(0.5);
        Assert.False(start.IsReady);
        host.Tap("_btnRetry");
        host.Advance(1);
        Assert.True(start.IsReady);
        Assert.Null(start.Trouble);
        Assert.Null(host.Seen("splash"));
        using var _ = host.Stage.Enter();
        Assert.Equal(UIViewName.LoginPage, NavigationController.Instance.CurrentViewName);
    }
}
