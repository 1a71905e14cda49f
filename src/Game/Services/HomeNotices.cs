using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;

namespace Cowbell.Game.Services;

/// <summary>Notices of one kind from the server. The player sees each once, when he is at home and nothing else wants him; until then the server keeps it.</summary>
public abstract class HomeNotices<TSelf, TNotice>(NotificationType about, int popUp) : SceneSingleton<TSelf>, IPlayerService where TSelf : HomeNotices<TSelf, TNotice>, new() where TNotice : class
{
    private const double PauseBeforeRetry = 5;

    private readonly List<Notification> _notifications = [];
    private double _retryAfter;
    private bool _isShowing;

    /// <summary>Also those that came while he was away.</summary>
    public void OnLoggedIn() => NotificationManager.Instance.Subscribe(about, QueueNotification, loadOldNotif: true).Go();

    public void ResetSession()
    {
        NotificationManager.TryGetInstance?.UnSubscribe(about, QueueNotification);
        _notifications.Clear();
        (_isShowing, _retryAfter) = (false, 0);
    }

    protected override void Update()
    {
        if (_notifications.Count == 0 || _isShowing || Clock.Real.Time < _retryAfter) return;
        if (Visit.IsOpenToNews) Show(_notifications[0]).Go();
    }

    /// <summary>The same one may come twice, at once and from what the server keeps.</summary>
    private void QueueNotification(Notification notification)
    {
        if (Read(notification) is { } notice && IsValid(notice) && !_notifications.Exists(known => known.Id == notification.Id)) _notifications.Add(notification);
    }

    private async Task Show(Notification notification)
    {
        var player = Orders.Instance.Player;
        _isShowing = true;
        var navigation = NavigationController.Instance;
        var isSeen = await navigation.NavigateToViewAsync(popUp, Read(notification));
        if (isSeen) await Frames.Until(() => player.IsCancellationRequested || navigation.FindViewInStack(popUp) is null, Lifetime);
        if (player.IsCancellationRequested) return;
        _isShowing = false;
        _notifications.Remove(notification);
        if (isSeen) await NotificationManager.Instance.Delete(notification.Id);
        else
        {
            _notifications.Add(notification);
            _retryAfter = Clock.Real.Time + PauseBeforeRetry;
            LogManager.LogWarning("Game notification will be shown when Home is ready.");
        }
    }

    private static TNotice? Read(Notification notification) => NotificationManager.DeserializeNotifContent<TNotice>(notification);

    /// <summary>Whether there is something to show.</summary>
    protected abstract bool IsValid(TNotice notice);
}
