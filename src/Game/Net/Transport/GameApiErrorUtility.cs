using System.Text;
using Cowbell.Rules.Json;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net.Transport;

/// <summary>Finds the server's error in whatever it comes wrapped.</summary>
internal static class GameApiErrorUtility
{
    private const int Deepest = 4;

    /// <summary>The error of a text; null where there is none. Never fails.</summary>
    public static ApiError? Parse(string? json) => ParseToken(Read(json), 0);

    /// <summary>The demand to update or to begin anew that a frame may hold. Ordinary frames cost a search and no more.</summary>
    public static ApiError? ParseSocketFrame(ReadOnlySpan<byte> frame) =>
        frame.IndexOf("GameEntryRestartRequiredError"u8) >= 0 || frame.IndexOf("GameUpdateRequiredError"u8) >= 0
            ? Parse(Encoding.UTF8.GetString(frame))
            : null;

    private static ApiError? ParseToken(JToken? token, int depth)
    {
        if (depth > Deepest) return null;
        if (token is { Type: JTokenType.String }) return ParseToken(Read((string?)token), depth + 1);
        if (token is not JObject members) return null;
        if (Member(members, "statusCode") is not null && Member(members, "richMessage") is not null) return Convert(members);
        // An answer of the socket carries its text as "Body".
        return ParseToken(Member(members, "error"), depth + 1) ?? ParseToken(Member(members, "message") ?? Member(members, "Body"), depth + 1);
    }

    private static JToken? Member(JObject members, string name) => members.GetValue(name, StringComparison.OrdinalIgnoreCase);

    private static JToken? Read(string? json)
    {
        if (string.IsNullOrWhiteSpace(json)) return null;
        try { return JsonConvert.DeserializeObject<JToken>(json, Serialization.Settings); }
        catch (JsonException) { return null; }
    }

    private static ApiError? Convert(JObject members)
    {
        try { return Serialization.Deserialize<ApiError>(members); }
        catch (Exception error) when (error is JsonException or FormatException or OverflowException or InvalidCastException or ArgumentException) { return null; }
    }
}
