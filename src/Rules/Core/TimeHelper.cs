/*
 * Turns a time span into text for players, as words taken from DynamicTexts or as a bare countdown
 * with colons. The worded forms test from days downwards and take the first unit of which the span
 * holds a whole one, so a span of zero ends up as seconds. Smaller parts are cut off, not rounded:
 * 1 day, 1 hour and 59 minutes reads as one day and one hour.
 */
using System.Globalization;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Core;

/// <summary>How much time is left, as players read it.</summary>
public static class TimeHelper
{
    /// <summary>The largest two units: days and hours, hours and minutes, minutes and seconds.</summary>
    public static string GetRemainingTimeString(TimeSpan span) => span switch
    {
        { TotalDays: >= 1 } => Day(span.Days) + And + Hour(span.Hours),
        { TotalHours: >= 1 } => Hour(span.Hours) + And + Minute(span.Minutes),
        { TotalMinutes: >= 1 } => Minute(span.Minutes) + And + Second(span.Seconds),
        _ => Second(span.Seconds),
    };

    /// <summary>The largest unit alone.</summary>
    public static string GetRemainingTimeShortString(TimeSpan span) => span switch
    {
        { TotalDays: >= 1 } => Day(span.Days),
        { TotalHours: >= 1 } => Hour(span.Hours),
        { TotalMinutes: >= 1 } => Minute(span.Minutes),
        _ => Second(span.Seconds),
    };

    /// <summary>A countdown: 49:05:03, or 09:07 under an hour.</summary>
    public static string GetRemainingTimeShort(TimeSpan span) => span.TotalHours >= 1
        ? string.Format(CultureInfo.InvariantCulture, "{0:00}:{1:00}:{2:00}", (long)span.TotalHours, span.Minutes, span.Seconds)
        : string.Format(CultureInfo.InvariantCulture, "{0:00}:{1:00}", span.Minutes, span.Seconds);

    private static string And => DynamicTexts.GetText("Time_Remaining_Separator");

    /// <summary>
    /// The number goes directly before the text, so a space between the two has to be part of the
    /// text.
    /// </summary>
    private static string Day(int count) => count + DynamicTexts.GetText("Time_Remaining_Day");
    private static string Hour(int count) => count + DynamicTexts.GetText("Time_Remaining_Hour");
    private static string Minute(int count) => count + DynamicTexts.GetText("Time_Remaining_Minute");
    private static string Second(int count) => count + DynamicTexts.GetText("Time_Remaining_Second");
}
