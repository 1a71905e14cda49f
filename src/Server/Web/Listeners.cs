using System.Collections.Concurrent;
using System.Net.WebSockets;
using System.Text;
using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

namespace Cowbell.Server.Web;

/// <summary>The open sockets, and the news that they hear at once.</summary>
internal sealed class Listeners
{
    private const int MostOfOnePlayer = 8;

    /// <summary>Whoever doesn't read finds the rest stored.</summary>
    private const int MostWaiting = 32;

    private readonly ConcurrentDictionary<string, List<Listener>> _sockets = [];

    /// <summary>Null when the player has enough of them.</summary>
    public Listener? Add(string userId, WebSocket socket)
    {
        var sockets = _sockets.GetOrAdd(userId, _ => []);
        lock (sockets)
        {
            if (sockets.Count >= MostOfOnePlayer) return null;
            var listener = new Listener(socket);
            sockets.Add(listener);
            return listener;
        }
    }

    public void Remove(string userId, Listener listener)
    {
        if (!_sockets.TryGetValue(userId, out var sockets)) return;
        lock (sockets) sockets.Remove(listener);
    }

    /// <summary>Tells a player now, if he listens. Nobody waits for it.</summary>
    public void Push(string userId, Notification notification)
    {
        if (!_sockets.TryGetValue(userId, out var sockets)) return;
        Listener[] all;
        lock (sockets) all = [.. sockets];
        if (all.Length == 0) return;
        var frame = Encoding.UTF8.GetBytes(Serialization.Serialize(new SocketPush(SocketEvents.Notification, JObject.FromObject(notification, Serialization.Serializer))));
        foreach (var listener in all) _ = listener.Send(frame);
    }

    /// <summary>One socket, and how much it still has to hear.</summary>
    public sealed class Listener(WebSocket socket)
    {
        private int _waiting;

        public async Task Send(byte[] frame)
        {
            if (Interlocked.Increment(ref _waiting) <= MostWaiting)
                try
                {
                    await socket.SendAsync(frame, WebSocketMessageType.Text, true, CancellationToken.None);
                }
                catch (Exception error) when (error is WebSocketException or ObjectDisposedException or InvalidOperationException or OperationCanceledException)
                {
                    // He left meanwhile; the news is stored.
                }
            Interlocked.Decrement(ref _waiting);
        }
    }
}
