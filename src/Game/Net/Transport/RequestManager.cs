/*
 * Sends a request and folds every outcome of the exchange into a Response, so callers check
 * IsSuccessful instead of catching. Send also sets the game's clock by the answer's date, then
 * leaves the text to ConvertResponse, which separates refusals from results and unreadable text.
 */
using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;
using Newtonsoft.Json;

namespace Cowbell.Game.Net.Transport;

/// <summary>Sends one request and reads its answer. A failure is an answer too, with a code of its own where nothing came.</summary>
internal static class RequestManager
{
    /// <summary>
    /// Negative, so they can't be mistaken for an HTTP status.
    /// </summary>
    private const int Unreadable = -1, Cancelled = -2, Unsent = -3;

    /// <summary>A slow answer tells an old time.</summary>
    private const double FreshSeconds = 20;

    public static async Task<Response<T>> Send<T>(Uri server, ApiRequest request, string? body, CancellationToken token)
    {
        var address = new Uri(server, request.Endpoint);
        var start = Clock.Real.Time;
        try
        {
            // Only the caller's token ends it early.
            var answer = await Web.Send(request.Method, address, request.Headers, body, Timeout.InfiniteTimeSpan, token);
            LogManager.Log($"{request.Method} {request.Endpoint}: {answer.Status}");
            // Refusals set the clock too; an answer that took 25 seconds leaves it alone.
            if (Clock.Real.Time - start < FreshSeconds) DateTimePro.SetServerTime(answer.Date);
            return ConvertResponse<T>(answer.IsSuccess, answer.Text, answer.Status);
        }
        catch (OperationCanceledException error)
        {
            // Cancellation comes back as a value; CustomRequestManager checks its token afterwards
            // to throw again.
            return Response<T>.Error(error.Message, Cancelled);
        }
        catch (Exception error)
        {
            LogManager.LogError($"{request.Method} {request.Endpoint}: {error.Message}");
            return Response<T>.Error("Error in sending your request, Please try again.", Unsent);
        }
    }

    private static Response<T> ConvertResponse<T>(bool success, string data, int statusCode)
    {
        // The refusal's text goes on unparsed as the error message, where CustomRequestManager
        // looks for the game's error.
        if (!success) return Response<T>.Error(data, statusCode);
        try
        {
            // A successful status isn't enough: the JSON text null ends as Unreadable, so a
            // success has a result.
            return Serialization.Deserialize<T>(data) is { } result
                ? Response<T>.Success(result, statusCode)
                : Response<T>.Error($"Expected a {typeof(T).Name}, came nothing.", Unreadable);
        }
        catch (JsonException error)
        {
            LogManager.LogError($"Cannot convert Response to '{typeof(T).Name}': {error.Message}");
            return Response<T>.Error(error.Message, Unreadable);
        }
    }
}
