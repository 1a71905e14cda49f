using Cowbell.Game.BattleView;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Matches;

/// <summary>
/// Victories of which the server hasn't heard. Each is written down with the last blow and forgotten when the server has made up its mind,
/// so a game that is closed over its cheers loses nothing: the next start tells of it, or the one after that.
/// </summary>
public static class KeptVictories
{
    /// <summary>Stays when the player logs out, like all that is unsettled.</summary>
    private static string Key => EventSettlement.AccountKey + ".Victories";

    public static void Keep(FinishGamePopUpData victory) => Save(victory.LevelType, victory.BattleId, [victory with { Team = [], BackAction = null }]);

    /// <summary>Another battle begins. One without a name of its own takes the place of the last.</summary>
    public static void Begin(GameplayData battle) => Save(battle.LevelType, battle.BattleId, []);

    /// <summary>The server has answered; whatever else went wrong may be tried again.</summary>
    public static void Forget(LevelType kind, string? battle, ApiResponse answer)
    {
        if (answer.IsSuccessful || answer.IsRefusal) Save(kind, battle, []);
    }

    /// <summary>Settles what the last game has left, without a word to the player. One that can't be settled keeps him neither from the others nor from his game.</summary>
    public static async Task RecoverAsync()
    {
        var player = Orders.Instance.Player;
        foreach (var victory in EventSettlement.Read<FinishGamePopUpData>(Key))
            try
            {
                if (!player.IsCancellationRequested) await MatchKind.Of(victory.LevelType).SettleLate(victory);
            }
            catch (Exception error) when (error is not OperationCanceledException)
            {
                LogManager.LogError($"A victory of the last game can't be settled: {error}");
            }
    }

    private static void Save(LevelType kind, string? battle, List<FinishGamePopUpData> now)
    {
        // A battle that is only looked at is nobody's.
        if (GameServerManager.Instance.Session is null) return;
        var known = EventSettlement.Read<FinishGamePopUpData>(Key);
        if (known.RemoveAll(victory => victory.LevelType == kind && victory.BattleId == battle) + now.Count > 0)
            Preferences.Instance.Set(Key, Serialization.Serialize<List<FinishGamePopUpData>>([.. known, .. now]));
    }
}
