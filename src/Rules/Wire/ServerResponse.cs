using Newtonsoft.Json;

namespace Cowbell.Rules.Wire;

/// <summary>The server's answer to a call without a result.</summary>
[Kept("Written for games, which read it as an answer of whatever kind they asked for.")]
public sealed record ServerResponse
{
    public bool Successful { get; init; }
    public ApiError? Error { get; init; }
}

/// <summary>The server's answer to a call.</summary>
public sealed record ServerResponse<T>
{
    public bool Successful { get; init; }
    public ApiError? Error { get; init; }
    public T? Payload { get; init; }

    /// <summary>The operation was done before. This is its first answer once more: nothing has changed now, and its amounts are those of then.</summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Ignore)] public bool Repeated { get; init; }
}

/// <summary>Why the server refused.</summary>
public sealed record ApiError
{
    [JsonProperty("statusCode")] public int StatusCode { get; init; }
    [JsonProperty("serverErrorMessage")] public string? ServerErrorMessage { get; init; }
    [JsonProperty("richMessage")] public RichString? RichMessage { get; init; }
}
