using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Cowbell.Rules.Content;
using Cowbell.Server.Calls;
using Cowbell.Server.Matches;
using Cowbell.Server.Storage;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http;

namespace Cowbell.Server.Web;

/// <summary>The server's door: looks at who comes, sends strangers away, and leads the others where they want to go.</summary>
internal sealed partial class Reception : IDisposable
{
    public const int LongestRequest = 64 * 1024;
    private const string JsonType = "application/json; charset=utf-8";

    /// <summary>His friend tries again and again.</summary>
    private static readonly TimeSpan _hostsPatience = TimeSpan.FromMinutes(10);

    private readonly byte[] _serverKey;
    private readonly Task<Vault> _vault;
    private readonly Task<GameContent> _content;
    private readonly Task<CallDesk> _desk;
    private readonly StatusFile _status;
    private readonly ServerLog _log;
    private readonly TimeProvider _clock;
    private readonly Limits _limits = new();
    private readonly Listeners _listeners;
    private readonly Rooms _rooms;
    private DateTimeOffset _hostToldAt;

    public Reception(string serverKey, Task<Vault> vault, Task<GameContent> content, StatusFile status, Listeners listeners, Rooms rooms, Lobby lobby, ServerLog log, TimeProvider clock)
    {
        _stopping = _closing.Token;
        ServerKey = serverKey;
        _serverKey = Encoding.ASCII.GetBytes(serverKey);
        _vault = vault;
        _content = content;
        _listeners = listeners;
        _rooms = rooms;
        _status = status;
        _log = log;
        _clock = clock;
        _desk = Task.Run(async () => new CallDesk(await content, await vault, lobby, log));
        Sessions = Task.Run(async () => new Sessions(await (await vault).Write(store => store.ReadSecret("signing")), clock));
    }

    public string ServerKey { get; }
    public Task<Sessions> Sessions { get; }

    /// <summary>Looks at the file: once for each call is enough.</summary>
    private ServerStatus Status => _status.Status;

    public void Open(WebApplication web)
    {
        web.Use(Greet);
        web.MapPost($"/{Routes.Status}", Resolve);
        web.MapPost($"/{Routes.DeviceLogin}", SignIn);
        web.MapGet($"/{Routes.Date}", context => Reply(context, _clock.GetUtcNow().ToString("R", CultureInfo.InvariantCulture)));
        web.MapGet($"/{Routes.Account}", ForPlayers(Account));
        web.MapPost($"/{Routes.Rpc}", ForPlayers(Rpc));
        web.MapGet($"/{Routes.Socket}", ForPlayers(Listen));
        web.MapGet($"/{Routes.Notifications}", ForPlayers(ListNotifications));
        web.MapPost($"/{Routes.DeleteNotifications}", ForPlayers(DeleteNotifications));
    }

    /// <inheritdoc cref="Limits.Count"/>
    public ConnectionDelegate Count(ConnectionDelegate serve) => _limits.Count(serve);

    /// <summary>Ends all sockets. They would keep the server from ending.</summary>
    public Task HangUp() => _closing.CancelAsync();

    public void Dispose()
    {
        _limits.Dispose();
        _closing.Dispose();
    }

