/*
 * Keeps the player's session: the token stored in UserUtility, the Session restored from it, and
 * the account fetched with it. AuthenticateDevice and ValidateSession obtain a token and give it
 * to TakeToken; InitializeUser then loads the account and starts the socket. GetApiUser and Rpc
 * pass through EnsureSession, which restores the kept session or starts the way to the login page.
 * When the server refuses the session, CheckInvalidAuth clears it and goes there too. Sign-in,
 * refresh and account fetch compare GameEntryController.Generation before and after the wait, and
 * drop an answer that arrives after it changed.
 */
using System.Net;
using Cowbell.Game.Data;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Net.Transport;
using Cowbell.Game.Services;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Net;

/// <summary>Signing in, staying signed in, and what happens when the server no longer knows the player.</summary>
public sealed partial class GameServerManager
{
    private static readonly TimeSpan _accountLimit = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan _closingLimit = TimeSpan.FromSeconds(3);

    private bool _invalidating;

    public GameSession? Session { get; private set; }
    public AccountResponse? User { get; private set; }
    public UserMetadata? UserMetadata { get; private set; }

    /// <summary>Signs this installation in; the server makes an account for one that it doesn't know.</summary>
    public async Task<ApiResponse<TokenResponse>> AuthenticateDevice(CancellationToken token)
    {
        var generation = GameEntryController.Generation;
        try
        {
            var response = await ServerRPC.LoginWithDeviceId(token);
            if (generation != GameEntryController.Generation) return ApiResponse.Interrupted<TokenResponse>();
            // A refusal is returned as it came. A success counts only if its token can be restored
            // to a session that hasn't expired; otherwise it becomes an error.
            return !response.IsSuccessful || TakeToken(response.Result?.Token) ? response : ApiResponse.Error<TokenResponse>("Session is invalid");
        }
        catch (Exception error)
        {
            if (generation != GameEntryController.Generation) return ApiResponse.Interrupted<TokenResponse>();
            LogManager.Log($"Device: {error.Message}");
            return ApiResponse.Error<TokenResponse>("Authenticate Device Exception");
        }
    }

    /// <summary>Goes on with the kept session, if there is one that holds.</summary>
    public bool TryToRestoreSession()
    {
        if (UserUtility.AuthToken is not { Length: > 0 } token) return false;
        try
        {
            // Set even when it has expired; the return value tells whether it can be used.
            Session = GameSession.Restore(token);
            return !Session.HasExpired(DateTimePro.UtcNowOffset);
        }
        catch (FormatException error)
        {
            LogManager.Log($"Session: {error.Message}");
            return false;
        }
    }

    /// <summary>Whether calls can be made; if not, the player is on his way to the login page.</summary>
    public bool EnsureSession()
    {
        // With no Session the comparison is null, not false, so the kept token is tried next.
        if (Session?.HasExpired(DateTimePro.UtcNowOffset) == false || TryToRestoreSession()) return true;
        ExecuteSessionInvalidate();
        return false;
    }

    /// <summary>
    /// A device login needs no kept token, as AuthenticateDevice can obtain another; the mail and
    /// shop logins must have one that still holds.
    /// </summary>
    public bool UserHasSession() => UserUtility.LoginType switch
    {
        LoginType.None => false,
        LoginType.Device => true,
        _ => TryToRestoreSession(),
    };

    /// <summary>Exchanges the kept session for a fresh one, as each start does.</summary>
    public async Task<bool> ValidateSession()
    {
        if (Session is null && !TryToRestoreSession()) return false;
        var generation = GameEntryController.Generation;
        try
        {
            var response = await ServerRPC.RefreshToken(isLogin: true);
            return generation == GameEntryController.Generation && response.IsSuccessful && TakeToken(response.Result?.Token);
        }
        catch (SessionInvalidException)
        {
            // Whoever throws this has already signed the player out through CheckInvalidAuth, so
            // false is enough.
            return false;
        }
    }

    public async Task<ApiResponse<AccountResponse>> GetApiUser(CancellationToken token)
    {
        var generation = GameEntryController.Generation;
        if (!EnsureSession()) return GetOfflineError<AccountResponse>();
        try
        {
            var account = await Client!.GetAccount(Session!, token);
            if (generation != GameEntryController.Generation) return ApiResponse.Interrupted<AccountResponse>();
            if (account is null || account.UserId != Session?.UserId) return GetOfflineError<AccountResponse>();
            // Read before the properties are set: if it fails, User and UserMetadata still belong
            // together, and the caller gets an offline error.
            var metadata = Serialization.Deserialize<UserMetadata>(account.Metadata) ?? throw new FormatException("The account's metadata is empty.");
            (User, UserMetadata) = (account, metadata);
            StampRequests();
            return ApiResponse.Success(account);
        }
        catch (Exception error)
        {
            if (generation != GameEntryController.Generation) return ApiResponse.Interrupted<AccountResponse>();
            if (CheckInvalidAuth(error, isOwnAccount: true)) throw new SessionInvalidException();
            if (error is ApiException { ApiError: var refusal }) return ApiResponse.Error<AccountResponse>(refusal.RichMessage, refusal.ServerErrorMessage, refusal.StatusCode);
            LogManager.Log($"GetUserError: {error.Message}");
            return GetOfflineError<AccountResponse>();
        }
    }

