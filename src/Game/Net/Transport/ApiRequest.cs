namespace Cowbell.Game.Net.Transport;

/// <summary>One request to the server's plain paths, before it is sent.</summary>
public sealed class ApiRequest
{
    private ApiRequest(HttpMethod method, string endpoint, object? postData = null) => (Method, Endpoint, PostData) = (method, endpoint, postData);

    public HttpMethod Method { get; }

    /// <summary>Relative to the server's address.</summary>
    public string Endpoint { get; }

    /// <summary>Sent as JSON.</summary>
    public object? PostData { get; }

    public List<(string Key, string Value)> Headers { get; } = [];

    public static ApiRequest Get(string endpoint) => new(HttpMethod.Get, endpoint);
    public static ApiRequest Post(string endpoint, object? postData) => new(HttpMethod.Post, endpoint, postData);

    public ApiRequest AddHeader(string key, string value)
    {
        Headers.Add((key, value));
        return this;
    }
}
