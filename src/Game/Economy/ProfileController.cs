using System.Diagnostics.CodeAnalysis;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Rules.Core;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Economy;

/// <summary>
/// The signed-in player's own profile, as the server last showed it, and everything that changes it. It keeps itself fresh:
/// amounts, animals and level all count in it.
/// </summary>
public sealed class ProfileController : SceneSingleton<ProfileController>, IPlayerService, IOwnProfile
{
    private string? _userId;
    private int _sessionVersion, _requestVersion, _appliedVersion, _walletVersion;
    private CancellationTokenSource? _sessionCancellation;
    private bool _isRefreshQueued;

    /// <summary>Null until the first answer.</summary>
    public ProfileSnapshot? Self { get; private set; }

    public bool IsInitialized => IsCurrentProfile(Self) && Self is { Avatar: not null, Profile: not null };

    /// <summary>Ends when the player leaves.</summary>
    private CancellationToken SessionToken => (_sessionCancellation ??= new CancellationTokenSource()).Token;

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
        using var call = Begin(token);
        var expected = string.IsNullOrEmpty(userId) ? _userId : userId;
        var response = await NetworkCaller.Invoke(ServerRPC.GetProfile, userId, callType, call.Token, silent: silent);
        call.Token.ThrowIfCancellationRequested();
        if (!response.IsSuccessful) return response;
        if (response.Result is not { Avatar: not null, Profile: not null } snapshot || snapshot.Id != expected)
        {
            LogManager.LogWarning("Profile response is incomplete or belongs to another account.");
            return ApiResponse.Error<ProfileSnapshot>(new RichString(ErrorKeys.Network), "Invalid profile response.");
        }
        Apply(snapshot, call);
        return response;
    }

    public async Task<ApiResponse<ProfileSnapshot>> SaveCosmeticsAsync(string characterId, string frameId, CancellationToken token)
    {
        using var call = Begin(token);
        var response = await NetworkCaller.Invoke(() => ServerRPC.SetProfileCosmetics(characterId, frameId), CallType.ForceRetryCancel, call.Token);
        if (response.IsSuccessful) Apply(response.Result, call);
        return response;
    }

    /// <param name="requestId">Stays the same until the server has answered.</param>
    public async Task<ApiResponse<RenameResponse>> RenameAsync(string name, string requestId, CancellationToken token)
    {
        using var call = Begin(token);
        var previousName = GameServerManager.Instance.User?.DisplayName;
        // Whatever the server has against a name, the page with the name says it.
        var response = await NetworkCaller.Invoke(() => ServerRPC.ChangeDisplayName(name, requestId), CallType.ForceRetryCancel, call.Token,
            isHandledError: static refusal => refusal.RichMessage?.Key is { Length: > 0 } and not ErrorKeys.Network);
        if (response is not { IsSuccessful: true, Result: { } result } || !IsCurrent(call)) return response;

        if (result.HasViewedProfileTutorial) UserProfile.Instance.SetViewedTutorial(TutorialType.ProfileTutorial);
        else if (result.RenameCount >= 1 || previousName != name.Trim()) await CompleteTutorialAsync(call.Token);
        if (!IsCurrent(call)) return response;

        SyncWallet(result.FinalWallet, call);
        await GameServerManager.Instance.GetApiUser(call.Token);
        if (IsCurrent(call)) await RefreshAsync(null, call.Token, silent: false, CallType.ForceCancel);
        return response;
    }

    /// <inheritdoc cref="RenameAsync"/>
    public async Task<ApiResponse<AvatarFramePurchaseResponse>> PurchaseFrameAsync(string frameId, string requestId, CancellationToken token)
    {
        using var call = Begin(token);
        var response = await NetworkCaller.Invoke(ServerRPC.BuyAvatarFrame, new AvatarFramePurchaseRequest { FrameId = frameId, RequestId = requestId }, CallType.ForceRetryCancel, call.Token);
        if (!response.IsSuccessful || !IsCurrent(call)) return response;
        SyncWallet(response.Result?.FinalWallet, call);
        Stage.Messages.Send(new ProfileUpdated(_userId));
        return response;
    }

    /// <summary>Notes on both sides that the player has seen the tour of his profile.</summary>
    public async Task<bool> CompleteTutorialAsync(CancellationToken token)
    {
        var session = EnsureSession();
        if (UserProfile.Instance.IsTutorialViewed(TutorialType.ProfileTutorial)) return true;
        using var both = CancellationTokenSource.CreateLinkedTokenSource(token, SessionToken);
        var response = await NetworkCaller.Invoke(ServerRPC.SetTutorialViewed, TutorialType.ProfileTutorial, CallType.ForceRetryCancel, both.Token);
        if (!response.IsSuccessful || session != _sessionVersion) return false;
        UserProfile.Instance.SetViewedTutorial(TutorialType.ProfileTutorial);
        return true;
    }

    public bool IsCurrentProfile(ProfileSnapshot? snapshot)
    {
        EnsureSession();
        return snapshot is not null && !string.IsNullOrEmpty(_userId) && snapshot.Id == _userId;
    }

    /// <summary>Notices when somebody else has signed in.</summary>
    /// <returns>The number of the sign-in.</returns>
    public int EnsureSession()
    {
        var userId = GameServerManager.TryGetInstance?.Session?.UserId;
        if (userId == _userId) return _sessionVersion;
        ResetSession();
        _userId = userId;
        return _sessionVersion;
    }

    /// <summary>Forgets the player; answers that still come are dropped.</summary>
    public void ResetSession()
    {
        _sessionVersion++;
        (_appliedVersion, _walletVersion, _requestVersion) = (0, 0, 0);
        (_userId, Self) = (null, null);
        _sessionCancellation = _sessionCancellation.CancelLastLoad();
    }

    protected override void Created() => GameContext.Instance.Put<IOwnProfile>(this);

    protected override void Enabled()
    {
        base.Enabled();
        Listen<StorageObjectUpdated>(UserCharacterCollection.Instance.ObjectName, _ => OnSourceChanged());
        Listen<StorageObjectUpdated>(UserWallet.Instance.ObjectName, _ => OnSourceChanged());
        Listen<LevelUpdated>(_ => OnSourceChanged());
    }

    protected override void Disabled() => ResetSession();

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
            if (Active && IsInitialized) await RefreshAsync(null, default, silent: true, CallType.NonForceCancel);
        }
        finally
        {
            _isRefreshQueued = false;
        }
    }

    private void Apply(ProfileSnapshot? snapshot, Call call)
    {
        if (!IsCurrentProfile(snapshot) || !IsCurrent(call) || call.Request < _appliedVersion) return;
        (Self, _appliedVersion) = (snapshot, call.Request);
        GameServerManager.Instance.ApplyProfileAvatar(snapshot!.Avatar);
        Stage.Messages.Send(new ProfileUpdated(snapshot.Id));
    }

    private void SyncWallet(Dictionary<string, long>? wallet, Call call)
    {
        if (wallet is null || _walletVersion > call.Request) return;
        _walletVersion = call.Request;
        UserWallet.Instance.SyncWallet(wallet);
    }

    private Call Begin(CancellationToken token)
    {
        var session = EnsureSession();
        return new Call(session, ++_requestVersion, CancellationTokenSource.CreateLinkedTokenSource(token, SessionToken));
    }

    private bool IsCurrent(Call call) => call.Session == _sessionVersion;

    /// <summary>One request: answers overtake each other, and the player may have changed meanwhile.</summary>
    private sealed record Call(int Session, int Request, CancellationTokenSource Source) : IDisposable
    {
        public CancellationToken Token => Source.Token;

        public void Dispose() => Source.Dispose();
    }
}
