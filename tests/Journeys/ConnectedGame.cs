using System.Collections.Concurrent;
using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;
using Cowbell.Rules.Storage;
using Cowbell.Server;

namespace Cowbell.Journeys.Tests;

/// <summary>The whole game without a window, with a real server in a process of its own.</summary>
internal sealed class ConnectedGame : Headless
{
    private readonly ConcurrentQueue<string> _log = [];

    /// <param name="port">That of a server that the test runs itself; else the game has its own.</param>
    /// <param name="invitation">To a friend's server, on which the game plays then.</param>
    /// <param name="learns">Whether new players begin with the lessons.</param>
    /// <param name="content">What its server plays by, where that isn't the written content.</param>
    public ConnectedGame(string folder, int? port = null, string? invitation = null, bool learns = false, string? content = null)
    {
        using var _ = Stage.Enter();
        Stage.Log = _log.Enqueue;
        SingletonInstaller.Install(GameContent.Open(ContentFolder.Written), folder);
        LoadDice();
        // Who has all lessons behind him knows the street, too.
        Preferences.Instance.Set(Game.Pages.Home.HomePage.StreetShown, !learns);
        if (port is not { } open)
        {
            Server = LocalServer.Start(ServerOf(folder), [.. learns ? ["--lessons"] : invitation is null ? [] : (string[])["--join", invitation], .. content is null ? [] : (string[])["--content", content]]);
            return;
        }
        GameContext.Instance.Put(new ServerConfig { ServerPort = open, ServerKey = ServerFolder.ReadKey(ServerOf(folder)) });
        GameContext.Instance.Put(new GameStatusConfig(true, $"http://127.0.0.1:{open}"));
    }

    public static string ServerOf(string folder) => Path.Combine(folder, "server");

    public LocalServer? Server { get; }
    public Account Account => Ask(() => Account.Instance);

    /// <summary>From now on battles have the same luck as from the start.</summary>
    public void LoadDice() => Ask(static () =>
    {
        GameContext.Instance.Put(new Rules.Core.Random(1));
        return true;
    });

    /// <summary>Opens the first page, as every start does.</summary>
    public void Start() => Play(() =>
    {
        NavigationController.Instance.StartingViewName = UIViewName.LoginPage;
        return NavigationController.Instance.NavigateToStart();
    });

    /// <summary>Signs in and fetches everything, as the first pages do.</summary>
    public void Enter()
    {
        Assert.True(Play(() => GameEntryController.Instance.ResolveEntryAsync(default)));
        Assert.True(Play(async () =>
        {
            var server = GameServerManager.Instance;
            server.ResetUser();
            if (server.UserHasSession() && await server.ValidateSession()) return true;
            var signedIn = await server.AuthenticateDevice(default);
            UserUtility.LoginType = LoginType.Device;
            return signedIn.IsSuccessful;
        }));
        Assert.True(Play(() => GameServerManager.Instance.InitializeUser()).IsSuccessful);
        Play(async () => { await StorageObjectController.LoadAllStorageObjects(); return true; });
        Assert.All(Play(() => Task.WhenAll(DataInstaller.Instance.StorageObjects.Select(Current.Get<IStorageApi>().Get))), response => Assert.True(response.IsSuccessful, response.ErrorMessage));
        using var _ = Stage.Enter();
        DateTimePro.SetZoneOffset(GameConfigs.Instance.TimeZoneOffset);
    }

    protected override string Describe() => $"The game is at {NavigationController.TryGetInstance?.CurrentView?.Object.Name}, and said last: {string.Join(" | ", _log.TakeLast(5))}";
}
