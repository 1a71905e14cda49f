using System.Net;
using System.Net.Sockets;
using System.Security.Authentication;
using Cowbell.Rules.Content;
using Cowbell.Server.Matches;
using Cowbell.Server.Storage;
using Cowbell.Server.Web;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Cowbell.Server;

/// <summary>The game's server: accounts, wallets, prizes and progress in one folder, on one port.</summary>
public sealed class GameServer : IAsyncDisposable
{
    /// <summary>All accounts of a server are one realm. Never change it: what players keep hangs on it.</summary>
    public const string Realm = "cowbell";

    private const string Copying = "The copy of all players";

    private static readonly TimeSpan _glance = TimeSpan.FromMinutes(1);

    private readonly ServerFolder _folder;
    private readonly PlayersFile _players;
    private readonly ServerLog _log;
    private readonly WebApplication _web;
    private readonly Task<Vault> _vault;
    private readonly Task<Agenda> _agenda;
    private readonly Task<Postman> _postman;
    private readonly CancellationTokenSource _closing = new();
    private readonly Task _copying;
    private readonly FriendsDoor? _friends;

    private GameServer(ServerFolder folder, PlayersFile players, ServerLog log, WebApplication web, FriendsDoor? friends, Task<Vault> vault, Task<Agenda> agenda, Task<Postman> postman, Rooms rooms, Reception reception)
    {
        _folder = folder;
        _players = players;
        _log = log;
        _web = web;
        _friends = friends;
        _vault = vault;
        _agenda = agenda;
        _postman = postman;
        Rooms = rooms;
        Reception = reception;
        Port = new Uri(web.Urls.First()).Port;
        _copying = CopyEveryDay();
    }

    public int Port { get; }
    public string Key => Reception.ServerKey;

    internal Rooms Rooms { get; }
    private Reception Reception { get; }

    /// <summary>
    /// Starts a server that plays by <paramref name="content"/>, which may still be loading. Without a port it takes the
    /// folder's own; port 0 is any free one, which only tests may take.
    /// </summary>
    /// <exception cref="ServerFaultException">It can't begin, and says why.</exception>
    public static async Task<GameServer> Start(string folder, int? port, TimeProvider clock, Task<GameContent> content, ServerOptions? options = null)
    {
        options ??= new ServerOptions();
        content = Choose(content, options);
        var held = ServerFolder.Take(folder);
        WebApplication? web = null;
        FriendsDoor? friends = null;
        try
        {
            var file = new PlayersFile(held, clock);
            var players = Task.Run(() => file.Open(options.Saves, options.Flushes));
            var log = new ServerLog(held.LogFile, clock);
            var listeners = new Listeners();
            var rooms = new Rooms(log, clock);
            var gameClock = ZoneClock(clock, content);
            var vault = Task.Run(async () => new Vault(held.PlayersFile, await players, await content, await gameClock, listeners.Push));
            var reception = new Reception(ServerFolder.ReadKey(folder), vault, content, new StatusFile(held.StatusFile, log), listeners, rooms, new Lobby(rooms, listeners, clock), log, clock);
            try
            {
                web = await Listen(reception, port ?? ServerFolder.ReadPort(folder));
            }
            catch (IOException) when (port is null)
            {
                // Another program has settled there.
                web = await Listen(reception, ServerFolder.ReadPort(folder, anew: true));
            }
            if (options.ForFriends) friends = await OpenToFriends(reception, folder, log);
            // Nobody is served whose records can't be read.
            await players;
            var agenda = Task.Run(async () => new Agenda(await vault, await gameClock, log));
            var postman = Task.Run(async () => new Postman(await vault, listeners, log));
            return new GameServer(held, file, log, web, friends, vault, agenda, postman, rooms, reception);
        }
        catch (Exception error)
        {
            if (friends is not null) await friends.DisposeAsync();
            if (web is not null) await web.DisposeAsync();
            held.Dispose();
            if (PlayersFile.IsDiskFull(error)) throw new ServerFaultException(new ServerFault(ServerTrouble.DiskFull, error.Message, folder), error);
            throw;
        }
    }

    private static async Task<GameContent> Choose(Task<GameContent> content, ServerOptions options)
    {
        var rules = await content;
        rules.Catalogue.TutorialCollection.ShowTutorials &= options.Lessons;
        return rules;
    }

    /// <summary>What a friend needs to play here.</summary>
    public static Invitation Invite(string folder)
    {
        using var certificate = ServerFolder.ReadCertificate(folder);
        return new Invitation(Invitation.FindOwnAddress(), ServerFolder.ReadFriendsPort(folder), ServerFolder.ReadKey(folder), Invitation.Print(certificate));
    }

