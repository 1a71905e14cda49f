using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Rules.Player;

/// <summary>A player's death line of today: levels that go on until the first defeat.</summary>
public sealed class UserDeathLine : UserStorageObject
{
    public static UserDeathLine Instance => Account.Instance.DeathLine;

    public override string ObjectName => "user_death_line";

    /// <summary>Only the server changes it for good.</summary>
    public override bool ReadOnly => true;

    public long LastPlayTS { get; set; }
    public long LastLoseTS { get; set; }
    public List<CharacterPointerId>? Characters { get; set; }
    public List<LevelData>? Levels { get; set; }

    /// <summary>Whom the player has chosen for the next journey: until they get on, only his own game knows of it.</summary>
    [JsonIgnore] public List<CharacterPointerId>? Chosen { get; set; }

    public int CurrentLevel { get; set; }

    /// <summary>Whether the levels are today's.</summary>
    public bool IsTodayDataReady() => DateTimeUtility.IsToday(DateTimeOffset.FromUnixTimeSeconds(LastPlayTS));

    public List<LevelData>? GetLevels() => IsTodayDataReady() ? Levels : null;

    public List<CharacterPointerData>? GetOpponentCharactersData(int level) => GetLevels().At(level)?.OpponentStages.At(0)?.Characters;

    public List<CharacterPointerData> GetUserCharactersData() => [.. (Characters ?? []).Select(pointer => new CharacterPointerData(pointer))];

    public void SetUserCharacters(List<CharacterPointerId> characters) => Characters = characters;

    public bool CanContinueToday() => !DateTimeUtility.IsToday(DateTimeOffset.FromUnixTimeSeconds(LastLoseTS));

    /// <summary>Whether there is still something to be won today: a stop, or the whole way.</summary>
    public bool CanGoOn() => CanContinueToday() && (GetLevels() is not { } levels || CurrentLevel < levels.Count);

    public void SetCurrentLevel(int level, bool setLoseTime)
    {
        CurrentLevel = level;
        LastLoseTS = setLoseTime ? DateTimePro.UnixNow : 0;
    }

    public DateTimeOffset GetResetTime() => DateTimePro.NextDay;

    public bool IsUnlocked() => ProfileLevel.Reaches(GameConfigs.Instance.DeathLineUnlockLevel);
}
