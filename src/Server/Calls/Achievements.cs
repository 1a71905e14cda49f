/*
 * Computes each achievement's standing on demand from the player's record and ledger, and stores
 * only what can't be derived: counted deeds, visits and the steps already paid. The Count methods
 * add to Record.Deeds, Reached turns a metric into a total, and Status sets that total against the
 * next unpaid step. Get and Claim answer the player, while Follow looks at the ledger after a
 * call, counts spending and tells the player when the number of claimable achievements has
 * changed.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>What players achieve over the years, in steps that are paid one after the other. Much of it stands in their records anyway; the rest is counted where it happens.</summary>
internal static class Achievements
{
    /// <summary>
    /// Compared with CampaignData.Id. If the campaign's id changes without this, the counters for
    /// Campaign3 stop rising.
    /// </summary>
    private const string LongWay = "Campaign3";
    /// <summary>
    /// In seconds, to match the Unix times in Visits.
    /// </summary>
    private const int Day = 24 * 60 * 60;

    public static void AddTo(CallTable calls)
    {
        // To look at them is a visit, and that counts.
        calls.Change(RemoteCalls.GetAchievements, (player, _) => Get(player));
        calls.Change(RemoteCalls.ClaimAchievement, Claim);
    }

    public static GetAchievementsResponse Get(Player player)
    {
        // Has to come before List, since the login metrics read the visits that this updates.
        NoteVisit(player);
        var all = List(player);
        return new GetAchievementsResponse
        {
            Achievements = all,
            ClaimableCount = all.Count(achievement => achievement.IsClaimable),
            LoginStreak = player.Record.Visits.Streak,
            BestLoginStreak = player.Record.Visits.BestStreak,
        };
    }

    public static ClaimAchievementResponse Claim(Player player, ClaimAchievementRequest request)
    {
        // Disabled achievements and those without tiers aren't in Offered, so their ids are
        // refused like unknown ones.
        if (Offered.FirstOrDefault(achievement => achievement.Id == request.AchievementId) is not { } achievement) throw Refusal.Field("AchievementId", "an achievement", request.AchievementId);
        var status = Status(player, achievement);
        if (!status.IsClaimable) throw new Refusal(ErrorKeys.AchievementNotClaimable);
        // One claim pays one step. With ResetOnClaim the next step counts from the present total:
        // a total of 12 against a target of 10 leaves progress 0, and the surplus 2 is dropped.
        // Otherwise it counts from 0, and the same 12 already stands against the next target.
        player.Record.Achievements[achievement.Id] = new AchievementProgress(status.Tier + 1, achievement.ResetOnClaim ? Reached(player, achievement) : 0);
        player.Ledger.Give(status.Rewards!);
        // ClaimedTier is the zero-based step just paid; the second Status call reads the updated
        // record and so shows the step after it.
        return new ClaimAchievementResponse { Rewards = status.Rewards!, ClaimedTier = status.Tier, Achievement = Status(player, achievement) };
    }

    /// <summary>
    /// The enum member's name is the key in the saved record, so renaming a member would detach the
    /// counts made so far.
    /// </summary>
    public static void Count(Player player, AchievementMetric deed, long times = 1) => Count(player, $"{deed}", times);

    /// <summary>Counts a battle that was won in one of the tales.</summary>
    public static void CountCampaignWin(Player player, CampaignData campaign)
    {
        // The WinOrAutoWin counters also rise in CountCampaignAutoWins, so they hold the sum of
        // both kinds, while WinCampaignBattles holds fought wins only.
        Count(player, AchievementMetric.WinCampaignBattles);
        Count(player, AchievementMetric.WinOrAutoWinCampaignBattles);
        if (campaign.Id != LongWay) return;
        Count(player, AchievementMetric.WinCampaign3Battles);
        Count(player, AchievementMetric.WinOrAutoWinCampaign3Battles);
    }

    /// <summary>Counts battles of a tale that were won without a fight.</summary>
    public static void CountCampaignAutoWins(Player player, CampaignData campaign, int times)
    {
        Count(player, AchievementMetric.AutoWinCampaignBattles, times);
        Count(player, AchievementMetric.WinOrAutoWinCampaignBattles, times);
        if (campaign.Id != LongWay) return;
        Count(player, AchievementMetric.AutoWinCampaign3Battles, times);
        Count(player, AchievementMetric.WinOrAutoWinCampaign3Battles, times);
    }

    /// <summary>Looks at what a call has done: what was spent counts, and who can claim something hears of it.</summary>
    public static void Follow(Player player)
    {
        NoteVisit(player);
        // Payments are negative entries, so a change of -30 adds 30. Only currencies that an
        // offered achievement asks for are counted; spending before such an achievement is offered
        // leaves no trace here. Running this twice over the same entries would count them twice.
        foreach (var entry in player.Ledger.Entries)
            if (entry.Change < 0 && Offered.Any(achievement => achievement.Metric == AchievementMetric.SpendCurrency && achievement.CurrencyId == entry.Item))
                Count(player, SpendingOf(entry.Item), -entry.Change);

        // Counted after the visit and the spending, so that a step completed by this very call is
        // included.
        var claimable = List(player).Count(achievement => achievement.IsClaimable);
        if (claimable == player.Record.ClaimableAchievements) return;
        player.Record.ClaimableAchievements = claimable;
        player.Tell(NotificationType.AchievementUpdate, claimable);
    }

    /// <summary>
    /// Status relies on Tiers having at least one entry, which this filter ensures.
    /// </summary>
    private static IEnumerable<AchievementData> Offered => AchievementDefinition.Instance.Achievements.Where(achievement => achievement is { Disabled: false, Tiers.Count: > 0 });

    private static List<AchievementStatus> List(Player player) => [.. Offered.Select(achievement => Status(player, achievement))];

    private static AchievementStatus Status(Player player, AchievementData achievement)
    {
        var mine = player.Record.Achievements.GetValueOrDefault(achievement.Id) ?? new AchievementProgress(0, 0);
        var isCompleted = mine.PaidSteps >= achievement.Tiers.Count;
        // Once all steps are paid, the last one stays on show: with 3 tiers and 3 paid steps the
        // index is 2, not 3.
        var step = achievement.Tiers[Math.Min(mine.PaidSteps, achievement.Tiers.Count - 1)];
        var progress = Reached(player, achievement) - mine.CountedFrom;
        return new AchievementStatus
        {
            Id = achievement.Id,
            Metric = achievement.Metric,
            Tier = mine.PaidSteps,
            TierCount = achievement.Tiers.Count,
            Progress = progress,
            Target = step.Target,
            Rewards = step.Rewards ?? achievement.Rewards ?? [],
            IsClaimable = !isCompleted && progress >= step.Target,
            IsCompleted = isCompleted,
        };
    }

    /// <summary>
    /// Gives the lifetime total, before CountedFrom is taken off. Without CharacterTags every owned
    /// character counts; with them, a character must have all the tags. Chapters are divided per
    /// campaign before summing: if a chapter had 10 levels, 9 won in each of two campaigns would
    /// make 0 chapters, not 1. Metrics without a case of their own are read from Deeds by name.
    /// </summary>
    private static long Reached(Player player, AchievementData achievement) => achievement.Metric switch
    {
        AchievementMetric.ReachProfileLevel => ProfileLevel.Index + 1,
        AchievementMetric.CollectCharacters => player.Record.Characters.Characters?.Count(animal => achievement.CharacterTags?.TrueForAll(tag => animal.GetCharacterData()?.HasTag(tag) == true) != false) ?? 0,
        AchievementMetric.CompleteCampaignMissions => WonLevels(player).Sum(),
        AchievementMetric.CompleteCampaignChapters => WonLevels(player).Sum(levels => levels / CampaignData.LevelsPerChapter),
        AchievementMetric.LoginDays => player.Record.Visits.Days,
        // What was once reached stays reached.
        AchievementMetric.ConsecutiveLoginDays => player.Record.Visits.BestStreak,
        AchievementMetric.SpendCurrency => player.Record.Deeds.GetValueOrDefault(SpendingOf(achievement.CurrencyId)),
        var deed => player.Record.Deeds.GetValueOrDefault($"{deed}"),
    };

    /// <summary>
    /// The ledger's amount is capped at the campaign's number of levels: 52 in the ledger with 50
    /// levels counts as 50, and a campaign without levels as 0.
    /// </summary>
    private static IEnumerable<long> WonLevels(Player player) => (LevelCollection.Instance.Campaigns ?? []).Select(campaign => Math.Min(player.Ledger[campaign.LevelId], campaign.Levels?.Count ?? 0));

    /// <summary>
    /// Follow writes and Reached reads under this key, one for each currency. The space keeps it
    /// apart from the plain metric names.
    /// </summary>
    private static string SpendingOf(string? currency) => $"{AchievementMetric.SpendCurrency} {currency}";

    private static void Count(Player player, string deed, long times) => player.Record.Deeds[deed] = player.Record.Deeds.GetValueOrDefault(deed) + times;

    /// <summary>
    /// Only the first run on a day changes anything, so Get and Follow can both call it. A streak
    /// of 5 becomes 6 if the last visit was exactly one day before, else 1, while BestStreak keeps
    /// the 5. LastTS is set last because the streak is judged by its old value.
    /// </summary>
    private static void NoteVisit(Player player)
    {
        var visits = player.Record.Visits;
        var today = DateTimePro.Today.ToUnixTimeSeconds();
        if (visits.LastTS == today) return;
        visits.Days++;
        visits.Streak = visits.LastTS == today - Day ? visits.Streak + 1 : 1;
        visits.BestStreak = Math.Max(visits.BestStreak, visits.Streak);
        visits.LastTS = today;
    }
}
