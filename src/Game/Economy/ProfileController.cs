/*
 * Holds the last accepted snapshot of the signed-in player's profile in Self and replaces it only
 * through Apply. Refreshes ask the server directly, while paid or changing requests go through
 * Order to the shared Orders desk. Refreshes and cosmetic changes take a number before they wait,
 * and Apply uses it to drop answers that come too late. Messages about characters, wallet or level
 * queue a silent refresh for the next frame, but only once Self holds a complete snapshot of the
 * current user.
 */
using System.Diagnostics.CodeAnalysis;
using Cowbell.Game.Net;

namespace Cowbell.Game.Economy;

/// <summary>
/// The signed-in player's own profile, as the server last showed it, and everything that changes it. It keeps itself fresh:
/// amounts, animals and level all count in it.
/// </summary>
public sealed class ProfileController : SceneSingleton<ProfileController>, IPlayerService, IOwnProfile
{
    /// <summary>
    /// Both only rise, even across ResetSession, so an answer asked for before a reset still counts
    /// as older than one applied after it.
    /// </summary>
    private int _requestVersion, _appliedVersion;
    private bool _isRefreshQueued;

    /// <summary>Null until the first answer.</summary>
    public ProfileSnapshot? Self { get; private set; }

    /// <summary>
    /// Compared with the session's user on each call, so a snapshot left from another account
    /// doesn't count.
    /// </summary>
    public bool IsInitialized => IsCurrentProfile(Self) && Self is { Avatar: not null, Profile: not null };

    private static string? UserId => GameServerManager.TryGetInstance?.Session?.UserId;

    /// <summary>Fetches the own profile for the first time.</summary>
    public async Task<bool> InitializeAsync(CancellationToken token)
    {
        var response = await RefreshAsync(null, token, silent: true, CallType.NonForceCancel);
        token.ThrowIfCancellationRequested();
        return response.IsSuccessful && IsInitialized;
    }

    /// <summary>Fetches a profile. The player's own is kept, any other is only handed over.</summary>
    /// <param name="userId">Null for the player's own.</param>
    [SuppressMessage("Design", "CA1068", Justification = "In the order of the calls that it makes.")]
    public async Task<ApiResponse<ProfileSnapshot>> RefreshAsync(string? userId, CancellationToken token, bool silent, CallType callType)
    {
        // Ends with the caller's token or when the player leaves; either way the method throws
        // after the wait instead of returning a response.
        using var both = CancellationTokenSource.CreateLinkedTokenSource(token, Orders.Instance.Player);
        // Number and expected id are fixed before the wait, since the session may change
        // meanwhile. Requests for other players use up a number too, which does no harm: only the
        // order matters.
        var (request, expected) = (++_requestVersion, string.IsNullOrEmpty(userId) ? UserId : userId);
        var response = await NetworkCaller.Invoke(() => RemoteCalls.GetProfile.Ask(new ProfileRequest(userId)), callType, both.Token, silent: silent);
        both.Token.ThrowIfCancellationRequested();
        if (!response.IsSuccessful) return response;
        if (response.Result is not { Avatar: not null, Profile: not null } snapshot || snapshot.Id != expected)
        {
            LogManager.LogWarning("Profile response is incomplete or belongs to another account.");
            return ApiResponse.Error<ProfileSnapshot>(new RichString(ErrorKeys.Network), "Invalid profile response.");
        }
        // Another player's snapshot passes through here as well; Apply ignores it, and the caller
        // gets it from the response.
        Apply(snapshot, request);
        return response;
    }

    public async Task<ApiResponse<ProfileSnapshot>> SaveCosmeticsAsync(string characterId, string frameId, CancellationToken token)
    {
        // Taken before the order, so a refresh that began earlier but answers later can't put the
        // old look back.
        var request = ++_requestVersion;
        var response = await Order(RemoteCalls.SetProfileCosmetics, new ProfileCosmeticsRequest(characterId, frameId), token);
        if (response.IsSuccessful) Apply(response.Result, request);
        return response;
    }

    /// <param name="requestId">Stays the same until the server has answered.</param>
    public async Task<ApiResponse<RenameResponse>> RenameAsync(string name, string requestId, CancellationToken token)
    {
        using var both = CancellationTokenSource.CreateLinkedTokenSource(token, Orders.Instance.Player);
        // Read before the order, because afterwards the user may already carry the new name.
        var previousName = GameServerManager.Instance.User?.DisplayName;
        var price = Self?.NextRenamePrice;
        var response = await Order(RemoteCalls.ChangeDisplayName, new ChangeDisplayNameRequest(name) { RequestId = requestId }, token, price is null ? null : [price]);
        if (response is not { IsSuccessful: true, Result: { } result }) return response;

        // If the server already counts the tour as seen, a local mark is enough. Otherwise a real
        // rename completes it: with a count of 0, going from "Ann" to " Ann " changes nothing
        // after trimming and leaves the tour open.
        if (result.HasViewedProfileTutorial) UserProfile.Instance.SetViewedTutorial(TutorialType.ProfileTutorial);
        else if (result.RenameCount >= 1 || previousName != name.Trim()) await CompleteTutorialAsync(both.Token);
        // The rename is done by now, so a cancelled token skips only the reloading and the caller
        // still gets the answer.
        if (both.IsCancellationRequested) return response;
        await GameServerManager.Instance.GetApiUser(both.Token);
        if (!both.IsCancellationRequested) await RefreshAsync(null, both.Token, silent: false, CallType.ForceCancel);
        return response;
    }

