using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

public enum LevelSimulationOutcome { Win = 0, Loss = 1, Stuck = 3, Error = 4 }

/// <summary>How one simulated battle went.</summary>
/// <param name="Stars">The winner's, also after a loss.</param>
/// <param name="History">Every choice, so that the battle can be seen again.</param>
public sealed record LevelSimulationRunResult(
    int Seed, LevelSimulationOutcome Outcome, int Actions, int Turns, int Stars, string? Error, GameLog? History)
{
    /// <summary>Somebody of the player's fell before his first turn: nothing that one could have done.</summary>
    public bool IsUnfair { get; init; }
}

/// <summary>How a level's simulated battles went.</summary>
public sealed class LevelSimulationReport(IReadOnlyList<LevelSimulationRunResult> runs)
{
    public IReadOnlyList<LevelSimulationRunResult> Runs { get; } = runs;
    public int RunCount => Runs.Count;
    public int Wins { get; } = runs.Count(run => run.Outcome == LevelSimulationOutcome.Win);
    public int Losses { get; } = runs.Count(run => run.Outcome == LevelSimulationOutcome.Loss);
    public int Stuck { get; } = runs.Count(run => run.Outcome == LevelSimulationOutcome.Stuck);
    public int Errors { get; } = runs.Count(run => run.Outcome == LevelSimulationOutcome.Error);
}
