using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.Services;

/// <summary>
/// Hears from the other services that the reminders for an absent player have changed. A desktop shows none while the game is closed,
/// so the wish is only noted.
/// </summary>
public sealed class PushNotificationManager : SceneSingleton<PushNotificationManager>, IPlayerService
{
    private int _generation;
    private string? _userId;
    private bool _isReady;

    /// <summary>Whether the reminders on the device are no longer those that they should be.</summary>
    public bool IsScheduleRequested { get; private set; }

    /// <summary>A player has come in, and everything that he could be reminded of is there.</summary>
    public void OnLoggedIn()
    {
        (_generation, _userId) = (GameEntryController.Generation, GameServerManager.TryGetInstance?.Session?.UserId);
        _isReady = !string.IsNullOrEmpty(_userId);
        SetLocalNotifications();
    }

    public void ResetSession() => (_userId, _isReady, IsScheduleRequested) = (null, false, false);

    /// <summary>Something that a reminder depends on has changed.</summary>
    public void SetLocalNotifications()
    {
        if (IsCurrentSession()) IsScheduleRequested = true;
    }

    public bool IsCurrentSession() => _isReady && _generation == GameEntryController.Generation && _userId == GameServerManager.TryGetInstance?.Session?.UserId;
}
