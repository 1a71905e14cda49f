using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Cowbell.Rules.Wire;

/// <summary>The server's paths, relative to its address, and the headers that go with them.</summary>
public static partial class Routes
{
    public const string Status = "v1/status/resolve";
    public const string DeviceLogin = "api/login-with-device";
    public const string Date = "api/get-date";

    /// <summary>`GET`: an <see cref="AccountResponse"/>. This and all below need the session's token and the server's key.</summary>
    public const string Account = "account";

    /// <summary>`POST` with the call's name as `id`: request text in, reply text out.</summary>
    public const string Rpc = "rpc";

    /// <summary>The WebSocket: <see cref="SocketCall"/> in, <see cref="SocketReply"/> and <see cref="SocketPush"/> out.</summary>
    public const string Socket = "socket";

    /// <summary>`GET` with `limit`, 100 at most: a <see cref="NotificationList"/>.</summary>
    public const string Notifications = "notifications";

    public const string DeleteNotifications = "notifications/delete";

    /// <summary>"Bearer " and the token.</summary>
    public const string AuthorizationHeader = "Authorization";

    public const string ServerKeyHeader = "X-Server-Key";

    public const string HashHeader = "ClientHash";
    public const string BuildHeader = "X-Game-Build";
    public const string StoreHeader = "X-Game-Store";
    public const string DeviceHeader = "X-Game-Device-Id";
    public const string TimeHeader = "ClientTime";

    /// <summary>The checksum of a request to `api/…`: over path, body and the text of <see cref="TimeHeader"/>. It shows damage and proves nothing.</summary>
    public static string CreateUniqueHash(string text)
    {
        text = Spaces().Replace(text, "").Replace("\\n", "", StringComparison.Ordinal);
#pragma warning disable CA1308 // The sum is taken over small letters.
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text.ToLowerInvariant())));
#pragma warning restore CA1308
    }

    [GeneratedRegex(@"\s+")] private static partial Regex Spaces();
}
