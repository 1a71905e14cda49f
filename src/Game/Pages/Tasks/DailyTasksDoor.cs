using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The tasks of the day; its badge counts those that are done and not yet paid.</summary>
internal sealed class DailyTasksDoor : Door
{
    public override int ViewName => UIViewName.DailyTaskPage;

    public override Badge Badge => Badge.ToTake(DailyMissionController.ClaimableCount);

    public override bool CallsHome => Badge.IsShown;

    public override string Picture => "daily-tasks/character.Boss";

    public override bool Gives(string item) =>
        DailyMissionController.Snapshot?.Missions.Exists(mission => !mission.IsClaimed && mission.Task?.Rewards.Exists(reward => reward.Id == item) == true) == true;
}