    /// <summary>What holds for everybody: no foreign web pages, the server's own time, and an answer also where something breaks.</summary>
    private async Task Greet(HttpContext context, RequestDelegate next)
    {
        context.Response.Headers.Date = _clock.GetUtcNow().ToString("R", CultureInfo.InvariantCulture);
        if (context.Request.Headers.Origin.Count > 0)
        {
            context.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        try
        {
            await next(context);
        }
        catch (Refusal refusal)
        {
            await Reply(context, refusal.Error);
        }
        catch (BadHttpRequestException error)
        {
            if (!context.Response.HasStarted) context.Response.StatusCode = error.StatusCode;
        }
        catch (Exception error) when (!context.RequestAborted.IsCancellationRequested)
        {
            _log.Write($"{context.Request.Path.ToUriComponent()}: {error}");
            await Reply(context, CallDesk.Explain(error));
        }
    }

    private async Task Resolve(HttpContext context)
    {
        var request = await ReadBody<GameStatusRequest>(context);
        var status = Status;
        // A friend's game comes in disguise, the host's own doesn't.
        if (context.Request.IsHttps && request.Rules is { } rules && rules != Fingerprint.OfRules) await TellHost();
        await Reply(context, Call.Text(new GameStatusResolution
        {
            Status = IsPaused(status) ? GameStatusResolution.Maintenance : GameStatusResolution.Normal,
            Environment = request.Environment,
            // The key isn't given away here: whoever may play has it already.
            Connection = new GameStatusConnectionData
            {
                Scheme = "http", Host = context.Request.Host.Host, Port = context.Request.Host.Port ?? context.Connection.LocalPort, Realm = GameServer.Realm,
            },
            EstimatedEndTime = status.MaintenanceEndTS,
            LatestVersion = status.LatestBuild,
            Rules = Fingerprint.OfRules,
            // A game that starts at the same time doesn't wait for it: its server reads what it reads itself.
            Revision = _content.IsCompletedSuccessfully ? _content.Result.Catalogue.Revision : 0,
        }));
    }

    /// <summary>A friend is at the door with another build. Both have to do something about it, so whoever plays at home hears of it, too.</summary>
    private async Task TellHost()
    {
        var now = _clock.GetUtcNow();
        if (now < _hostToldAt + _hostsPatience) return;
        _hostToldAt = now;
        _log.Write("A friend's game has other rules: he can't join until both take the same build.");
        await (await _vault).Write(store =>
        {
            foreach (var host in _listeners.AtHome) store.Announce(host, new Letter { Message = "OtherBuild_Host", IsNotice = true }.Announce());
            return true;
        });
    }

    /// <summary>Whether a call may go on to the desk; the game then asks the resolver, or for a newer build.</summary>
    private ApiError? Turned(int build) => Status switch
    {
        var status when IsPaused(status) => new ApiError { StatusCode = StatusCodes.Status409Conflict, ServerErrorMessage = "Maintenance", RichMessage = new RichString(ErrorKeys.GameEntryRestartRequired) },
        var status when build < status.RequiredBuild => new ApiError
        {
            StatusCode = StatusCodes.Status426UpgradeRequired,
            ServerErrorMessage = Call.Text(new UpdateReleaseData { Version = status.LatestBuild, Store = StoreType.General, Changelog = status.Changelog, IsMandatory = true }),
            RichMessage = new RichString(ErrorKeys.GameUpdateRequired),
        },
        _ => null,
    };

    private bool IsPaused(ServerStatus status) => status.MaintenanceEndTS > _clock.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>Behind this door everybody shows the server's key and a session that holds.</summary>
    private RequestDelegate ForPlayers(Func<HttpContext, SessionToken, Task> serve) => async context =>
    {
        if (!HasKey(context)) return;
        const string scheme = "Bearer ";
        var header = $"{context.Request.Headers.Authorization}";
        var session = header.StartsWith(scheme, StringComparison.Ordinal) ? (await Sessions).Check(header[scheme.Length..]) : null;
        if (session is null) await Reply(context, new ApiError { StatusCode = StatusCodes.Status401Unauthorized, ServerErrorMessage = "Unauthorized", RichMessage = new RichString(ErrorKeys.Network) });
        else if (!_limits.MayCall(session.UserId)) await Reply(context, Limits.TooMany);
        else await serve(context, session);
    };

    /// <summary>Turns away whoever doesn't know the server's key.</summary>
    private bool HasKey(HttpContext context)
    {
        if (CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes($"{context.Request.Headers[Routes.ServerKeyHeader]}"), _serverKey)) return true;
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return false;
    }

    private static async Task<T> ReadBody<T>(HttpContext context) where T : class => Call.Parse<T>(await ReadBody(context));

    private static async Task<string> ReadBody(HttpContext context)
    {
        using var reader = new StreamReader(context.Request.Body, Encoding.UTF8);
        return await reader.ReadToEndAsync(context.RequestAborted);
    }

    private static Task Reply(HttpContext context, string text)
    {
        context.Response.ContentType = JsonType;
        return context.Response.WriteAsync(text, context.RequestAborted);
    }

    private static Task Reply(HttpContext context, ApiError error)
    {
        if (context.Response.HasStarted) return Task.CompletedTask;
        context.Response.StatusCode = error.StatusCode;
        return Reply(context, Call.Text(error));
    }
}
