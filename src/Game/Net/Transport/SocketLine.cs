using System.Collections.Concurrent;
using System.Net;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;
using Cowbell.Rules.Json;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net.Transport;

/// <summary>Something that the server said by itself, or what ended the line.</summary>
internal abstract record SocketNews
{
    public sealed record Push(SocketPush What) : SocketNews;

    /// <summary>A demand to update or to begin anew, in whatever frame it stood.</summary>
    public sealed record Demand(ApiError Error) : SocketNews;

    /// <summary>Without an error, the server has closed it.</summary>
    public sealed record End(string Reason, Exception? Error) : SocketNews;
}

/// <summary>The server refused to open a socket.</summary>
public sealed class SocketHandshakeException(HttpStatusCode status, Exception inner) : Exception($"The server refused the socket: {(int)status}.", inner)
{
    public HttpStatusCode Status { get; } = status;
}

/// <summary>
/// One open WebSocket, apart from the stage. Calls leave in the order in which they were made, answers find theirs by number,
/// and everything between is news. When it breaks it is over; the next one is a new line.
/// </summary>
internal sealed class SocketLine : IDisposable
{
    public const int LongestMessage = 262_144;

    private static readonly TimeSpan _sendLimit = TimeSpan.FromSeconds(10);

    // Where a server hangs, calls fail first. The sooner the line is known to be lost, the sooner they are made again by themselves.
    private static readonly TimeSpan _pause = TimeSpan.FromSeconds(5), _silence = TimeSpan.FromSeconds(8);

    private readonly ClientWebSocket _socket = new();
    private readonly Channel<SocketCall> _calls = System.Threading.Channels.Channel.CreateUnbounded<SocketCall>(new UnboundedChannelOptions { SingleReader = true });
    private readonly Channel<SocketNews> _news = System.Threading.Channels.Channel.CreateUnbounded<SocketNews>(new UnboundedChannelOptions { SingleReader = true });
    private readonly ConcurrentDictionary<long, TaskCompletionSource<string>> _waiting = [];
    private long _lastId;

    public bool IsOpen => _socket.State == WebSocketState.Open;

    /// <summary>Ends with a <see cref="SocketNews.End"/>.</summary>
    public ChannelReader<SocketNews> News => _news.Reader;

    public async Task Open(Uri address, IEnumerable<(string Name, string Value)> headers, CancellationToken token)
    {
        foreach (var (name, value) in headers) _socket.Options.SetRequestHeader(name, value);
        _socket.Options.KeepAliveInterval = _pause;
        _socket.Options.KeepAliveTimeout = _silence;
        _socket.Options.CollectHttpResponseDetails = true;
        try
        {
            await _socket.ConnectAsync(address, Web.Opener, token);
        }
        catch (WebSocketException error) when (_socket.HttpStatusCode != 0)
        {
            throw new SocketHandshakeException(_socket.HttpStatusCode, error);
        }
        _ = Task.Run(Receive, CancellationToken.None);
        _ = Task.Run(Send, CancellationToken.None);
    }

    /// <summary>Sends a call and waits for its answer. Who stops waiting doesn't take the call back.</summary>
    public Task<string> Call(string name, string body, CancellationToken token)
    {
        var id = Interlocked.Increment(ref _lastId);
        var answer = _waiting[id] = new TaskCompletionSource<string>(TaskCreationOptions.RunContinuationsAsynchronously);
        if (!_calls.Writer.TryWrite(new SocketCall(id, name, body))) Fail(id, new IOException("The socket is closed."));
        return Wait();

        async Task<string> Wait()
        {
            // Whoever called may stand still until this is over.
            try { return await answer.Task.WaitAsync(token).ConfigureAwait(false); }
            finally { _waiting.TryRemove(id, out _); }
        }
    }

    /// <summary>Says goodbye, as far as the token allows.</summary>
    public Task Close(CancellationToken token) => IsOpen ? _socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, token) : Task.CompletedTask;

    /// <summary>Gives the line up, and says so in the news.</summary>
    public void Break() => _socket.Abort();

    public void Dispose()
    {
        _calls.Writer.TryComplete();
        _socket.Dispose();
    }

    private async Task Send()
    {
        try
        {
            await foreach (var call in _calls.Reader.ReadAllAsync())
            {
                using var limit = new CancellationTokenSource(_sendLimit);
                await _socket.SendAsync(Encoding.UTF8.GetBytes(Serialization.Serialize(call)), WebSocketMessageType.Text, endOfMessage: true, limit.Token);
            }
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException or ObjectDisposedException or InvalidOperationException)
        {
            // The receiving half notices, and says so.
            _socket.Abort();
        }
    }

    private async Task Receive()
    {
        var buffer = new byte[LongestMessage];
        SocketNews.End? end = null;
        try
        {
            while (end is null)
            {
                var (length, type) = await ReadMessage(buffer);
                if (type == WebSocketMessageType.Close) end = new SocketNews.End(_socket.CloseStatusDescription ?? $"{_socket.CloseStatus}", null);
                else if (type == WebSocketMessageType.Binary || length > buffer.Length) LogManager.LogWarning($"Socket: {type} of {length} bytes ignored");
                else Sort(buffer.AsSpan(0, length));
            }
        }
        catch (Exception error)
        {
            end = new SocketNews.End(error.Message, error);
        }

        _calls.Writer.TryComplete();
        foreach (var id in _waiting.Keys) Fail(id, new IOException($"The socket closed before the answer came: {end.Reason}", end.Error));
        _news.Writer.TryWrite(end);
        _news.Writer.TryComplete();
    }

    /// <summary>One message; of one that is too long the length alone.</summary>
    private async Task<(int Length, WebSocketMessageType Type)> ReadMessage(byte[] buffer)
    {
        var length = 0;
        while (true)
        {
            // What doesn't fit is read over the message's beginning, which then is worthless anyway.
            var part = await _socket.ReceiveAsync(buffer.AsMemory(length < buffer.Length ? length : 0), CancellationToken.None);
            length += part.Count;
            if (part.EndOfMessage) return (length, part.MessageType);
        }
    }

    private void Sort(ReadOnlySpan<byte> frame)
    {
        if (GameApiErrorUtility.ParseSocketFrame(frame) is { } demand) _news.Writer.TryWrite(new SocketNews.Demand(demand));
        try
        {
            var read = Serialization.Deserialize<Frame>(Encoding.UTF8.GetString(frame));
            if (read is { Event: { } name, Data: { } data }) _news.Writer.TryWrite(new SocketNews.Push(new SocketPush(name, data)));
            else if (read is { Body: { } body } && _waiting.TryGetValue(read.Id, out var answer)) answer.TrySetResult(body);
        }
        catch (JsonException error)
        {
            LogManager.LogWarning($"Socket: a frame that can't be read was ignored: {error.Message}");
        }
    }

    private void Fail(long id, Exception error)
    {
        if (_waiting.TryGetValue(id, out var answer)) answer.TrySetException(error);
    }

    /// <summary>An answer or news: whichever members are there.</summary>
    private sealed record Frame(long Id, string? Body, string? Event, JToken? Data);
}
