using System.Globalization;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Core;

/// <summary>How much time is left, as players read it.</summary>
public static class TimeHelper
{
    /// <summary>The largest two units: days and hours, hours and minutes, minutes and seconds.</summary>
    public static string GetRemainingTimeString(TimeSpan span) => span switch
    {
        { TotalDays: >= 1 } => $"{Day(span)}{Text("Separator")}{span.Hours}{Text("Hour")}",
        { TotalHours: >= 1 } => $"{Hour(span)}{Text("Separator")}{span.Minutes}{Text("Minute")}",
        { TotalMinutes: >= 1 } => $"{Minute(span)}{Text("Separator")}{span.Seconds}{Text("Second")}",
        _ => Second(span),
    };

    /// <summary>The largest unit alone.</summary>
    public static string GetRemainingTimeShortString(TimeSpan span) => span switch
    {
        { TotalDays: >= 1 } => Day(span),
        { TotalHours: >= 1 } => Hour(span),
        { TotalMinutes: >= 1 } => Minute(span),
        _ => Second(span),
    };

    /// <summary>A countdown: 49:05:03, or 09:07 under an hour.</summary>
    public static string GetRemainingTimeShort(TimeSpan span) => span.TotalHours >= 1
        ? string.Format(CultureInfo.InvariantCulture, "{0:00}:{1:00}:{2:00}", (long)span.TotalHours, span.Minutes, span.Seconds)
        : string.Format(CultureInfo.InvariantCulture, "{0:00}:{1:00}", span.Minutes, span.Seconds);

    private static string Day(TimeSpan span) => $"{span.Days}{Text("Day")}";
    private static string Hour(TimeSpan span) => $"{(int)span.TotalHours}{Text("Hour")}";
    private static string Minute(TimeSpan span) => $"{(int)span.TotalMinutes}{Text("Minute")}";
    private static string Second(TimeSpan span) => $"{(int)span.TotalSeconds}{Text("Second")}";
    private static string? Text(string unit) => DynamicTexts.Instance["Time_Remaining_" + unit];
}
