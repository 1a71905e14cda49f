using Cowbell.Server.Players;

namespace Cowbell.Server.Calls;

/// <summary>Every call that the server answers, by name. A feature adds its own; the rest is refused with one honest key.</summary>
public sealed class CallTable
{
    private readonly Dictionary<string, Call> _calls = [];

    public Call? Find(string? name) => name is null ? null : _calls.GetValueOrDefault(name);

    /// <summary>The names, in the order in which the features added them.</summary>
    public IEnumerable<string> Names => _calls.Keys;

    /// <summary>Only looks: many run at once, and nothing that it changes is kept.</summary>
    public void Read<TRequest, TReply>(string name, Func<Player, TRequest, TReply> rule, bool compressed = false) where TRequest : class =>
        _calls.Add(name, new Call<TRequest, TReply>((player, request, _) => rule(player, request)) { Name = name, IsCompressed = compressed });

    /// <summary>Looks at others too.</summary>
    public void Read<TRequest, TReply>(string name, Func<Player, TRequest, IOtherPlayers, TReply> rule) where TRequest : class =>
        _calls.Add(name, new Call<TRequest, TReply>(rule) { Name = name });

    /// <summary>
    /// Changes the player. A repeated operation gets its first answer and changes nothing; by default it is known
    /// by the request's own operation id.
    /// </summary>
    public void Change<TRequest, TReply>(string name, Func<Player, TRequest, TReply> rule, Func<TRequest, string?>? operation = null) where TRequest : class =>
        _calls.Add(name, new Call<TRequest, TReply>((player, request, _) => rule(player, request)) { Name = name, Changes = true, OperationOf = operation });

    /// <summary>Changes the player and has no result.</summary>
    public void Change<TRequest>(string name, Action<Player, TRequest> rule) where TRequest : class =>
        Change<TRequest, object?>(name, (player, request) =>
        {
            rule(player, request);
            return null;
        });
}

/// <summary>Looks up players beside the one who calls. They can't be changed.</summary>
public interface IOtherPlayers
{
    Player? Find(string id);
}
