using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net;

/// <summary>Remote calls: over the socket while it is open, else over HTTP.</summary>
public sealed partial class GameServerManager
{
    public async Task<ApiResponse> Rpc(string id, object? payload = null, bool compress = false, bool encrypt = false) =>
        await Rpc<JToken>(id, payload, compress, encrypt);

    /// <summary>
    /// Asks the server. Whatever happens on the way is an answer; only the end of the session is an error.
    /// A call without an answer may have been done: repeated with the same record, it is done once.
    /// </summary>
    public async Task<ApiResponse<T>> Rpc<T>(string id, object? payload = null, bool compress = false, bool encrypt = false, bool ignoreSocket = false)
    {
        var generation = GameEntryController.Generation;
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(GameEntryController.ConnectionToken);
        limit.CancelAfter(CallLimit);
        try
        {
            if (!EnsureSession()) return GetOfflineError<T>();
            var reply = await Carry(id, Serialization.Serialize(payload ?? new RequestDTO(), compress, encrypt), ignoreSocket, limit.Token);
            if (generation != GameEntryController.Generation) return ApiResponse.Interrupted<T>();

            // A refusal that nobody packed is readable too.
            var isPacked = !reply.StartsWith('{');
            var answer = Serialization.Deserialize<ServerResponse<T>>(reply, isPacked && compress, isPacked && encrypt);
            if (answer is { Successful: true }) return answer.Repeated ? ApiResponse.Success(answer.Payload, ApiResponse.DoneBefore) : ApiResponse.Success(answer.Payload);
            return answer?.Error is { } refusal ? throw GameUpdateController.Refuse(refusal) : GetOfflineError<T>();
        }
        catch (Exception error)
        {
            if (generation != GameEntryController.Generation) return ApiResponse.Interrupted<T>();
            return Explain<T>(id, error);
        }
    }

    /// <summary>Whether the server answers at all.</summary>
    public async Task<ApiResponse> PingServer() => await Rpc<JToken>(RemoteCalls.Ping.Name, ignoreSocket: true);

    private async Task<string> Carry(string id, string request, bool ignoreSocket, CancellationToken token)
    {
        if (!ignoreSocket && IsSocketConnected()) return await Socket!.Rpc(id, request, token);
        if (!ignoreSocket) SocketManager.TryGetInstance?.CheckConnection();
        // One that has just died is back in a moment.
        await Neighbour.WaitForServer(token);
        return await Client!.Rpc(Session!, id, request, token);
    }

    private ApiResponse<T> Explain<T>(string id, Exception error)
    {
        if (error is OperationCanceledException) return GetOfflineError<T>();
        if (CheckInvalidAuth(error)) throw new SessionInvalidException();
        if (error is ApiException { ApiError: var refusal })
        {
            // The player can't help it, and only reads that it didn't work. Whoever wrote the call has to know why.
            if (refusal is { StatusCode: 500 } or { RichMessage.Key: ErrorKeys.InvalidInput or ErrorKeys.PriceChanged or ErrorKeys.FeatureNotReady }) Stage.Log($"{id} was refused: {refusal.ServerErrorMessage}");
            return ApiResponse.Error<T>(refusal.RichMessage, refusal.ServerErrorMessage, refusal.StatusCode);
        }
        LogManager.LogError($"Error: {id} {error.Message}");
        return GetOfflineError<T>();
    }
}
