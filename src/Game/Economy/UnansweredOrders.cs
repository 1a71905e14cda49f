using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Economy;

/// <summary>
/// What the player has ordered and the server hasn't answered. When he orders the same again it is the same operation,
/// so a lost reply is never paid for twice.
/// </summary>
internal sealed class UnansweredOrders
{
    private readonly List<Order> _open = [];

    /// <summary>The same order, if it is still open.</summary>
    public Order? Find(Delegate call, RequestDTO request) => _open.Find(order => order.Call == call && order.Content == Content(request));

    public Order Add(Delegate call, RequestDTO request)
    {
        var order = new Order(call, Content(request), request);
        _open.Add(order);
        return order;
    }

    public void Remove(Order order) => _open.Remove(order);

    public void Clear() => _open.Clear();

    /// <summary>All but its name.</summary>
    private static string Content(RequestDTO request) => Serialization.Serialize(request with { OperationId = null });

    /// <param name="Request">As it was sent, with its operation id.</param>
    internal sealed record Order(Delegate Call, string Content, RequestDTO Request);
}
