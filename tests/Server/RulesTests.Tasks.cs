/*
 * Tests DailyMissions and Achievements by reporting deeds, moving _clock over midnight and
 * claiming prizes. Tasks come in phases: a beginner's first two, held in MissionPhase, and then
 * phase 3, where each day draws its own. Deeds arrive through DailyMissions.Count or through a won
 * battle, and a claim answers with a snapshot of the board that the tests read. Where the draw
 * would get in the way, SetTasks puts chosen tasks in its place. Achievements keep their own
 * progress, which grows with wins, spending and visits.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;

namespace Cowbell.Tests;

// The tasks of the day, and achievements.
public sealed partial class RulesTests
{
    /// <summary>A beginner's tasks wait overnight, each is paid once, and when all are paid the next ones are there: those of a beginner are begun with what he has done already, but never finished.</summary>
    [Fact]
    public async Task ABeginnerIsLedToTheTasksOfTheDay()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        Assert.Equal(ErrorKeys.TaskNotClaimable, Refused(() => Claim(player, DailyTaskType.PlayCampaign1)));
        Win(player, 0);
        // Deeds of later tasks, done while the first phase still runs; they are what the second
        // phase is begun with.
        DailyMissions.Count(player, DailyTaskType.TrainCharacter);
        DailyMissions.Count(player, 9, DailyTaskType.OpenOrb);
        // Midnight passes with the first task unpaid, and it must still be there to claim.
        _clock.Now += TimeSpan.FromDays(1);
        Win(player, 0);

        var first = Claim(player, DailyTaskType.PlayCampaign1);
        // Nine orbs were counted, yet the progress of all tasks together is 4: earlier deeds are
        // credited only in part, so that no new task starts out finished.
        Assert.Equal((2, 6, 4), (first.MissionSnapshot!.TutorialPhase, first.MissionSnapshot.TotalCount, first.MissionSnapshot.Missions.Sum(mission => mission.Progress)));
        Assert.Equal(ErrorKeys.TaskNotClaimable, Refused(() => Claim(player, DailyTaskType.PlayCampaign1)));

        Win(player, 0);
        Win(player, 0);
        DailyMissions.Count(player, DailyTaskType.TrainCharacter);
        // One paid task doesn't end the phase; it stays 2 until the others are paid as well.
        Assert.Equal(2, Claim(player, DailyTaskType.PlayOrAutoWinCampaign1).MissionSnapshot!.TutorialPhase);
        // The first task is left out; the others are counted up to their full value in one call
        // each.
        foreach (var task in MissionCollection.Instance.Tutorial2Tasks.Skip(1)) DailyMissions.Count(player, task.Value, task.Type);
        var day = DailyMissions.ClaimAll(player).MissionSnapshot!;
        // Unlike the second phase, the tasks of the day start from nothing, whatever was done
        // before.
        Assert.Equal((3, 0), (day.TutorialPhase, day.Missions.Sum(static mission => mission.Progress)));
        AssertBalanced(player);
    }

    /// <summary>Whoever gets his first tasks of a day in the middle of it is asked for nothing that he has used up, and finishes them all.</summary>
    [Fact]
    public async Task FirstTasksOfADayCanStillBeDone()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Put straight into the second phase, so that paying its tasks brings the first tasks of a
        // day at this very moment.
        player.Record.MissionPhase = 2;
        player.Ledger.Set(BankItemId.XP, UpgradeDefinition.Instance.GetProfileXP(20));
        foreach (var animal in CharacterCollection.Instance.GetUserCharacters().Take(6)) player.Record.Characters.AddCharacter(animal.Id, userInteracted: true);
        // Grown animals can't be trained, so a training task couldn't be finished.
        foreach (var animal in player.Record.Characters.Characters!) animal.XP = int.MaxValue;
        // Takes all the energy of each challenge, so that no challenge task can be asked for.
        foreach (var challenge in ChallengeCollection.Instance.Challenges!) Challenges.Charge(player, challenge, challenge.GetChallengeEnergy());
        DailyMissions.Count(player, DailyTaskType.PlayBlitz, DailyTaskType.PlayArena);
        foreach (var task in MissionCollection.Instance.Tutorial2Tasks) DailyMissions.Count(player, task.Value, task.Type);

        var day = DailyMissions.ClaimAll(player).MissionSnapshot!;

        // Training, challenges, blitz and arena are missing, since he has used them up; what
        // remains is less than a usual day.
        Assert.Equal([DailyTaskType.PlayCampaigns, DailyTaskType.SupplyPurchases, DailyTaskType.EquipGear, DailyTaskType.CompleteAllTasks], day.Missions.Select(static mission => mission.Task!.Type));
        // The closing task asks for the three others that are here, not for the number of a full
        // day, which he couldn't reach.
        Assert.Equal(3, day.Missions[^1].Task!.Value);
        // The closing task is left out, because it counts the others as they are finished.
        foreach (var mission in day.Missions.SkipLast(1)) DailyMissions.Count(player, mission.Task!.Value, mission.Task.Type);
        Assert.Equal(4, DailyMissions.ClaimAll(player).ClaimedCount);
        AssertBalanced(player);
    }

    /// <summary>What was finished and not claimed is still there on the days after, beside the same task anew.</summary>
    [Fact]
    public async Task MidnightTakesNoPrizeAway()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        SetTasks(player, DailyTaskType.OpenOrb, DailyTaskType.TrainCharacter, DailyTaskType.PlayOrAutoWinChallenges);
        Finish(DailyTaskType.OpenOrb);
        Finish(DailyTaskType.TrainCharacter);
        Finish(DailyTaskType.PlayOrAutoWinChallenges);
        // One of the three finished tasks is paid before midnight; it must not come back among the
        // late ones.
        Claim(player, DailyTaskType.PlayOrAutoWinChallenges);

        _clock.Now += TimeSpan.FromDays(1);
        // A deed on the day between lets the rules see that day, so the unpaid tasks are carried
        // over two midnights and not one.
        DailyMissions.Count(player, DailyTaskType.EquipGear);
        _clock.Now += TimeSpan.FromDays(1);
        SetTasks(player, DailyTaskType.OpenOrb, DailyTaskType.TrainCharacter);
        var board = DailyMissions.Snapshot(player);
        // Two late tasks can be claimed, nothing of today is completed, and orbs stand there
        // twice: the late task and today's.
        Assert.Equal((2, 0, 2), (board.ClaimableCount, board.CompletedCount, board.Missions.Count(mission => mission.Task!.Type == DailyTaskType.OpenOrb)));
        Claim(player, DailyTaskType.OpenOrb);
        // The late task is paid, and today's of the same type isn't finished, so the type alone
        // must not be enough for a second prize.
        Assert.Equal(ErrorKeys.TaskNotClaimable, Refused(() => Claim(player, DailyTaskType.OpenOrb)));
        Assert.Equal(ErrorKeys.TaskNotClaimable, Refused(() => Claim(player, DailyTaskType.PlayOrAutoWinChallenges)));
        Finish(DailyTaskType.OpenOrb);
        // The late training and today's orbs make two; a further call finds nothing.
        Assert.Equal(2, DailyMissions.ClaimAll(player).ClaimedCount);
        Assert.Equal(0, DailyMissions.ClaimAll(player).ClaimedCount);
        AssertBalanced(player);

        void Finish(DailyTaskType type)
        {
            // Counts one deed at a time up to the value in the definition, as a player would.
            for (var times = MissionCollection.Instance.DailyTasks.Find(task => task.Type == type)!.Value; times > 0; times--) DailyMissions.Count(player, type);
        }
    }

    /// <summary>Nothing that is closed to him, never the same two days running, and all of it can be done.</summary>
    [Theory]
    [InlineData(1, 2)]
    [InlineData(20, 12)]
    public async Task EveryDayHasOtherTasks(int level, int animals)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Record.MissionPhase = 3;
        // One point short of the end of the level, so he is still on it: for level 1 that is the
        // first entry's sum less 1.
        player.Ledger.Set(BankItemId.XP, UpgradeDefinition.Instance.LevelUpgrades[level - 1]!.AccumulatedXP - 1);
        foreach (var animal in CharacterCollection.Instance.GetUserCharacters().Take(animals)) player.Record.Characters.AddCharacter(animal.Id, userInteracted: true);
        // What still waits to be paid isn't asked for again beside it, if there is anything else.
        if (level > 1) player.Record.LateTasks = [DailyTaskType.OpenOrb];
        var (seen, before) = (new HashSet<DailyTaskType>(), new List<DailyTaskType>());
        for (var day = 0; day < 8; day++, _clock.Now += TimeSpan.FromDays(1))
        {
            // The day's tasks are drawn when somebody looks, so this must come before they are
            // read.
            DailyMissions.Snapshot(player);
            var today = player.Profile.DailyMissionTypes!;
            // The closing task's value is the number of the others, and 1 is added for itself.
            Assert.Equal(MissionCollection.Instance.DailyTasks.Find(static task => task.Type == DailyTaskType.CompleteAllTasks)!.Value + 1, today.Count);
            // Compared as sets, so the same tasks in another order would count as the same day.
            // The first day has nothing before it.
            Assert.False(day > 0 && today.ToHashSet().SetEquals(before), $"day {day}: {string.Join(", ", today)}");
            // These three ask for nearly the same thing, so no more than one of them may stand on
            // a day.
            Assert.InRange(today.Count(static type => type is DailyTaskType.PlayCampaigns or DailyTaskType.PlayCampaign2 or DailyTaskType.PlayOrAutoWinCampaigns), 0, 1);
            seen.UnionWith(before = today);
        }
        Assert.Equal(level > 1, seen.Contains(DailyTaskType.PlayArena));
        // Orbs turn up for the beginner alone, because the higher player still has them among his
        // late tasks.
        Assert.Equal(level == 1, seen.Contains(DailyTaskType.OpenOrb));
        Assert.Equal(level > 1, seen.Contains(DailyTaskType.PlayBlitz));
        Assert.DoesNotContain(DailyTaskType.PlayCampaign3, seen);
    }

    /// <summary>
    /// Nine wins are too few and the tenth makes the step claimable; then the same achievement asks
    /// for 30.
    /// </summary>
    [Fact]
    public async Task AchievementsArePaidStepByStep()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Gives the key of the refusal, so it may be called only where a claim must fail.
        string Claimed() => Refused(() => Achievements.Claim(player, new ClaimAchievementRequest("WinCampaignBattles")));
        for (var win = 0; win < 9; win++) Win(player, 0);
        Assert.Equal(ErrorKeys.AchievementNotClaimable, Claimed());
        Win(player, 0);
        var gems = player.Ledger[BankItemId.PowerCore];

        var next = Achievements.Claim(player, new ClaimAchievementRequest("WinCampaignBattles"));

        // The progress of 10 is kept and not set back, so 20 more wins reach the next target.
        Assert.Equal((gems + 10, 10, 30), (player.Ledger[BankItemId.PowerCore], next.Achievement!.Progress, next.Achievement.Target));
        Assert.Equal(ErrorKeys.AchievementNotClaimable, Claimed());
        player.Ledger.Take(new BankItem(BankItemId.PowerCore, 7));
        // Follow comes between the spending and the look at it, to bring the 7 gems into the
        // progress.
        Achievements.Follow(player);
        Assert.Equal(7, Status("SpendPowerCore").Progress);
        AssertBalanced(player);

        AchievementStatus Status(string id) => Achievements.Get(player).Achievements.Find(achievement => achievement.Id == id)!;
    }

    /// <summary>A missed day begins a new row of days; the longest one counts.</summary>
    [Fact]
    public async Task VisitsAreCountedByDays()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // The pauses put the visits on days 0, 1, 1, 2, 4 and 5. The row grows to 3, breaks at the
        // missed day 3 and reaches 2 again, which makes 3 the longest and 5 the number of
        // different days.
        foreach (var pause in (int[])[0, 1, 0, 1, 2, 1])
        {
            _clock.Now += TimeSpan.FromDays(pause);
            Achievements.Get(player);
        }
        // One more look on the last day, which must change none of the numbers.
        var now = Achievements.Get(player);
        Assert.Equal((2, 3, 5), (now.LoginStreak, now.BestLoginStreak, now.Achievements.Find(achievement => achievement.Metric == AchievementMetric.LoginDays)!.Progress));
    }

    /// <summary>The tasks of his day, whatever would have been chosen.</summary>
    private static void SetTasks(Player player, params DailyTaskType[] tasks)
    {
        (player.Record.MissionPhase, player.Profile.DailyTasks) = (3, player.Profile.DailyTasks ?? []);
        // The snapshot lets the rules draw the day first. Set before it, the list could be
        // replaced by that draw.
        DailyMissions.Snapshot(player);
        player.Profile.DailyMissionTypes = [.. tasks];
    }

    private static DailyTaskRewardResponse Claim(Player player, DailyTaskType type) => DailyMissions.Claim(player, new ClaimDailyTaskRequest(type));
}
