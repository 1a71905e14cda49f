using System.Globalization;

namespace Cowbell.Rules.Core;

/// <summary>One account's clock: the device's time, corrected by the server's, with days counted in the game's own zone.</summary>
public sealed class GameClock(TimeProvider device)
{
    private double _offsetMS;
    private double _zoneOffsetMin;

    public DateTimeOffset UtcNowOffset => device.GetUtcNow().AddMilliseconds(Math.Round(_offsetMS));
    public DateTimeOffset ZoneNowOffset => ToZoneTime(UtcNowOffset);
    public DateTime UtcNow => UtcNowOffset.UtcDateTime;
    public DateTime ZoneNow => ZoneNowOffset.DateTime;
    public long UnixNow => UtcNowOffset.ToUnixTimeSeconds();

    /// <summary>The last midnight in the game's zone.</summary>
    public DateTimeOffset Today
    {
        get
        {
            var now = ZoneNowOffset;
            return new DateTimeOffset(now.Date, now.Offset);
        }
    }

    /// <summary>The next midnight in the game's zone: when everything daily starts anew.</summary>
    public DateTimeOffset NextDay => Today.AddDays(1);

    /// <summary>Counts the days in the game's zone.</summary>
    public int DayNumber => (int)(ZoneNowOffset.Date - DateTime.UnixEpoch).TotalDays;

    public void SetZoneOffset(double minutes) => _zoneOffsetMin = minutes;

    /// <summary>Measures how far the device is off; a text that names no time changes nothing.</summary>
    public void SetServerTime(string? timeStr)
    {
        if (DateTimeOffset.TryParse(timeStr, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var server))
            _offsetMS = (server - device.GetUtcNow()).TotalMilliseconds;
    }

    public DateTimeOffset ToZoneTime(DateTimeOffset utcTime) => utcTime.ToOffset(TimeSpan.FromMinutes(_zoneOffsetMin));

    public bool IsInSameDay(DateTimeOffset utcTime1, DateTimeOffset utcTime2) =>
        ToZoneTime(utcTime1).Date == ToZoneTime(utcTime2).Date;
}
