using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Arena;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;

namespace Cowbell.Game.Matches;

/// <summary>A battle for somebody's place on the ladder. The server decides it, before its result is shown, and whatever the player does then, he comes back to the opponents.</summary>
public sealed class ArenaMatch : MatchKind
{
    public override LevelType Type => LevelType.Arena;

    public override bool HasLessons => false;

    public override bool ShowsRivals => true;

    public override bool SettlesDefeats => true;

    public override bool IsPaidFor(GameplayData battle) => true;

    /// <summary>To choose a team costs nothing, as long as it doesn't fight at once.</summary>
    public override BankItem? GetPrice(SelectTeamPageData choice) => choice.OnReadyCompletedAsync is null ? null : ArenaService.Instance.EntryPrice;

    /// <summary>The server's clock runs on, whatever the player does.</summary>
    public override long? GetTimeLeft(GameplayData battle) => Counts(battle) ? Math.Max(0, battle.ArenaDeadline - ArenaService.Instance.ServerTime) : null;

    public override bool IsOverdue(GameplayData battle) => GetTimeLeft(battle) == 0;

    public override async Task<bool> ShowResult(FinishGamePopUpData result)
    {
        if (result.IsHistoryReplay) return await base.ShowResult(result);
        var won = result.State == GameResultState.Win;
        if (await ArenaService.Instance.CompleteBattleAsync(result.MatchId, won, result.Moves) is not { } match) await LeaveBreak();
        else await ArenaUIUtility.ShowResultAsync(new ArenaFinishPageData(match, FromGameplay: true, IsDisputed: won && !match.Won) { Fighters = result.Fighters, Advice = match.Won ? null : Advice.For(result).Text });
        return true;
    }

    public override Task SettleLate(FinishGamePopUpData end, OrderTerms terms) => ArenaService.Instance.CompleteBattleAsync(end.MatchId, end.State == GameResultState.Win, end.Moves, terms);

    /// <summary>Known by its match.</summary>
    protected override bool IsKnownToServer(string? matchId, string? battleId) => matchId is { Length: > 0 };

    protected override async Task<bool> MayGo(PauseGameData battle) => await ArenaService.Instance.CompleteBattleAsync(battle.MatchId, won: false, "") is not null;

    /// <summary>A break doesn't stop the server's clock, so he sees it run.</summary>
    protected override MissionTexts FindTexts(PauseGameData battle)
    {
        var left = (ArenaService.Instance.State?.PendingMatch?.Deadline ?? 0) - ArenaService.Instance.ServerTime;
        return new MissionTexts("", DynamicTexts.GetText("PauseMission_Arena_Desc").WithParam(TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(Math.Max(0, left)))));
    }

    protected override Task LeaveBreak() => Navigation.NavigateBackToViewAsync(UIViewName.ArenaOpponentsPage);
}
