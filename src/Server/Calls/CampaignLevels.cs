using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>The battles of the campaigns: who may begin one, and what winning it gives.</summary>
internal static class CampaignLevels
{
    /// <summary>The guided first battle, in the first campaign.</summary>
    private const int Tutorial = -1;

    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.SetLevelStarted, Start);
        calls.Change(RemoteCalls.SetLevelFinished, Finish);
    }

    public static LevelStartResponse Start(Player player, LevelStartRequest request)
    {
        var campaign = LevelCollection.Instance.GetCampaign(request.Campaign) ?? throw Refusal.Field("Campaign", "a campaign", request.Campaign);
        var level = Find(campaign, request.Level) ?? throw Refusal.Field("Level", $"{Tutorial} to {campaign.Levels?.Count - 1}", request.Level);
        if (request.Level != Tutorial) CheckOpen(player, campaign, level, request.Level);

        var team = Teams.Ready(player, campaign.Id, level, campaign);
        if (request.Level != Tutorial) CampaignEnergy.Charge(player, campaign, request.Level, level);
        return new LevelStartResponse
        {
            Characters = team,
            BattleId = player.Record.BeginBattle(campaign.Id, request.Level).Id,
            Energy = CampaignEnergy.Status(player, campaign, request.Level),
            MissionSnapshot = DailyMissions.Snapshot(player),
        };
    }

    /// <summary>Settles a won battle. Whatever is wrong with the report, the battle that it speaks of isn't there: any other refusal, and the game would ask again for ever.</summary>
    public static LevelFinishResponse Finish(Player player, LevelFinishRequest request)
    {
        if (player.Record.FindBattle(request) is not { } battle || !Winnings.AreClaimedBy(request)
            || LevelCollection.Instance.GetCampaign(battle.Campaign) is not { } campaign || Find(campaign, battle.Level) is not { } level)
            throw new Refusal(ErrorKeys.BattleNotFound);

        player.Record.Battles.Remove(battle);
        // Until it is won, such a level can be begun for nothing as often as he likes. It pays once for that.
        if (CampaignEnergy.IsLesson(player, campaign.Id, battle.Level)) player.Record.Battles.RemoveAll(other => other.Campaign == battle.Campaign && other.Level == battle.Level);
        // Whoever needed no lessons has got the guided battle's prizes with his welcome.
        var isFirstWin = player.Profile.GetLevelStarCount(campaign.Id, battle.Level) == 0 && !(battle.Level == Tutorial && player.Profile.IsTutorialViewed(TutorialType.BattleTutorial));
        if (isFirstWin && battle.Level != Tutorial) MakeUpForGuidedBattle(player);
        var chest = isFirstWin && battle.Level != Tutorial ? Chests.Earn(player, battle.Level) : null;
        player.Profile.SetLevelStarCount(campaign.Id, battle.Level, request.Star);
        player.Profile.SetLevelResult(battle.Level, win: true);
        // The guided battle gives only once.
        var result = Winnings.Pay(player, battle, isFirstWin || battle.Level != Tutorial ? level : null, campaign.LevelId, isFirstWin);
        if (battle.Level != Tutorial)
        {
            DailyMissions.Count(player, DailyTaskType.PlayCampaigns, campaign.TaskType, DailyTaskType.PlayOrAutoWinCampaigns, campaign.PlayOrAutoWinTaskType);
            Achievements.CountCampaignWin(player, campaign);
        }
        return result with { Chest = chest, Energy = CampaignEnergy.Status(player, campaign, battle.Level) };
    }

    /// <summary>Something may have kept a new player from the guided battle. With his first own victory he gets what lay in it, or he would never meet his first friend.</summary>
    private static void MakeUpForGuidedBattle(Player player)
    {
        var first = LevelCollection.Instance.GetCampaign(0)!.Id;
        if (player.Profile.IsTutorialViewed(TutorialType.BattleTutorial) || player.Profile.GetLevelStarCount(first, Tutorial) > 0) return;
        player.Profile.SetLevelStarCount(first, Tutorial, 1);
        foreach (var prizes in LevelCollection.Instance.TutorialLevel?.FirstTimeRewards ?? []) player.Ledger.Give(prizes?.Items ?? []);
    }

    private static LevelData? Find(CampaignData campaign, int level) =>
        level != Tutorial ? campaign.GetLevel(level) : campaign == LevelCollection.Instance.GetCampaign(0) ? LevelCollection.Instance.TutorialLevel : null;

    /// <summary>Refuses whoever hasn't come as far.</summary>
    public static void CheckOpen(Player player, CampaignData campaign, LevelData level, int index)
    {
        if (campaign.IsPreview || !campaign.IsUnlocked() || !level.IsUnlocked() || index > player.Ledger[campaign.LevelId])
            throw new Refusal(ErrorKeys.LevelIsLocked);
        if (campaign.AwaitsCommander(index)) throw new Refusal(ErrorKeys.RequireProfileLevel, level.RequiredLevel);
    }
}
