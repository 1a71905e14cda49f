/*
 * Carries the requests and answers for daily tasks, daily and level-up rewards, achievements and
 * tutorials. The records only hold data; RemoteCalls pairs them into calls. The claim requests
 * derive from RequestDTO, whose OperationId names the claim, so that a repeat gets the first
 * answer and not a second reward. Answers to claims build on RewardResponse, and a
 * DailyMissionSnapshot comes with the task answers as well as with DailyTaskNotification.
 */
namespace Cowbell.Rules.Wire;

public sealed record ClaimDailyTaskRequest(DailyTaskType TaskType) : RequestDTO;

/// <summary>
/// It adds nothing of its own, but must stay a RequestDTO: the OperationId it inherits is what
/// tells a repeated claim from a new one.
/// </summary>
public sealed record ClaimAllDailyTasksRequest : RequestDTO;

/// <summary>One task of the day and how far the player is with it.</summary>
public sealed record DailyMissionItemState
{
    public DailyTask? Task { get; init; }
    public int Progress { get; init; }
    public bool IsCompleted { get; init; }
    public bool IsClaimed { get; init; }
    public bool IsClaimable { get; init; }
}

/// <summary>All tasks of the day, counted.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(CompletedCount), nameof(TotalCount))]
public sealed record DailyMissionSnapshot
{
    /// <summary>
    /// Empty, not null, when nobody sets it. Record equality compares the list by reference, so two
    /// snapshots with equal tasks in separate lists are unequal.
    /// </summary>
    public List<DailyMissionItemState> Missions { get; init; } = [];
    public int ClaimableCount { get; init; }
    public int CompletedCount { get; init; }
    public int TotalCount { get; init; }
    public int TutorialPhase { get; init; }
    public long LastResetTS { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(DailyTasks), nameof(LastResetTS), nameof(TasksDef))]
public sealed record DailyTaskResponse : IBringsTasks
{
    public long LastResetTS { get; init; }
    public List<DailyTask> TasksDef { get; init; } = [];
    public List<UserDailyTask> DailyTasks { get; init; } = [];
    public DailyMissionSnapshot? MissionSnapshot { get; init; }
}

/// <summary>
/// Answers the claim of one task and the claim of all alike, so a change here touches both calls.
/// </summary>
[Kept("Told as agreed, though no page asks for it.", nameof(TasksDef))]
public sealed record DailyTaskRewardResponse : RewardResponse, IBringsTasks
{
    public List<DailyTask> TasksDef { get; init; } = [];
    public int ClaimedCount { get; init; }
    public DailyMissionSnapshot? MissionSnapshot { get; init; }
}

/// <summary>Tasks moved on.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(UpdatedTasks))]
public sealed record DailyTaskNotification
{
    public List<UserDailyTask> UpdatedTasks { get; init; } = [];
    public DailyMissionSnapshot? MissionSnapshot { get; init; }
}

public sealed record ClaimDailyRewardRequest(string? Id) : RequestDTO;

public sealed record DailyRewardResponse : RewardResponse
{
    public UserDailyReward? DailyReward { get; init; }
}

public sealed record LevelUpRewardResponse : RewardResponse, IBringsTasks
{
    public DailyMissionSnapshot? MissionSnapshot { get; init; }
}

/// <summary>An achievement as it stands for this player.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(TierCount))]
public sealed record AchievementStatus
{
    public string? Id { get; init; }
    public AchievementMetric Metric { get; init; }
    public int Tier { get; init; }
    public int TierCount { get; init; }
    public long Progress { get; init; }
    public long Target { get; init; }
    public List<BankItem>? Rewards { get; init; }
    public bool IsClaimable { get; init; }
    public bool IsCompleted { get; init; }
}

[Kept("Told as agreed, though no page asks for it.", nameof(BestLoginStreak), nameof(ClaimableCount), nameof(LoginStreak))]
public sealed record GetAchievementsResponse
{
    public List<AchievementStatus> Achievements { get; init; } = [];
    public int ClaimableCount { get; init; }
    public long LoginStreak { get; init; }
    public long BestLoginStreak { get; init; }
}

/// <summary>
/// It names the achievement but no tier; which tier was claimed comes back as ClaimedTier.
/// </summary>
public sealed record ClaimAchievementRequest(string? AchievementId) : RequestDTO;

[Kept("Told as agreed, though no page asks for it.", nameof(ClaimedTier))]
public sealed record ClaimAchievementResponse : RewardResponse
{
    public int ClaimedTier { get; init; }
    public AchievementStatus? Achievement { get; init; }
}

/// <summary>
/// Its call is no order and has no operation name, so the server must bear the same id twice.
/// </summary>
public sealed record ViewTutorialDTO(int TutorialId) : RequestDTO;
