namespace Cowbell.Rules.Storage;

/// <summary>How a request ended: a failure is an answer, not an exception.</summary>
public class Response
{
    public bool IsSuccessful { get; protected init; }
    public int StatusCode { get; protected init; }

    /// <summary>Empty on success.</summary>
    public string ErrorMessage { get; protected init; } = "";

    public static Response Success(int statusCode) => new() { IsSuccessful = true, StatusCode = statusCode };
    public static Response Error(string text, int statusCode) => new() { ErrorMessage = text, StatusCode = statusCode };
}
