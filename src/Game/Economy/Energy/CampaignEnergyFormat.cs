/*
 * Turns numbers into short texts for display, written the same in every culture, while the words
 * for units of time come from DynamicTexts.
 */
using System.Globalization;

namespace Cowbell.Game.Economy.Energy;

/// <summary>Energy, counts and times as the player reads them.</summary>
public static class CampaignEnergyFormat
{
    public static string Ratio(long value, long max) => Write($"{value}/{max}");

    /// <param name="valueColor">As RGBA.</param>
    [Kept("For a page that warns by colour.")]
    public static string Ratio(long value, long max, uint valueColor) => Write($"<color=#{valueColor:X8}>{value}</color>/{max}");

    public static string Times(int count) => Write($"x{count}");

    public static string Amount(long amount) => Write($"+{amount}");

    public static string Timer(long seconds) => TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(Math.Max(0, seconds)));

    /// <summary>In words: hours and minutes, minutes and seconds, or seconds; nothing that is none.</summary>
    public static string Duration(long seconds)
    {
        var time = TimeSpan.FromSeconds(Math.Max(0, seconds));
        // TotalHours keeps days within the hours: 90000 seconds give 25 hours, 0 minutes. Seconds
        // are dropped from one hour on.
        var (more, moreUnit, less, lessUnit) = time.TotalHours >= 1
            ? ((long)time.TotalHours, DynamicTexts.GetText("Time_Remaining_Hour"), time.Minutes, DynamicTexts.GetText("Time_Remaining_Minute"))
            : (time.Minutes, DynamicTexts.GetText("Time_Remaining_Minute"), time.Seconds, DynamicTexts.GetText("Time_Remaining_Second"));
        var minor = Write($"{less}{lessUnit}");
        // A zero part is left out: 7200 gives hours alone, 45 seconds alone. With 0 the seconds
        // still stand, so the text is never empty.
        return more < 1 ? minor : Write($"{more}{moreUnit}") + (less < 1 ? "" : DynamicTexts.GetText("Time_Remaining_Separator") + minor);
    }

    /// <summary>
    /// Taking a FormattableString delays the formatting until the culture is given; a string
    /// parameter would arrive already formatted in the current one.
    /// </summary>
    private static string Write(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);
}
