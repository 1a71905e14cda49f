using System.Globalization;

namespace Cowbell.Rules.Texts;

/// <summary>Small pieces of text that many pages show alike.</summary>
public static class StringUtility
{
    /// <summary>An amount behind the picture of a coin.</summary>
    public static string GetCoin(long coin) =>
        string.Format(CultureInfo.InvariantCulture, "<sprite=\"CurrencyAtlas\" name=\"coin\"> {0:N0}", coin);

    public static string GetRedText(string input) => $"<color=red>{input}</color>";

    /// <summary>Level and chapter, of nine levels each. The level stands first: read from the right it comes last.</summary>
    public static string GetCampaignLevel(int levelIndex) => $"{levelIndex % 9 + 1}-{levelIndex / 9 + 1}";
}
