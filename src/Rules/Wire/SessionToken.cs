using System.Buffers.Text;
using System.Text;
using Newtonsoft.Json;

namespace Cowbell.Rules.Wire;

/// <summary>What a session's token says, readable without any key. Only the server can tell whether it is true.</summary>
public sealed record SessionToken
{
    public const string BuildVariable = "game_build";
    public const string StoreVariable = "game_store";

    public string UserId { get; init; } = "";

    /// <summary>Unix seconds.</summary>
    public long ExpiresAt { get; init; }

    public Dictionary<string, string> Variables { get; init; } = [];

    public bool IsExpired(DateTimeOffset now) => now.ToUnixTimeSeconds() >= ExpiresAt;

    /// <summary>Reads the part before the dot; null when the text is no token.</summary>
    public static SessionToken? Read(string? token)
    {
        if (token?.IndexOf('.', StringComparison.Ordinal) is not (> 0 and var dot)) return null;
        try
        {
            var text = Encoding.UTF8.GetString(Base64Url.DecodeFromChars(token.AsSpan(0, dot)));
            return JsonConvert.DeserializeObject<SessionToken>(text) is { UserId.Length: > 0 } read ? read : null;
        }
        catch (Exception error) when (error is FormatException or JsonException)
        {
            return null;
        }
    }
}
