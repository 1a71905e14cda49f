using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The tasks of the day; its badge counts those that are done and not yet paid.</summary>
internal sealed class DailyTasksDoor : Door
{
    public override int ViewName => UIViewName.DailyTaskPage;

    public override Badge Badge => Badge.ToTake(DailyMissionController.ClaimableCount);

    public override bool CallsHome => Badge.IsShown;

    public override string Picture => "daily-tasks/character.Boss";

    /// <summary>What a whole day's tasks bring can be won again tomorrow.</summary>
    public override bool Gives(string item)
    {
        return DailyMissionController.Snapshot is { Missions.Count: > 0 } today
            && (today.Missions.Exists(mission => !mission.IsClaimed && Brings(mission.Task)) || MissionCollection.Instance.DailyTasks.Exists(task => task.Type == DailyTaskType.CompleteAllTasks && Brings(task)));

        bool Brings(DailyTask? task) => task?.Rewards.Exists(reward => reward.Id == item) == true;
    }
}
