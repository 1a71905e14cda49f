namespace Cowbell.Game.Services;

/// <summary>A reminder for a player who is away.</summary>
public sealed record NotificationData(string Title, string Text, string Channel, DateTime FireTime)
{
    /// <summary>The device's time for a moment of the server's clock, both in Unix seconds; null for what is past or beyond all calendars.</summary>
    public static DateTime? GetFireTime(long targetTS, long serverNow)
    {
        var now = TimeProvider.System.GetUtcNow().UtcDateTime;
        if (serverNow < 1 || targetTS <= serverNow || targetTS > DateTimeOffset.MaxValue.ToUnixTimeSeconds()) return null;
        var wait = TimeSpan.FromSeconds(targetTS - serverNow);
        return wait > DateTime.MaxValue - now ? null : now + wait;
    }
}
