using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using Cowbell.Rules.Json;

namespace Cowbell.Server;

/// <summary>A player without a game: speaks to a server as the game does, for tests, measurements and trials.</summary>
public sealed class Guest : IDisposable
{
    /// <summary>
    /// 1 &lt;&lt; 20 is 1,048,576 bytes: the room for one whole socket frame, all its parts
    /// together. HTTP answers don't pass through it.
    /// </summary>
    private const int LongestAnswer = 1 << 20;

    private readonly string _serverKey;
    private readonly SocketsHttpHandler _lines;
    private readonly HttpClient _http;
    /// <summary>
    /// Reused by each ReadFrame, which copies the text out before it returns; two reads at once
    /// would overwrite each other.
    /// </summary>
    private readonly byte[] _buffer = new byte[LongestAnswer];
    private ClientWebSocket? _socket;
    /// <summary>
    /// Ask raises it before use, so the first call has id 1. It runs on when Connect opens a new
    /// socket.
    /// </summary>
    private long _lastCall;

    /// <param name="household">Servers let only so many come from one address. From 1 on it is another one, where the system has them all.</param>
    public Guest(int port, string serverKey, string? secret = null, int household = 0)
    {
        _serverKey = serverKey;
        Address = new Uri($"http://127.0.0.1:{port}/");
        // However much it asks at once, it needs no more lines than a game.
        _lines = new SocketsHttpHandler { MaxConnectionsPerServer = 32 };
        if (household > 0) _lines.ConnectCallback = async (context, stop) =>
        {
            var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
            socket.Bind(new IPEndPoint(new IPAddress([127, 0, 0, (byte)(1 + household)]), 0));
            await socket.ConnectAsync(context.DnsEndPoint, stop);
            return new NetworkStream(socket, ownsSocket: true);
        };
        _http = new HttpClient(_lines) { BaseAddress = Address, Timeout = TimeSpan.FromSeconds(30) };
        _http.DefaultRequestHeaders.Add(Routes.ServerKeyHeader, serverKey);
        // 32 random bytes make 64 hex digits. Whoever wants to sign in with the same secret later
        // has to keep it and hand it in.
        Secret = secret ?? Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(32));
    }

    public Uri Address { get; }

    /// <summary>What this installation signs in with.</summary>
    public string Secret { get; }

    public string Token { get; private set; } = "";
    /// <summary>
    /// Read out of the token itself, without asking the server.
    /// </summary>
    public string UserId => SessionToken.Read(Token)?.UserId ?? "";

    public bool IsConnected => _socket?.State == WebSocketState.Open;

    /// <summary>News that came over the socket between the answers.</summary>
    public List<SocketPush> Heard { get; } = [];

    /// <summary>
    /// Throws on any status but success, before the token is touched, so a failed attempt leaves
    /// the former session in use.
    /// </summary>
    public async Task<TokenResponse> SignIn()
    {
        var body = Serialization.Serialize(new DeviceLoginRequest(Secret) { Build = 1, Store = StoreType.General });
        // The epoch's own count of seconds, so this is "0" whatever the clock says.
        var time = DateTimeOffset.UnixEpoch.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        using var request = new HttpRequestMessage(HttpMethod.Post, Routes.DeviceLogin) { Content = new StringContent(body) };
        request.Headers.Add(Routes.TimeHeader, time);
        // The hash covers path, body and time in this order, and has to be made from the very
        // strings that are sent; hence body and time are each built once.
        request.Headers.Add(Routes.HashHeader, Routes.CreateUniqueHash(Routes.DeviceLogin + body + time));
        using var response = await _http.SendAsync(request);
        var text = await response.Content.ReadAsStringAsync();
        if (!response.IsSuccessStatusCode) throw new HttpRequestException($"Signing in: {(int)response.StatusCode} {text}", null, response.StatusCode);
        var token = Serialization.Deserialize<TokenResponse>(text)!;
        Use(token.Token!);
        return token;
    }

    /// <summary>Goes on as the player of this token.</summary>
    public void Use(string token)
    {
        Token = token;
        // Holds for HTTP requests from now on. A socket that is already open keeps the token it
        // was connected with, until the next Connect.
        _http.DefaultRequestHeaders.Authorization = new AuthenticationHeaderValue("Bearer", token);
    }

    /// <summary>
    /// Hands back the response whatever its status, and the caller disposes of it. Headers go out
    /// unvalidated, so a test can send malformed values too.
    /// </summary>
    public Task<HttpResponseMessage> Send(HttpMethod method, string path, string? body = null, params (string Name, string Value)[] headers)
    {
        var request = new HttpRequestMessage(method, path) { Content = body is null ? null : new StringContent(body) };
        foreach (var (name, value) in headers) request.Headers.TryAddWithoutValidation(name, value);
        return _http.SendAsync(request);
    }

    public async Task<T> Get<T>(string path)
    {
        using var response = await Send(HttpMethod.Get, path);
        var text = await response.Content.ReadAsStringAsync();
        // Comes before the general status check, so that a 401 is explained instead of merely
        // reported.
        RequireSession(response, text);
        response.EnsureSuccessStatusCode();
        return Serialization.Deserialize<T>(text)!;
    }

    /// <summary>A call over HTTP.</summary>
    public Task<ServerResponse<TReply>> Call<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : class => Call<TReply>(call.Name, request, call.IsCompressed);

    /// <summary>A call over the socket.</summary>
    public Task<ServerResponse<TReply>> Ask<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : class => Ask<TReply>(call.Name, request, call.IsCompressed);

    /// <summary>A call over HTTP; refusals come back in the same form as over the socket.</summary>
    public async Task<ServerResponse<T>> Call<T>(string name, object request, bool compressed = false)
    {
        // The same flag governs how the request is written and how a successful answer is read; an
        // error is read without it.
        using var response = await Send(HttpMethod.Post, $"{Routes.Rpc}?id={Uri.EscapeDataString(name)}", Serialization.Serialize(request, compressed));
        var text = await response.Content.ReadAsStringAsync();
        RequireSession(response, text);
        return response.IsSuccessStatusCode
            ? Serialization.Deserialize<ServerResponse<T>>(text, compressed)!
            : new ServerResponse<T> { Error = Serialization.Deserialize<ApiError>(text) };
    }

    /// <summary>No call can be answered without a session, so that is no refusal that a test wants to read.</summary>
    private void RequireSession(HttpResponseMessage response, string text)
    {
        if (response.StatusCode != HttpStatusCode.Unauthorized) return;
        var session = SessionToken.Read(Token) is { } token ? $"The session of {token.UserId} holds no longer" : "This guest has no session";
        throw new HttpRequestException($"{session}: call SignIn() first, also when the clock was moved. The server says {text}", null, response.StatusCode);
    }

    /// <summary>
    /// Needs a token first, as it is sent in the handshake. A socket from before is dropped, but
    /// what was Heard stays.
    /// </summary>
    public async Task Connect()
    {
        _socket?.Dispose();
        _socket = new ClientWebSocket();
        _socket.Options.SetRequestHeader(Routes.ServerKeyHeader, _serverKey);
        _socket.Options.SetRequestHeader(Routes.AuthorizationHeader, $"Bearer {Token}");
        // Going through the shared handler gives the socket the household's address as well. The
        // invoker ends with this method, so it must not take the handler with it, which HTTP calls
        // still need.
        using var invoker = new HttpMessageInvoker(_lines, disposeHandler: false);
        await _socket.ConnectAsync(new Uri($"ws://{Address.Authority}/{Routes.Socket}"), invoker, CancellationToken.None);
    }

    /// <summary>A call over the socket.</summary>
    public async Task<ServerResponse<T>> Ask<T>(string name, object request, bool compressed = false)
    {
        var id = ++_lastCall;
        await SendFrame(Encoding.UTF8.GetBytes(Serialization.Serialize(new SocketCall(id, name, Serialization.Serialize(request, compressed)))));
        while (true)
        {
            var frame = await ReadFrame() ?? throw new WebSocketException("The server closed the socket.");
            // The raw text decides: a frame with "Event" in quotes is news and the wait goes on.
            // Any other must be the reply to this id, or the call throws.
            if (!frame.Contains("\"Event\"", StringComparison.Ordinal))
                return Serialization.Deserialize<SocketReply>(frame) is { } reply && reply.Id == id
                    ? Serialization.Deserialize<ServerResponse<T>>(reply.Body, compressed)!
                    : throw new InvalidDataException($"Expected the answer to call {id}, came {frame}");
            Heard.Add(Serialization.Deserialize<SocketPush>(frame)!);
        }
    }

    public Task SendFrame(byte[] frame, WebSocketMessageType type = WebSocketMessageType.Text) =>
        _socket!.SendAsync(frame, type, endOfMessage: true, CancellationToken.None);

    /// <summary>The next frame's text; null when the server has closed.</summary>
    public async Task<string?> ReadFrame()
    {
        var length = 0;
        while (true)
        {
            // Each part lands behind the former: after one of 4000 bytes the next starts at index
            // 4000. Decoding waits for the last part, since a character of several bytes may be
            // split between two.
            var part = await _socket!.ReceiveAsync(_buffer.AsMemory(length), CancellationToken.None);
            if (part.MessageType == WebSocketMessageType.Close) return null;
            length += part.Count;
            if (part.EndOfMessage) return Encoding.UTF8.GetString(_buffer, 0, length);
        }
    }

    public void Dispose()
    {
        _socket?.Dispose();
        // Disposes of the shared handler too, and with it the connections.
        _http.Dispose();
    }
}
