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

/// <summary>The same with what was asked for; a failure may bring something to show in its place.</summary>
public sealed class Response<T> : Response
{
    public T? Result { get; private init; }

    public static Response<T> Success(T result, int statusCode) => new() { IsSuccessful = true, Result = result, StatusCode = statusCode };
    public static new Response<T> Error(string text, int statusCode) => new() { ErrorMessage = text, StatusCode = statusCode };
    public static Response<T> Error(T result, string text, int statusCode) => new() { Result = result, ErrorMessage = text, StatusCode = statusCode };
}
