/*
 * Sends matchmaking and match requests over the socket and passes on what comes in. Each request
 * runs through Try, which first ensures the socket and turns exceptions into an error response, so
 * callers test IsSuccessful. CreateMatchmaker keeps its ticket and Join its match; SendMatchState
 * needs that match, so a join must have succeeded before it. The two handlers at the end hand
 * incoming messages to the events.
 */
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Net;

/// <summary>Live matches: finding others, joining, and what the players tell each other.</summary>
public sealed partial class GameServerManager
{
    private MatchmakerTicket? _ticket;
    private Match? _match;

    public event Action<MatchmakerMatched>? OnMatchmakerMatched;
    public event Action<MatchState>? OnMatchStateReceived;

    /// <summary>Looks for an opponent. Whoever looked before looks no more.</summary>
    public async Task<Response> CreateMatchmaker(MatchmakerAdd wish)
    {
        if (_ticket is { } old)
        {
            // Cleared before the wait, and set again only when the new request succeeds: a failed
            // search leaves no old ticket behind.
            _ticket = null;
            await CancelMatchmaker(old);
        }
        return await Try(async token => _ticket = await Socket!.Ask(RemoteCalls.AddMatchmaker, wish, token));
    }

    public async Task<Response> CancelMatchmaker(MatchmakerTicket? ticket) => ticket is null
        ? Response.Error("Matchmaker ticket not provided!", 400)
        : await Try(async token =>
        {
            await Socket!.Ask(RemoteCalls.RemoveMatchmaker, ticket, token);
            return ticket;
        });

    [Kept("The search joins by the match's name.")]
    public Task<Response> JoinMatch(MatchmakerMatched matched) => Join(new MatchJoin(matched.MatchId, matched.Token));

    public Task<Response> JoinMatch(string matchId) => Join(new MatchJoin(matchId));

    public async Task LeaveCurrentMatch()
    {
        if (_match is not { } match) return;
        // Forgotten before the server is asked, so SendMatchState refuses at once, even if leaving
        // then fails.
        _match = null;
        await LeaveMatch(match);
    }

    public async Task LeaveMatch(Match match)
    {
        var left = await Try(async token =>
        {
            await Socket!.Ask(RemoteCalls.LeaveMatch, match, token);
            return match;
        });
        if (!left.IsSuccessful) LogManager.Log($"LeaveMatchError: {left.ErrorMessage}");
    }

    public async Task<Response> SendMatchState(long opCode, object body) => _match is not { } match
        ? Response.Error("No match has been joined.", 400)
        : await Try(async token =>
        {
            var state = new MatchState(match.MatchId, opCode, System.Text.Encoding.UTF8.GetBytes(Serialization.Serialize(body)));
            await Socket!.Ask(RemoteCalls.SendMatchState, state, token);
            return state;
        });

    private async Task<Response> Join(MatchJoin match)
    {
        // One match at a time: the earlier one is left first, and if joining then fails, there is
        // no current match.
        await LeaveCurrentMatch();
        return await Try(async token => _match = await Socket!.Ask(RemoteCalls.JoinMatch, match, token));
    }

    private async Task<Response> Try<T>(Func<CancellationToken, Task<T>> act)
    {
        try
        {
            return await EnsureSocket() ? Response<T>.Success(await act(GameEntryController.ConnectionToken), 200) : Response.Error("The socket is not open.", 400);
        }
        catch (Exception error)
        {
            // Cancellation lands here too, and becomes a 400 with the exception's message.
            return Response.Error(error.Message, 400);
        }
    }

    private void SocketMatchmakerMatched(MatchmakerMatched matched) => OnMatchmakerMatched?.Invoke(matched);
    private void SocketMatchState(MatchState state) => OnMatchStateReceived?.Invoke(state);
}
