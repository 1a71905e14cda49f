using Cowbell.Rules.Json;

namespace Cowbell.Game.Economy;

/// <summary>
/// What the player has ordered and the server hasn't answered. When he orders the same again it is the same operation,
/// so a lost reply is never paid for twice.
/// </summary>
internal sealed class UnansweredOrders
{
    private readonly List<Order> _open = [];

    /// <summary>The same order, if it is still open. Whoever has named it himself means no other.</summary>
    public Order? Find(RemoteCall call, RequestDTO request) =>
        _open.Find(order => order.Call == call && order.Content == Content(request) && (request.OperationId is null || request.OperationId == order.Request.OperationId));

    public bool Contains(RemoteCall call) => _open.Exists(order => order.Call == call);

    public Order Add(RemoteCall call, RequestDTO request, OrderTerms terms)
    {
        var order = new Order(call, Content(request), request, terms.IsBattle, Belongings());
        _open.Add(order);
        return order;
    }

    /// <summary>The server has answered. There is one battle at a time: with a new one, those that were opened unheard are over.</summary>
    public void Close(Order answered) => _open.RemoveAll(order => order == answered || answered.IsBattle && order.IsBattle);

    public void Forget(RemoteCall call) => _open.RemoveAll(order => order.Call == call);

    /// <summary>The pages show everything as the server has it now.</summary>
    public void Reveal()
    {
        if (_open.Count == 0) return;
        var belongings = Belongings();
        foreach (var order in _open) order.IsSeen |= order.Before != belongings;
    }

    public void Clear() => _open.Clear();

    /// <summary>All but its name, and what it costs: once it is done, the next one may cost something else.</summary>
    private static string Content(RequestDTO request) => Serialization.Serialize(request with { OperationId = null, Price = null });

    /// <summary>Whatever is done changes some of it.</summary>
    private static string Belongings() => Serialization.Serialize(UserWallet.Instance.Wallet) + Serialization.Serialize(UserCharacterCollection.Instance.Characters);

    /// <param name="Request">As it was sent, with its operation id.</param>
    /// <param name="Before">What the player had when he ordered it.</param>
    internal sealed record Order(RemoteCall Call, string Content, RequestDTO Request, bool IsBattle, string Before)
    {
        /// <summary>If it was done, the player has seen that by now.</summary>
        public bool IsSeen { get; set; }
    }
}