    /// <summary>Nobody buys the same frame twice, so its id names the purchase.</summary>
    public async Task<ApiResponse<AvatarFramePurchaseResponse>> PurchaseFrameAsync(string frameId, CancellationToken token)
    {
        var response = await Order(RemoteCalls.BuyAvatarFrame, new AvatarFramePurchaseRequest { FrameId = frameId, RequestId = frameId }, token,
            Cosmetics.CanBuyFrame(UserWallet.Instance, frameId)?.Price);
        if (response.IsSuccessful) Stage.Messages.Send(new ProfileUpdated(UserId));
        return response;
    }

    /// <summary>Notes on both sides that the player has seen the tour of his profile.</summary>
    public async Task<bool> CompleteTutorialAsync(CancellationToken token)
    {
        if (UserProfile.Instance.IsTutorialViewed(TutorialType.ProfileTutorial)) return true;
        // The server comes first: the local mark follows only its success, so after a failure or a
        // null the next call asks again.
        if (await Orders.Tell(RemoteCalls.SetTutorialViewed, new ViewTutorialDTO(TutorialType.ProfileTutorial), CallType.ForceRetryCancel, token) is not { IsSuccessful: true }) return false;
        UserProfile.Instance.SetViewedTutorial(TutorialType.ProfileTutorial);
        return true;
    }

    /// <summary>
    /// The length check keeps an empty id from ever matching, and without a session UserId is null
    /// and nothing matches.
    /// </summary>
    public bool IsCurrentProfile(ProfileSnapshot? snapshot) => snapshot is { Id.Length: > 0 } && snapshot.Id == UserId;

    /// <summary>Forgets the player.</summary>
    public void ResetSession() => Self = null;

    protected override void Created() => GameContext.Instance.Put<IOwnProfile>(this);

    protected override void Enabled()
    {
        base.Enabled();
        Listen<StorageObjectUpdated>(UserCharacterCollection.Instance.ObjectName, _ => OnSourceChanged());
        Listen<StorageObjectUpdated>(UserWallet.Instance.ObjectName, _ => OnSourceChanged());
        Listen<LevelUpdated>(_ => OnSourceChanged());
    }

    /// <summary>
    /// With Self gone, IsInitialized is false, so a refresh still waiting for its frame asks
    /// nothing.
    /// </summary>
    protected override void Disabled() => ResetSession();

    /// <summary>
    /// Orders.Send gives null for a refused second tap or a player who has left; that becomes an
    /// interrupted response, so callers needn't check for null.
    /// </summary>
    private static async Task<ApiResponse<TReply>> Order<TOrder, TReply>(
        RemoteCall<TOrder, TReply> call, TOrder order, CancellationToken token, IReadOnlyList<BankItem>? price = null) where TOrder : RequestDTO =>
        await Orders.Send(call, order, new OrderTerms { OnFailure = CallType.ForceRetryCancel, Until = token, Price = price ?? [] }) ?? ApiResponse.Interrupted<TReply>();

    // Many changes come at once, and one look afterwards is enough.
    private void OnSourceChanged()
    {
        if (_isRefreshQueued || GameServerManager.TryGetInstance is not { Session: not null } server || !server.EnsureSession() || !IsInitialized) return;
        _isRefreshQueued = true;
        RefreshQueuedAsync().Go();
    }

    private async Task RefreshQueuedAsync()
    {
        try
        {
            await Frames.Next(Lifetime);
            // Checked again because the component or the session may have changed during the
            // frame.
            if (Active && IsInitialized) await RefreshAsync(null, default, silent: true, CallType.NonForceCancel);
        }
        finally
        {
            // Reset even when the wait or the request throws; otherwise OnSourceChanged would turn
            // away every later change.
            _isRefreshQueued = false;
        }
    }

    /// <summary>Answers overtake each other: the newest question's stays.</summary>
    private void Apply(ProfileSnapshot? snapshot, int request)
    {
        // If requests 4 and 5 are out and 5 answers first, the applied version is 5 and 4 is
        // dropped when it arrives.
        if (!IsCurrentProfile(snapshot) || request < _appliedVersion) return;
        (Self, _appliedVersion) = (snapshot, request);
        GameServerManager.Instance.ApplyProfileAvatar(snapshot!.Avatar);
        // Sent after Self is set, so listeners that read it find the new snapshot.
        Stage.Messages.Send(new ProfileUpdated(snapshot.Id));
    }
}
