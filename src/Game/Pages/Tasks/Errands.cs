using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>Takes the player to where something is done, or tells him why not yet.</summary>
internal static class Errands
{
    private const double ReadingTime = 3.5;

    public static void GoTo(DailyTaskType task)
    {
        if (FindTale(task) is { } campaign) GoTo(campaign);
        else if (task == DailyTaskType.EquipGear && FindLackingGear() is { } gear) ItemFinder.Find(new BankItem(gear, 1));
        else if (PageOf(task) is { } page) Door.To(page).Enter();
    }

    /// <summary>What must come before it can be done, in a few words; null where the player is already let in.</summary>
    public static string? FindObstacle(DailyTaskType task) =>
        FindTale(task) is { } tale ? tale.IsUnlocked() ? null : tale.GetLockDescription().Split('\n')[0]
        : PageOf(task) is { } page && Door.To(page) is { IsOpen: false } door ? door.IsLocked ? DynamicTexts.GetText("OrbChamber_Locked").WithParams($"{door.UnlockLevel}") : DynamicTexts.GetText("ClosedForNow")
        : null;

    public static void GoTo(AchievementMetric metric)
    {
        if (metric is AchievementMetric.WinCampaign3Battles or AchievementMetric.WinOrAutoWinCampaign3Battles or AchievementMetric.AutoWinCampaign3Battles) GoTo(DailyTaskType.PlayCampaign3);
        else if (metric == AchievementMetric.EquipGear) GoTo(DailyTaskType.EquipGear);
        else if (PageOf(metric) is { } page) Door.To(page).Enter();
    }

    /// <summary>Some are reached by everything that a player does.</summary>
    public static bool LeadsSomewhere(AchievementMetric metric) => metric is not (AchievementMetric.None or AchievementMetric.LoginDays or AchievementMetric.ConsecutiveLoginDays);

    public static void GoTo(CampaignData campaign)
    {
        if (campaign.IsUnlocked()) GoToMap(campaign).Go();
        else OverlayScreen.Instance.ShowError(DynamicTexts.GetText("CampaignLockedDesc").WithParam(campaign.ShortTitle), ReadingTime);
    }

    /// <summary>What one of the player's animals could put on if he had it, or what that is made of; a piece that is won in a level open to him comes first. Null where somebody can be dressed, if only coins are there, or is still too young for the rest.</summary>
    private static string? FindLackingGear()
    {
        var gears = GearCollection.Instance;
        var wanted = (UserCharacterCollection.Instance.Characters ?? []).SelectMany(static own => own.GetCharacterData() is { } data ? GearSlot.AllOf(data, own) : [])
            .Where(static place => place is { Gear: not null, IsWorn: false, IsTooEarly: false }).Select(static place => place.Gear!.Id).ToHashSet();
        if (wanted.Any(gear => UserWallet.Instance[gear] > 0 || gears.PlanCraft(gear, 1) is not null)) return null;
        var pieces = (gears.Items ?? []).FindAll(piece => piece.Parents is not { Count: > 0 } && wanted.Any(gear => gear == piece.Id || gears.IsGearExistsInParents(gear, piece.Id)));
        return (pieces.Find(static piece => LevelCollection.Instance.FindItemInCampaign(piece.Id).Exists(static level => level.IsUnlocked)) ?? pieces.FirstOrDefault())?.Id;
    }

    /// <summary>Where the next level waits for a higher commander, he fights the one before it again.</summary>
    private static async Task GoToMap(CampaignData campaign)
    {
        await NavigationController.Instance.NavigateToViewAsync(UIViewName.ChapterPage, campaign);
        var next = UserWallet.Instance.GetCampaignLevel(campaign.LevelId);
        if (next > 0 && campaign.AwaitsCommander(next) && ChapterPage.Instance is { } map) await map.ScrollToTutorialLevelAsync(next - 1, map.Showing);
    }

    private static CampaignData? FindTale(DailyTaskType task) => LevelCollection.Instance.Campaigns?.Find(tale => task == tale.TaskType || task == tale.PlayOrAutoWinTaskType || task == tale.AutoWinTaskType);

    private static int? PageOf(DailyTaskType task) => task switch
    {
        DailyTaskType.PlayCampaigns or DailyTaskType.PlayOrAutoWinCampaigns or DailyTaskType.AutoWinCampaigns => UIViewName.CampaignPage,
        DailyTaskType.TrainCharacter or DailyTaskType.EquipGear => UIViewName.CharactersPage,
        DailyTaskType.OpenOrb => UIViewName.OrbChamberPage,
        DailyTaskType.PlayChallenge or DailyTaskType.PlayOrAutoWinChallenges or DailyTaskType.AutoWinChallenges => UIViewName.ChallengePage,
        DailyTaskType.PlayBlitz => UIViewName.BlitzHomePage,
        DailyTaskType.PlayArena => UIViewName.ArenaHomePage,
        DailyTaskType.SupplyPurchases => UIViewName.SupplyPage,
        _ => null,
    };

    private static int? PageOf(AchievementMetric metric) => metric switch
    {
        AchievementMetric.SpendCurrency or AchievementMetric.SupplyPurchases => UIViewName.SupplyPage,
        AchievementMetric.RankUpCharacter or AchievementMetric.CollectCharacters => UIViewName.CharactersPage,
        AchievementMetric.ReachProfileLevel => UIViewName.DailyTaskPage,
        AchievementMetric.OrbsOpened => UIViewName.OrbChamberPage,
        AchievementMetric.WinBlitzBattles => UIViewName.BlitzHomePage,
        AchievementMetric.CompleteArenaMatches => UIViewName.ArenaHomePage,
        AchievementMetric.WinChallengeBattles or AchievementMetric.WinOrAutoWinChallengeBattles or AchievementMetric.AutoWinChallengeBattles => UIViewName.ChallengePage,
        AchievementMetric.CompleteCampaignMissions or AchievementMetric.CompleteCampaignChapters or AchievementMetric.WinCampaignBattles
            or AchievementMetric.WinOrAutoWinCampaignBattles or AchievementMetric.AutoWinCampaignBattles => UIViewName.CampaignPage,
        _ => null,
    };
}
