using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Shop.Shortcut;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Matches;

// What a battle brings, and where it leads.
public abstract partial class MatchKind
{
    /// <summary>Whether the server wants to hear of defeats, too.</summary>
    public virtual bool SettlesDefeats => false;

    /// <summary>A defeat ends more than this battle: there is nothing to go back to, only the way to the heroes.</summary>
    public virtual bool EndsWithDefeat => false;

    /// <summary>Where a defeat ends more than the battle: when one can begin anew, if that isn't now.</summary>
    public virtual string? TellNextTry(FinishGamePopUpData lost) => null;

    /// <summary>What leads from a defeat straight to another try; null where the way back comes first.</summary>
    public virtual SelectTeamPageData? ChooseAgain(FinishGamePopUpData lost) => null;

    /// <summary>Whether a victory's stars are kept with its level.</summary>
    protected virtual bool KeepsStars => true;

    /// <summary>Opens the page that shows the outcome. A draw counts as lost.</summary>
    /// <returns>False where there is none.</returns>
    public virtual Task<bool> ShowResult(FinishGamePopUpData result) =>
        Navigation.NavigateToViewAsync(result.State == GameResultState.Win ? UIViewName.WinPage : UIViewName.LosePage, result);

    /// <summary>Tells the server how the battle ended, and keeps what that brings.</summary>
    /// <returns>Null where the server takes no result for this battle.</returns>
    public Task<MatchPrizes?> Settle(FinishGamePopUpData result) => Settle(result, OrderTerms.Report);

    /// <summary>Tells it of an end over which the game was closed.</summary>
    public virtual Task SettleLate(FinishGamePopUpData end, OrderTerms terms) => Settle(end, terms);

    /// <summary>Whether the server has made up its mind with such an answer; after any other it is told again.</summary>
    public virtual bool IsSettledBy(ApiResponse answer) => answer.IsSuccessful || answer.IsRefusal;

    private async Task<MatchPrizes?> Settle(FinishGamePopUpData result, OrderTerms terms)
    {
        if (!Counts(result)) return new MatchPrizes([], null);
        return await Tell(result, terms) is { IsSuccessful: true, Result: { } reply } ? Apply(result, reply) : null;
    }

    /// <summary>Reports an end. It is written down before, and however often it is told, it is the same operation.</summary>
    /// <returns>Null when the player has left.</returns>
    protected async Task<ApiResponse<LevelFinishResponse>?> Tell(FinishGamePopUpData end, OrderTerms terms)
    {
        BattleJournal.Keep(end);
        var stars = end.State == GameResultState.Win ? end.StarCount : 0;
        var report = new LevelFinishRequest(end.MatchId, end.LevelId, stars, end.Duration, end.BattleId);
        report.EnsureOperationId(end.BattleId);
        var response = await Report(report, terms);
        BattleJournal.Forget(Type, end.BattleId, response);
        return response;
    }

    /// <summary>On from a victory: the story that ends the level, then the way back.</summary>
    /// <param name="endsSearch">Past what the player was looking for.</param>
    public async Task LeadOn(FinishGamePopUpData result, CancellationToken token, bool endsSearch = false)
    {
        if (Counts(result)) await TellStory(result.MatchId, result.LevelId, ComicShowType.LevelEnd, token);
        await (endsSearch && IsSearch(result) ? EndSearch(result) : GoBack(result));
    }

    /// <summary>Whether the way back leads to the places where something is found that the player lacks.</summary>
    public virtual bool IsSearch(FinishGamePopUpData result) => Counts(result) && FindMap(result) is not null && Navigation.FindViewInStack(UIViewName.ShortcutPage) is not null;

    /// <summary>The page on which such levels are chosen, and what it is opened with; null where nobody comes to them by a search.</summary>
    protected virtual (int View, object Data)? FindMap(FinishGamePopUpData result) => null;

    /// <summary>Whether this victory has opened another level, and the player can go there.</summary>
    public bool HasOpenedNext(FinishGamePopUpData result)
    {
        return FindMap(result)?.Data switch
        {
            CampaignData tale => IsNew(tale.LevelId, tale.GetLevel),
            ChallengeData challenge => IsNew(challenge.LevelId, challenge.GetLevel),
            EventSeasonData season => season.CanContinue(),
            _ => false,
        };

        bool IsNew(string counter, Func<int, LevelData?> find) => UserWallet.Instance.GetCampaignLevel(counter) is var reached && reached == result.LevelId + 1 && find(reached)?.CanEnter() == true;
    }

    /// <summary>To where the next battle is chosen.</summary>
    private Task EndSearch(FinishGamePopUpData result)
    {
        ShortcutPage.EndSearch();
        return GoToMap(result);
    }

    protected Task GoToMap(FinishGamePopUpData result) => FindMap(result) is var (view, data) ? Navigation.NavigateToViewAsync(view, data, clearStack: true) : Task.CompletedTask;

    /// <summary>Behind a battle that was only seen again lies whatever opened it.</summary>
    public Task GoBack(FinishGamePopUpData result) => result.IsHistoryReplay ? Navigation.NavigateBack(2) : Leave(result);

    /// <summary>Leaves the result and the battle behind it. Whoever is looking for something goes on with that.</summary>
    public virtual Task Leave(FinishGamePopUpData result) => IsSearch(result) ? Navigation.NavigateBackToViewAsync(UIViewName.ShortcutPage) : Navigation.NavigateBack(2);

    /// <summary>Sends the result. Null where the player changed meanwhile.</summary>
    protected virtual Task<ApiResponse<LevelFinishResponse>?> Report(LevelFinishRequest request, OrderTerms terms) =>
        throw new NotSupportedException($"A battle of the kind {Type} isn't settled on the pages of the levels: it needs result pages of its own.");

    private bool Counts(FinishGamePopUpData result) => !result.IsHistoryReplay && IsKnownToServer(result.MatchId, result.BattleId);

    private MatchPrizes Apply(FinishGamePopUpData result, LevelFinishResponse reply)
    {
        var prizes = reply.Prizes ?? [];
        SourcePrizes(prizes);
        var chest = UserProfile.Instance.AddChest(reply.Chest);
        if (result.State == GameResultState.Win) LostTry.Forget(result);
        if (KeepsStars && result.State == GameResultState.Win) UserProfile.Instance.SetLevelStarCount(result.MatchId!, result.LevelId, result.StarCount);
        Stage.Current.Messages.Send(new LevelUpdated());
        PushNotificationManager.Instance.SetLocalNotifications();
        foreach (var prize in prizes)
            AnalyticsManager.SendResourceEvent(prize, ResourceFlowType.Source, ResourceItemType.LevelReward, string.Create(CultureInfo.InvariantCulture, $"level_{result.LevelId + 1}"));
        return new MatchPrizes(prizes, chest);
    }

    /// <summary>The server has paid, but for what it leaves to the game.</summary>
    private static void SourcePrizes(List<BankItem> prizes)
    {
        var own = prizes.FindAll(static prize => BankDef.Instance.IsPaidByGame(prize.Id));
        if (own.Count > 0) IBankApi.Instance.Source(new BankItemsDTO(own, meta: null), offline: true).Go();
    }
}

/// <summary>What a battle has brought. The player has it already.</summary>
public sealed record MatchPrizes(List<BankItem> Items, ChestData? Chest);
