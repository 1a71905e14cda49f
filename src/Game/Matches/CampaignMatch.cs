using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Matches;

/// <summary>A level of a tale: it costs energy, may have a story before and after it, and leads back to where the player chose it.</summary>
public sealed class CampaignMatch : MatchKind
{
    private const string LastDefeat = "LastDefeat";

    /// <summary>In so many levels of the first tale the best card shines.</summary>
    private const int LevelsWithLight = 3;

    public override LevelType Type => LevelType.Campaign;

    public override bool TakesElixir => true;

    public override bool ShowsRivals => true;

    /// <summary>What the team page needs for a level.</summary>
    public static SelectTeamPageData Choose(CampaignData campaign, int level) => new() { LevelType = LevelType.Campaign, Campaign = campaign, LevelId = level };

    public override LevelData? FindLevel(SelectTeamPageData choice) => choice.LevelId < 0 ? LevelCollection.Instance.TutorialLevel : choice.Campaign?.GetLevel(choice.LevelId);

    public override string GetTeamKey(SelectTeamPageData choice) => choice.Campaign?.Id ?? "";

    public override GameplayData? BuildInput(SelectTeamPageData choice) => GameplayDataBuilder.Build(choice.Campaign, choice.LevelId, 0);

    public override async Task<StartedMatch?> Start(SelectTeamPageData choice)
    {
        var (energy, mission) = (CampaignEnergyController.Instance, new CampaignMission(choice.Campaign!, choice.LevelId));
        if (CampaignEnergyNavigation.TryOpenBlocker(energy.GetStartBlocker(mission.CampaignId, mission.Level), mission)) return null;
        var response = await energy.StartCampaignLevelAsync(mission.CampaignId, mission.Level);
        if (response is { IsSuccessful: true, Result: { } started }) return Opened(response, started.BattleId, started.Characters);
        CampaignEnergyNavigation.HandleError(CampaignEnergyErrorKey.Get(response), mission);
        return null;
    }

    public override bool IsFirstLesson(GameplayData battle) => battle.LevelId < 0;

    public override bool TeachesCards(GameplayData battle) => battle.LevelId < LevelsWithLight && (IsFirstLesson(battle) || battle.MatchId == LevelCollection.Instance.GetCampaign(0)?.Id);

    public override BankItem? GetPrice(SelectTeamPageData choice) => new(BankItemId.CampaignEnergy, CampaignEnergyController.Instance.GetCost(choice.Campaign?.Id, choice.LevelId));

    public override bool IsPaidFor(GameplayData battle) =>
        battle.Campaign is { } campaign && CampaignEnergyController.Instance.GetNode(campaign.Id, battle.LevelId) is { EnergyCost: > 0 };

    public override bool IsAgainstChief(GameplayData battle) => (battle.LevelId + 1) % CampaignData.LevelsPerChapter == 0 && battle.LevelId > 0;

    /// <summary>Once is enough, also for whoever comes back for the last star, be it on another machine: nobody introduces himself or joins twice.</summary>
    public override bool KnowsWords(GameplayData battle, LevelDialogTrigger when) =>
        Preferences.Instance.GetBool(WasHeard(battle, when)) || (battle is { LevelId: >= 0, Campaign: { } campaign } && battle.LevelId < ReachedIn(campaign));

    public override void WordsHeard(GameplayData battle, LevelDialogTrigger when)
    {
        if (Counts(battle)) Preferences.Instance.Set(WasHeard(battle, when), true);
    }

    public override void Begun(GameplayData battle)
    {
        if (battle.Campaign is { } campaign) AnalyticsManager.SendLevelStart(battle.LevelId + 1, ReachedIn(campaign) + 1, Type);
    }

    public override void Ended(GameplayData battle, GameResultState state, int stars)
    {
        if (battle.Campaign is not { } campaign) return;
        var (won, reached) = (state == GameResultState.Win, ReachedIn(campaign));
        AnalyticsManager.SendLevelEnd(battle.LevelId + 1, reached + 1, won ? stars : 0, won, Type);
        // The guided first battle stands on no map.
        if (won && battle.LevelId >= 0) UserLevelResult.Instance.SetResult(battle.LevelId, UserProfile.Instance.GetLevelStarCount(campaign.Id, battle.LevelId), battle.LevelId < reached);
        Remember(battle.MatchId, battle.LevelId, won);
    }

