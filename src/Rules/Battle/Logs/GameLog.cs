/*
 * Holds a battle's starting data and the choices made in it, and turns both back into input for a
 * replay. The constructor takes the starting data from a GameplayData, and the Add methods then
 * append choices in the order of their calls. CreateInput goes the other way, and asks FindLevel
 * for the location or the opponents where the log lacks them. The short JSON names are the saved
 * format, so changing one makes existing logs lose that member.
 */
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Logs;

/// <summary>What it takes to see a battle again: who fought, the seed, and every choice.</summary>
public sealed class GameLog
{
    private const int CurrentVersion = 1;

    /// <summary>
    /// Json.NET prefers this constructor and then sets the properties. Version stays 0 here unless
    /// the text names one.
    /// </summary>
    public GameLog() { }

    public GameLog(GameplayData data)
    {
        PlayerCharacters = data.PlayerData?.CharacterStages;
        // By the time it is seen again, others may stand in its level.
        OpponentCharacters = data.OpponentData?.CharacterStages;
        LocationId = data.LocationId;
        (PlayerElixir, OpponentElixir) = (data.PlayerData?.ElixirId, data.OpponentData?.ElixirId);
        // Without player data the log says no anger and no automatic play.
        PlayerAnger = data.PlayerData?.Anger ?? 0;
        IsAutoPlay = data.PlayerData?.IsAutoPlay == true;
        CampaignId = data.MatchId;
        Level = data.LevelId;
        RandomSeed = data.RandomSeed;
        LevelType = data.LevelType;
        IsSimulation = data.IsSimulationReplay;
        // The log of a replay starts with the recorded choices. For a new battle Actions stays
        // null until the first one is added.
        if (data.IsHistoryReplay) Actions = data.HistoryActions;
        Version = CurrentVersion;
    }

    [JsonProperty("a")] public string? LocationId { get; set; }
    /// <summary>
    /// Takes the MatchId for each level type. FindLevel reads it as the id of a campaign, a
    /// challenge or a season, depending on LevelType.
    /// </summary>
    [JsonProperty("m")] public string? CampaignId { get; set; }
    [JsonProperty("b")] public int Level { get; set; }
    [JsonProperty("c")] public int RandomSeed { get; set; }
    /// <summary>
    /// Null sends CreateInput to the level for the opponents, and it throws if there is none.
    /// </summary>
    [JsonProperty("d")] public List<CharacterStageData>? OpponentCharacters { get; set; }
    [JsonProperty("e")] public List<CharacterStageData>? PlayerCharacters { get; set; }
    [JsonProperty("h", NullValueHandling = NullValueHandling.Ignore)] public string? PlayerElixir { get; set; }
    [JsonProperty("i", NullValueHandling = NullValueHandling.Ignore)] public string? OpponentElixir { get; set; }
    /// <summary>
    /// Zero is left out of the text, and a missing member reads as zero again, so nothing is lost.
    /// The same holds for false below.
    /// </summary>
    [JsonProperty("j", DefaultValueHandling = DefaultValueHandling.Ignore)] public int PlayerAnger { get; set; }
    [JsonProperty("k", DefaultValueHandling = DefaultValueHandling.Ignore)] public bool IsAutoPlay { get; set; }
    [JsonProperty("f")] public int Version { get; set; }
    [JsonProperty("n")] public LevelType LevelType { get; set; }
    [JsonProperty("o")] public bool IsSimulation { get; set; }
    /// <summary>
    /// Must stay the last member. GameLogFile mends a torn log by cutting it after a closing brace
    /// and adding "]}", which closes this list and the log; a member written after it would break
    /// that.
    /// </summary>
    [JsonProperty("g")] public List<LogAction>? Actions { get; set; }

    public void AddSelectCardAction(PlayerId playerId, CharacterId casterCharacterId, CardId cardId, float delay) =>
        Add(new SelectCardLogAction { CasterId = playerId, CasterCharacterId = casterCharacterId, CardId = cardId, Delay = delay });

    public void AddSelectTargetAction(PlayerId playerId, CharacterId casterCharacterId, CharacterId targetId, float delay) =>
        Add(new SelectTargetLogAction { CasterId = playerId, CasterCharacterId = casterCharacterId, TargetId = targetId, Delay = delay });

    /// <summary>
    /// Concerns a whole side, so CasterCharacterId keeps its default. The same goes for the potion.
    /// </summary>
    public void AddAutoPlayAction(PlayerId playerId, bool isOn, float delay) => Add(new AutoPlayLogAction { CasterId = playerId, IsOn = isOn, Delay = delay });

    /// <summary>
    /// Names only the character. CasterId keeps the number 0, which no side gets from PlayerId.New,
    /// as that starts at 1.
    /// </summary>
    public void AddPassTurnAction(CharacterId casterCharacterId, float delay) => Add(new PassTurnLogAction { CasterCharacterId = casterCharacterId, Delay = delay });

    public void AddUseElixirAction(PlayerId playerId, float delay) => Add(new UseElixirLogAction { CasterId = playerId, Delay = delay });

    /// <summary>The battle to see again. Opponents that the log leaves out come from its level.</summary>
    public GameplayData CreateInput() => new()
    {
        LocationId = LocationId ?? FindLevel()?.LocationId,
        LevelType = LevelType,
        MatchId = CampaignId,
        LevelId = Level,
        RandomSeed = RandomSeed,
        IsHistoryReplay = true,
        IsSimulationReplay = IsSimulation,
        HistoryActions = Actions,
        PlayerData = new PlayerData { PlayerId = "Player", CharacterStages = PlayerCharacters, ElixirId = PlayerElixir, Anger = PlayerAnger, IsAutoPlay = IsAutoPlay },
        OpponentData = new PlayerData
        {
            PlayerId = "Opponent",
            BehaviorType = PlayerBehaviorType.AI,
            ElixirId = OpponentElixir,
            CharacterStages = OpponentCharacters ?? FindLevel()?.OpponentStages
                ?? throw new InvalidOperationException($"The log doesn't say who the opponents were, and there is no level {Level} in {LevelType} '{CampaignId}'."),
        },
    };

    /// <summary>
    /// The negative case must stand before the general campaign case, which would otherwise catch
    /// it: level -1 gives the tutorial whatever the CampaignId, level 3 is looked up in its
    /// campaign. An unknown id or another level type gives null, which CreateInput bears for the
    /// location but not for missing opponents.
    /// </summary>
    private LevelData? FindLevel() => LevelType switch
    {
        LevelType.Campaign when Level < 0 => LevelCollection.Instance.TutorialLevel,
        LevelType.Campaign => LevelCollection.Instance.GetCampaign(CampaignId)?.GetLevel(Level),
        LevelType.Challenge => ChallengeCollection.Instance.Challenges?.Find(challenge => challenge?.Id == CampaignId)?.GetLevel(Level),
        LevelType.Event => EventLevelCollection.Instance.GetSeason(CampaignId)?.Levels.At(Level),
        _ => null,
    };

    /// <summary>
    /// The order of the list is the order of play, so choices must be added as they happen.
    /// </summary>
    private void Add(LogAction action) => (Actions ??= []).Add(action);
}
