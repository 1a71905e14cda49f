/*
 * Plays the game server and the resolver for tests, over HTTP and web sockets on 127.0.0.1. Listen
 * accepts requests and gives each to Serve on a task of its own; Serve notes it in Heard, asks Do
 * for a Deed and carries it out. Do answers the calls needed for entering by itself and leaves the
 * others to Rule, which a test may replace at any time. Calls over a socket take the same way
 * through Heard and Do, so a test needn't care how a call arrived. Rule runs on these tasks and
 * not on the test's own thread.
 */
using System.Buffers.Text;
using System.Collections.Concurrent;
using System.Net;
using System.Net.WebSockets;
using System.Text;
using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Tests.Net;

/// <summary>What a scripted server does with a call.</summary>
internal abstract record Deed
{
    public sealed record Answer(object? Payload = null) : Deed;
    /// <summary>
    /// Over HTTP the number is both the status of the response and part of the error; over a socket
    /// it travels in the error alone.
    /// </summary>
    public sealed record Refuse(int Status, string Key, string? Message = null) : Deed;

    /// <summary>Cuts the line without an answer.</summary>
    public sealed record HangUp : Deed;

    /// <summary>
    /// An HTTP request is left open without a response, and a socket goes on to its next call, so
    /// the game has to give up by its own limit.
    /// </summary>
    public sealed record SaySilent : Deed;
}

/// <summary>Speaks the game's language on a real port, and does with each call what the test says.</summary>
internal sealed class ScriptedServer : IDisposable
{
    private readonly HttpListener _listener;
    /// <summary>
    /// Sockets are added and never taken out, so whoever reads this has to pass over those that are
    /// no longer open.
    /// </summary>
    private readonly ConcurrentBag<WebSocket> _sockets = [];

    public ScriptedServer()
    {
        var dice = new Random();
        while (true)
            try
            {
                Port = dice.Next(20_000, 32_000);
                // One that couldn't start can't be used again.
                _listener = new HttpListener();
                _listener.Prefixes.Add($"http://127.0.0.1:{Port}/");
                _listener.Start();
                break;
            }
            catch (HttpListenerException)
            {
                // Somebody else has the port.
            }
        // The listener has already started, so a request that comes before this task runs waits in
        // line and isn't refused.
        _ = Task.Run(Listen);
    }

    public int Port { get; }

    /// <summary>Every request in its order: paths, and calls by their name.</summary>
    public ConcurrentQueue<(string Name, string Body)> Heard { get; } = [];

    /// <summary>
    /// Not asked about the status, a token refresh or the account. For a device login a Refuse
    /// counts, and any other deed still gives a token.
    /// </summary>
    public Func<string, string, Deed> Rule { get; set; } = (_, _) => new Deed.Answer();

    public GameStatusResolution Status { get; set; } = new()
    {
        Status = "Normal", Environment = GameEnvironment.Production, Connection = new GameStatusConnectionData { Scheme = "http", Host = "127.0.0.1", Port = 1, Realm = "meadow" },
    };

    public string UserId { get; set; } = "user-1";

    public int Count(string name) => Heard.Count(heard => heard.Name == name);

    /// <summary>Says something over every socket.</summary>
    public async Task Say(byte[] frame, WebSocketMessageType type = WebSocketMessageType.Text)
    {
        foreach (var socket in WaitForSockets()) await socket.SendAsync(frame, type, true, CancellationToken.None);
    }

    public async Task CutSockets()
    {
        foreach (var socket in WaitForSockets()) await socket.CloseOutputAsync(WebSocketCloseStatus.InternalServerError, "cut", CancellationToken.None);
    }

    // The game counts as connected a moment before its socket is known here.
    private IEnumerable<WebSocket> WaitForSockets()
    {
        // If no socket opens within ten seconds the wait just ends, and the callers then find
        // nobody to speak to.
        SpinWait.SpinUntil(() => _sockets.Any(static socket => socket.State == WebSocketState.Open), TimeSpan.FromSeconds(10));
        return _sockets.Where(static socket => socket.State == WebSocketState.Open);
    }

    public void Dispose()
    {
        foreach (var socket in _sockets) socket.Abort();
        // Closing makes the pending GetContextAsync throw, and this is how Listen comes to its
        // end.
        _listener.Close();
    }

