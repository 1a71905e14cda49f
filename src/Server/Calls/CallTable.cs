using Cowbell.Server.Players;

namespace Cowbell.Server.Calls;

/// <summary>Every call that the server answers, by name. A feature adds its own; the rest is refused with one honest key.</summary>
internal sealed class CallTable
{
    private readonly Dictionary<string, Call> _calls = [];

    public Call? Find(string? name) => name is null ? null : _calls.GetValueOrDefault(name);

    public void Add(Call call) => _calls.Add(call.Name, call);

    /// <summary>For what only looks.</summary>
    public void Read<TRequest, TReply>(string name, Func<Player, TRequest, TReply> rule, bool compressed = false) where TRequest : class =>
        Add(new ReadingCall<TRequest, TReply>((player, request, _) => rule(player, request)) { Name = name, IsCompressed = compressed });

    /// <summary>For what looks at other players too.</summary>
    public void Read<TRequest, TReply>(string name, Func<Player, TRequest, IOtherPlayers, TReply> rule) where TRequest : class =>
        Add(new ReadingCall<TRequest, TReply>(rule) { Name = name });

    /// <summary>For what changes the player.</summary>
    public void Change<TRequest, TReply>(string name, Func<Player, TRequest, TReply> rule) where TRequest : class =>
        Add(new ChangingCall<TRequest, TReply>(rule) { Name = name });

    /// <summary>For what changes the player and has no result.</summary>
    public void Change<TRequest>(string name, Action<Player, TRequest> rule) where TRequest : class =>
        Change<TRequest, object?>(name, (player, request) =>
        {
            rule(player, request);
            return null;
        });
}
