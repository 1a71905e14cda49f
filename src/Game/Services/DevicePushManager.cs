using Cowbell.Game.Net;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Game.Services;

/// <summary>
/// Keeps the reminders until they are due. A player who looks elsewhere then gets a notice of the desktop. Where there are none, or the game
/// was closed at that time, he reads the newest when he is at home next.
/// </summary>
internal sealed class DevicePushManager
{
    private const string Key = "Reminders";
    private const double ReadingTime = 5;

    private List<NotificationData>? _scheduled;
    private NotificationData? _due;
    private bool _isTelling, _isUnheard;

    public void ClearAllNotifications() => ScheduleNotifications([]);

    /// <summary>These, in place of all others.</summary>
    public void ScheduleNotifications(IReadOnlyList<NotificationData> notifications)
    {
        TakeDue();
        Keep([.. notifications]);
    }

    public void ShowWhatIsDue()
    {
        TakeDue();
        if (_due is null || _isTelling) return;
        var stage = Stage.Current;
        if (!stage.Root.All<IPlayerService>().All(service => service.Holds(_due)))
        {
            _due = null;
            return;
        }
        if (!stage.Screen.Watched && !_isUnheard && stage.Notify is { } notify) Tell(notify, _due).Go();
        else if (Visit.IsOpenToNews)
        {
            OverlayScreen.Instance.ShowMessage($"{_due.Title}\n{_due.Text}", ReadingTime);
            _due = null;
        }
    }

    /// <summary>Also what has come due since an earlier game was closed.</summary>
    private void TakeDue()
    {
        var now = TimeProvider.System.GetUtcNow().UtcDateTime;
        _scheduled ??= Read();
        // Asked in every frame, also of a battle: so it leaves nothing behind.
        NotificationData? newest = null;
        for (var i = 0; i < _scheduled.Count; i++)
            if (_scheduled[i].FireTime <= now && (newest is null || _scheduled[i].FireTime > newest.FireTime)) newest = _scheduled[i];
        if (newest is null) return;
        _due = newest;
        Forget(now);
    }

    private void Forget(DateTime until) => Keep(_scheduled!.FindAll(reminder => reminder.FireTime > until));

    private void Keep(List<NotificationData> reminders)
    {
        _scheduled = reminders;
        Preferences.Instance.Set(Key, Serialization.Serialize(reminders));
    }

    private async Task Tell(Func<string, string, Task<bool>> notify, NotificationData reminder)
    {
        _isTelling = true;
        // Once the desktop has said no, nobody asks it again.
        _isUnheard = !await notify(reminder.Title, reminder.Text);
        _isTelling = false;
        if (!_isUnheard && _due == reminder) _due = null;
    }

    private static List<NotificationData> Read()
    {
        try
        {
            return Serialization.Deserialize<List<NotificationData>>(Preferences.Instance.GetString(Key)) ?? [];
        }
        catch (JsonException)
        {
            // An older game wrote them otherwise; new ones are made at once.
            return [];
        }
    }
}
