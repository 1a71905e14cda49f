using Cowbell.Game.Core;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Core;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;
using Newtonsoft.Json;

namespace Cowbell.Game.Net;

/// <summary>
/// Sees to it that the end of an event's level reaches the server, even when the game is closed at that moment:
/// it is written down before it is sent, and forgotten when the server has it.
/// </summary>
public static class EventSettlement
{
    /// <summary>Each account on each server has its own list.</summary>
    public static string AccountKey =>
        $"Tavarune.Pending.{GameConnection.Current.ApiEndpoint}.{GameConnection.CacheRealm}.{GameServerManager.Instance.Session?.UserId}";

    public static List<LevelFinishRequest> Read(string key)
    {
        var text = Preferences.Instance.GetString(key);
        try
        {
            return Serialization.Deserialize<List<LevelFinishRequest>>(text) ?? [];
        }
        catch (JsonException error)
        {
            Preferences.Instance.Set(key + ".broken", text);
            Preferences.Instance.Delete(key);
            LogManager.LogError($"The list of unsettled battles can't be read and was put aside: {error.Message}");
            return [];
        }
    }

    public static void Save(string key, List<LevelFinishRequest> requests) => Preferences.Instance.Set(key, Serialization.Serialize(requests));

    /// <summary>Null when the player or the connection changed meanwhile; the battle then stays on its account's list.</summary>
    public static async Task<ApiResponse<LevelFinishResponse>?> FinishAsync(LevelFinishRequest request)
    {
        request.EnsureOperationId(request.BattleId);
        var key = AccountKey;
        var generation = GameEntryController.Generation;
        bool IsSamePlayer() => generation == GameEntryController.Generation && AccountKey == key;

        var pending = Read(key);
        if (!pending.Exists(entry => entry.BattleId == request.BattleId)) Save(key, [.. pending, request]);

        using var ended = CancellationTokenSource.CreateLinkedTokenSource(GameEntryController.ConnectionToken);
        Watch(ended).Go();
        try
        {
            var response = await NetworkCaller.Invoke(ServerRPC.FinishEvent, request, CallType.ForceRetry, ended.Token, refusal =>
            {
                // To ask again wouldn't change the server's mind.
                if (IsDefinite(refusal)) ended.Cancel();
            });
            if (!IsSamePlayer()) return null;
            if (response.IsSuccessful || response.RichMessage?.Key == ErrorKeys.BattleNotFound)
                Save(key, [.. Read(key).Where(entry => entry.BattleId != request.BattleId)]);
            if (response.IsSuccessful) UserWallet.Instance.SyncWallet(response.Result?.FinalWallet);
            return response;
        }
        finally
        {
            ended.Cancel();
        }

        async Task Watch(CancellationTokenSource call)
        {
            await Frames.Until(() => !IsSamePlayer(), call.Token);
            call.Cancel();
        }
    }

    /// <summary>Settles what earlier games have left.</summary>
    public static async Task RecoverAsync()
    {
        var key = AccountKey;
        foreach (var request in Read(key))
        {
            if (AccountKey != key) return;
            await FinishAsync(request);
        }
    }

    /// <summary>The server understood and said no; not one that was busy or broken.</summary>
    private static bool IsDefinite(ApiResponse refusal) =>
        refusal is { StatusCode: >= 400 and < 500 and not 429, RichMessage.Key: { Length: > 0 } key } && key is not (ErrorKeys.Network or ErrorKeys.TooManyRequests);
}
