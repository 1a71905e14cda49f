using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>Who chooses a side's moves.</summary>
public enum PlayerBehaviorType { PlayerInput = 0, AI = 1, NetworkInput = 2, Replay = 3 }

/// <summary>Everything that a battle begins with. The same input and the same choices give the same battle.</summary>
public sealed class GameplayData
{
    [JsonProperty("_startTS")] private long _startTS;

    public string? LocationId { get; set; }
    public LevelType LevelType { get; set; }

    /// <summary>The campaign, challenge, event or match that the battle belongs to.</summary>
    public string? MatchId { get; set; }

    public string? BlitzMatchId { get; set; }
    public int LevelId { get; set; }
    public List<LevelDialogModel>? Dialogs { get; set; }

    /// <summary>Side 0, the one who plays here.</summary>
    public PlayerData? PlayerData { get; set; }

    /// <summary>Side 1.</summary>
    public PlayerData? OpponentData { get; set; }

    /// <summary>The server's name for this battle, by which its result is settled.</summary>
    public string? BattleId { get; set; }

    /// <summary>The battle plays <see cref="HistoryActions"/> again.</summary>
    public bool IsHistoryReplay { get; set; }

    /// <summary>The battle shows a run of the simulation.</summary>
    public bool IsSimulationReplay { get; set; }

    public List<LogAction>? HistoryActions { get; set; }
    public int RandomSeed { get; set; }
    public long ArenaDeadline { get; set; }

    /// <summary>Seconds that the battle took.</summary>
    public int Duration { get; set; }

    /// <summary>The campaign that the battle belongs to, if it is one's.</summary>
    [JsonIgnore] public CampaignData? Campaign => LevelCollection.Instance.GetCampaign(MatchId);

    public void SetLevelStarted() => _startTS = DateTimePro.UnixNow;

    public void SetLevelFinished() => Duration = (int)(DateTimePro.UnixNow - _startTS);
}

/// <summary>One side of a battle's input: who plays it, and its waves.</summary>
public sealed class PlayerData
{
    public string? PlayerId { get; set; }
    public PlayerBehaviorType BehaviorType { get; set; }
    public bool IsAutoPlay { get; set; }

    /// <summary>The potion that comes along.</summary>
    public string? ElixirId { get; set; }

    /// <summary>So much of the bell comes as a gift, with the first cards that fill it.</summary>
    public int Anger { get; set; }

    public List<CharacterStageData>? CharacterStages { get; set; }
}
