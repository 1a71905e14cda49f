using System.Globalization;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Net.Transport;

/// <summary>The way to the paths that need no session: signing in, and the server's time. Each request says which game it comes from, and carries a checksum.</summary>
internal static class CustomRequestManager
{
    public static async Task<ApiResponse<T>> Send<T>(ApiRequest request, CancellationToken token)
    {
        using var both = CancellationTokenSource.CreateLinkedTokenSource(token, GameEntryController.ConnectionToken);
        var time = Text(DateTimePro.UnixNow);
        var body = request.PostData is null ? null : Serialization.Serialize(request.PostData);
        request
            .AddHeader(Routes.HashHeader, Routes.CreateUniqueHash(request.Endpoint + body + time))
            .AddHeader(Routes.BuildHeader, Text(GameVersion.Instance.Version))
            .AddHeader(Routes.StoreHeader, Text((int)GameVersion.Instance.Store))
            .AddHeader(Routes.DeviceHeader, LocalPlayIdentity.DeviceId)
            .AddHeader(Routes.TimeHeader, time)
            .AddHeader(Routes.ServerKeyHeader, GameConnection.Current.ServerKey);

        var response = await RequestManager.Send<T>(GameConnection.Current.ApiEndpoint, request, body, both.Token);
        both.Token.ThrowIfCancellationRequested();
        return response.IsSuccessful ? ApiResponse.Success(response.Result) : ConvertError(response);
    }

    private static ApiResponse<T> ConvertError<T>(Response<T> response)
    {
        // What isn't the game's own error is no text for players.
        if (GameApiErrorUtility.Parse(response.ErrorMessage) is not { } error)
            return ApiResponse.Error<T>(new RichString(ErrorKeys.Network, response.ErrorMessage), response.ErrorMessage, response.StatusCode);
        GameUpdateController.ReceiveError(error);
        return ApiResponse.Error<T>(error.RichMessage, error.ServerErrorMessage, error.StatusCode);
    }

    private static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);
}
