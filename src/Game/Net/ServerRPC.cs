using Cowbell.Game.Net.Entry;
using Cowbell.Game.Net.Transport;
using Cowbell.Rules.Core;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net;

/// <summary>
/// Every call that the game makes to its server, as <see cref="RemoteCalls"/> writes them down. What changes the player carries an operation id:
/// as long as a caller repeats the same record, the server does it once.
/// </summary>
public static class ServerRPC
{
    // Signing in, and the server's time.
    public static Task<ApiResponse<TokenResponse>> LoginWithDeviceId(CancellationToken token) => Post<TokenResponse>(Routes.DeviceLogin, new DeviceLoginRequest(LocalPlayIdentity.Secret), token);
    public static Task<ApiResponse<LoginWithEmailResponse>> LoginWithEmail(LoginWithEmailRequest input, CancellationToken token) => Post<LoginWithEmailResponse>("api/login-with-email", input, token);
    public static Task<ApiResponse<TokenResponse>> VerifyEmailToken(VerifyEmailTokenRequest input, CancellationToken token) => Post<TokenResponse>("api/verify-email-token", input, token);
    public static Task<ApiResponse<TokenResponse>> LoginWithGmail(string idToken, string gmail, bool linkMode, CancellationToken token) => Post<TokenResponse>("api/login-with-gmail", new LoginWithGmailRequest(idToken, gmail, linkMode) { DeviceUniqueId = LocalPlayIdentity.Secret }, token);
    public static Task<ApiResponse<TokenResponse>> LoginWithApple(string idToken, string email, bool linkMode, CancellationToken token) => Post<TokenResponse>("api/login-with-apple", new LoginWithAppleRequest(idToken, email, linkMode) { DeviceUniqueId = LocalPlayIdentity.Secret }, token);
    public static Task<ApiResponse<string>> SyncTime(CancellationToken token) => CustomRequestManager.Send<string>(ApiRequest.Get(Routes.Date), token);

    // Session and account.
    public static Task<ApiResponse<TokenResponse>> RefreshToken(bool isLogin) => GameServerManager.Instance.Rpc<TokenResponse>(RemoteCalls.RefreshToken.Name, new RefreshTokenRequest(isLogin), ignoreSocket: true);
    public static Task<ApiResponse> DeleteAccount() => GameServerManager.Instance.Rpc(RemoteCalls.DeleteAccount.Name);
    public static async Task<ApiResponse> ClaimPendingPrize(string prizeId) => await GameServerManager.Instance.EnsureSocket() ? await GameServerManager.Instance.Rpc(RemoteCalls.ClaimPendingPrize.Name, prizeId) : GameServerManager.GetOfflineError();

    // Achievements, daily missions, level-up prizes.
    public static Task<ApiResponse<GetAchievementsResponse>> GetAchievements() => Ask(RemoteCalls.GetAchievements, new RequestDTO());
    public static Task<ApiResponse<ClaimAchievementResponse>> ClaimAchievement(ClaimAchievementRequest dto) => Ask(RemoteCalls.ClaimAchievement, dto);
    public static Task<ApiResponse<DailyTaskResponse>> GetDailyTasks() => Ask(RemoteCalls.GetDailyTasks, new RequestDTO());
    public static Task<ApiResponse<DailyTaskRewardResponse>> ClaimDailyTaskPrize(ClaimDailyTaskRequest dto) => Ask(RemoteCalls.ClaimDailyTaskPrize, dto);
    public static Task<ApiResponse<DailyTaskRewardResponse>> ClaimAllDailyTasks(ClaimAllDailyTasksRequest dto) => Ask(RemoteCalls.ClaimAllDailyTasks, dto);
    public static Task<ApiResponse<DailyRewardResponse>> ClaimDailyRewardPrize(ClaimDailyRewardRequest dto) => Ask(RemoteCalls.ClaimDailyRewardPrize, dto);
    public static Task<ApiResponse<LevelUpRewardResponse>> ClaimLevelUpPrize(RequestDTO dto) => Ask(RemoteCalls.ClaimLevelUpPrize, dto);

