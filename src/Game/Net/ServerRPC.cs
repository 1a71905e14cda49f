/*
 * Sends calls along two ways. Sign-in and the time go through CustomRequestManager as single
 * requests with the caller's token, while Ask goes through IConnection to GameServerManager and
 * its session. RefreshToken and ClaimPendingPrize speak to GameServerManager directly, because
 * each has its own demand on the socket.
 */
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Net.Transport;

namespace Cowbell.Game.Net;

/// <summary>How the game makes its calls: those of <see cref="RemoteCalls"/> with <c>Ask</c>, and the few with which it signs in.</summary>
[Kept("For servers that know such accounts; ours knows devices.", nameof(LoginWithApple), nameof(LoginWithEmail), nameof(LoginWithGmail), nameof(VerifyEmailToken))]
[Kept("Prizes that wait come as letters.", nameof(ClaimPendingPrize))]
public static class ServerRPC
{
    // Signing in, and the server's time.
    public static Task<ApiResponse<TokenResponse>> LoginWithDeviceId(CancellationToken token) => Post<TokenResponse>(Routes.DeviceLogin, new DeviceLoginRequest(LocalPlayIdentity.Secret), token);
    public static Task<ApiResponse<LoginWithEmailResponse>> LoginWithEmail(LoginWithEmailRequest input, CancellationToken token) => Post<LoginWithEmailResponse>("api/login-with-email", input, token);
    /// <summary>
    /// The second step after LoginWithEmail, which doesn't answer with a TokenResponse itself.
    /// </summary>
    public static Task<ApiResponse<TokenResponse>> VerifyEmailToken(VerifyEmailTokenRequest input, CancellationToken token) => Post<TokenResponse>("api/verify-email-token", input, token);
    /// <summary>
    /// Sends along the same device secret with which LoginWithDeviceId signs in.
    /// </summary>
    public static Task<ApiResponse<TokenResponse>> LoginWithGmail(string idToken, string gmail, bool linkMode, CancellationToken token) => Post<TokenResponse>("api/login-with-gmail", new LoginWithGmailRequest(idToken, gmail, linkMode) { DeviceUniqueId = LocalPlayIdentity.Secret }, token);
    public static Task<ApiResponse<TokenResponse>> LoginWithApple(string idToken, string email, bool linkMode, CancellationToken token) => Post<TokenResponse>("api/login-with-apple", new LoginWithAppleRequest(idToken, email, linkMode) { DeviceUniqueId = LocalPlayIdentity.Secret }, token);
    public static Task<ApiResponse<string>> SyncTime(CancellationToken token) => CustomRequestManager.Send<string>(ApiRequest.Get(Routes.Date), token);

    /// <summary>
    /// Goes past the socket, since Connect refuses one to a session of another build; a renewal
    /// that depended on the line couldn't be made for it.
    /// </summary>
    public static Task<ApiResponse<TokenResponse>> RefreshToken(bool isLogin) => GameServerManager.Instance.Rpc<TokenResponse>(RemoteCalls.RefreshToken.Name, new RefreshTokenRequest(isLogin), ignoreSocket: true);

    /// <summary>
    /// Insists on an open socket and otherwise answers with the offline error. A
    /// SessionInvalidException from EnsureSocket reaches the caller. The bare id is no RequestDTO,
    /// so it doesn't pass through Named.
    /// </summary>
    public static async Task<ApiResponse> ClaimPendingPrize(string prizeId) => await GameServerManager.Instance.EnsureSocket() ? await GameServerManager.Instance.Rpc(RemoteCalls.ClaimPendingPrize.Name, prizeId) : GameServerManager.GetOfflineError();

    /// <summary>Makes a call. Where it must not happen twice, the request is named: as long as a caller repeats the same record, the server does it once.</summary>
    public static Task<ApiResponse<TReply>> Ask<TRequest, TReply>(this RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : RequestDTO =>
        IConnection.Instance.RPC<TReply>(call.Name, Named(call, request), call.IsCompressed);

    /// <inheritdoc cref="Ask{TRequest, TReply}"/>
    public static Task<ApiResponse> Ask<TRequest>(this RemoteCall<TRequest, NoReply> call, TRequest request) where TRequest : RequestDTO =>
        IConnection.Instance.RPC(call.Name, Named(call, request), call.IsCompressed);

    private static Task<ApiResponse<T>> Post<T>(string path, object body, CancellationToken token) => CustomRequestManager.Send<T>(ApiRequest.Post(path, body), token);

    /// <summary>
    /// Marks the caller's own record, not a copy, which is why a repeated call must reuse it. If
    /// the function given to NetworkCaller captures one record, its five quiet attempts all send
    /// that record; if it builds the record inside, each attempt names a new one. Calls that are no
    /// orders go out unchanged.
    /// </summary>
    private static TRequest Named<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : RequestDTO
    {
        if (call.IsOrder) request.EnsureOperationId(call.Operation(request));
        return request;
    }
}
