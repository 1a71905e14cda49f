namespace Cowbell.Game.Services;

/// <summary>A reminder for a player who is away.</summary>
/// <param name="FireTime">When he shall read it, in universal time.</param>
/// <param name="Id">By which whoever has made it knows it again.</param>
public sealed record NotificationData(string Title, string Text, string Channel, DateTime FireTime, string Id = "")
{
    public const string DefaultChannel = "Default";

    /// <summary>With the texts `…_Notif_Title` and `…_Notif_Text`; null without a time or without words.</summary>
    public static NotificationData? Of(string id, DateTime? fireTime, string channel = DefaultChannel)
    {
        var (title, text) = (DynamicTexts.Instance[$"{id}_Notif_Title"], DynamicTexts.Instance[$"{id}_Notif_Text"]);
        return fireTime is not { } time || string.IsNullOrEmpty(title) || string.IsNullOrEmpty(text) ? null : new NotificationData(title, text, channel, time, id);
    }

    /// <summary>The device's time for a moment of the server's clock, both in Unix seconds; null for what is past or beyond all calendars.</summary>
    public static DateTime? GetFireTime(long targetTS, long serverNow)
    {
        var now = TimeProvider.System.GetUtcNow().UtcDateTime;
        if (serverNow < 1 || targetTS <= serverNow || targetTS > DateTimeOffset.MaxValue.ToUnixTimeSeconds()) return null;
        var wait = TimeSpan.FromSeconds(targetTS - serverNow);
        return wait > DateTime.MaxValue - now ? null : now + wait;
    }
}
