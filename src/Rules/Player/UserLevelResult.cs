namespace Cowbell.Rules.Player;

/// <summary>The level just played, as the battle hands it to the pages that follow.</summary>
public sealed class UserLevelResult : UserStorageObject
{
    public static UserLevelResult Instance => Account.Instance.LevelResult;

    public override string ObjectName => "user_level_result";

    public bool HasResult { get; set; }
    public bool IsReplay { get; set; }
    public int LevelIndex { get; set; }
    public int LastStarCount { get; set; }
    public bool AutoPlay { get; set; }

    public void SetResult(int level, int lastStarCount, bool isReplay)
    {
        HasResult = true;
        IsReplay = isReplay;
        LevelIndex = level;
        AutoPlay = true;
        LastStarCount = lastStarCount;
        SaveData();
    }

    /// <summary>Forgets the level; its stars stay known.</summary>
    public void ResetResult()
    {
        HasResult = false;
        IsReplay = false;
        LevelIndex = -1;
        AutoPlay = false;
        SaveData();
    }

    public void SaveData() => Save(publishSignal: false);
}
