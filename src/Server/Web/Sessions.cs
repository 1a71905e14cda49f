using System.Buffers.Text;
using System.Collections.Concurrent;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Cowbell.Server.Web;

/// <summary>Issues the tokens by which players are known, and tells the true ones from the false.</summary>
internal sealed class Sessions(byte[] signingKey, TimeProvider clock)
{
    public static readonly TimeSpan Lifetime = TimeSpan.FromDays(60);

    private const int MostKnown = 10_000;

    /// <summary>Tokens that were found true. Players show theirs with each call.</summary>
    private readonly ConcurrentDictionary<string, SessionToken> _known = [];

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
        if (token is null) return null;
        if (!_known.TryGetValue(token, out var session))
        {
            if (!IsSigned(token) || SessionToken.Read(token) is not { } read) return null;
            if (_known.Count >= MostKnown) _known.Clear();
            _known[token] = session = read;
        }
        return session.IsExpired(clock.GetUtcNow()) ? null : session;
    }

    private bool IsSigned(string token)
    {
        if (token.Split('.') is not [var text, var signature]) return false;
        Span<byte> given = stackalloc byte[HMACSHA256.HashSizeInBytes];
        if (!Base64Url.IsValid(signature, out var length) || length != given.Length) return false;
        Base64Url.DecodeFromChars(signature, given);
        return CryptographicOperations.FixedTimeEquals(given, Sign(text));
    }

    private byte[] Sign(string text) => HMACSHA256.HashData(signingKey, Encoding.UTF8.GetBytes(text));
}
