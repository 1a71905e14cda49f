using Cowbell.Game.Net;

namespace Cowbell.Game.Gallery;

/// <summary>A server that has one answer, for scenes that show what comes of it.</summary>
internal sealed class SampleConnection(object answer) : IConnection
{
    public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => Task.FromResult(ApiResponse.Success());

    public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false) =>
        Task.FromResult(answer is T fitting ? ApiResponse.Success(fitting) : ApiResponse.Error<T>(""));

    public Task<bool> EnsureSocket() => Task.FromResult(false);
}