    // The arena.
    public static Task<ApiResponse<ArenaStateResponse>> GetArenaState() => Ask(RemoteCalls.GetArenaState, new RequestDTO());
    public static Task<ApiResponse<ArenaStateResponse>> SaveArenaTeam(ArenaTeamRequest request) => Ask(RemoteCalls.SaveArenaTeam, request);
    public static Task<ApiResponse<ArenaOpponentsResponse>> GetArenaOpponents(ArenaOpponentsRequest request) => Ask(RemoteCalls.GetArenaOpponents, request);
    public static Task<ApiResponse<ArenaLeaderboardResponse>> GetArenaLeaderboard() => Ask(RemoteCalls.GetArenaLeaderboard, new RequestDTO());
    public static Task<ApiResponse<ArenaMatchResponse>> StartArenaMatch(ArenaStartRequest request) => Ask(RemoteCalls.StartArenaMatch, request);
    public static Task<ApiResponse<ArenaMatchResponse>> FinishArenaMatch(ArenaFinishRequest request) => Ask(RemoteCalls.FinishArenaMatch, request);

    // Blitz events.
    public static Task<ApiResponse<BlitzTeamResponse>> SaveBlitzTeam(List<CharacterPointerId> characters) => Ask(RemoteCalls.SaveBlitzTeam, new BlitzSaveTeamRequest(characters));
    public static Task<ApiResponse<BlitzStateResponse>> GetBlitzState(string eventID) => Ask(RemoteCalls.GetBlitzState, new BlitzStateRequest(eventID));
    public static Task<ApiResponse<BlitzEventsResponse>> GetActiveBlitzEvents() => Ask(RemoteCalls.GetActiveBlitzEvents, new BlitzEventsRequest());
    public static Task<ApiResponse<BlitzEventsResponse>> GetBlitzEvents() => Ask(RemoteCalls.GetBlitzEvents, new BlitzEventsRequest());
    public static Task<ApiResponse<BlitzLeaderboardResponse>> GetBlitzLeaderboard(string eventID) => Ask(RemoteCalls.GetBlitzLeaderboard, new BlitzLeaderboardRequest(eventID));
    public static Task<ApiResponse<BlitzClaimMilestoneResponse>> ClaimBlitzMilestone(BlitzClaimMilestoneRequest dto) => Ask(RemoteCalls.ClaimBlitzMilestone, dto);
    public static Task<ApiResponse<BlitzCharacterUsageResponse>> GetBlitzCharacterUsage() => Ask(RemoteCalls.GetBlitzCharacterUsage, new BlitzCharacterUsageRequest());
    public static Task<ApiResponse<BlitzMatchStartResponse>> StartBlitzMatch(BlitzMatchStartRequest dto) => Ask(RemoteCalls.StartBlitzMatch, dto);
    public static Task<ApiResponse<BlitzMatchFinishResponse>> FinishBlitzMatch(BlitzMatchFinishRequest dto) => Ask(RemoteCalls.FinishBlitzMatch, dto);

    // Campaigns, challenges, the death line, events, elixirs.
    public static Task<ApiResponse<GetCampaignEnergyResponse>> GetCampaignEnergy(GetCampaignEnergyRequest dto) => Ask(RemoteCalls.GetCampaignEnergy, dto);
    public static Task<ApiResponse<PurchaseCampaignEnergyResponse>> PurchaseCampaignEnergy(PurchaseCampaignEnergyRequest dto) => Ask(RemoteCalls.PurchaseCampaignEnergy, dto);
    public static Task<ApiResponse<CampaignAutoWinResponse>> CampaignAutoWin(CampaignAutoWinRequest dto) => Ask(RemoteCalls.CampaignAutoWin, dto);
    public static Task<ApiResponse<CampaignRefreshAttemptsResponse>> RefreshCampaignAttempts(CampaignRefreshAttemptsRequest dto) => Ask(RemoteCalls.RefreshCampaignAttempts, dto);
    public static Task<ApiResponse<LevelStartResponse>> SetLevelStarted(LevelStartRequest dto) => Ask(RemoteCalls.SetLevelStarted, dto);
    public static Task<ApiResponse<LevelFinishResponse>> SetLevelFinished(LevelFinishRequest dto) => Ask(RemoteCalls.SetLevelFinished, dto);
    public static Task<ApiResponse<UseElixirResponse>> UseElixir(UseElixirRequest dto) => Ask(RemoteCalls.UseElixir, dto);
    public static Task<ApiResponse<ChallengeStartResponse>> SetChallengeLevelStarted(LevelStartRequest dto) => Ask(RemoteCalls.SetChallengeLevelStarted, dto);
    public static Task<ApiResponse<LevelFinishResponse>> SetChallengeLevelFinished(LevelFinishRequest dto) => Ask(RemoteCalls.SetChallengeLevelFinished, dto);
    public static Task<ApiResponse<ChallengeAutoWinResponse>> ChallengeAutoWin(ChallengeAutoWinRequest dto) => Ask(RemoteCalls.ChallengeAutoWin, dto);
    public static Task<ApiResponse<JObject>> SetDeathLineCharacters(List<CharacterPointerId> characters) => Ask(RemoteCalls.SetDeathLineCharacters, new DeathLineRequest(characters));
    public static Task<ApiResponse<DeathLineStartResponse>> SetDeathLineLevelStarted(LevelStartRequest dto) => Ask(RemoteCalls.SetDeathLineLevelStarted, dto);
    public static Task<ApiResponse<LevelFinishResponse>> SetDeathLineLevelFinished(LevelFinishRequest dto) => Ask(RemoteCalls.SetDeathLineLevelFinished, dto);
    public static Task<ApiResponse<LevelStartResponse>> StartEvent(EventStartRequest request) => Ask(RemoteCalls.StartEvent, request);
    public static Task<ApiResponse<LevelFinishResponse>> FinishEvent(LevelFinishRequest request) => Ask(RemoteCalls.FinishEvent, request);

