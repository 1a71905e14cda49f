using Cowbell.Game.Net.Entry;
using Cowbell.Game.Net.Transport;
using Cowbell.Rules.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net;

/// <summary>
/// Brings the server's news to the services that asked for them: live ones as they come, stored ones at the start and whenever the line was lost.
/// The same notification may come both ways.
/// </summary>
public sealed class NotificationManager : SceneSingleton<NotificationManager>, IPlayerService
{
    private const int MostStored = 100;

    private readonly Dictionary<NotificationType, List<Action<Notification>>> _notificationHandlers = [];
    private readonly List<Notification> _persistentNotifications = [];

    /// <summary>Those who also want what came while nobody could hear it, and what they know already.</summary>
    private readonly HashSet<(NotificationType Code, Action<Notification> Handler)> _readers = [];

    private readonly HashSet<string> _told = [];
    private Task? _loadingNotifications;
    private bool _hasLoadedNotifications, _hasAsked;
    private GameServerSocket? _socket;

    /// <summary>Hears of one kind of news from now on; with <paramref name="loadOldNotif"/> also of those that the server has kept.</summary>
    public async Task Subscribe(NotificationType code, Action<Notification> handler, bool loadOldNotif)
    {
        if (!_notificationHandlers.TryGetValue(code, out var handlers)) _notificationHandlers[code] = handlers = [];
        if (handlers.Contains(handler)) return;
        handlers.Add(handler);
        if (!loadOldNotif) return;
        _readers.Add((code, handler));

        bool IsWanted() => Active && handlers.Contains(handler);
        await Frames.Until(() => !IsWanted() || GameServerManager.Instance.Session is not null, Lifetime);
        if (!IsWanted() || !GameServerManager.Instance.EnsureSession()) return;
        foreach (var notification in (await LoadServerNotifications()).ToArray())
            if (notification.Code == code && IsWanted())
            {
                _told.Add(notification.Id);
                Tell(handler, notification);
            }
    }

    public void UnSubscribe(NotificationType code, Action<Notification> handler)
    {
        _notificationHandlers.GetValueOrDefault(code)?.Remove(handler);
        _readers.Remove((code, handler));
    }

    /// <summary>What the server has kept; asked for once, however many want it.</summary>
    public async Task<IReadOnlyList<Notification>> LoadServerNotifications()
    {
        if (_hasLoadedNotifications) return _persistentNotifications;
        var generation = GameEntryController.Generation;
        var loading = _loadingNotifications ??= Fetch(generation);
        await loading;
        if (_loadingNotifications == loading) _loadingNotifications = null;
        return generation == GameEntryController.Generation ? _persistentNotifications : [];
    }

    /// <summary>Takes notifications from the server that have done their work.</summary>
    public async Task<bool> Delete(params string[] ids)
    {
        var server = GameServerManager.Instance;
        if (!server.EnsureSession()) return false;
        try
        {
            await server.Client!.DeleteNotifications(server.Session!, [.. ids], GameEntryController.ConnectionToken);
            _persistentNotifications.RemoveAll(notification => ids.Contains(notification.Id));
            return true;
        }
        catch (Exception error)
        {
            LogManager.Log($"NotificationError: {error.Message}");
            return false;
        }
    }

    /// <summary>The news itself; the type's default where there is none.</summary>
    public static T? DeserializeNotifContent<T>(Notification notification)
    {
        try
        {
            return Serialization.Deserialize<JObject>(notification.Content)?["Value"] is { } value ? Serialization.Deserialize<T>(value) : default;
        }
        catch (Exception error)
        {
            LogManager.LogError($"DeserializeError: {error.Message}");
            return default;
        }
    }

    protected override void Enabled()
    {
        base.Enabled();
        if (Dead) return;
        GameServerManager.Instance.OnSocketInitialized += BindSocket;
        GameServerManager.Instance.OnSocketConnected += CatchUp;
        GameServerManager.Instance.OnConnectionReset += ResetSession;
        BindSocket();
    }

    protected override void Disabled()
    {
        if (_socket is not null) _socket.ReceivedNotification -= Receive;
        _socket = null;
        if (GameServerManager.TryGetInstance is not { } server) return;
        server.OnSocketInitialized -= BindSocket;
        server.OnSocketConnected -= CatchUp;
        server.OnConnectionReset -= ResetSession;
    }

    private void BindSocket()
    {
        if (_socket is not null) _socket.ReceivedNotification -= Receive;
        _socket = GameServerManager.Instance.Socket;
        if (_socket is not null) _socket.ReceivedNotification += Receive;
    }

    /// <summary>What was stored for one player or connection is not the next one's.</summary>
    public void ResetSession()
    {
        _persistentNotifications.Clear();
        _loadingNotifications = null;
        _hasLoadedNotifications = _hasAsked = false;
        _told.Clear();
    }

    /// <summary>The line stands again: what the server has kept meanwhile is told now, and not at the next start.</summary>
    private void CatchUp()
    {
        // The line may have broken over the first question.
        if (_hasAsked && _loadingNotifications is null) TellMissed().Go();
    }

    private async Task TellMissed()
    {
        _persistentNotifications.Clear();
        _hasLoadedNotifications = false;
        foreach (var notification in (await LoadServerNotifications()).Where(notification => !_told.Contains(notification.Id)).ToArray())
        {
            _told.Add(notification.Id);
            foreach (var (code, handler) in _readers.ToArray())
                if (code == notification.Code) Tell(handler, notification);
        }
    }

    private void Receive(Notification notification)
    {
        _told.Add(notification.Id);
        LogManager.Log($"Notif: {notification.Code} {notification.Id}");
        foreach (var handler in _notificationHandlers.GetValueOrDefault(notification.Code)?.ToArray() ?? []) Tell(handler, notification);
    }

    private static void Tell(Action<Notification> handler, Notification notification)
    {
        try { handler(notification); }
        catch (Exception error) { LogManager.LogError($"NotificationError: {error.Message}"); }
    }

    private async Task Fetch(int generation)
    {
        var server = GameServerManager.Instance;
        _hasAsked = true;
        try
        {
            var stored = await server.Client!.ListNotifications(server.Session!, MostStored, GameEntryController.ConnectionToken);
            if (generation != GameEntryController.Generation) return;
            _persistentNotifications.AddRange(stored);
            _hasLoadedNotifications = true;
        }
        catch (Exception error)
        {
            // Whoever asks next tries again.
            LogManager.Log($"NotificationError: {error.Message}");
        }
    }
}
