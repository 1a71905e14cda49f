/*
 * Checks how the game meets news from its server: that it is closed, that its rules differ, and
 * that a newer version is there. A scripted server on the same machine answers with the Status a
 * test has set, while a shell shows the real popups and pages. The constructor points the game at
 * that server, so it must run before any navigation; tests then change Status or hand over release
 * data, and let time pass.
 */
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Workshop.Gallery;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Entry;
using Cowbell.Game.Tests.Net;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.App;

/// <summary>What the server has to say to everybody, on the game's real screen.</summary>
public sealed class ServerNewsTests : IDisposable
{
    private readonly Shell _shell = new();
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so a changed Status doesn't reach the
    /// next one.
    /// </summary>
    private readonly ScriptedServer _server = new();

    public ServerNewsTests() => _shell.Do(() =>
    {
        GameContext.Instance.Put(new ServerConfig { ServerPort = _server.Port, ServerKey = "key" });
        GameContext.Instance.Put(new GameStatusConfig(true, $"http://127.0.0.1:{_server.Port}"));
        // The login page is a plain trial page here, enough to see that the player got there.
        _shell.Navigation.UICollection.Add(new UIViewHolder(UIViewName.LoginPage, nameof(TrialPage), ViewType.Page));
    });

    /// <summary>
    /// The game goes first, so that it doesn't ask a server that is already gone.
    /// </summary>
    public void Dispose()
    {
        _shell.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void A_closed_game_opens_by_itself()
    {
        var closed = _server.Status with { Status = GameStatusResolution.Maintenance };
        _server.Status = closed;
        // After 70 s the popup has had time to ask again; as the server is still closed, it must
        // stay, and going back must not get past it.
        _shell.Do(() => _shell.Navigation.NavigateToView(UIViewName.MaintenancePopUp, closed), seconds: 70);
        _shell.Back();
        Assert.Equal((UIViewName.MaintenancePopUp, false), (_shell.Navigation.CurrentViewName, _shell.Ask(() => _shell.Navigation.NavigationAvailable)));

        _server.Status = closed with { Status = GameStatusResolution.Normal };
        // The popup asks by itself: a little over a minute is enough to notice the change, without
        // a tap.
        _shell.Advance(61);
        Assert.Equal((UIViewName.LoginPage, true), (_shell.Navigation.CurrentViewName, _shell.Ask(() => _shell.Navigation.NavigationAvailable)));
        Assert.Empty(_shell.Errors);
    }

    /// <summary>His friend's game has other rules, so he doesn't come in, and reads what both can do.</summary>
    [Fact]
    public void Two_builds_dont_play_together()
    {
        _server.Status = _server.Status with { Rules = "others" };
        // Here the real login page is needed, for it shows the trouble; the test relies on this
        // entry counting, not the constructor's.
        _shell.Navigation.UICollection.Add(new UIViewHolder(UIViewName.LoginPage, nameof(LoginPage), ViewType.Page));
        _shell.Do(() => _shell.Navigation.NavigateToView(UIViewName.LoginPage));
        _shell.Until(() => _shell.Seen("_noConnectionPanel") is not null);
        Assert.Equal(_shell.Ask(static () => DynamicTexts.GetText("OtherBuild_Guest")), _shell.Seen("_txtTrouble")!.Get<Label>()!.Text);
    }

    [Fact]
    public void A_newer_game_is_told_at_home_and_one_that_must_come_holds_the_player()
    {
        _shell.Navigation.UICollection.Add(new UIViewHolder(UIViewName.HomePage, nameof(TrialPage), ViewType.Page));
        _shell.Do(() => GameUpdateController.Receive(new UpdateReleaseData { Version = 2 }));
        // News that can wait isn't shown on the street, but is kept until the player comes home.
        Assert.NotEqual(UIViewName.GameUpdatePopUp, _shell.Navigation.CurrentViewName);
        _shell.Do(() => _shell.Navigation.NavigateToView(UIViewName.HomePage));
        _shell.Tap("_laterButton");
        Assert.Equal(UIViewName.HomePage, _shell.Navigation.CurrentViewName);

        _shell.Do(() => GameUpdateController.Receive(new UpdateReleaseData { Version = 3, IsMandatory = true }));
        // A second release arrives while the first is shown: the popup must carry version 4, not
        // stay at 3.
        _shell.Do(() => GameUpdateController.Receive(new UpdateReleaseData { Version = 4, IsMandatory = true, Changelog = "کالاماری" }));
        _shell.Back();
        Assert.Equal((UIViewName.GameUpdatePopUp, 4), (_shell.Navigation.CurrentViewName, ((UpdateReleaseData)_shell.Navigation.CurrentView!.Data!).Version));
        Assert.NotNull(_shell.Seen("_changelogText"));
        // Without this button, and with the way back closed, the player can't put off a mandatory
        // version.
        Assert.Null(_shell.Seen("_laterButton"));
        Assert.Empty(_shell.Errors);
    }
}
