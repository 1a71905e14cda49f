using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>The answer to one request: everything that happened, and whether the battle is over.</summary>
public sealed class LogicResult
{
    public LogicResult() { }

    public LogicResult(Change? root, int actionNo)
    {
        Root = root;
        ActionNo = actionNo;
    }

    public Change? Root { get; set; }
    public bool IsFinished { get; set; }

    /// <summary>−1 is a draw.</summary>
    public PlayerId WinnerPlayerId { get; set; }

    /// <summary>The winner's stars, also when the opponent wins.</summary>
    public int StarCount { get; set; }

    public int ActionNo { get; set; }

    public void SetFinished(PlayerId winner, int starCount)
    {
        WinnerPlayerId = winner;
        StarCount = starCount;
        IsFinished = true;
    }
}
