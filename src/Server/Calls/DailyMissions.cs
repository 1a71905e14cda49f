using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>The tasks of the day. The server counts them from what the player does; nobody reports progress.</summary>
internal static class DailyMissions
{
    private const int FirstTasks = 1;
    private const int SecondTasks = 2;

    /// <summary>So many of a day's tasks are battles: who looks in for a few minutes gets them all done.</summary>
    private const int Battles = 3;

    public static void AddTo(CallTable calls)
    {
        calls.Read(RemoteCalls.GetDailyTasks, (player, _) => Get(player));
        calls.Change(RemoteCalls.ClaimDailyTaskPrize, Claim);
        calls.Change(RemoteCalls.ClaimAllDailyTasks, (player, _) => ClaimAll(player));
    }

    public static DailyTaskResponse Get(Player player)
    {
        var snapshot = Snapshot(player);
        return new DailyTaskResponse
        {
            LastResetTS = snapshot.LastResetTS,
            TasksDef = Tasks(player),
            DailyTasks = player.Profile.DailyTasks ?? [],
            MissionSnapshot = snapshot,
        };
    }

    public static DailyMissionSnapshot Snapshot(Player player)
    {
        Renew(player);
        var missions = Tasks(player).ConvertAll(task =>
        {
            var mine = Progress(player, task.Type);
            var isCompleted = mine.Progress >= task.Value;
            return new DailyMissionItemState
            {
                Task = task,
                Progress = Math.Min(mine.Progress, task.Value),
                IsCompleted = isCompleted,
                IsClaimed = mine.IsClaimed,
                IsClaimable = isCompleted && !mine.IsClaimed,
            };
        });
        var late = DailyTasks(player.Record.LateTasks).ConvertAll(task => new DailyMissionItemState { Task = task, Progress = task.Value, IsCompleted = true, IsClaimable = true });
        return new DailyMissionSnapshot
        {
            // What is nearly done stands before the rest; only what wants all others done keeps its place at the end.
            Missions = [.. late, .. missions.OrderBy(static mission => mission.Task!.Type == DailyTaskType.CompleteAllTasks).ThenByDescending(static mission => (double)mission.Progress / Math.Max(1, mission.Task!.Value))],
            ClaimableCount = late.Count + missions.Count(mission => mission.IsClaimable),
            CompletedCount = missions.Count(mission => mission.IsCompleted),
            TotalCount = missions.Count,
            TutorialPhase = player.Record.MissionPhase,
            LastResetTS = player.Profile.LastDailyTaskReset,
        };
    }

    /// <summary>Pays a finished task, once. One that was finished on an earlier day waits until it is claimed.</summary>
    public static DailyTaskRewardResponse Claim(Player player, ClaimDailyTaskRequest request)
    {
        Renew(player);
        if (Tasks(player).Find(task => task.Type == request.TaskType) is { } task && IsClaimable(player, task))
        {
            Progress(player, task.Type).IsClaimed = true;
            return Pay(player, [task]);
        }
        if (!player.Record.LateTasks.Remove(request.TaskType)) throw new Refusal(ErrorKeys.TaskNotClaimable);
        return Pay(player, DailyTasks([request.TaskType]));
    }

    public static DailyTaskRewardResponse ClaimAll(Player player)
    {
        Renew(player);
        var finished = Tasks(player).FindAll(task => IsClaimable(player, task));
        foreach (var task in finished) Progress(player, task.Type).IsClaimed = true;
        finished.AddRange(DailyTasks(player.Record.LateTasks));
        player.Record.LateTasks.Clear();
        return Pay(player, finished);
    }

    /// <summary>The player did something that counts for these tasks, as far as he has them. What a beginner does counts for his next ones, too.</summary>
    public static void Count(Player player, params ReadOnlySpan<DailyTaskType> types) => Count(player, 1, types);

    /// <inheritdoc cref="Count(Player, ReadOnlySpan{DailyTaskType})"/>
    public static void Count(Player player, int times, params ReadOnlySpan<DailyTaskType> types)
    {
        Renew(player);
        var record = player.Record;
        foreach (var type in types) record.LastDone[type] = DateTimePro.DayNumber;
        var moved = Advance(player, Tasks(player), times, types);
        if (record.MissionPhase == FirstTasks) Advance(player, MissionCollection.Instance.Tutorial2Tasks, times, types);
        if (moved.Count > 0) player.Tell(NotificationType.DailyTaskUpdate, new DailyTaskNotification { UpdatedTasks = moved, MissionSnapshot = Snapshot(player) });
    }

