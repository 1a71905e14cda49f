using Cowbell.Game.BattleView;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Matches;

/// <summary>Tells the server how a battle ended, and gets what it brings.</summary>
internal static class LevelSettlement
{
    /// <summary>Asks again for as long as the player wants; a battle that the server doesn't know is left.</summary>
    /// <returns>Null where battles of this kind aren't settled here, and where the player changed meanwhile.</returns>
    public static async Task<ApiResponse<LevelFinishResponse>?> SendLevelFinishRequest(FinishGamePopUpData result)
    {
        var won = result.State == GameResultState.Win;
        var request = new LevelFinishRequest(result.MatchId, result.LevelId, won ? result.StarCount : 0, result.Duration, result.BattleId);
        switch (result.LevelType)
        {
            case LevelType.Event: return await EventSettlement.FinishAsync(request);
            case LevelType.Campaign: return await Finish(ServerRPC.SetLevelFinished, request);
            case LevelType.Challenge: return await Finish(ServerRPC.SetChallengeLevelFinished, request);
            case LevelType.DeathLine:
                var response = await Finish(ServerRPC.SetDeathLineLevelFinished, request);
                if (response.IsSuccessful) UserDeathLine.Instance.SetCurrentLevel(result.LevelId + 1, setLoseTime: false);
                else await Data.StorageObjectController.Instance.ReSyncStorageObjects(UserDeathLine.Instance);
                return response;
            default: return null;
        }
    }

    private static async Task<ApiResponse<LevelFinishResponse>> Finish(Func<LevelFinishRequest, Task<ApiResponse<LevelFinishResponse>>> call, LevelFinishRequest request)
    {
        using var ended = new CancellationTokenSource();
        return await NetworkCaller.Invoke(call, request, CallType.ForceRetry, ended.Token, refusal => CancelOnBattleNotFound(refusal, ended));
    }

    /// <summary>The server won't know the battle the next time either.</summary>
    private static void CancelOnBattleNotFound(ApiResponse response, CancellationTokenSource source)
    {
        if (CampaignEnergyErrorKey.Get(response) == CampaignEnergyErrorKey.BattleNotFound) source.Cancel();
    }
}
