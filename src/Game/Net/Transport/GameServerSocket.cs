using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net.Transport;

/// <summary>The signed-in player's line to the server, as the stage sees it: calls, news, and live matches. It can be opened again and again.</summary>
public sealed class GameServerSocket(GameStatusConnectionData server) : IDisposable
{
    private SocketLine? _line;

    /// <summary>The server hung up, or the line broke. Who closes it himself isn't told.</summary>
    public event Action<string>? Closed;
    public event Action<Exception>? Failed;

    /// <summary>A demand to update or to begin anew.</summary>
    public event Action<ApiError>? Demanded;

    public event Action<Notification>? ReceivedNotification;
    public event Action<MatchmakerMatched>? ReceivedMatchmakerMatched;
    public event Action<MatchState>? ReceivedMatchState;
    public event Action<MatchPresence>? ReceivedMatchPresence;

    public bool IsConnected => _line is { IsOpen: true };

    public async Task ConnectAsync(GameSession session, TimeSpan limit, CancellationToken token)
    {
        const string language = "en";
        var address = new UriBuilder(new Uri(server.ApiEndpoint, Routes.Socket))
        {
            Scheme = server.Scheme == Uri.UriSchemeHttps ? Uri.UriSchemeWss : Uri.UriSchemeWs,
            Query = $"lang={language}&status=false",
        }.Uri;
        var line = new SocketLine();
        try
        {
            await Outside.Run(async () =>
            {
                using var patience = CancellationTokenSource.CreateLinkedTokenSource(token);
                patience.CancelAfter(limit);
                await line.Open(address, Web.Identity(server, session), patience.Token);
            });
        }
        catch
        {
            line.Dispose();
            throw;
        }
        _line?.Dispose();
        _line = line;
        Hear(line).Go();
    }

    public async Task CloseAsync(CancellationToken token)
    {
        if (_line is not { } line) return;
        _line = null;
        try { await Outside.Run(() => line.Close(token)); }
        finally { line.Dispose(); }
    }

    /// <summary>Lets go of the line without a word.</summary>
    public void Dispose()
    {
        _line?.Dispose();
        _line = null;
    }

    /// <summary>A remote call: text in, text out.</summary>
    public async Task<string> Rpc(string name, string body, CancellationToken token)
    {
        if (_line is not { } line) throw new IOException("The socket is not open.");
        // It takes its place in the order now; only the answer is waited for elsewhere.
        var answer = line.Call(name, body, token);
        try
        {
            return await Outside.Run(() => answer, name);
        }
        catch (OperationCanceledException)
        {
            // Answers come in order: where one stays out, so do the next.
            line.Break();
            throw;
        }
    }

    /// <summary>A call that only an open line can carry.</summary>
    /// <exception cref="ApiException">It was refused.</exception>
    public async Task<TReply> Ask<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request, CancellationToken token) where TRequest : class
    {
        var answer = Serialization.Deserialize<ServerResponse<TReply>>(await Rpc(call.Name, Serialization.Serialize(request), token));
        return answer is { Successful: true } ? answer.Payload! : throw GameUpdateController.Refuse(answer?.Error ?? new ApiError());
    }

    private async Task Hear(SocketLine line)
    {
        while (line == _line && await Outside.Listen(() => line.News.WaitToReadAsync().AsTask(), "the socket's news"))
            while (line == _line && line.News.TryRead(out var news))
                switch (news)
                {
                    case SocketNews.Push { What: var push }: Tell(push); break;
                    case SocketNews.Demand { Error: var error }: Demanded?.Invoke(error); break;
                    case SocketNews.End { Error: { } error }: Failed?.Invoke(error); break;
                    case SocketNews.End { Reason: var reason }: Closed?.Invoke(reason); break;
                }
    }

    private void Tell(SocketPush push)
    {
        try
        {
            switch (push.Event)
            {
                case SocketEvents.Notification: ReceivedNotification?.Invoke(Read<Notification>(push)); break;
                case SocketEvents.MatchmakerMatched: ReceivedMatchmakerMatched?.Invoke(Read<MatchmakerMatched>(push)); break;
                case SocketEvents.MatchState: ReceivedMatchState?.Invoke(Read<MatchState>(push)); break;
                case SocketEvents.MatchPresence: ReceivedMatchPresence?.Invoke(Read<MatchPresence>(push)); break;
                default: LogManager.Log($"Socket: nobody knows the event {push.Event}"); break;
            }
        }
        catch (JsonException error)
        {
            LogManager.LogWarning($"Socket: {push.Event} can't be read: {error.Message}");
        }
    }

    private static T Read<T>(SocketPush push) => Serialization.Deserialize<T>(push.Data) ?? throw new JsonException("nothing in it");
}
