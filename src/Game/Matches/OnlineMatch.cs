using Cowbell.Game.BattleView;
using Cowbell.Game.Pages.Online;
using Cowbell.Game.Services.Online;

namespace Cowbell.Game.Matches;

/// <summary>A match against somebody who plays at the same time. The server decides it, and hears when the player gives up.</summary>
public sealed class OnlineMatch : MatchKind
{
    public override LevelType Type => LevelType.Online;

    public override bool IsLive => true;

    public override bool HasLessons => false;

    /// <summary>It runs from the first turn on.</summary>
    public override long? GetTimeLeft(GameplayData battle) => OnlineBattleService.Instance is { Latest.MatchEndTs: > 0 and var end } match ? Math.Max(0, end - match.ServerNow) : null;

    public override Task<bool> ShowResult(FinishGamePopUpData result) => OnlineBattleFlow.ShowResult(result.State);

    protected override Task LeaveBreak() => OnlineBattleFlow.LeaveMatchAsync();
}