    // Characters and their gear.
    public static Task<ApiResponse<CharacterResponse>> UnlockCharacter(CharacterRequest dto) => Ask(RemoteCalls.UnlockCharacter, dto);
    public static Task<ApiResponse<CharacterResponse>> UpgradeCharacterXPLevel(UpgradeXPRequest dto) => Ask(RemoteCalls.UpgradeCharacterXPLevel, dto);
    public static Task<ApiResponse<CharacterResponse>> UpgradeCharacterRankLevel(CharacterRequest dto) => Ask(RemoteCalls.UpgradeCharacterRankLevel, dto);
    public static Task<ApiResponse<CharacterResponse>> UpgradeCardLevel(UpgradeCardRequest dto) => Ask(RemoteCalls.UpgradeCardLevel, dto);
    public static Task<ApiResponse<WalletResponse>> CraftGearItem(CraftGearRequest dto) => Ask(RemoteCalls.CraftGearItem, dto);
    public static Task<ApiResponse<CharacterResponse>> EquipGearItem(EquipGearRequest dto) => Ask(RemoteCalls.EquipGearItem, dto);
    public static Task<ApiResponse<CharacterResponse>> UpgradeGearLevel(CharacterRequest dto) => Ask(RemoteCalls.UpgradeGearLevel, dto);
    public static Task<ApiResponse<CharacterResponse>> BulkUpgradeGearLevel(BulkUpgradeGearRequest dto) => Ask(RemoteCalls.BulkUpgradeGearLevel, dto);

    // Chests and orbs. An orb's operation is noted by its service before it is opened.
    public static Task<ApiResponse<ChestResponse>> OpenChest(ChestRequest dto) => Ask(RemoteCalls.OpenChest, dto);
    public static Task<ApiResponse<ChestResponse>> OpenOrb(ChestRequest dto) => Ask(RemoteCalls.OpenOrb, dto);
    public static Task<ApiResponse<OrbResponse>> GetOrbState() => Ask(RemoteCalls.GetOrbState, new RequestDTO());
    public static Task<ApiResponse<OrbResponse>> OpenOrbs(OpenOrbRequest request) => Ask(RemoteCalls.OpenOrbs, request);
    public static Task<ApiResponse<OrbResponse>> GetOrbResult(OrbOperationRequest request) => Ask(RemoteCalls.GetOrbResult, request);
    public static Task<ApiResponse> AcknowledgeOrbResult(OrbOperationRequest request) => Tell(RemoteCalls.AcknowledgeOrbResult, request);

