using Cowbell.Game.Net;

namespace Cowbell.Game.Services;

/// <summary>
/// Hears from the server when something that the player did has counted. Whoever comes in fetches how things stand, so news that were kept
/// meanwhile are old.
/// </summary>
public sealed class UserNotificationController : SceneSingleton<UserNotificationController>
{
    protected override void Enabled()
    {
        base.Enabled();
        if (Dead) return;
        NotificationManager.Instance.Subscribe(NotificationType.DailyTaskUpdate, TakeTasks, loadOldNotif: false).Go();
        NotificationManager.Instance.Subscribe(NotificationType.AchievementUpdate, TakeAchievements, loadOldNotif: false).Go();
    }

    private void TakeTasks(Notification notification)
    {
        DailyMissionController.ApplySnapshot(NotificationManager.DeserializeNotifContent<DailyTaskNotification>(notification)?.MissionSnapshot);
        Stage.Messages.Send(new NotifUpdated());
    }

    private static void TakeAchievements(Notification notification) =>
        AchievementController.Instance.SetClaimableCount(NotificationManager.DeserializeNotifContent<int>(notification));
}
