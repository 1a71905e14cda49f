using System.Globalization;

namespace Cowbell.Server.Players;

/// <summary>The server won't do it. Whatever the call had begun is undone, and the player reads why.</summary>
public sealed class Refusal(ApiError error) : Exception(error.ServerErrorMessage)
{
    public const int BadRequest = 400;

    public Refusal(string key, params object[] values) : this(new RichString(key, [.. values.Select(value => new StringInfoParam { Value = value })])) { }

    public Refusal(RichString reason) : this(new ApiError { StatusCode = BadRequest, ServerErrorMessage = reason.Key ?? "", RichMessage = reason }) { }

    public ApiError Error { get; } = error;

    /// <summary>A field that can't be what it is. The details are for whoever wrote the client.</summary>
    public static Refusal Field(string field, string expected, object? came, string reason = ErrorKeys.InvalidInput) => new(new ApiError
    {
        StatusCode = BadRequest,
        ServerErrorMessage = string.Create(CultureInfo.InvariantCulture, $"{field}: expected {expected}, came {Short(came)}"),
        RichMessage = new RichString(reason),
    });

    private static string Short(object? came) => Convert.ToString(came, CultureInfo.InvariantCulture) switch
    {
        null or "" => "nothing",
        { Length: > 40 } text => text[..40] + "…",
        var text => text,
    };
}
