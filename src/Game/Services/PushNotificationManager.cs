using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.Services;

/// <summary>Decides what a player who looks elsewhere is reminded of. Whenever something has changed on which that depends, all reminders are made anew.</summary>
public sealed class PushNotificationManager : SceneSingleton<PushNotificationManager>, IPlayerService
{
    /// <summary>From here to there by the device's clock nobody wants to hear of the challenge of the day.</summary>
    private const int Evening = 22, Morning = 10;

    private readonly DevicePushManager _device = new();
    private int _generation;
    private string? _userId;
    private bool _isReady, _isScheduleRequested;

    /// <summary>A player has come in, and everything that he could be reminded of is there.</summary>
    public void OnLoggedIn()
    {
        (_generation, _userId) = (GameEntryController.Generation, GameServerManager.TryGetInstance?.Session?.UserId);
        _isReady = !string.IsNullOrEmpty(_userId);
        SetLocalNotifications();
    }

    public void FollowServer() => SetLocalNotifications();

    public void ResetSession()
    {
        (_userId, _isReady, _isScheduleRequested) = (null, false, false);
        _device.ClearAllNotifications();
    }

    /// <summary>What can be done until midnight is over with the day.</summary>
    public bool Holds(NotificationData reminder) =>
        Array.Find(PushNotificationCollection.Instance.Notifications ?? [], definition => definition?.Ids?.Contains(reminder.Id) == true) is not { } written || IsWanted(written, reminder.FireTime.ToLocalTime(), TimeProvider.System.GetLocalNow().DateTime);

    /// <summary>Something that a reminder depends on has changed.</summary>
    public void SetLocalNotifications()
    {
        if (IsCurrentSession()) _isScheduleRequested = true;
    }

    public bool IsCurrentSession() => _isReady && _generation == GameEntryController.Generation && _userId == GameServerManager.TryGetInstance?.Session?.UserId;

    /// <summary>When a reminder is due; null for never. One for a certain hour spares the night.</summary>
    /// <param name="now">By the device's clock.</param>
    public static DateTime? GetNotificationFireTime(NotificationDefBase definition, DateTime now)
    {
        var start = now.AddSeconds(definition.DelaySeconds);
        if (!definition.ScheduleAtSpecificHour) return start;
        if (definition.Hour is < 0 or > 23) return null;
        var time = start.Date.AddHours(definition.Hour);
        if (time < start) time = time.AddDays(1);
        return time.Hour switch
        {
            >= Evening => time.Date.AddDays(1).AddHours(Morning),
            < Morning => time.Date.AddHours(Morning),
            _ => time,
        };
    }

    // Many things change at once, and one look afterwards is enough.
    protected override void Update()
    {
        if (_isScheduleRequested && IsCurrentSession()) RebuildNotifications();
        _isScheduleRequested = false;
        _device.ShowWhatIsDue();
    }

    private void RebuildNotifications()
    {
        var now = TimeProvider.System.GetLocalNow().DateTime;
        var written = (PushNotificationCollection.Instance.Notifications ?? []).OfType<NotificationDefBase>().Select(definition => Find(definition, now));
        _device.ScheduleNotifications([.. written.Concat(Stage.Root.All<IPlayerService>().SelectMany(service => service.Reminders)).OfType<NotificationData>()]);
    }

    private static NotificationData? Find(NotificationDefBase definition, DateTime now)
    {
        var time = GetNotificationFireTime(definition, now);
        if (!IsWanted(definition, time, now) || definition.Ids is not { Length: > 0 } ids) return null;
        var id = definition.Type == PushNotificationType.ChallengeReminder && !ProfileLevel.Reaches(ChallengeCollection.Instance.UnlockLevel) ? "Comeback_168" : ids[Stage.Current.Dice.Next(ids.Length)];
        return NotificationData.Of(id, time?.ToUniversalTime(), definition.Channel);
    }

    private static bool IsWanted(NotificationDefBase definition, DateTime? time, DateTime now) => definition switch
    {
        ComebackNotificationDef comeback => UserWallet.Instance[LevelCollection.Instance.GetCampaign(0)?.LevelId ?? ""] is var level && level >= comeback.MinLevel && level <= comeback.MaxLevel,
        // Tomorrow there is another one.
        { Type: PushNotificationType.DeathLineNotFinished } => time?.Date == now.Date && UserDeathLine.Instance.IsTodayDataReady() && UserDeathLine.Instance.CanGoOn(),
        { Type: PushNotificationType.ChallengeNotFinished } => time?.Date == now.Date && ChallengeCollection.Instance.GetPlayableChallengesCount() > 0,
        { Type: PushNotificationType.DeathLineReminder } => UserDeathLine.Instance.IsUnlocked(),
        _ => true,
    };
}