    private async Task Listen()
    {
        while (true)
            try
            {
                var context = await _listener.GetContextAsync();
                // Not awaited, so a call that is answered late doesn't hold up the next one.
                _ = Task.Run(() => Serve(context));
            }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException or InvalidOperationException)
            {
                return;
            }
    }

    private async Task Serve(HttpListenerContext context)
    {
        // Drops the leading slash, so that the path can be compared with the names in Routes.
        var path = context.Request.Url!.AbsolutePath[1..];
        if (path == Routes.Socket)
        {
            // A connection is noted under its path, so Count(Routes.Socket) tells how often the
            // game has connected.
            Heard.Enqueue((path, ""));
            var socket = (await context.AcceptWebSocketAsync(null)).WebSocket;
            _sockets.Add(socket);
            await Serve(socket);
            return;
        }
        var name = path == Routes.Rpc ? context.Request.QueryString["id"]! : path;
        var body = await new StreamReader(context.Request.InputStream).ReadToEndAsync();
        // Noted before the deed is chosen, so calls that are refused or cut off are counted too.
        Heard.Enqueue((name, body));
        switch (Do(name, body))
        {
            case Deed.HangUp: context.Response.Abort(); break;
            case Deed.SaySilent: break;
            case Deed.Refuse refusal: await Write(context, Serialization.Serialize(Error(refusal)), refusal.Status); break;
            // Answers to named calls are wrapped in a ServerResponse, those to plain paths are
            // not. A refusal goes out bare for both, with its HTTP status.
            case Deed.Answer { Payload: var payload } when path == Routes.Rpc: await Write(context, Envelope(payload, null)); break;
            case Deed.Answer { Payload: var payload }: await Write(context, Serialization.Serialize(payload)); break;
        }
    }

    private async Task Serve(WebSocket socket)
    {
        var buffer = new byte[1 << 20];
        try
        {
            while (true)
            {
                // One receive is read as one whole call, so a call has to fit the buffer of 1 <<
                // 20 = 1,048,576 bytes.
                var part = await socket.ReceiveAsync(buffer, CancellationToken.None);
                if (part.MessageType == WebSocketMessageType.Close) break;
                var call = Serialization.Deserialize<SocketCall>(Encoding.UTF8.GetString(buffer, 0, part.Count))!;
                Heard.Enqueue((call.Call!, call.Body!));
                var deed = Do(call.Call!, call.Body!);
                if (deed is Deed.SaySilent) continue;
                if (deed is Deed.HangUp)
                {
                    await socket.CloseOutputAsync(WebSocketCloseStatus.InternalServerError, "cut", CancellationToken.None);
                    return;
                }
                // The id of the call goes back with the reply, as a socket has no other tie
                // between the two. A socket has no status either, so a refusal is put in the
                // envelope.
                var reply = new SocketReply(call.Id, deed is Deed.Refuse refusal ? Envelope(null, Error(refusal)) : Envelope((deed as Deed.Answer)?.Payload, null));
                await socket.SendAsync(Encoding.UTF8.GetBytes(Serialization.Serialize(reply)), WebSocketMessageType.Text, true, CancellationToken.None);
            }
        }
        catch (WebSocketException)
        {
            // The game has left.
        }
        socket.Abort();
    }

    private Deed Do(string name, string body) => name switch
    {
        Routes.Status => new Deed.Answer(Status),
        Routes.DeviceLogin => Rule(name, body) is Deed.Refuse refusal ? refusal : new Deed.Answer(new TokenResponse { Token = Token(), ExpiresIn = 1 }),
        "refresh_auth_token" => new Deed.Answer(new TokenResponse { Token = Token(), ExpiresIn = 1 }),
        Routes.Account => new Deed.Answer(new AccountResponse { UserId = UserId, Username = UserId, DisplayName = UserId }),
        _ => Rule(name, body),
    };

    /// <summary>
    /// The user is read when the token is made, so a changed UserId shows from the next login or
    /// refresh on. The expiry is the last second a DateTimeOffset can hold, so the token itself
    /// doesn't run out during a test.
    /// </summary>
    private string Token() => Base64Url.EncodeToString(Encoding.UTF8.GetBytes(Serialization.Serialize(new SessionToken
    {
        UserId = UserId, ExpiresAt = DateTimeOffset.MaxValue.ToUnixTimeSeconds(), Variables = { ["game_build"] = "1", ["game_store"] = "-1" },
    }))) + ".signed";

    private static ApiError Error(Deed.Refuse refusal) => new() { StatusCode = refusal.Status, ServerErrorMessage = refusal.Message, RichMessage = new RichString(refusal.Key) };

    /// <summary>
    /// JToken.FromObject throws on null, so an empty payload is passed by it.
    /// </summary>
    private static string Envelope(object? payload, ApiError? error) =>
        Serialization.Serialize(new ServerResponse<JToken> { Successful = error is null, Error = error, Payload = payload is null ? null : JToken.FromObject(payload) });

    private static async Task Write(HttpListenerContext context, string text, int status = 200)
    {
        // This listener drops quiet lines after 15 seconds, just when a slow machine asks again.
        context.Response.KeepAlive = false;
        // Status and headers leave with the first bytes of the body, so they have to be set before
        // the write.
        context.Response.StatusCode = status;
        context.Response.ContentType = "application/json";
        await context.Response.OutputStream.WriteAsync(Encoding.UTF8.GetBytes(text));
        context.Response.Close();
    }
}
