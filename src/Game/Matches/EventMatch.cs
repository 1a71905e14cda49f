using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Team;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Matches;

/// <summary>A stage of an event. The server hears of every end, also of a defeat and of a battle that was given up; until then it counts as still being fought.</summary>
public sealed class EventMatch : MatchKind
{
    public override LevelType Type => LevelType.Event;

    public override bool TakesElixir => true;

    public override bool ShowsRivals => true;

    public override bool HasLessons => false;

    public override bool AdvisesFullTeam => false;

    public override bool SettlesDefeats => true;

    protected override bool KeepsStars => false;

    /// <summary>What the team page needs for a stage.</summary>
    public static SelectTeamPageData Choose(EventSeasonData season, int stage) => new() { LevelType = LevelType.Event, EventSeason = season, LevelId = stage };

    public override LevelData? FindLevel(SelectTeamPageData choice) => choice.EventSeason?.Levels.At(choice.LevelId);

    public override string GetTeamKey(SelectTeamPageData choice) => choice.EventSeason?.TeamKey ?? "";

    public override GameplayData? BuildInput(SelectTeamPageData choice) => GameplayDataBuilder.Build(choice.EventSeason!, choice.LevelId, "");

    public override async Task<StartedMatch?> Start(SelectTeamPageData choice)
    {
        var response = await Orders.Send(RemoteCalls.StartEvent, new EventStartRequest { Season = choice.EventSeason!.Id, Level = choice.LevelId }, OrderTerms.Battle);
        return response is { Result: { } started } ? Opened(response, started.BattleId, started.Characters) : null;
    }

    /// <summary>A season may open again; only what the server doesn't know any more can't be told.</summary>
    public override bool IsSettledBy(ApiResponse answer) => answer is { IsSuccessful: true } or { RichMessage.Key: ErrorKeys.BattleNotFound };

    protected override Task<ApiResponse<LevelFinishResponse>?> Report(LevelFinishRequest request, OrderTerms terms) => Orders.Send(RemoteCalls.FinishEvent, request, terms);

    protected override (int View, object Data)? FindMap(FinishGamePopUpData result) => EventLevelCollection.Instance.GetSeason(result.MatchId) is { } season ? (UIViewName.EventStagePage, season) : null;

    protected override async Task<bool> MayGo(PauseGameData battle) =>
        await Tell(new() { LevelType = Type, MatchId = battle.MatchId, LevelId = battle.LevelId, BattleId = battle.BattleId, State = GameResultState.Lose }, OrderTerms.Report) is not null;

    protected override MissionTexts FindTexts(PauseGameData battle)
    {
        var stage = string.Create(CultureInfo.InvariantCulture, $"{battle.MatchId}_Level{battle.LevelId}");
        return new MissionTexts(Text($"{battle.MatchId}_Title"), FirstOf(Text($"{stage}_Desc"), Text($"{battle.MatchId}_Desc")));
    }
}
