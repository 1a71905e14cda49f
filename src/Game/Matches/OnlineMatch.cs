using Cowbell.Game.BattleView;
using Cowbell.Game.Pages.Online;

namespace Cowbell.Game.Matches;

/// <summary>A match against somebody who plays at the same time. The server decides it, and hears when the player gives up.</summary>
public sealed class OnlineMatch : MatchKind
{
    public override LevelType Type => LevelType.Online;

    public override bool IsLive => true;

    public override bool HasLessons => false;

    public override Task<bool> ShowResult(FinishGamePopUpData result) => OnlineBattleFlow.ShowResult(result.State);

    protected override Task LeaveBreak() => OnlineBattleFlow.LeaveMatchAsync();
}
