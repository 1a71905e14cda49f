/*
 * Builds each HTTP request from the session given with the call, so one client holds no player of
 * its own, only the server and one time limit. Each public method shapes its path and JSON and
 * goes through Send, whose adapter gives back the answer's text or throws; a refusal is thus an
 * exception, not an empty result.
 */
using Cowbell.Rules.Json;

namespace Cowbell.Game.Net.Transport;

/// <summary>What a signed-in player can ask of one server over HTTP.</summary>
public sealed class GameServerClient(GameStatusConnectionData server, TimeSpan limit)
{
    public GameStatusConnectionData Server => server;

    /// <summary>
    /// Null means that the answer's text held no account, not that the server refused.
    /// </summary>
    public async Task<AccountResponse?> GetAccount(GameSession session, CancellationToken token) =>
        Serialization.Deserialize<AccountResponse>(await Send(HttpMethod.Get, Routes.Account, session, null, token));

    /// <summary>A remote call: text in, text out.</summary>
    public Task<string> Rpc(GameSession session, string id, string body, CancellationToken token) =>
        Send(HttpMethod.Post, $"{Routes.Rpc}?id={Uri.EscapeDataString(id)}", session, body, token);

    /// <summary>The news that the server keeps for the player.</summary>
    public async Task<List<Notification>> ListNotifications(GameSession session, int most, CancellationToken token) =>
        Serialization.Deserialize<NotificationList>(await Send(HttpMethod.Get, $"{Routes.Notifications}?limit={most}", session, null, token))?.Notifications ?? [];

    public Task DeleteNotifications(GameSession session, List<string> ids, CancellationToken token) =>
        Send(HttpMethod.Post, Routes.DeleteNotifications, session, Serialization.Serialize(new DeleteNotificationsRequest(ids)), token);

    /// <summary>
    /// The path is resolved against the server's address, and the identity headers are made afresh
    /// for each call.
    /// </summary>
    private Task<string> Send(HttpMethod method, string path, GameSession session, string? body, CancellationToken token) =>
        GameServerWebAdapter.SendAsync(method, new Uri(server.ApiEndpoint, path), Web.Identity(server, session), body, limit, token);
}
