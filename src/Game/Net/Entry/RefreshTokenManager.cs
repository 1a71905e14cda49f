/*
 * Swaps a session that ends within 21 days for a fresh one: Execute asks IsRefreshRequired,
 * fetches a token from the server and hands it to GameServerManager, which keeps it and restores
 * the session from it.
 */
namespace Cowbell.Game.Net.Entry;

/// <summary>Renews the player's session before it ends. Each start does so anyway; a game that stays open for weeks does it with a new socket.</summary>
public sealed class RefreshTokenManager : SceneSingleton<RefreshTokenManager>
{
    /// <summary>
    /// A session that ends on day 30 is due from day 9 on, since it is tested against a clock set
    /// this far ahead.
    /// </summary>
    private static readonly TimeSpan _early = TimeSpan.FromDays(21);

    private bool _isRefreshing;
    private CancellationTokenSource? _refreshCancellation;

    public static bool IsRefreshRequired() =>
        GameServerManager.Instance.Session is { } session && UserUtility.LoginType != LoginType.None && session.HasExpired(DateTimePro.UtcNowOffset + _early);

    public async Task Execute(CancellationToken token)
    {
        if (_isRefreshing || GameEntryController.IsRestarting || !IsRefreshRequired()) return;
        _refreshCancellation.CancelLastLoad();
        _refreshCancellation = CancellationTokenSource.CreateLinkedTokenSource(token, GameEntryController.ConnectionToken);
        _isRefreshing = true;
        try
        {
            await UpdateToken(_refreshCancellation.Token);
        }
        finally
        {
            _isRefreshing = false;
        }
    }

    public void CancelRefresh() => _refreshCancellation = _refreshCancellation.CancelLastLoad();

    private static async Task UpdateToken(CancellationToken token)
    {
        var response = await ServerRPC.RefreshToken(isLogin: false);
        // The call isn't given the token, so a cancelled refresh still gets its answer; this check
        // keeps it from replacing the session.
        if (response.IsSuccessful && !token.IsCancellationRequested) GameServerManager.Instance.TakeToken(response.Result?.Token);
    }
}
