/*
 * Begins and settles the battles of challenges. Start lets FindOpen check the level, readies the
 * team, has Charge take a play of the day, and records an open battle whose id goes back to the
 * game. Finish looks that battle up in the player's record, removes it, and then counts and pays
 * the win. Charge checks only how many plays are left, so whoever calls it must have made sure
 * beforehand that the challenge is open.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>The battles that stand open on some days of the week, and only so often a day.</summary>
internal static class Challenges
{
    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.SetChallengeLevelStarted, Start);
        calls.Change(RemoteCalls.SetChallengeLevelFinished, Finish);
    }

    /// <summary>Begins a battle; it counts as played, however it ends.</summary>
    public static ChallengeStartResponse Start(Player player, LevelStartRequest request)
    {
        var (challenge, level) = FindOpen(player, request.Campaign, request.Level);
        var team = Teams.Ready(player, challenge.Id, level);
        // Comes after the level check and the team, so that a refusal by either costs no play of
        // the day.
        var plays = Charge(player, challenge);
        return new ChallengeStartResponse { Characters = team, BattleId = player.Record.BeginBattle(challenge.Id, request.Level).Id, UserChallenge = plays };
    }

    /// <summary>A level that the player can enter today.</summary>
    public static (ChallengeData Challenge, ChallengeLevelData Level) FindOpen(Player player, string? id, int index)
    {
        var all = ChallengeCollection.Instance;
        if (!all.IsUnlocked()) throw new Refusal(ErrorKeys.RequireProfileLevel, all.UnlockLevel);
        var challenge = Find(id) ?? throw Refusal.Field("Campaign", "a challenge", id);
        var level = challenge.GetLevel(index) ?? throw Refusal.Field("Level", $"0 to {challenge.Levels?.Count - 1}", index);
        if (!challenge.IsChallengeActive()) throw new Refusal(ErrorKeys.ChallengeClosed);
        var reached = player.Ledger[challenge.LevelId];
        // The player's amount of the challenge's own level currency says how far he is. With 3 of
        // it, levels 0 to 2 are open without a further question, level 3 only if it is unlocked
        // itself, and level 4 is refused.
        if (index > reached || (index == reached && !level.IsUnlocked())) throw new Refusal(ErrorKeys.LevelIsLocked);
        return (challenge, level);
    }

    /// <summary>Takes a play of the day, for each time that it is played.</summary>
    public static UserChallenge Charge(Player player, ChallengeData challenge, int times = 1)
    {
        // All or nothing: 3 plays asked with 2 left are refused before the profile is touched.
        if (challenge.GetChallengeEnergy() < times) throw new Refusal(ErrorKeys.NoChallengeAttemptsLeft);
        var plays = new UserChallenge { LastPlayTS = DateTimePro.UnixNow, PlayCount = player.Profile.GetChallengePlayCount(challenge.Id) + times };
        player.Profile.UpdateUserChallenge(challenge.Id, plays);
        return plays;
    }

    /// <summary>Settles a won battle.</summary>
    public static LevelFinishResponse Finish(Player player, LevelFinishRequest request)
    {
        if (player.Record.FindBattle(request) is not { } battle || !Winnings.AreClaimedBy(request)
            || Find(battle.Campaign) is not { } challenge || challenge.GetLevel(battle.Level) is not { } level)
            throw new Refusal(ErrorKeys.BattleNotFound);

        // Whoever doesn't name his battle has only the last one.
        player.Record.Battles.RemoveAll(open => open == battle || (request.BattleId is null && open.Campaign == battle.Campaign));
        // Must be read before the next line stores the stars, or a first win would look like a
        // repeated one.
        var isFirstWin = player.Profile.GetLevelStarCount(challenge.Id, battle.Level) == 0;
        player.Profile.SetLevelStarCount(challenge.Id, battle.Level, request.Star);
        DailyMissions.Count(player, DailyTaskType.PlayChallenge, DailyTaskType.PlayOrAutoWinChallenges);
        Achievements.Count(player, AchievementMetric.WinChallengeBattles);
        Achievements.Count(player, AchievementMetric.WinOrAutoWinChallengeBattles);
        return Winnings.Pay(player, battle, level, challenge.LevelId, isFirstWin);
    }

    /// <summary>
    /// Null for an unknown id, and also when there is no list of challenges; FindOpen and Finish
    /// each turn that into a refusal.
    /// </summary>
    private static ChallengeData? Find(string? id) => ChallengeCollection.Instance.Challenges?.Find(challenge => challenge.Id == id);
}
