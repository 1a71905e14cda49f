using System.Collections.Concurrent;
using System.Net.WebSockets;
using System.Text;
using Cowbell.Rules.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Server.Web;

/// <summary>The open sockets, and the news that they hear at once.</summary>
internal sealed class Listeners
{
    private const int MostOfOnePlayer = 8;

    private readonly ConcurrentDictionary<string, List<Listener>> _sockets = [];

    /// <summary>False when the player has enough of them.</summary>
    public bool Add(string userId, Listener listener)
    {
        var sockets = _sockets.GetOrAdd(userId, _ => []);
        lock (sockets)
        {
            if (sockets.Count >= MostOfOnePlayer) return false;
            sockets.Add(listener);
            return true;
        }
    }

    public void Remove(string userId, Listener listener)
    {
        if (!_sockets.TryGetValue(userId, out var sockets)) return;
        lock (sockets) sockets.Remove(listener);
    }

    /// <summary>Whether anybody else is there.</summary>
    public bool IsAlone(string userId) => _sockets.All(player => player.Key == userId || player.Value.Count == 0);

    /// <summary>Who plays on the server's own machine.</summary>
    public IReadOnlyList<string> AtHome => [.. _sockets.Where(static player =>
    {
        lock (player.Value) return player.Value.Exists(static socket => socket.IsAtHome);
    }).Select(static player => player.Key)];

    /// <summary>Tells a player now, if he listens; null for everybody. Nobody waits for it.</summary>
    public void Push(string? userId, Notification notification)
    {
        if (userId is null)
        {
            foreach (var player in _sockets.Keys) Push(player, notification);
            return;
        }
        if (!_sockets.TryGetValue(userId, out var sockets)) return;
        Listener[] all;
        lock (sockets) all = [.. sockets];
        if (all.Length == 0) return;
        var frame = Frame(SocketEvents.Notification, notification);
        foreach (var listener in all) listener.Tell(frame);
    }

    /// <summary>Something that the server says by itself.</summary>
    public static byte[] Frame(string name, object what) => Encoding.UTF8.GetBytes(Serialization.Serialize(new SocketPush(name, JObject.FromObject(what, Serialization.Serializer))));
}

/// <summary>One socket. It hears everything in the order in which it was said.</summary>
/// <param name="cut">Ends the line at once, also where nobody reads.</param>
/// <param name="isAtHome">Whether it comes from the server's own machine.</param>
internal sealed class Listener(WebSocket socket, Action cut, bool isAtHome, CancellationToken stopping)
{
    private const int MostNewsWaiting = 32;
    private const int MostStepsWaiting = 64;

    private readonly Lock _lock = new();
    private Task _last = Task.CompletedTask;
    private int _waiting;

    public bool IsAtHome => isAtHome;

    /// <summary>An answer. Whoever asked gets no other before he has it.</summary>
    public Task Answer(byte[] frame) => Send(frame);

    /// <summary>News. It is stored as well, so whoever doesn't read finds the rest there.</summary>
    public void Tell(byte[] frame)
    {
        if (Volatile.Read(ref _waiting) < MostNewsWaiting) _ = Send(frame);
    }

    /// <summary>A step of something that makes no sense with a gap. Whoever can't follow loses his line, comes back, and is told how things stand.</summary>
    public void Follow(byte[] frame)
    {
        if (Volatile.Read(ref _waiting) < MostStepsWaiting) _ = Send(frame);
        else cut();
    }

    private Task Send(byte[] frame)
    {
        lock (_lock) return _last = SendAfter(_last, frame);
    }

    private async Task SendAfter(Task before, byte[] frame)
    {
        Interlocked.Increment(ref _waiting);
        await before;
        try
        {
            await socket.SendAsync(frame, WebSocketMessageType.Text, true, stopping);
        }
        catch (Exception error) when (error is WebSocketException or ObjectDisposedException or InvalidOperationException or OperationCanceledException)
        {
            // He left meanwhile; whoever reads his line notices it, too.
        }
        Interlocked.Decrement(ref _waiting);
    }
}
