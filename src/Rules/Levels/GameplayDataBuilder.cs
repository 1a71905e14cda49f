/*
 * Gathers what a battle needs from a level and the player's team. The public Build overloads for
 * campaigns, challenges, the death line and event seasons each find their level and team, then
 * hand both to the private Build, which fills in the two sides. Where no level is found, the first
 * three report it and return null, while the season overload throws. Progress and saved teams are
 * read from the wallet and the profile at the moment of the call.
 */
using System.Globalization;

namespace Cowbell.Rules.Levels;

/// <summary>Turns a chosen level and the player's team into the input of a battle.</summary>
public static class GameplayDataBuilder
{
    public const string PlayerSide = "Player";
    public const string OpponentSide = "Opponent";

    /// <summary>A campaign's level; the one that the player has reached when none is chosen.</summary>
    public static GameplayData? Build(CampaignData? campaign, int? selectedLevel, int randomSeed)
    {
        if (campaign is null) return null;
        var reached = UserWallet.Instance.GetCampaignLevel(campaign.LevelId);
        var index = selectedLevel ?? reached;
        // A negative index means the tutorial, which belongs to no campaign's list. If nothing is
        // found for the index, the next line falls back to the level that the player has reached.
        var level = index < 0 ? LevelCollection.Instance.TutorialLevel : campaign.GetLevel(index);
        level ??= campaign.GetLevel(reached);
        return level is null
            ? ReportMissing(selectedLevel, reached)
            : Build(level, UserProfile.Instance.GetGroupCharacters(campaign.Id), campaign, LevelType.Campaign, campaign.Id, index, randomSeed);
    }

    public static GameplayData? Build(ChallengeData? challenge, int? selectedLevel, int randomSeed)
    {
        if (challenge is null) return null;
        var reached = UserWallet.Instance.GetCampaignLevel(challenge.LevelId);
        var index = selectedLevel ?? reached;
        var level = challenge.GetLevel(index) ?? challenge.GetLevel(reached);
        return level is null
            ? ReportMissing(selectedLevel, reached)
            : Build(level, UserProfile.Instance.GetGroupCharacters(challenge.Id), null, LevelType.Challenge, challenge.Id, index, randomSeed);
    }

    /// <summary>A level of the death line, with the team chosen for this run.</summary>
    public static GameplayData? Build(List<CharacterPointerId>? playerCharacters, LevelData? levelData, int levelIndex)
    {
        // The team comes from the caller instead of the profile, the match id stays empty and the
        // seed is left at 0.
        if (levelData is not null) return Build(levelData, playerCharacters, null, LevelType.DeathLine, "", levelIndex);
        Report("level is null in GameplayDataBuilder with player characters");
        return null;
    }

    /// <summary>A level of an event that the server has opened as a battle of its own.</summary>
    public static GameplayData Build(EventSeasonData season, int levelIndex, string battleId)
    {
        var level = season.Levels.At(levelIndex) ?? throw new ArgumentOutOfRangeException(
            nameof(levelIndex), levelIndex, $"The season {season.Id} has {season.Levels?.Count ?? 0} levels.");
        // The team is looked up under the prefixed key, such as "Event:abc" for the season "abc",
        // but the match id is the bare season id.
        var input = Build(level, UserProfile.Instance.GetGroupCharacters(season.TeamKey), null, LevelType.Event, season.Id, levelIndex);
        input.BattleId = battleId;
        return input;
    }

    public static List<CharacterPointerData> GetGameplayCharactersData(List<CharacterPointerId>? characterPointerIds) =>
        [.. (characterPointerIds ?? []).Select(pointer => new CharacterPointerData(pointer))];

    /// <summary>
    /// Only campaign levels pass a campaign on to the team's composition. The player always gets a
    /// single stage, whereas the opponents get the level's own list of waves, so changing that list
    /// here would change the level.
    /// </summary>
    private static GameplayData Build(LevelData level, List<CharacterPointerId>? team, CampaignData? campaign,
        LevelType type, string matchId, int levelId, int randomSeed = 0) => new()
    {
        LocationId = level.LocationId,
        Dialogs = level.Dialogs,
        LevelType = type,
        MatchId = matchId,
        LevelId = levelId,
        RandomSeed = randomSeed,
        PlayerData = new PlayerData
        {
            PlayerId = PlayerSide,
            BehaviorType = PlayerBehaviorType.PlayerInput,
            Anger = level.PlayerAnger,
            CharacterStages = [new CharacterStageData(StageTeamUtility.Compose(level, StageTeamUtility.GetFighters(level, team), campaign))],
        },
        OpponentData = new PlayerData
        {
            PlayerId = OpponentSide,
            BehaviorType = PlayerBehaviorType.AI,
            CharacterStages = level.GetGameplayCharactersData(),
            ElixirId = level.OpponentElixir,
        },
    };

    /// <summary>
    /// Always returns null, so that callers can report and return in one expression. Without a
    /// chosen level the part before the bar is blank.
    /// </summary>
    private static GameplayData? ReportMissing(int? requested, int reached)
    {
        Report(string.Create(CultureInfo.InvariantCulture, $"level is null in GameplayDataBuilder: {requested} | {reached}"));
        return null;
    }

    /// <summary>
    /// Without a registered IErrorReports the message is dropped silently.
    /// </summary>
    private static void Report(string message) => Current.Find<IErrorReports>()?.SendError("NullRefException", message);
}
