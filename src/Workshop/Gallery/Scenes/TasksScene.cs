/*
 * Shows the daily tasks or the achievements in a chosen state, with prepared answers behind the
 * connection. Build lays the HUD, puts a SampleConnection into the shared GameContext and then
 * opens the page, so the answer is in place before the page exists. Achievements and Board make
 * these answers from the game's own definitions and work out progress from the place in the list,
 * so a variant looks the same on each run. Wallet changes come before the page too, and pop-ups
 * come after it, so that they lie on top.
 */
using Cowbell.Game.Net;

namespace Cowbell.Workshop.Gallery;

/// <summary>The notice board with the tasks of the day, and the hall of fame.</summary>
internal sealed class TasksScene : GalleryScene
{
    public override string Name => "tasks";

    public override IReadOnlyList<string> Variants => ["daily", "one", "first", "claimed", "waiting", "failed", "empty", "long", "all-claimed", "levelup", "achievements", "achievements-done", "achievements-waiting", "achievements-long"];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        // The prefix decides: a variant whose name starts with "achievements" ends in this branch
        // and does not reach the task board, the wallet changes or the pop-ups below.
        if (variant.StartsWith("achievements", StringComparison.Ordinal))
        {
            GameContext.Instance.Put<IConnection>(new SampleConnection(variant == "achievements-waiting" ? null : new GetAchievementsResponse { Achievements = variant == "achievements-done" ? [] : Achievements(variant) }));
            NavigationController.Instance.NavigateToView(UIViewName.AchievementPage);
            return;
        }
        GameContext.Instance.Put<IConnection>(new SampleConnection(variant switch
        {
            "waiting" => null,
            "failed" => SampleConnection.Refusal,
            _ => new DailyTaskResponse { MissionSnapshot = Board(variant) },
        }));
        // Not every house is open to him yet.
        if (variant is "one" or "first") UserWallet.Instance[BankItemId.XP] = 150;
        if (variant == "first") UserWallet.Instance["Cow_Shard"] = 20;
        NavigationController.Instance.NavigateToView(UIViewName.DailyTaskPage);
        if (variant == "levelup") NavigationController.Instance.NavigateToView(UIViewName.LevelUpPopUp, 3);
        if (variant == "all-claimed")
            NavigationController.Instance.NavigateToView(UIViewName.RewardPopUp, new RewardPopUpData(DynamicTexts.GetText("DailyTask_ClaimAll_Title"), DynamicTexts.GetText("DailyTask_ClaimAll_Description"),
                Aggregator.Aggregate(MissionCollection.Instance.DailyTasks.SelectMany(static task => task.Rewards))));
    }

    private static List<AchievementStatus> Achievements(string variant) => [.. AchievementDefinition.Instance.Achievements.Select((achievement, i) =>
    {
        // The long variant takes the last tier, the others the first, so an achievement needs at
        // least one tier.
        var step = achievement.Tiers[variant == "achievements-long" ? ^1 : 0];
        // Places 3, 10, 17 and so on are full; the others get i % 10 tenths, at most nine, and
        // stay short of a target above zero. With a target of 50, place 4 gives 50 * 4 / 10 = 20,
        // and place 10 gives 50 and can be claimed.
        var progress = i % 7 == 3 ? step.Target : step.Target * (i % 10) / 10;
        return new AchievementStatus
        {
            Id = achievement.Id,
            Metric = achievement.Metric,
            Progress = progress,
            Target = step.Target,
            Rewards = variant == "achievements-long" ? [new(BankItemId.Coin, 1_250_000), new("Fox_Shard", 3), new(BankItemId.PowerCore, 8)] : step.Rewards,
            IsClaimable = progress >= step.Target,
        };
    })];

    /// <summary>
    /// Board uses this as a filter; the order on the board is that of MissionCollection, not of
    /// this array.
    /// </summary>
    private static readonly DailyTaskType[] _today = [DailyTaskType.PlayCampaigns, DailyTaskType.PlayOrAutoWinChallenges, DailyTaskType.PlayBlitz, DailyTaskType.TrainCharacter, DailyTaskType.OpenOrb, DailyTaskType.CompleteAllTasks];

    private static DailyMissionSnapshot Board(string variant)
    {
        var tasks = variant switch
        {
            "empty" => [],
            "one" => MissionCollection.Instance.Tutorial1Tasks,
            "first" => MissionCollection.Instance.Tutorial2Tasks,
            "long" => [.. Enum.GetValues<DailyTaskType>().Select(static type => new DailyTask { Type = type, Value = 1200, Rewards = [new(BankItemId.Coin, 1_250_000), new(BankItemId.XP, 20), new("Fox_Shard", 3), new(BankItemId.PowerCore, 8), new(BankItemId.TrainingModule1, 2), new("bell-2_Gear", 1)] })],
            _ => MissionCollection.Instance.DailyTasks.FindAll(static task => _today.Contains(task.Type)),
        };
        // On an ordinary board a finished task of 10 shows 10 and can be claimed, while an
        // unfinished one shows 5. In "claimed" each task is full but none is claimable, and "long"
        // stops at 1100 of 1200, so nothing there is complete.
        var missions = tasks.Select((task, i) => new DailyMissionItemState
        {
            Task = task,
            Progress = variant == "long" ? 1100 : variant == "claimed" || IsDone(i) ? task.Value : task.Value / 2,
            IsCompleted = variant == "claimed" || (variant != "long" && IsDone(i)),
            IsClaimed = variant == "claimed",
            IsClaimable = variant is not ("claimed" or "long") && IsDone(i),
        }).ToList();
        // Both counts come from the finished list, so they agree with the missions. Phases 1 and 2
        // belong to the tutorial tasks chosen above.
        return new DailyMissionSnapshot { Missions = missions, ClaimableCount = missions.Count(static mission => mission.IsClaimable), TotalCount = missions.Count, TutorialPhase = variant switch { "one" => 1, "first" => 2, _ => 3 } };

        // Places count from zero: the second task is done, and the fourth, or the third in
        // "first".
        bool IsDone(int place) => place == 1 || place == (variant == "first" ? 2 : 3);
    }
}
