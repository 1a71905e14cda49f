using Cowbell.Game.Net;

namespace Cowbell.Game.Tests.Economy;

/// <summary>A server that answers when the test says so, in any order.</summary>
internal sealed class HandConnection : IConnection
{
    public List<Call> Calls { get; } = [];

    /// <summary>The calls of a name, in their order.</summary>
    public Call[] Of(string name) => [.. Calls.Where(call => call.Name == name)];

    public async Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => await Ask<object>(name, payload);

    public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false) => Ask<T>(name, payload);

    public Task<bool> EnsureSocket() => Task.FromResult(true);

    private async Task<ApiResponse<T>> Ask<T>(string name, object? payload)
    {
        var call = new Call(name, payload);
        Calls.Add(call);
        return await call.Answer.Task switch
        {
            Repetition { Answer: var first } => ApiResponse.Success((T?)first, ApiResponse.DoneBefore),
            Refusal refusal => ApiResponse.Error<T>(refusal.Key is null ? null : new(refusal.Key), null),
            var result => ApiResponse.Success((T?)result),
        };
    }

    /// <param name="Key">Null for a lost connection.</param>
    public sealed record Refusal(string? Key);

    /// <summary>What the same operation was answered before.</summary>
    public sealed record Repetition(object Answer);

    public sealed record Call(string Name, object? Payload)
    {
        public TaskCompletionSource<object?> Answer { get; } = new();
    }
}
