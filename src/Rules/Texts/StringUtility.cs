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

    /// <summary>Level and chapter. Each language has its order: read from the right, what stands first comes last.</summary>
    public static string GetCampaignLevel(int levelIndex) =>
        DynamicTexts.Instance.GetText("LevelNumber", "$1-$2").WithParams($"{levelIndex % CampaignData.LevelsPerChapter + 1}", $"{levelIndex / CampaignData.LevelsPerChapter + 1}");
}
