/*
 * Turns one HTTP exchange into text or an exception. SendAsync throws ResponseException where the
 * exchange itself broke, ApiException where the server answered with a refusal, and lets
 * cancellation through as it is. CreateApiException reads the refusal in steps, from the game's
 * own error down to text that is no JSON.
 */
using System.Globalization;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net.Transport;

/// <summary>Exchanges with the game's server over HTTP: the answer's text, or an exception that says why there is none.</summary>
internal static class GameServerWebAdapter
{
    public static async Task<string> SendAsync(HttpMethod method, Uri address, IEnumerable<(string Name, string Value)> headers, string? body, TimeSpan limit, CancellationToken token)
    {
        // Either the caller's token or the connection's ends the request.
        using var both = CancellationTokenSource.CreateLinkedTokenSource(token, GameEntryController.ConnectionToken);
        WebAnswer answer;
        try
        {
            answer = await Web.Send(method, address, headers, body, limit, both.Token);
        }
        catch (Exception error) when (error is HttpRequestException or TimeoutException or IOException)
        {
            throw new ResponseException(error.Message);
        }
        // An answer that arrives together with a cancellation is dropped before it is read, so a
        // refusal in it sets nothing going.
        both.Token.ThrowIfCancellationRequested();
        return answer.IsSuccess ? answer.Text : throw CreateApiException(answer.Text);
    }

    /// <summary>What a refusal's text says. Its demands to update or to begin anew are already followed.</summary>
    public static ApiException CreateApiException(string? text)
    {
        if (GameApiErrorUtility.Parse(text) is { } error) return GameUpdateController.Refuse(error);
        if (ParseJson(text) is not { } members) return new ApiException(new ApiError { StatusCode = -1, RichMessage = new RichString() });

        var message = (string?)members["message"] ?? "";
        // No code gives -1, one that isn't a whole number gives 0: 5 and "5" both become 5, "abc"
        // becomes 0.
        var code = members["code"] is not { } given ? -1 : int.TryParse(given.ToString(), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;
        return new ApiException(new ApiError { StatusCode = -1, ServerErrorMessage = message, RichMessage = new RichString(null, message) }, code);
    }

    private static JObject? ParseJson(string? text)
    {
        try { return text is null ? null : JsonConvert.DeserializeObject<JObject>(text, Serialization.Settings); }
        catch (JsonException) { return null; }
    }
}
