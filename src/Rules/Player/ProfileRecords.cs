namespace Cowbell.Rules.Player;

/// <summary>The highest level played last, and how it went.</summary>
public sealed class LevelResult
{
    public int Level { get; set; }
    public bool Win { get; set; }

    /// <summary>A lower level changes nothing.</summary>
    public void SetResult(int level, bool win)
    {
        if (level < Level) return;
        Level = level;
        Win = win;
    }
}

/// <summary>A chest that a player holds; made of one or more of the catalogue's.</summary>
[Kept("Chests are opened one after the other, whatever they are.", nameof(ContainsChest))]
public sealed class UserChestData
{
    public UserChestData() { }

    public UserChestData(string id, IEnumerable<string> chestIds)
    {
        Id = id;
        ChestIds = [.. chestIds];
    }

    public string? Id { get; set; }

    /// <summary>Only the server knows what is in it.</summary>
    public bool IsDynamic { get; set; }

    public ChestRarity Rarity { get; set; }
    public List<string>? ChestIds { get; set; }

    public bool ContainsChest(string chestId) => ChestIds?.Contains(chestId) == true;
}

/// <summary>How often a challenge was played on the day of its last play.</summary>
public sealed class UserChallenge
{
    public long LastPlayTS { get; set; }
    public int PlayCount { get; set; }
}

/// <summary>How far a player is in a calendar of gifts.</summary>
public sealed class UserDailyReward
{
    /// <summary>The gift that was taken last.</summary>
    public int Step { get; set; }

    public long LastStepTS { get; set; }
    public long EndTS { get; set; }
}

/// <summary>How far a player is with a task of the day.</summary>
public sealed class UserDailyTask
{
    public DailyTaskType TaskType { get; set; }
    public int Progress { get; set; }
    public bool IsClaimed { get; set; }
}
