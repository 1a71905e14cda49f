/*
 * Passes each call on to the GameClock that Current finds, so static callers read and set the
 * clock of the account they act for, and nothing is stored here.
 */
namespace Cowbell.Rules.Core;

/// <summary>The clock of whoever asks: the <see cref="GameClock"/> in progress.</summary>
public static class DateTimePro
{
    /// <summary>
    /// Looked up anew at each use, since the clock may change between calls; throws
    /// InvalidOperationException when none is entered and Current.Elsewhere offers none.
    /// </summary>
    private static GameClock Clock => Current.Get<GameClock>();

    public static DateTimeOffset UtcNowOffset => Clock.UtcNowOffset;
    public static DateTimeOffset ZoneNowOffset => Clock.ZoneNowOffset;
    public static DateTime UtcNow => Clock.UtcNow;
    public static DateTime ZoneNow => Clock.ZoneNow;
    public static long UnixNow => Clock.UnixNow;
    public static DateTimeOffset Today => Clock.Today;
    public static DateTimeOffset NextDay => Clock.NextDay;
    public static int DayNumber => Clock.DayNumber;

    public static void SetZoneOffset(double minutes) => Clock.SetZoneOffset(minutes);
    public static void SetServerTime(string? timeStr) => Clock.SetServerTime(timeStr);
    public static bool IsInSameDay(DateTimeOffset utcTime1, DateTimeOffset utcTime2) => Clock.IsInSameDay(utcTime1, utcTime2);
    public static DateTimeOffset ToZoneTime(DateTimeOffset utcTime) => Clock.ToZoneTime(utcTime);
}
