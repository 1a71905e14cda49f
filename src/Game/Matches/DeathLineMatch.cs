using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;

namespace Cowbell.Game.Matches;

/// <summary>A stop of the day's train, which its own page begins. The server calls the day lost from the start on, until it hears of a victory.</summary>
public sealed class DeathLineMatch : MatchKind
{
    public override LevelType Type => LevelType.DeathLine;

    public override bool TakesElixir => true;

    public override bool EndsWithDefeat => true;

    /// <summary>Whoever fought on past midnight finds the next train waiting.</summary>
    public override string? TellNextTry(FinishGamePopUpData lost) => UserDeathLine.Instance.CanContinueToday() ? null
        : DynamicTexts.GetText("LoseTrain_Next").WithParams($"{lost.LevelId + 1}", TimeHelper.GetRemainingTimeShort(UserDeathLine.Instance.GetResetTime() - DateTimePro.ZoneNowOffset));

    protected override bool KeepsStars => false;

    /// <summary>It has taken the day: the train runs once.</summary>
    public override bool IsPaidFor(GameplayData battle) => true;

    public override string BrokenOff => DynamicTexts.GetText("BattleBrokenOff_DeathLine");

    /// <summary>There is one such battle at a time, so it needs no name.</summary>
    protected override bool IsKnownToServer(string? matchId, string? battleId) => true;

    protected override async Task<ApiResponse<LevelFinishResponse>?> Report(LevelFinishRequest request, OrderTerms terms)
    {
        var response = await Orders.Send(RemoteCalls.SetDeathLineLevelFinished, request, terms);
        if (response is { IsSuccessful: true }) UserDeathLine.Instance.SetCurrentLevel(request.Level + 1, setLoseTime: false);
        return response;
    }

    protected override string GetNumber(PauseGameData battle) => UserDeathLine.Instance.Levels is { Count: > 0 } stops
        ? string.Create(CultureInfo.InvariantCulture, $"{battle.LevelId + 1}/{stops.Count}")
        : base.GetNumber(battle);
}