    /// <summary>Fetches the account after signing in, and opens the socket meanwhile.</summary>
    public async Task<ApiResponse> InitializeUser()
    {
        // Ten seconds for the account alone; the socket is not waited for, and isn't opened here
        // when the account fails.
        using var limit = new CancellationTokenSource(_accountLimit);
        var account = await GetApiUser(limit.Token);
        if (account is not { IsSuccessful: true, Result: { } user }) return account;
        AnalyticsManager.SetUserProfile(user.UserId, string.IsNullOrEmpty(user.DisplayName) ? user.Username : user.DisplayName);
        EnsureSocket().Go();
        return ApiResponse.Success();
    }

    public string GetDisplayName()
    {
        // The profile's name wins if it is that of the session's own player. Else a user with no
        // display name and the username ab12 is read as Player_ab12, and without a user the name
        // is Guest.
        if (Current.Find<IOwnProfile>()?.Self is { } self && self.Id == Session?.UserId) return PlayerName.Read(self.DisplayName);
        return User is null ? "Guest" : PlayerName.Read(User.DisplayName ?? $"Player_{User.Username}");
    }

    public void ApplyProfileAvatar(UserAvatarData? avatar)
    {
        if (avatar is not null) UserMetadata = (UserMetadata ?? new UserMetadata()) with { Avatar = avatar };
    }

    /// <summary>Signs out and stays where the player is.</summary>
    public Task Logout() => ClearSession();

    /// <summary>Signs out and goes to the login page.</summary>
    public void ForceLogout()
    {
        // ClearSession runs at once up to closing the socket, so the token and Session are gone
        // before the login page is on its way.
        ClearSession().Go();
        ExecuteSessionInvalidate();
    }

    /// <summary>Forgets the player, for the next one.</summary>
    public void ResetUser()
    {
        (User, UserMetadata) = (null, null);
        Neighbour.ForgetPlayer();
        DataInstaller.Instance.ResetUserStorages();
    }

    internal bool TakeToken(string? token)
    {
        // A missing token is kept as empty, which TryToRestoreSession turns down.
        UserUtility.AuthToken = token ?? "";
        UserUtility.RefreshToken = "";
        return TryToRestoreSession();
    }

    /// <summary>
    /// Signs out when the server no longer takes the session. That an account can't be found means so only where the player's own was asked for:
    /// another player may be gone.
    /// </summary>
    private bool CheckInvalidAuth(Exception error, bool isOwnAccount = false)
    {
        const int unauthenticated = 16;
        // The arms are tried in order, so a 401 counts whatever its message says. "Account not
        // found" signs out from GetApiUser, but not from Explain, which leaves isOwnAccount false.
        var isInvalid = error switch
        {
            ApiException { GrpcCode: unauthenticated } or ApiException { ApiError.StatusCode: (int)HttpStatusCode.Unauthorized } => true,
            ApiException { ApiError.ServerErrorMessage: { } message } => isOwnAccount && message.Contains("account not found", StringComparison.OrdinalIgnoreCase),
            SocketHandshakeException { Status: HttpStatusCode.Unauthorized } => true,
            _ => false,
        };
        if (isInvalid) ForceLogout();
        return isInvalid;
    }

    private async Task ClearSession()
    {
        LogManager.Log("Invalid Auth. Clearing Session");
        // The kept token goes first: while it is there, EnsureSession could restore the session
        // from it. User and UserMetadata stay until ResetUser, which SignOut calls only after the
        // login page has been opened.
        UserUtility.Forget();
        Session = null;
        SocketManager.TryGetInstance?.CancelRecovery();
        Neighbour.ForgetPlayer();
        await CloseSocket();
    }

    private void ExecuteSessionInvalidate()
    {
        // Several calls may fail at the same time; the flag lets only the first open the login
        // page, and holds until that is done or has failed.
        if (_invalidating)
        {
            LogManager.LogError("Session is already invalid");
            return;
        }
        _invalidating = true;
        LogManager.LogError("Session is invalid");
        Leave().Go();

        async Task Leave()
        {
            const double moment = 0.1;
            try
            {
                await Clock.Real.Delay(moment, Lifetime);
                if (Neighbour.Screen is { } screen) await screen.OpenLogin(anew: false);
            }
            finally
            {
                _invalidating = false;
            }
        }
    }
}
