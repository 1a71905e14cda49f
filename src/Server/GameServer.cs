using System.Net;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Wire;
using Cowbell.Server.Matches;
using Cowbell.Server.Storage;
using Cowbell.Server.Web;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Cowbell.Server;

/// <summary>The game's server: accounts, wallets, prizes and progress in one folder, on one port.</summary>
public sealed class GameServer : IAsyncDisposable
{
    /// <summary>All accounts of a server are one realm. Never change it: what players keep hangs on it.</summary>
    public const string Realm = "cowbell";

    private readonly ServerFolder _folder;
    private readonly WebApplication _web;
    private readonly Task<Vault> _vault;
    private readonly Task<Agenda> _agenda;

    private GameServer(ServerFolder folder, WebApplication web, Task<Vault> vault, Task<Agenda> agenda, Rooms rooms, Reception reception)
    {
        _folder = folder;
        _web = web;
        _vault = vault;
        _agenda = agenda;
        Rooms = rooms;
        Reception = reception;
        Port = new Uri(web.Urls.First()).Port;
    }

    public int Port { get; }
    public string Key => Reception.ServerKey;

    public ServerStatus Status
    {
        get => Reception.Status;
        set => Reception.Status = value;
    }

    internal Rooms Rooms { get; }
    private Reception Reception { get; }

    /// <summary>
    /// Starts a server that plays by <paramref name="content"/>, which may still be loading. Without a port it takes the
    /// folder's own; port 0 is any free one, which only tests may take.
    /// </summary>
    public static async Task<GameServer> Start(string folder, int? port, TimeProvider clock, Task<GameContent> content, ServerOptions? options = null)
    {
        options ??= new ServerOptions();
        var held = ServerFolder.Take(folder);
        WebApplication? web = null;
        try
        {
            var players = Task.Run(() => Database.OpenForWriting(held.PlayersFile, options.Flushes));
            var log = new ServerLog(held.LogFile, clock);
            var listeners = new Listeners();
            var rooms = new Rooms(log, clock);
            var gameClock = ZoneClock(clock, content);
            var vault = Task.Run(async () => new Vault(held.PlayersFile, await players, await content, await gameClock, listeners.Push));
            var reception = new Reception(ServerFolder.ReadKey(folder), vault, content, listeners, rooms, log, clock);
            var address = options.ForNetwork ? IPAddress.Any : IPAddress.Loopback;
            try
            {
                web = await Listen(reception, new IPEndPoint(address, port ?? ServerFolder.ReadPort(folder)));
            }
            catch (IOException) when (port is null)
            {
                web = await Listen(reception, new IPEndPoint(address, ServerFolder.ReadPort(folder, anew: true)));
            }
            // Nobody is served whose records can't be read.
            await players;
            var agenda = Task.Run(async () => new Agenda(await vault, await gameClock, log));
            return new GameServer(held, web, vault, agenda, rooms, reception);
        }
        catch
        {
            if (web is not null) await web.DisposeAsync();
            held.Dispose();
            throw;
        }
    }

    /// <summary>Wakes everything up that a first player would wait for.</summary>
    public async Task Rehearse() => await Rehearsal.Play(await _vault, await Reception.Sessions, Port, Key);

    public async ValueTask DisposeAsync()
    {
        using var held = _folder;
        await _web.StopAsync();
        await _web.DisposeAsync();
        Reception.Dispose();
        Rooms.Dispose();
        await (await _agenda).DisposeAsync();
        await (await _vault).DisposeAsync();
    }

    /// <summary>A server that was just killed may hold the port for a moment.</summary>
    private static async Task<WebApplication> Listen(Reception reception, IPEndPoint address)
    {
        var start = TimeProvider.System.GetTimestamp();
        while (true)
        {
            var web = Build(reception, address);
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

    private static WebApplication Build(Reception reception, IPEndPoint address)
    {
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(address);
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = Reception.LongestRequest;
            kestrel.Limits.MaxConcurrentConnections = 4000;
            kestrel.Limits.MaxConcurrentUpgradedConnections = 2000;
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
/// <param name="ForNetwork">Whether other machines may play on it.</param>
/// <param name="Flushes">Whether answers wait for the disk. Only tests, whose players nobody misses, do without.</param>
public sealed record ServerOptions(bool ForNetwork = false, bool Flushes = true);
