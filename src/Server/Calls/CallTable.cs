using Cowbell.Server.Matches;

namespace Cowbell.Server.Calls;

/// <summary>Every call that the server answers, by name. A feature adds its own; the rest is refused with one honest key.</summary>
internal sealed class CallTable
{
    private readonly Dictionary<string, Call> _calls = [];

    /// <param name="packs">Where the content lies that games fetch.</param>
    public CallTable(Catalogue catalogue, Lobby lobby, string? packs = null)
    {
        (Catalogue, Lobby, Packs) = (catalogue, lobby, packs);
        Features.AddTo(this);
    }

    public Catalogue Catalogue { get; }
    public string? Packs { get; }
    public Lobby Lobby { get; }

    public Call? Find(string? name) => name is null ? null : _calls.GetValueOrDefault(name);

    public void Add(Call call) => _calls.Add(call.Name, call);

    /// <summary>For what only looks.</summary>
    public void Read<TRequest, TReply>(RemoteCall<TRequest, TReply> call, Func<Player, TRequest, TReply> rule) where TRequest : class =>
        Read(call, (player, request, _) => rule(player, request));

    /// <summary>For what looks at other players too.</summary>
    public void Read<TRequest, TReply>(RemoteCall<TRequest, TReply> call, Func<Player, TRequest, IOtherPlayers, TReply> rule) where TRequest : class =>
        Add(new ReadingCall<TRequest, TReply>(call, rule));

    /// <summary>For what changes the player.</summary>
    public void Change<TRequest, TReply>(RemoteCall<TRequest, TReply> call, Func<Player, TRequest, TReply> rule) where TRequest : class =>
        Change(call, (player, request, _) => rule(player, request));

    /// <summary>For what changes other players too.</summary>
    public void Change<TRequest, TReply>(RemoteCall<TRequest, TReply> call, Func<Player, TRequest, IOtherPlayers, TReply> rule) where TRequest : class =>
        Add(new ChangingCall<TRequest, TReply>(call, rule));

    /// <summary>For the end of a battle that the server decides itself.</summary>
    /// <param name="decide">The report with the truth in it, from what the player's record says of the battle. It runs before the rule, and keeps nothing.</param>
    public void Settle<TRequest, TReply>(RemoteCall<TRequest, TReply> call, Func<Player, TRequest, TRequest> decide, Func<Player, TRequest, IOtherPlayers, TReply> rule) where TRequest : class =>
        Add(new ChangingCall<TRequest, TReply>(call, rule, decide));

    /// <summary>For what changes the player and has no result.</summary>
    public void Change<TRequest>(RemoteCall<TRequest, NoReply> call, Action<Player, TRequest> rule) where TRequest : class =>
        Change<TRequest, NoReply>(call, (player, request) =>
        {
            rule(player, request);
            return null!;
        });
}
