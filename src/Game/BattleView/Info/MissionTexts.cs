/*
 * Finds title and description for a battle by trying text keys from the particular to the general.
 * The level type picks the first source; an empty result falls back to the PauseMission key of
 * that type, and for Event and DeathLine titles then to LevelIndexTitle. A missing text comes back
 * as an empty string, which is what Or tests for.
 */
using System.Globalization;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.BattleView.Info;

/// <summary>What a battle is about, in words. Each kind of battle has its own; what has none borrows that of its kind.</summary>
public sealed record MissionTexts(string Title, string Description)
{
    public static MissionTexts Of(PauseGameData battle)
    {
        var (match, number) = (battle.MatchId, LevelNumber(battle));
        // Keys carry the stored LevelId, while the number put into titles is one higher: LevelId 2
        // looks up "_Level2" but reads as 3.
        var level = string.Create(CultureInfo.InvariantCulture, $"{match}_Level{battle.LevelId}");
        var (title, description) = battle.LevelType switch
        {
            LevelType.Campaign => (Text($"{level}_Title"), Text($"{level}_Desc")),
            LevelType.Challenge => ChallengeCollection.Instance.Challenges?.Find(known => known.Id == match) is { } challenge ? (challenge.Title, challenge.Description) : ("", ""),
            LevelType.Blitz => (Text($"Blitz_Title_{match}"), Or(Text($"Blitz_Description_{match}"), $"Blitz_Subtitle_{match}")),
            LevelType.Arena => (Text("Arena_Title"), ""),
            LevelType.Online => (Text("OnlineBattle_Home_Title"), ""),
            LevelType.Event => (Text($"{match}_Title"), Or(Text($"{level}_Desc"), $"{match}_Desc")),
            _ => ("", ""),
        };
        title = Or(title, $"PauseMission_{battle.LevelType}_Title").WithParam(number);
        if (battle.LevelType is LevelType.Event or LevelType.DeathLine) title = Or(title, "LevelIndexTitle").WithParam(number);
        return new MissionTexts(title, Or(description, $"PauseMission_{battle.LevelType}_Desc"));
    }

    private static string Text(string key) => DynamicTexts.Instance.GetText(key, "");

    private static string Or(string text, string key) => text.Length > 0 ? text : Text(key);

    private static string LevelNumber(PauseGameData battle)
    {
        var number = (battle.LevelId + 1).ToString(CultureInfo.InvariantCulture);
        // DeathLine adds the level count, so LevelId 2 of 10 levels gives "3/10"; a null or empty
        // list leaves the plain "3".
        return battle.LevelType == LevelType.DeathLine && Account.Instance.DeathLine.GetLevels() is { Count: > 0 } levels
            ? string.Create(CultureInfo.InvariantCulture, $"{number}/{levels.Count}")
            : number;
    }
}
