using System.Globalization;
using Cowbell.Rules.Core;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.Economy.Energy;

/// <summary>Energy, counts and times as the player reads them.</summary>
public static class CampaignEnergyFormat
{
    private const string Hour = "Time_Remaining_Hour", Minute = "Time_Remaining_Minute", Second = "Time_Remaining_Second", Separator = "Time_Remaining_Separator";

    public static string Ratio(long value, long max) => Write($"{value}/{max}");

    /// <param name="valueColor">As RGBA.</param>
    public static string Ratio(long value, long max, uint valueColor) => Write($"<color=#{valueColor:X8}>{value}</color>/{max}");

    public static string Times(int count) => Write($"{count}x");

    public static string Amount(long amount) => Write($"+{amount}");

    public static string Timer(long seconds) => TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(Math.Max(0, seconds)));

    /// <summary>In words, with at most two units.</summary>
    public static string Duration(long seconds)
    {
        seconds = Math.Max(0, seconds);
        var (hours, minutes) = (seconds / 3600, seconds / 60 % 60);
        return hours > 0 ? JoinDuration(hours, Hour, minutes, Minute)
            : minutes > 0 ? JoinDuration(minutes, Minute, seconds % 60, Second)
            : JoinDuration(seconds, Second, 0, Second);
    }

    public static string JoinDuration(long major, string majorKey, long minor, string minorKey)
    {
        var first = Write($"{major} {DynamicTexts.Instance[majorKey]}");
        return minor == 0 ? first : Write($"{first}{DynamicTexts.Instance[Separator]}{minor} {DynamicTexts.Instance[minorKey]}");
    }

    private static string Write(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);
}
