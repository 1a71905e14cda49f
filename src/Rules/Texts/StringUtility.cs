using System.Globalization;
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Texts;

/// <summary>Small pieces of text that many pages show alike.</summary>
[Kept("A price brings its own picture.", nameof(GetCoin))]
public static class StringUtility
{
    /// <summary>An amount behind the picture of a coin.</summary>
    public static string GetCoin(long coin) =>
        string.Format(CultureInfo.InvariantCulture, "<sprite=\"CurrencyAtlas\" name=\"coin\"> {0:N0}", coin);

    public static string GetRedText(string input) => $"<color=red>{input}</color>";

    /// <summary>Level and chapter. The level stands first: read from the right it comes last.</summary>
    public static string GetCampaignLevel(int levelIndex) => $"{levelIndex % CampaignData.LevelsPerChapter + 1}-{levelIndex / CampaignData.LevelsPerChapter + 1}";
}
