using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net;

/// <summary>The server refused over HTTP.</summary>
public sealed class ApiException(ApiError error, int grpcCode = -1) : Exception(error.ServerErrorMessage ?? error.RichMessage?.ToString())
{
    public ApiError ApiError { get; } = error;

    /// <summary>The code of a refusal that brought no error of the game; 16 means that nobody is signed in.</summary>
    public int GrpcCode { get; } = grpcCode;
}

/// <summary>The server no longer takes the player's session: he is on his way to sign in anew, and what was under way for him is cancelled.</summary>
public sealed class SessionInvalidException() : OperationCanceledException("The session has ended.");

/// <summary>No usable answer came. The codes are −1 where nothing came at all.</summary>
public sealed class ResponseException(long statusCode, string content, int grpcCode = -1, JObject? decodedResponse = null, string? faultKey = null) : Exception(content)
{
    public ResponseException(string content, string? faultKey = null) : this(-1, content, faultKey: faultKey) { }

    public long StatusCode { get; } = statusCode;
    public int GrpcStatusCode { get; } = grpcCode;
    public JObject? DecodedResponse { get; } = decodedResponse;
    public bool IsFault => DecodedResponse?[nameof(IsFault)] is not null;
    public string? FaultKey => string.IsNullOrEmpty(faultKey) ? (string?)DecodedResponse?[nameof(FaultKey)] : faultKey;

    public override string ToString() =>
        $"ResponseException(StatusCode={StatusCode}, Message='{Message}', GrpcStatusCode={GrpcStatusCode}, Response: {DecodedResponse})";
}