    /// <summary>Whether a friend would be let in now: another program may hold the port.</summary>
    public static async Task<bool> LetsFriendsIn(string folder)
    {
        using var patience = new CancellationTokenSource(ServerFolder.Patience);
        using var line = new TcpClient();
        try
        {
            await using var _ = await (Invite(folder) with { Host = $"{IPAddress.Loopback}" }).Call(line, patience.Token);
            return true;
        }
        catch (Exception error) when (error is IOException or SocketException or AuthenticationException or OperationCanceledException)
        {
            return false;
        }
    }

    /// <summary>Wakes everything up that a first player would wait for.</summary>
    public Task Rehearse() => Try("The rehearsal", async () => await Rehearsal.Play(await _vault, await Reception.Sessions, Port, Key));

    public async ValueTask DisposeAsync()
    {
        using var held = _folder;
        await Reception.HangUp();
        if (_friends is not null) await _friends.DisposeAsync();
        await _web.StopAsync();
        await _web.DisposeAsync();
        Reception.Dispose();
        Rooms.Dispose();
        await (await _agenda).DisposeAsync();
        await (await _postman).DisposeAsync();
        await _closing.CancelAsync();
        await _copying;
        _closing.Dispose();
        // The next start may find the file damaged: then today isn't lost.
        await Try(Copying, () => Task.Run(_players.Copy));
        await (await _vault).DisposeAsync();
    }

    /// <summary>A server may run for weeks.</summary>
    private async Task CopyEveryDay()
    {
        while (true)
        {
            await Task.Delay(_glance, TimeProvider.System, _closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            if (_closing.IsCancellationRequested) return;
            await Try(Copying, () => Task.Run(_players.CopyOnceADay));
        }
    }

    /// <summary>For what players can do without.</summary>
    private async Task Try(string what, Func<Task> act)
    {
        try
        {
            await act();
        }
        catch (Exception error)
        {
            _log.Write($"{what} failed: {error}");
        }
    }

    private static Task<FriendsDoor> OpenToFriends(Reception reception, string folder, ServerLog log)
    {
        var (port, certificate) = (ServerFolder.ReadFriendsPort(folder), ServerFolder.ReadCertificate(folder));
        // Logins cross the network in disguise only.
        return FriendsDoor.Open(() => Build(reception, IPAddress.Any, port, listen => listen.UseHttps(certificate)), log);
    }

    /// <summary>A server that was just killed may hold the port for a moment.</summary>
    private static async Task<WebApplication> Listen(Reception reception, int port)
    {
        var start = TimeProvider.System.GetTimestamp();
        while (true)
        {
            var web = Build(reception, IPAddress.Loopback, port);
            try
            {
                await web.StartAsync();
                return web;
            }
            catch (IOException)
            {
                await web.DisposeAsync();
                if (TimeProvider.System.GetElapsedTime(start) > ServerFolder.Patience) throw;
                await Task.Delay(TimeSpan.FromMilliseconds(20), TimeProvider.System);
            }
        }
    }

    private static async Task<GameClock> ZoneClock(TimeProvider clock, Task<GameContent> content)
    {
        var gameClock = new GameClock(clock);
        gameClock.SetZoneOffset((await content).Catalogue.GameConfigs.TimeZoneOffset);
        return gameClock;
    }

    private static WebApplication Build(Reception reception, IPAddress address, int port, Action<ListenOptions>? disguise = null)
    {
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().UseKestrelHttpsConfiguration().ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(address, port, listen =>
            {
                listen.Use(reception.Count);
                disguise?.Invoke(listen);
            });
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = Reception.LongestRequest;
            kestrel.Limits.MaxConcurrentConnections = 4000;
        });
        builder.Services.AddRoutingCore();
        // Ctrl+C in a terminal reaches the game too, which ends its server itself.
        builder.Services.AddSingleton<IHostLifetime, NoLifetime>();
        var web = builder.Build();
        web.UseWebSockets(new WebSocketOptions { KeepAliveInterval = TimeSpan.FromSeconds(15), KeepAliveTimeout = TimeSpan.FromSeconds(30) });
        reception.Open(web);
        return web;
    }

    private sealed class NoLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;
        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}

/// <summary>How a server is started.</summary>
/// <param name="ForFriends">Whether others may play on it from their own machines, with its <see cref="Invitation"/>.</param>
/// <param name="Flushes">Whether answers wait for the disk. Only tests, whose players nobody misses, do without.</param>
/// <param name="Saves">What takes the place of a players' file that can't be used.</param>
/// <param name="Lessons">Whether new players learn the game from their first battle on. Else they have all lessons behind them.</param>
public sealed record ServerOptions(bool ForFriends = false, bool Flushes = true, Saves Saves = Saves.Own, bool Lessons = false);
