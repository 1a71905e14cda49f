using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Game.Core.Battles;

/// <summary>How a battle would end: it is fought many times, unseen, by somebody who plays with some care. The power, which adds up all values, doesn't tell that.</summary>
public static class Prospects
{
    private const int Battles = 24;

    /// <summary>The same dice each time: the same team reads the same.</summary>
    private const int FirstSeed = 1;

    /// <summary>Whoever loses one of four, loses often.</summary>
    private const double Often = .25;

    public static bool IsOften(double lost) => lost > Often;

    /// <summary>The share of battles that are lost. One is fought with each frame, so that nothing stands still meanwhile.</summary>
    /// <param name="isWanted">Whether anybody still asks for it; null when nobody does.</param>
    public static async Task<double?> Weigh(GameplayData battle, Func<bool> isWanted, CancellationToken token)
    {
        var (lost, player) = (0, new SensiblePolicy());
        for (var i = 0; i < Battles; i++)
        {
            await Frames.Next(token);
            if (!isWanted()) return null;
            if (!Referee.IsWon(BattleCopy.CopyBattleData(battle, FirstSeed + i), player)) lost++;
        }
        return (double)lost / Battles;
    }
}
