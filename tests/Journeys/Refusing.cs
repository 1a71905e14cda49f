/*
 * Wraps another connection: both forms of RPC pass through Refuses, which notes the name and
 * decides between an error 500 made here and the wrapped server's own answer.
 */
using Cowbell.Game.Net;

namespace Cowbell.Journeys.Tests;

/// <summary>A server that says no to one call some times, and notes what it is asked.</summary>
internal sealed class Refusing(IConnection server, string call, int times) : IConnection
{
    private int _left = times;

    public List<string> Asked { get; } = [];

    public async Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) =>
        Refuses(name) ? ApiResponse.Error<object>("refused", 500) : await server.RPC(name, payload, compress, encrypt);

    public async Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false) =>
        Refuses(name) ? ApiResponse.Error<T>("refused", 500) : await server.RPC<T>(name, payload, compress, encrypt, ignoreSocket);

    public Task<bool> EnsureSocket() => server.EnsureSocket();

    private bool Refuses(string name)
    {
        Asked.Add(name);
        // The name is compared first, so other calls use up no refusal. With times at 4, the fifth
        // matching call is the first to reach the server.
        return name == call && _left-- > 0;
    }
}
