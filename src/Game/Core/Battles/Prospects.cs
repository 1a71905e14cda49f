using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Game.Core.Battles;

/// <summary>How a battle would end: it is fought many times, unseen, by somebody who plays with some care. The power, which adds up all values, doesn't tell that.</summary>
public static class Prospects
{
    private const int Battles = 24;

    /// <summary>The same dice each time: the same team reads the same.</summary>
    private const int FirstSeed = 1;

    /// <summary>Whoever loses one of four, loses often. Below one of twelve it was bad luck.</summary>
    private const double Often = .25, Seldom = 1.0 / 12;

    public static bool IsOften(double lost) => lost > Often;

    /// <summary>Says how the battle would end, on every page in the same words; nothing as long as nobody knows.</summary>
    public static void Tell(double? lost, Label label)
    {
        label.Object.Shown = lost is not null;
        if (lost is not { } share) return;
        (label.Text, var tone) = IsOften(share) ? (DynamicTexts.GetText("Prospects_Hard"), "pomegranate")
            : share > Seldom ? (DynamicTexts.GetText("Prospects_Close"), "saffron") : (DynamicTexts.GetText("Prospects_Fair"), "leaf");
        label.Color = new Hue(label.Stage.Views.Style.Tones[tone].Light);
    }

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
