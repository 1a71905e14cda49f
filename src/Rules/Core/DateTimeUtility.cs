using System.Globalization;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Core;

public enum CalendarType { Gregorian = 0, Persian = 1 }

/// <summary>Dates in the game's zone, in the calendar that the missions use.</summary>
public static class DateTimeUtility
{
    private static readonly PersianCalendar _persian = new();
    private static readonly GregorianCalendar _gregorian = new();

    private static Calendar Calendar => MissionCollection.Instance.CalendarType == CalendarType.Persian ? _persian : _gregorian;

    /// <summary>Year, month and day: 1403/01/07.</summary>
    public static string FormatGameDate(long unixSeconds)
    {
        var date = DateTimePro.ToZoneTime(DateTimeOffset.FromUnixTimeSeconds(unixSeconds)).DateTime;
        var calendar = Calendar;
        return string.Format(CultureInfo.InvariantCulture, "{0:0000}/{1:00}/{2:00}",
            calendar.GetYear(date), calendar.GetMonth(date), calendar.GetDayOfMonth(date));
    }

    public static bool IsToday(DateTimeOffset utcTime) => DateTimePro.ToZoneTime(utcTime).Date == DateTimePro.ZoneNowOffset.Date;

    public static bool IsYesterday(DateTimeOffset utcTime) =>
        DateTimePro.ToZoneTime(utcTime).Date == DateTimePro.ZoneNowOffset.Date.AddDays(-1);

    /// <summary>Whole days between two times, not dates.</summary>
    public static int GetDaysDiff(DateTimeOffset fromTime, DateTimeOffset toTime) => (toTime - fromTime).Days;

    public static int GetMonth(DateTime date) => Calendar.GetMonth(date);
    public static string? GetMonthName(int month) => DynamicTexts.Instance[$"MonthName_{month}"];

    public static int GetDaysInMonth(DateTime date)
    {
        var calendar = Calendar;
        return calendar.GetDaysInMonth(calendar.GetYear(date), calendar.GetMonth(date));
    }
}