    /// <returns>Those of the tasks that have come further.</returns>
    private static List<UserDailyTask> Advance(Player player, List<DailyTask> tasks, int times, ReadOnlySpan<DailyTaskType> types)
    {
        var moved = new List<UserDailyTask>();
        foreach (var type in types)
            if (tasks.Find(task => task.Type == type) is { } task && Progress(player, type) is var mine && mine.Progress < task.Value)
            {
                mine.Progress = Math.Min(mine.Progress + times, task.Value);
                moved.Add(mine);
                if (mine.Progress == task.Value && tasks.Exists(all => all.Type == DailyTaskType.CompleteAllTasks))
                    Progress(player, DailyTaskType.CompleteAllTasks).Progress++;
            }
        return moved;
    }

    private static DailyTaskRewardResponse Pay(Player player, List<DailyTask> finished)
    {
        var prizes = Growth.MakeUseful(finished.SelectMany(static task => task.Rewards));
        player.Ledger.Give(prizes);
        GoOn(player);
        return new DailyTaskRewardResponse
        {
            Rewards = prizes,
            ClaimedCount = finished.Count,
            TasksDef = Tasks(player),
            MissionSnapshot = Snapshot(player),
        };
    }

    /// <summary>Who has been paid for all of a beginner's tasks gets the next ones at once. Some of them are begun, but none comes finished.</summary>
    private static void GoOn(Player player)
    {
        if (player.Record.MissionPhase > SecondTasks || !Tasks(player).TrueForAll(task => Progress(player, task.Type).IsClaimed)) return;
        var begun = player.Profile.DailyTasks!;
        player.Record.MissionPhase++;
        Begin(player);
        if (player.Record.MissionPhase > SecondTasks) return;
        foreach (var task in Tasks(player))
            if (begun.Find(mine => mine.TaskType == task.Type) is { } mine) Progress(player, task.Type).Progress = Math.Min(mine.Progress, task.Value - 1);
    }

    private static bool IsClaimable(Player player, DailyTask task) => Progress(player, task.Type) is { IsClaimed: false } mine && mine.Progress >= task.Value;

    private static List<DailyTask> DailyTasks(List<DailyTaskType> types) => MissionCollection.Instance.DailyTasks.FindAll(task => types.Contains(task.Type));

    private static List<DailyTask> Tasks(Player player) => player.Record.MissionPhase switch
    {
        FirstTasks => MissionCollection.Instance.Tutorial1Tasks,
        SecondTasks => MissionCollection.Instance.Tutorial2Tasks,
        _ => TasksOfTheDay(player),
    };

    /// <summary>Where fewer than usual could be found, the one that wants all others done wants no more.</summary>
    private static List<DailyTask> TasksOfTheDay(Player player)
    {
        var tasks = DailyTasks(player.Profile.DailyMissionTypes ?? []);
        return tasks.ConvertAll(task => task.Type == DailyTaskType.CompleteAllTasks ? new DailyTask { Type = task.Type, Value = Math.Min(task.Value, tasks.Count - 1), Rewards = task.Rewards } : task);
    }

    /// <summary>
    /// Others than yesterday, as far as there are others that he can do today, and first of all what he hasn't done for long.
    /// Each asks for something else, also than what waits to be paid: of those that are done in the tales there is one. How many there are says the task that wants them all done.
    /// </summary>
    private static List<DailyTaskType> Choose(Player player)
    {
        var count = MissionCollection.Instance.DailyTasks.Find(static task => task.Type == DailyTaskType.CompleteAllTasks)?.Value ?? int.MaxValue;
        var before = player.Profile.DailyMissionTypes ?? [];
        var open = MissionCollection.Instance.DailyTasks.Where(task => task.Type != DailyTaskType.CompleteAllTasks && IsOpen(player, task)).Select(static task => task.Type)
            .OrderBy(player.Record.LateTasks.Contains).ThenBy(before.Contains).ThenBy(type => player.Record.LastDone.GetValueOrDefault(type)).ToList();
        var tales = open.FindAll(static type => type is DailyTaskType.PlayCampaigns or DailyTaskType.PlayOrAutoWinCampaigns || FindTale(type) is not null);
        // The many victories of the fox are asked for only where everything else comes every day.
        var isScarce = open.Count - tales.Count < count;
        var tale = tales.Find(type => isScarce || type != DailyTaskType.PlayOrAutoWinCampaigns);
        open.RemoveAll(type => type != tale && tales.Contains(type));
        var battles = open.FindAll(IsBattle);
        var chores = open.Except(battles).ToList();
        var chosen = battles.Take(Math.Max(Battles, count - chores.Count));
        return [.. chosen.Concat(chores).Take(count), DailyTaskType.CompleteAllTasks];
    }

