using Cowbell.Game.Net;

namespace Cowbell.Journeys.Tests;

/// <summary>A server that says no to one call some times, and notes what it is asked.</summary>
internal sealed class Refusing(IConnection server, string call, int times) : IConnection
{
    private int _left = times;

    public List<string> Asked { get; } = [];

    public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => server.RPC(name, payload, compress, encrypt);

    public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false)
    {
        Asked.Add(name);
        return name == call && _left-- > 0 ? Task.FromResult(ApiResponse.Error<T>("refused", 500)) : server.RPC<T>(name, payload, compress, encrypt, ignoreSocket);
    }

    public Task<bool> EnsureSocket() => server.EnsureSocket();
}
