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

    /// <summary>How often everybody has acted while the last opponent stood alone; 0 where he never did.</summary>
    public double LastStand { get; init; }

    /// <summary>The most that a card of the opponent's takes from one of the player's, in percent of his full health.</summary>
    public double HardestBlow { get; init; }

    /// <summary>What the weakest of the player's has left when the player first comes to his turn, in percent.</summary>
    public double FirstLife { get; init; }
}

/// <summary>How a level's simulated battles went.</summary>
public sealed class LevelSimulationReport(IReadOnlyList<LevelSimulationRunResult> runs)
{
    public IReadOnlyList<LevelSimulationRunResult> Runs { get; } = runs;
    public int RunCount => Runs.Count;
    public int Wins { get; } = runs.Count(run => run.Outcome == LevelSimulationOutcome.Win);
    public int Losses { get; } = runs.Count(run => run.Outcome == LevelSimulationOutcome.Loss);
    public int Stuck { get; } = runs.Count(run => run.Outcome == LevelSimulationOutcome.Stuck);

    /// <summary>In percent of all battles.</summary>
    public double Unfair { get; } = 100.0 * runs.Count(static run => run.IsUnfair) / runs.Count;

    /// <summary>Rounds in which a battle that is won in the end only goes on with the last one.</summary>
    public double LastStand { get; } = runs.Where(static run => run.Outcome == LevelSimulationOutcome.Win).Select(static run => run.LastStand).DefaultIfEmpty().Average();

    /// <summary>In percent of the full health of whoever it hits.</summary>
    public double HardestBlow { get; } = runs.Max(static run => run.HardestBlow);

    /// <summary>What the player finds at his first turn, at the worst.</summary>
    public double FirstLife { get; } = runs.Min(static run => run.FirstLife);

    public int Errors { get; } = runs.Count(run => run.Outcome == LevelSimulationOutcome.Error);
}
