using System.Buffers.Text;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Cowbell.Rules.Wire;
using Newtonsoft.Json;

namespace Cowbell.Server.Web;

/// <summary>Issues the tokens by which players are known, and tells the true ones from the false.</summary>
internal sealed class Sessions(byte[] signingKey, TimeProvider clock)
{
    public static readonly TimeSpan Lifetime = TimeSpan.FromDays(60);

    public string Issue(string userId, int build, StoreType store)
    {
        var token = new SessionToken
        {
            UserId = userId,
            ExpiresAt = clock.GetUtcNow().Add(Lifetime).ToUnixTimeSeconds(),
            Variables =
            {
                [SessionToken.BuildVariable] = build.ToString(CultureInfo.InvariantCulture),
                [SessionToken.StoreVariable] = ((int)store).ToString(CultureInfo.InvariantCulture),
            },
        };
        var text = Base64Url.EncodeToString(Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(token)));
        return $"{text}.{Base64Url.EncodeToString(Sign(text))}";
    }

    /// <summary>The session of a token that this server issued and that still holds; null for all others.</summary>
    public SessionToken? Check(string? token)
    {
        if (token?.Split('.') is not [var text, var signature]) return null;
        Span<byte> given = stackalloc byte[HMACSHA256.HashSizeInBytes];
        if (!Base64Url.IsValid(signature, out var length) || length != given.Length) return null;
        Base64Url.DecodeFromChars(signature, given);
        if (!CryptographicOperations.FixedTimeEquals(given, Sign(text))) return null;
        return SessionToken.Read(token) is { } session && !session.IsExpired(clock.GetUtcNow()) ? session : null;
    }

    private byte[] Sign(string text) => HMACSHA256.HashData(signingKey, Encoding.UTF8.GetBytes(text));
}
