/*
 * Answers from the snapshot and count that DailyMissionController holds, without asking for a
 * refresh; Gives and Holds share one search and differ only in which missions they admit.
 */
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The tasks of the day; its badge counts those that are done and not yet paid.</summary>
internal sealed class DailyTasksDoor : Door
{
    public override int ViewName => UIViewName.DailyTaskPage;

    public override Badge Badge => Badge.ToTake(DailyMissionController.ClaimableCount);

    public override bool CallsHome => Badge.IsShown;

    public override string Picture => "daily-tasks/character.Boss";

    public override bool Gives(string item) => Has(item, static mission => !mission.IsClaimed);

    public override bool Holds(string item) => Has(item, static mission => mission.IsClaimable);

    /// <summary>
    /// Comparing with true turns a missing snapshot, or a mission without a task, into false.
    /// </summary>
    private static bool Has(string item, Predicate<DailyMissionItemState> isMeant) =>
        DailyMissionController.Snapshot?.Missions.Exists(mission => isMeant(mission) && mission.Task?.Rewards.Exists(reward => reward.Id == item) == true) == true;
}
