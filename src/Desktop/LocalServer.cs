using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Web;

namespace Cowbell.Desktop;

/// <summary>Runs the game's own server beside it: from the first moment to the last, and again whenever it has died.</summary>
public sealed class LocalServer : SceneSingleton<LocalServer>, IOwnServer
{
    /// <summary>Before the next attempt, where it couldn't start.</summary>
    private const double PauseSeconds = 1;

    private Exception? _trouble;
    private string _folder = "";
    private string[] _saves = [];
    private int _failures;
    private bool _isAwaited;

    /// <summary>Null while there is none.</summary>
    public ServerProcess? Process { get; private set; }

    public bool IsFriends { get; private set; }

    /// <summary>Starts the server of a folder for the game on this stage.</summary>
    public static LocalServer Start(string folder, params string[] options) => Start(folder, Task.CompletedTask, options);

    /// <param name="mayBegin">Done when the folder is this game's.</param>
    /// <inheritdoc cref="Start(string, string[])"/>
    internal static LocalServer Start(string folder, Task mayBegin, string[] options)
    {
        var server = Instance;
        (server._folder, server.IsFriends) = (folder, options.Contains("--join") || ServerFolder.ReadInvitation(folder) is not null);
        GameContext.Instance.Put<IOwnServer>(server);
        server.Run(folder, mayBegin, options).Go();
        return server;
    }

    public async Task WaitUntilReady(CancellationToken token)
    {
        // What went wrong before may be mended by now.
        var before = _failures;
        _isAwaited = true;
        await Frames.Until(() => Process is not null || _failures > before, token);
        if (Process is null) throw _trouble as ServerFaultException ?? new IOException("The game's own server doesn't start.", _trouble);
    }

    public async Task<string?> Invite()
    {
        if (IsFriends) return null;
        if (!ServerFolder.HasFriends(_folder))
        {
            // It opens that door when it starts.
            GameServer.Invite(_folder);
            Process?.Kill();
            await Frames.Until(() => Process is null, Lifetime);
        }
        await WaitUntilReady(Lifetime);
        return $"{GameServer.Invite(_folder)}";
    }

    public Task<bool> LetsFriendsIn() => Outside.Run(() => GameServer.LetsFriendsIn(_folder), "the door for friends");

    public bool Join(string invitation)
    {
        if (!Invitation.TryParse(invitation, null, out var friend)) return false;
        // One profile, one server: the same friend is always found in the same one. The invitation is a password, so nobody finds it among the processes.
        var profile = $"friend-{friend.Fingerprint[..8]}";
        ServerFolder.KeepInvitation(ProfileFolder.ServerOf(profile), friend);
        using var game = System.Diagnostics.Process.Start(Environment.ProcessPath!, ["--profile", profile]);
        return true;
    }

    public void ReplaceSaves(bool withCopy) => _saves = ["--saves", withCopy ? "copy" : "none"];

    protected override void Destroyed()
    {
        base.Destroyed();
        Process?.Dispose();
    }

    private async Task Run(string folder, Task mayBegin, string[] options)
    {
        while (true)
        {
            var saves = _saves;
            _saves = [];
            try
            {
                var process = await Launch(folder, mayBegin, [.. options, .. saves], Lifetime);
                if (Dead)
                {
                    // It came in the game's last moment.
                    process.Dispose();
                    return;
                }
                Tell(process.Port, ServerFolder.ReadKey(folder));
                Process = process;
                await Outside.Listen(async () => { await process.Ended; return true; }, "the server's end");
                if (Dead) return;
                Process = null;
                process.Dispose();
                Stage.Log("The server has ended and is started again.");
            }
            catch (Exception error) when (error is not OperationCanceledException)
            {
                Stage.Log(error.Message);
                // The player may have decided meanwhile what to begin with.
                if (_saves.Length > 0) continue;
                (_trouble, _isAwaited) = (error, false);
                _failures++;
                var next = Clock.Real.Time + PauseSeconds;
                await Frames.Until(() => _isAwaited || Clock.Real.Time >= next, Lifetime);
            }
        }
    }

    /// <summary>A server that comes when the game has gone is sent after it.</summary>
    private static Task<ServerProcess> Launch(string folder, Task mayBegin, string[] options, CancellationToken lifetime) => Outside.Run(async () =>
    {
        await mayBegin;
        var process = await ServerProcess.Start(folder, options);
        await Call(process.Port);
        if (!lifetime.IsCancellationRequested) return process;
        process.Dispose();
        throw new OperationCanceledException(lifetime);
    }, "the server's start");

    /// <summary>A program's first call takes ten times as long as all others. Here nobody waits for it.</summary>
    private static async Task Call(int port)
    {
        try
        {
            using var first = new HttpClient();
            using var answer = await first.GetAsync(new Uri($"http://127.0.0.1:{port}/"));
        }
        catch (Exception error) when (error is HttpRequestException or OperationCanceledException)
        {
            // It has ended again, and whoever waits for its end takes care of that; or the machine is very busy.
        }
    }

    private static void Tell(int port, string key)
    {
        GameContext.Instance.Put(new ServerConfig { ServerPort = port, ServerKey = key });
        GameContext.Instance.Put(new GameStatusConfig(true, $"http://127.0.0.1:{port}"));
    }
}
