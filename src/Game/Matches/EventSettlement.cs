using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Game.Matches;

/// <summary>
/// Sees to it that the end of an event's level reaches the server, even when the game is closed at that moment:
/// it is written down before it is sent, and forgotten when the server has it.
/// </summary>
public static class EventSettlement
{
    private const string KeyPrefix = "Tavarune.Pending.";

    /// <summary>Each account on each server has its own list.</summary>
    public static string AccountKey =>
        $"{KeyPrefix}{GameConnection.Current.ApiEndpoint}.{GameConnection.CacheRealm}.{GameServerManager.Instance.Session?.UserId}";

    /// <summary>Whether such a list is kept under this name.</summary>
    public static bool IsUnsettled(string key) => key.StartsWith(KeyPrefix, StringComparison.Ordinal);

    public static List<LevelFinishRequest> Read(string key) => Read<LevelFinishRequest>(key);

    internal static List<T> Read<T>(string key)
    {
        var text = Preferences.Instance.GetString(key);
        try
        {
            return Serialization.Deserialize<List<T>>(text) ?? [];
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

    /// <summary>Null when the player has left meanwhile; the battle then stays on his list.</summary>
    public static Task<ApiResponse<LevelFinishResponse>?> FinishAsync(LevelFinishRequest request) => FinishAsync(request, OrderTerms.Report);

    /// <summary>Settles what earlier games have left, without a word to the player: what fails waits for the next start.</summary>
    public static async Task RecoverAsync()
    {
        var player = Orders.Instance.Player;
        foreach (var request in Read(AccountKey))
            if (!player.IsCancellationRequested) await FinishAsync(request, OrderTerms.LateReport);
    }

    internal static async Task<ApiResponse<LevelFinishResponse>?> FinishAsync(LevelFinishRequest request, OrderTerms terms)
    {
        request.EnsureOperationId(request.BattleId);
        var key = AccountKey;
        if (!Read(key).Exists(entry => entry.BattleId == request.BattleId)) Save(key, [.. Read(key), request]);
        var response = await Orders.Send(RemoteCalls.FinishEvent, request, terms);
        if (response is { IsSuccessful: true } or { RichMessage.Key: ErrorKeys.BattleNotFound })
            Save(key, [.. Read(key).Where(entry => entry.BattleId != request.BattleId)]);
        return response;
    }
}
