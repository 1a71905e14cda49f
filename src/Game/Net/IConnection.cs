namespace Cowbell.Game.Net;

/// <summary>How features reach the game's server.</summary>
public interface IConnection
{
    static IConnection Instance => Current.Get<IConnection>();

    Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false);

    Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false);

    /// <summary>Whether the socket is open, or could be opened.</summary>
    Task<bool> EnsureSocket();
}

/// <summary>The way over the signed-in player's session.</summary>
public sealed class Connection : IConnection
{
    public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) =>
        GameServerManager.Instance.Rpc(name, payload, compress, encrypt);

    public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false) =>
        GameServerManager.Instance.Rpc<T>(name, payload, compress, encrypt, ignoreSocket);

    public Task<bool> EnsureSocket() => GameServerManager.Instance.EnsureSocket();
}
