using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Wire;

/// <summary>A call over the socket. The body is the request text, just as over HTTP.</summary>
public sealed record SocketCall(long Id, string? Call, string? Body);

/// <summary>The answer to the call of the same id.</summary>
public sealed record SocketReply(long Id, string Body);

/// <summary>Something that the server says by itself: see <see cref="SocketEvents"/>.</summary>
public sealed record SocketPush(string Event, JToken Data);

public static class SocketEvents
{
    /// <summary>Data is a <see cref="Notification"/>.</summary>
    public const string Notification = "notification";

    /// <summary>Data is a <see cref="MatchmakerMatched"/>.</summary>
    public const string MatchmakerMatched = "matchmaker_matched";

    /// <summary>Data is a <see cref="MatchState"/>.</summary>
    public const string MatchState = "match_state";

    /// <summary>Data is a <see cref="MatchPresence"/>.</summary>
    public const string MatchPresence = "match_presence";
}
