using Cowbell.Game.Net;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Economy;

/// <summary>
/// Remembers what the player has ordered and the server hasn't answered. When he orders the same again it is the same operation,
/// so a lost reply is never paid for twice.
/// </summary>
internal sealed class UnansweredRequests
{
    private readonly List<RequestDTO> _open = [];

    /// <summary>The earlier request of the same kind and content, or this one.</summary>
    public T Take<T>(T request) where T : RequestDTO
    {
        if (_open.OfType<T>().FirstOrDefault(open => Content(open) == Content(request)) is { } earlier) return earlier;
        _open.Add(request);
        return request;
    }

    /// <returns>False when the server hasn't answered: nobody knows whether it was done.</returns>
    public bool Settle(RequestDTO request, ApiResponse response)
    {
        var isAnswered = response.IsSuccessful || response.RichMessage?.Key is { Length: > 0 } and not ErrorKeys.Network;
        if (isAnswered) _open.Remove(request);
        return isAnswered;
    }

    public void Clear() => _open.Clear();

    private static RequestDTO Content(RequestDTO request) => request with { OperationId = null };
}
