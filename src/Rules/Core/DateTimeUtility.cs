using System.Globalization;
using Cowbell.Rules.Content;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Core;

public enum CalendarType { Gregorian = 0, Persian = 1 }

/// <summary>Dates in the game's zone, in the calendar that the missions use.</summary>
[Kept("The game counts dates, and no spans of whole days.", nameof(GetDaysDiff))]
public static class DateTimeUtility
{
    private static readonly PersianCalendar _persian = new();
    private static readonly GregorianCalendar _gregorian = new();

    private static Calendar Calendar => Find(MissionCollection.Instance.CalendarType);

    private static Calendar Find(CalendarType type) => type == CalendarType.Persian ? _persian : _gregorian;

    /// <summary>In which dates are read: English has no Persian ones.</summary>
    private static Calendar Spoken => Current.Find<GameContent>() is { Language: Language.English } ? _gregorian : Calendar;

    /// <summary>Year, month and day: 1403/01/07.</summary>
    public static string FormatGameDate(long unixSeconds)
    {
        var date = DateTimePro.ToZoneTime(DateTimeOffset.FromUnixTimeSeconds(unixSeconds)).DateTime;
        var calendar = Spoken;
        return string.Format(CultureInfo.InvariantCulture, "{0:0000}/{1:00}/{2:00}",
            calendar.GetYear(date), calendar.GetMonth(date), calendar.GetDayOfMonth(date));
    }

    public static bool IsToday(DateTimeOffset utcTime) => DateTimePro.IsInSameDay(utcTime, DateTimePro.ZoneNowOffset);

    public static bool IsYesterday(DateTimeOffset utcTime) =>
        DateTimePro.ToZoneTime(utcTime).Date == DateTimePro.ZoneNowOffset.Date.AddDays(-1);

    /// <summary>Whole days between two times, not dates.</summary>
    public static int GetDaysDiff(DateTimeOffset fromTime, DateTimeOffset toTime) => (toTime - fromTime).Days;

    /// <summary>From the first midnight to the last of some days that come every year, this time or the next. They may go on past the new year.</summary>
    /// <param name="first">Month and day, such as 12/20.</param>
    /// <exception cref="FormatException">It is no day of that calendar.</exception>
    public static (DateTimeOffset Start, DateTimeOffset End) FindDaysOfYear(string first, string last, DateTimeOffset now, CalendarType type)
    {
        var calendar = Find(type);
        var lasts = string.CompareOrdinal(last, first) < 0 ? 1 : 0;
        for (var year = calendar.GetYear(now.DateTime) - 1; ; year++)
            if (At(year + lasts, last).AddDays(1) is var end && end > now) return (At(year, first), end);

        DateTimeOffset At(int year, string day)
        {
            if (day.Split('/') is [var month, var date] && int.TryParse(month, NumberStyles.None, CultureInfo.InvariantCulture, out var m) && int.TryParse(date, NumberStyles.None, CultureInfo.InvariantCulture, out var d)
                && m is >= 1 and <= 12 && d >= 1 && d <= calendar.GetDaysInMonth(year, m)) return new DateTimeOffset(calendar.ToDateTime(year, m, d, 0, 0, 0, 0), now.Offset);
            throw new FormatException($"expected month/day, found '{day}'");
        }
    }

    /// <summary>Day and month as people say them.</summary>
    public static (string Day, string Month) SayDay(DateTimeOffset date) =>
        Spoken is var calendar && calendar == _gregorian ? (date.Day.ToString(CultureInfo.InvariantCulture), date.ToString("MMMM", CultureInfo.InvariantCulture))
        : (calendar.GetDayOfMonth(date.DateTime).ToString(CultureInfo.InvariantCulture), GetMonthName(calendar.GetMonth(date.DateTime)) ?? "");

    public static int GetMonth(DateTime date) => Calendar.GetMonth(date);
    public static string? GetMonthName(int month) => DynamicTexts.Instance[$"MonthName_{month}"];

    public static int GetDaysInMonth(DateTime date)
    {
        var calendar = Calendar;
        return calendar.GetDaysInMonth(calendar.GetYear(date), calendar.GetMonth(date));
    }
}
