/*
 * Gives a test a running GameServer with its own temporary folder, its own clock and the guests
 * that talk to it. Start opens the server, Welcome or Stranger makes guests for it, and
 * DisposeAsync takes everything down again. Folder and clock outlive a Restart, so a test can look
 * at what the server finds again. The game content alone is shared by all the servers, so a test
 * that changes it changes it for the others too.
 */
using System.Net;
using System.Runtime.CompilerServices;
using Cowbell.Rules.Content;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Storage;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>A real server in a folder of its own, gone after the test.</summary>
internal sealed class TestServer : IAsyncDisposable
{
    /// <summary>
    /// Lazy starts the reading once even when several tests ask together, and all of them await the
    /// same task.
    /// </summary>
    private static readonly Lazy<Task<GameContent>> _content = new(NewContent);

    private readonly List<Guest> _guests = [];

    private TestServer() { }

    /// <summary>The real content, read once for all servers.</summary>
    public static Task<GameContent> Content => _content.Value;

    public string Folder { get; } = Directory.CreateTempSubdirectory("cowbell-").FullName;
    public MovableClock Clock { get; } = new();
    public GameServer Server { get; private set; } = null!;

    public static async Task<TestServer> Start()
    {
        var test = new TestServer();
        await test.Open();
        return test;
    }

    /// <summary>
    /// The old server is gone before the new one opens the same folder. Guests made earlier still
    /// hold the port and key they were given then.
    /// </summary>
    public async Task Restart()
    {
        await Server.DisposeAsync();
        await Open();
    }

    public Task Open() => Open(Saves.Own);

    /// <summary>
    /// Port 0 lets the system choose a free one, so servers can run side by side; Server.Port tells
    /// which it was.
    /// </summary>
    public async Task Open(Saves saves) => Server = await GameServer.Start(Folder, 0, Clock, Content, new ServerOptions(Flushes: false, Saves: saves));

    /// <summary>Somebody who has signed in, with a socket.</summary>
    public async Task<Guest> Welcome(string? secret = null)
    {
        var guest = Stranger(secret);
        await guest.SignIn();
        await guest.Connect();
        return guest;
    }

    /// <summary>
    /// A guest who has neither signed in nor connected. He is written down here so that
    /// DisposeAsync disposes him as well.
    /// </summary>
    public Guest Stranger(string? secret = null)
    {
        var guest = new Guest(Server.Port, Server.Key, secret);
        _guests.Add(guest);
        return guest;
    }

    /// <summary>The server doesn't take a guest for anybody.</summary>
    public static async Task AssertUnknown(Guest guest) =>
        Assert.Equal(HttpStatusCode.Unauthorized, (await Assert.ThrowsAsync<HttpRequestException>(() => guest.Call(RemoteCalls.GetProfile, new ProfileRequest(null)))).StatusCode);

    /// <summary>
    /// Guests go first, then the server, and the folder last, since the server keeps its files
    /// there.
    /// </summary>
    public async ValueTask DisposeAsync()
    {
        foreach (var guest in _guests) guest.Dispose();
        await Server.DisposeAsync();
        Directory.Delete(Folder, recursive: true);
    }

    /// <summary>
    /// Reads a fresh copy on each call, with the tutorials switched off, which the shared Content
    /// uses as well.
    /// </summary>
    public static Task<GameContent> NewContent() => Task.Run(() =>
    {
        var content = GameContent.Open(FindContent());
        content.Catalogue.TutorialCollection.ShowTutorials = false;
        return content;
    });

    /// <summary>
    /// The compiler fills in the path of the calling source file. From tests/Server/TestServer.cs
    /// the three steps up remove the file name, Server and tests, which leaves content beside
    /// tests. A caller at another depth would get another folder.
    /// </summary>
    public static string FindContent([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../content"));
}
