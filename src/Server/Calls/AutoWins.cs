/*
 * Pays the rewards of repeated wins in one call, for campaign levels and for challenges. Both ways
 * run alike: find the level and check that it is open, check count and stars, take the price, pay
 * the runs, then count missions and achievements and pay level-ups. The price is taken before
 * anything is paid out, and the answer is put together last.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>Wins levels again without a fight, for whoever has won them with enough stars.</summary>
internal static class AutoWins
{
    /// <summary>
    /// Its batch limit and required stars hold for challenges as well as for campaigns.
    /// </summary>
    private static CampaignEnergyDefinition Definition => CampaignEnergyDefinition.Instance;

    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.CampaignAutoWin, WinCampaign);
        calls.Change(RemoteCalls.ChallengeAutoWin, WinChallenge);
    }

    /// <summary>Costs energy and tries, as fights do.</summary>
    public static CampaignAutoWinResponse WinCampaign(Player player, CampaignAutoWinRequest request)
    {
        if (!Definition.Enabled) throw new Refusal(ErrorKeys.EnergyDisabled);
        var campaign = LevelCollection.Instance.GetCampaign(request.Campaign) ?? throw Refusal.Field("Campaign", "a campaign", request.Campaign);
        // Levels are counted from 0, so a campaign of ten names 0 to 9 in its refusal.
        var level = campaign.GetLevel(request.Level) ?? throw Refusal.Field("Level", $"0 to {campaign.Levels?.Count - 1}", request.Level);
        CampaignLevels.CheckOpen(player, campaign, level, request.Level);
        Check(player, campaign.Id, request.Level, request.Count);
        // Charges for the whole batch at once, so that no part of it is paid out before the price
        // of all runs is taken.
        CampaignEnergy.Charge(player, campaign, request.Level, level, request.Count);

        // Holds one list of rewards for each run. The answer shows them singly as RunRewards and
        // added up as Rewards.
        var runs = Winnings.PayAgain(player, level, request.Count);
        DailyMissions.Count(player, request.Count, DailyTaskType.AutoWinCampaigns, campaign.AutoWinTaskType, DailyTaskType.PlayOrAutoWinCampaigns, campaign.PlayOrAutoWinTaskType);
        Achievements.CountCampaignAutoWins(player, campaign, request.Count);
        // Has to follow the winnings, whose XP may lift the player's level, and to precede the
        // status, so that the energy shown includes what the level-ups brought.
        var levelUpEnergy = CampaignEnergy.PayLevelUps(player);
        var status = CampaignEnergy.Status(player, campaign, request.Level);
        // EnergySpent is widened to long before it is multiplied: 6 energy for 10 runs gives 60,
        // and a large product doesn't overflow an int.
        return new CampaignAutoWinResponse
        {
            Campaign = campaign.Id,
            Level = request.Level,
            Count = request.Count,
            EnergySpent = (long)level.Energy * request.Count,
            XP = Winnings.XPOf(runs),
            LevelUpEnergy = levelUpEnergy,
            Rewards = Aggregator.Aggregate(runs.SelectMany(static run => run)),
            RunRewards = runs,
            Node = status.Nodes[0],
            Energy = status,
        };
    }

    /// <summary>Costs plays of the day, as fights do.</summary>
    public static ChallengeAutoWinResponse WinChallenge(Player player, ChallengeAutoWinRequest request)
    {
        // Does the work of the campaign's separate lookups: it gives both the challenge and its
        // level, and comes before the check because that needs the challenge's ID.
        var (challenge, level) = Challenges.FindOpen(player, request.Campaign, request.Level);
        Check(player, challenge.Id, request.Level, request.Count);
        // What the charge returns goes into the answer as UserChallenge.
        var plays = Challenges.Charge(player, challenge, request.Count);

        var runs = Winnings.PayAgain(player, level, request.Count);
        DailyMissions.Count(player, request.Count, DailyTaskType.AutoWinChallenges, DailyTaskType.PlayOrAutoWinChallenges);
        Achievements.Count(player, AchievementMetric.AutoWinChallengeBattles, request.Count);
        Achievements.Count(player, AchievementMetric.WinOrAutoWinChallengeBattles, request.Count);
        CampaignEnergy.PayLevelUps(player);
        return new ChallengeAutoWinResponse
        {
            Campaign = challenge.Id,
            Level = request.Level,
            Count = request.Count,
            XP = Winnings.XPOf(runs),
            Rewards = Aggregator.Aggregate(runs.SelectMany(static run => run)),
            RunRewards = runs,
            UserChallenge = plays,
        };
    }

    /// <summary>
    /// Only reads and refuses, so it must run before the charge. A count of 0 or less would
    /// otherwise reach the charge and the payment.
    /// </summary>
    private static void Check(Player player, string match, int level, int count)
    {
        // The largest batch itself is allowed: with a limit of 10, 10 passes and 11 is refused.
        if (count < 1 || count > Definition.AutoWinMaxBatch) throw new Refusal(ErrorKeys.AutoWinBatchInvalid);
        // Exactly the required number of stars is enough.
        if (player.Profile.GetLevelStarCount(match, level) < Definition.AutoWinRequiredStars) throw new Refusal(ErrorKeys.AutoWinLocked);
    }
}
