using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The tasks of the day; its badge counts those that are done and not yet paid.</summary>
internal sealed class DailyTasksDoor : Door
{
    public override int ViewName => UIViewName.DailyTaskPage;

    public override Badge Badge => DailyMissionController.ClaimableCount is > 0 and var paid ? Badge.ToTake(paid) : LeadsToFriend();

    public override bool CallsHome => DailyMissionController.ClaimableCount > 0;

    public override string Picture => "daily-tasks/character.Boss";

    /// <summary>Whether a single deed, which can be done now, brings shards of somebody who isn't there yet.</summary>
    private static bool LeadsToFriend() => DailyMissionController.Snapshot?.Missions.Exists(static mission => mission is { IsCompleted: false, Task: { } task } && task.Value - mission.Progress == 1
        && task.Rewards.Exists(static reward => CharacterCollection.Instance.GetUserCharacters().Exists(animal => animal.ShardId == reward.Id && UserCharacterCollection.Instance.GetUserCharacterData(animal.Id) is null))
        && Errands.CanBeDoneNow(task.Type)) == true;

    public override bool Gives(string item) =>
        DailyMissionController.Snapshot?.Missions.Exists(mission => !mission.IsClaimed && mission.Task?.Rewards.Exists(reward => reward.Id == item) == true) == true;
}