    /// <summary>What his advisers ask when he comes back.</summary>
    private static void Remember(string? matchId, int level, bool won)
    {
        UserProfile.Instance.SetLevelResult(level, won);
        // Nobody tells the server of a defeat, and he may close the game over it.
        Preferences.Instance.Set(LastDefeat, won ? "" : NameOf(matchId, level));
    }

    /// <summary>Whether the player comes back to where he has just lost.</summary>
    public static bool IsAnotherTry(GameplayData battle) => Preferences.Instance.GetString(LastDefeat) == NameOf(battle.MatchId, battle.LevelId);

    /// <summary>In the first tale he had better pass by what makes his animals stronger.</summary>
    public override SelectTeamPageData? ChooseAgain(FinishGamePopUpData lost) =>
        LevelCollection.Instance.GetCampaign(lost.MatchId) is { } campaign && campaign != LevelCollection.Instance.GetCampaign(0) ? Choose(campaign, lost.LevelId) : null;

    private static string NameOf(string? matchId, int level) => $"{matchId} {level}";

    /// <summary>To where levels are chosen: the map, the tower's floors, or the places where something is found that the player lacks. A battle that was begun elsewhere leads to the map.</summary>
    public override Task Leave(FinishGamePopUpData result)
    {
        if (FindMap(result) is null) return base.Leave(result);
        return FindChoice() is { } choice ? Navigation.NavigateBackToViewAsync(choice.ViewName) : GoToMap(result);
    }

    public override bool IsSearch(FinishGamePopUpData result) => base.IsSearch(result) && FindChoice() is { ViewName: UIViewName.ShortcutPage };

    protected override (int View, object Data)? FindMap(FinishGamePopUpData result) =>
        IsKnownToServer(result.MatchId, result.BattleId) && LevelCollection.Instance.GetCampaign(result.MatchId) is { } campaign ? (UIViewName.ChapterPage, campaign) : null;

    private static UIView? FindChoice() => Navigation.FindLastInStack(UIViewName.SelectLevelPage, UIViewName.ChapterPage, UIViewName.ShortcutPage);

    protected override ComicData? FindStory(string? matchId, int level, ComicShowType when)
    {
        if (LevelCollection.Instance.GetCampaign(matchId) is not { } campaign) return null;
        var story = ComicCollection.Instance.GetComic(level, when, campaign == LevelCollection.Instance.GetCampaign(0) ? null : matchId);
        // Once in a player's life. Who had won the level before has read it, be it on another machine.
        var isKnown = when == ComicShowType.LevelStart ? level < ReachedIn(campaign) : UserLevelResult.Instance is { HasResult: true, IsReplay: true } last && last.LevelIndex == level;
        return story is null || isKnown || ComicPage.IsKnown(story) ? null : story;
    }

    protected override Task<ApiResponse<LevelFinishResponse>?> Report(LevelFinishRequest request, OrderTerms terms) => Orders.Send(RemoteCalls.SetLevelFinished, request, terms);

    protected override Task<bool> MayGo(PauseGameData battle)
    {
        if (LevelCollection.Instance.GetCampaign(battle.MatchId) is { } campaign) AnalyticsManager.SendLevelExit(battle.LevelId + 1, ReachedIn(campaign) + 1, Type);
        // Whoever goes has lost.
        if (IsKnownToServer(battle.MatchId, battle.BattleId)) Remember(battle.MatchId, battle.LevelId, won: false);
        return base.MayGo(battle);
    }

    protected override MissionTexts FindTexts(PauseGameData battle)
    {
        var level = string.Create(CultureInfo.InvariantCulture, $"{battle.MatchId}_Level{battle.LevelId}");
        return new MissionTexts(Text($"{level}_Title"), Text($"{level}_Desc"));
    }

    private static string WasHeard(GameplayData battle, LevelDialogTrigger when) =>
        string.Create(CultureInfo.InvariantCulture, $"{(when == LevelDialogTrigger.PreStartBattle ? "Opening" : $"{when}")}Heard_{battle.MatchId}_{battle.LevelId}");

    private static int ReachedIn(CampaignData campaign) => UserWallet.Instance.GetCampaignLevel(campaign.LevelId);
}