    private static bool IsBattle(DailyTaskType type) =>
        type is DailyTaskType.PlayCampaigns or DailyTaskType.PlayOrAutoWinChallenges or DailyTaskType.PlayBlitz or DailyTaskType.PlayArena || FindTale(type) is not null;

    private static CampaignData? FindTale(DailyTaskType type) => LevelCollection.Instance.Campaigns?.Find(tale => tale.TaskType == type);

    /// <summary>Whether the player can do it today, as often as it asks. What anybody can do at any time isn't named here.</summary>
    private static bool IsOpen(Player player, DailyTask task)
    {
        var animals = player.Record.Characters.Characters ?? [];
        var hasTeam = animals.Count >= StageTeamUtility.SelectableSlots;
        // Who gets his first tasks in the middle of a day may have used up the free orb, or his tickets.
        var isFresh = player.Record.LastDone.GetValueOrDefault(task.Type) != DateTimePro.DayNumber;
        return task.Type switch
        {
            DailyTaskType.PlayOrAutoWinChallenges => ChallengeCollection.Instance.GetPlayableChallengesCount() > 0,
            DailyTaskType.PlayBlitz => isFresh && hasTeam && BlitzDefinition.Instance.IsUnlocked() && Tournament.All(DateTimePro.Today).Any(static tournament => tournament.IsOpen),
            DailyTaskType.PlayArena => isFresh && hasTeam && ArenaDefinition.Instance.IsUnlocked(),
            DailyTaskType.OpenOrb => isFresh,
            DailyTaskType.TrainCharacter => animals.Sum(animal => CountMeals(player, animal, task.Value)) >= task.Value,
            DailyTaskType.EquipGear => animals.Sum(CountPlaces) >= task.Value,
            _ => FindTale(task.Type) is not { } tale || (tale.IsUnlocked() && tale.GetLevel(0)?.CanEnter() == true),
        };
    }

    /// <summary>How many of the smallest meals an animal can eat before it has the player's level.</summary>
    private static int CountMeals(Player player, CharacterDynamicData animal, int most) =>
        Enumerable.Range(1, most).Count(meals => Growth.CanTrain(animal, [new BankItem(UpgradeDefinition.Instance.TrainingModules[0]!.Name, meals)], player.Ledger).Obstacle is null);

    /// <summary>How many pieces an animal can put on before it has the player's level. Whoever wears all six begins anew.</summary>
    private static int CountPlaces(CharacterDynamicData animal)
    {
        if (animal.GetCharacterData() is not { } data) return 0;
        var isDressed = animal.IsFullyEquipped();
        var level = UpgradeDefinition.Instance.GetHighestTraining(data, ProfileLevel.Index) + 1;
        return (data.GetGearUpgrade(isDressed ? animal.GearLevel + 1 : animal.GearLevel)?.Gears ?? []).Where((gear, place) => gear.UnlockLevel <= level && (isDressed || !animal.IsGearEquipped(place))).Count();
    }

    private static UserDailyTask Progress(Player player, DailyTaskType type)
    {
        var tasks = player.Profile.DailyTasks ??= [];
        if (tasks.Find(task => task.TaskType == type) is { } known) return known;
        var task = new UserDailyTask { TaskType = type };
        tasks.Add(task);
        return task;
    }

    /// <summary>A new day brings new tasks. The beginner's wait until they are done.</summary>
    private static void Renew(Player player)
    {
        var profile = player.Profile;
        var midnight = DateTimePro.Today.ToUnixTimeSeconds();
        if (profile.LastDailyTaskReset == midnight) return;
        profile.LastDailyTaskReset = midnight;
        if (player.Record.MissionPhase <= SecondTasks) return;
        player.Record.LateTasks = [.. player.Record.LateTasks.Union(Tasks(player).Where(task => IsClaimable(player, task)).Select(task => task.Type))];
        Begin(player);
    }

    private static void Begin(Player player)
    {
        player.Profile.DailyTasks = [];
        player.Profile.DailyMissionTypes = player.Record.MissionPhase > SecondTasks ? Choose(player) : Tasks(player).ConvertAll(task => task.Type);
    }
}
