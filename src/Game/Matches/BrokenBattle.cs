using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Services;

namespace Cowbell.Game.Matches;

/// <summary>Remembers that a battle has been paid for and is being fought, so that the next start can say so if the game was closed over it.</summary>
internal static class BrokenBattle
{
    private static string Key => EventSettlement.AccountKey + ".Fighting";

    public static void Begin(GameplayData battle) => Note(MatchKind.Of(battle.LevelType).IsPaidFor(battle));

    /// <summary>It is decided, or the player has left it himself.</summary>
    public static void End() => Note(false);

    /// <summary>Says it at home, until he has confirmed it, before anybody else speaks to him.</summary>
    public static async Task Tell()
    {
        if (!Preferences.Instance.GetBool(Key)) return;
        await OverlayScreen.ShowConfirmationAsync(DynamicTexts.GetText("BattleBrokenOff"), Orders.Instance.Player);
        // Only now: who closes the game over this notice, too, hasn't read it.
        End();
    }

    private static void Note(bool isFighting)
    {
        // A battle that is only looked at is nobody's.
        if (GameServerManager.Instance.Session is null) return;
        if (Preferences.Instance.GetBool(Key) != isFighting) Preferences.Instance.Set(Key, isFighting);
    }
}