    // Inbox, pachinko, shop.
    public static Task<ApiResponse<InboxListResponse>> GetInbox(string? cursor) => Ask(RemoteCalls.GetInbox, new InboxListRequest { Cursor = cursor });
    public static Task<ApiResponse<InboxMessageData>> ReadInbox(string id) => Ask(RemoteCalls.ReadInbox, new InboxMessageRequest { MessageId = id });
    public static Task<ApiResponse<InboxMessageData>> ClaimInbox(string id) => Ask(RemoteCalls.ClaimInbox, new InboxMessageRequest { MessageId = id });
    public static Task<ApiResponse> PreparePachinko() => Tell(RemoteCalls.PreparePachinko, new PreparePachinkoRequest());
    public static Task<ApiResponse<PachinkoResponse>> RollPachinko(PachinkoRequest request) => Ask(RemoteCalls.RollPachinko, request);
    public static Task<ApiResponse<GetSupplyResponse>> GetSupply(GetSupplyRequest dto) => Ask(RemoteCalls.GetSupply, dto);
    public static Task<ApiResponse<PurchaseSupplyResponse>> PurchaseSupply(PurchaseSupplyRequest dto) => Ask(RemoteCalls.PurchaseSupply, dto);
    public static Task<ApiResponse<RefreshSupplyResponse>> RefreshSupply(RefreshSupplyRequest dto) => Ask(RemoteCalls.RefreshSupply, dto);

    // Live matches.
    public static Task<ApiResponse<OnlineQueueResponse>> PrepareOnlineBattle(OnlinePrepareRequest input) => Ask(RemoteCalls.PrepareOnlineBattle, input);
    public static Task<ApiResponse> SaveOnlineTeam(OnlinePrepareRequest input) => Tell(RemoteCalls.SaveOnlineTeam, input);
    public static Task<ApiResponse<OnlineQueueResponse>> GetOnlineFallback(OnlineQueueRequest input) => Ask(RemoteCalls.GetOnlineFallback, input);
    public static Task<ApiResponse<OnlineResumeResponse>> ResumeOnlineBattle() => Ask(RemoteCalls.ResumeOnlineBattle, new RequestDTO());
    public static Task<ApiResponse> CancelOnlineBattle(OnlineQueueRequest input) => Tell(RemoteCalls.CancelOnlineBattle, input);

    // Profile, and what was seen once.
    public static Task<ApiResponse<ProfileSnapshot>> GetProfile(string? userId) => Ask(RemoteCalls.GetProfile, new ProfileRequest(userId));
    public static Task<ApiResponse<ProfileCosmeticsResponse>> GetProfileCosmetics() => Ask(RemoteCalls.GetProfileCosmetics, new RequestDTO());
    public static Task<ApiResponse<ProfileSnapshot>> SetProfileCosmetics(string characterId, string frameId) => Ask(RemoteCalls.SetProfileCosmetics, new ProfileCosmeticsRequest(characterId, frameId));
    public static Task<ApiResponse<ProfileLeaderboardResponse>> GetProfileLeaderboard(ProfileLeaderboardRequest request) => Ask(RemoteCalls.GetProfileLeaderboard, request);
    public static Task<ApiResponse<AvatarFramePurchaseResponse>> BuyAvatarFrame(AvatarFramePurchaseRequest request) => Ask(RemoteCalls.BuyAvatarFrame, request);
    public static Task<ApiResponse<RenameResponse>> ChangeDisplayName(string displayName, string requestId) => Ask(RemoteCalls.ChangeDisplayName, new ChangeDisplayNameRequest(displayName) { RequestId = requestId });
    public static Task<ApiResponse> SetTutorialViewed(int tutorialId) => Tell(RemoteCalls.SetTutorialViewed, new ViewTutorialDTO(tutorialId));
    public static Task<ApiResponse> SetOrbInfoViewed(string orbId) => Tell(RemoteCalls.SetOrbInfoViewed, new ViewOrbInfoDTO(orbId));
    public static Task<ApiResponse> SetCharacters(SetCharacterDTO dto) => Tell(RemoteCalls.SetCharacters, dto);
    public static Task<ApiResponse> SetCharacterInteracted(string characterId) => Tell(RemoteCalls.SetCharacterInteracted, new CharacterRequest(characterId));

    private static Task<ApiResponse<T>> Post<T>(string path, object body, CancellationToken token) => CustomRequestManager.Send<T>(ApiRequest.Post(path, body), token);

    private static Task<ApiResponse> Tell<TRequest>(RemoteCall<TRequest, NoReply> call, TRequest request) where TRequest : RequestDTO =>
        IConnection.Instance.RPC(call.Name, Prepare(call, request), call.IsCompressed);

    private static Task<ApiResponse<TReply>> Ask<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : RequestDTO =>
        IConnection.Instance.RPC<TReply>(call.Name, Prepare(call, request), call.IsCompressed);

    private static TRequest Prepare<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : RequestDTO
    {
        if (call.IsOrder) request.EnsureOperationId(call.Operation(request));
        return request;
    }
}
