using System.Globalization;

namespace Cowbell.Game.Economy.Energy;

/// <summary>Energy, counts and times as the player reads them.</summary>
public static class CampaignEnergyFormat
{
    public static string Ratio(long value, long max) => Write($"{value}/{max}");

    /// <param name="valueColor">As RGBA.</param>
    public static string Ratio(long value, long max, uint valueColor) => Write($"<color=#{valueColor:X8}>{value}</color>/{max}");

    public static string Times(int count) => Write($"{count}x");

    public static string Amount(long amount) => Write($"+{amount}");

    public static string Timer(long seconds) => TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(Math.Max(0, seconds)));

    private static string Write(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);
}
