using Cowbell.Game.Net;

namespace Cowbell.Workshop.Gallery;

/// <summary>A server that has one answer, or one of each kind, for scenes that show what comes of it. It refuses whatever they don't fit, and with nothing to say it takes its time.</summary>
internal sealed class SampleConnection(object? answer, params IReadOnlyList<object> others) : IConnection
{
    /// <summary>Fits nothing.</summary>
    public static readonly object Refusal = new();

    public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => Task.FromResult(ApiResponse.Success());

    public async Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false)
    {
        await Frames.Until(() => answer is not null, GameContext.Instance.Lifetime);
        return others.Prepend(answer!).OfType<T>().FirstOrDefault() is { } fitting ? ApiResponse.Success(fitting) : ApiResponse.Error<T>(new RichString(ErrorKeys.Network), null);
    }

    public Task<bool> EnsureSocket() => Task.FromResult(false);
}
