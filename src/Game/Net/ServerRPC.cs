using Cowbell.Game.Net.Entry;
using Cowbell.Game.Net.Transport;
using Cowbell.Rules.Core;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Net;

/// <summary>
/// Every call that the game makes to its server. What changes the player carries an operation id: as long as a caller repeats the same record,
/// the server does it once.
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
    public static Task<ApiResponse<TokenResponse>> RefreshToken(bool isLogin) => GameServerManager.Instance.Rpc<TokenResponse>("refresh_auth_token", new RefreshTokenRequest(isLogin), ignoreSocket: true);
    public static Task<ApiResponse> DeleteAccount() => GameServerManager.Instance.Rpc("delete_account");
    public static async Task<ApiResponse> ClaimPendingPrize(string prizeId) => await GameServerManager.Instance.EnsureSocket() ? await GameServerManager.Instance.Rpc("user/claim_pending_prize", prizeId) : GameServerManager.GetOfflineError();

    // Achievements, daily missions, level-up prizes.
    public static Task<ApiResponse<GetAchievementsResponse>> GetAchievements() => Ask<GetAchievementsResponse>("achievement/get");
    public static Task<ApiResponse<ClaimAchievementResponse>> ClaimAchievement(ClaimAchievementRequest dto) => AskOnce<ClaimAchievementResponse>("achievement/claim", dto);
    public static Task<ApiResponse<DailyTaskResponse>> GetDailyTasks() => Ask<DailyTaskResponse>("mission/get_daily_tasks");
    public static Task<ApiResponse<DailyTaskRewardResponse>> ClaimDailyTaskPrize(ClaimDailyTaskRequest dto) => AskOnce<DailyTaskRewardResponse>("mission/claim_daily_task", dto);
    public static Task<ApiResponse<DailyTaskRewardResponse>> ClaimAllDailyTasks(ClaimAllDailyTasksRequest dto) => AskOnce<DailyTaskRewardResponse>("mission/claim_all_daily_tasks", dto);
    public static Task<ApiResponse<DailyRewardResponse>> ClaimDailyRewardPrize(ClaimDailyRewardRequest dto) => AskOnce<DailyRewardResponse>("mission/claim_daily_reward", dto);
    public static Task<ApiResponse<LevelUpRewardResponse>> ClaimLevelUpPrize(RequestDTO dto) => AskOnce<LevelUpRewardResponse>("user_profile/claim_levelup_prizes", dto);

    // The arena.
    public static Task<ApiResponse<ArenaStateResponse>> GetArenaState() => Ask<ArenaStateResponse>("arena/get_state");
    public static Task<ApiResponse<ArenaStateResponse>> SaveArenaTeam(ArenaTeamRequest request) => Ask<ArenaStateResponse>("arena/save_team", request);
    public static Task<ApiResponse<ArenaOpponentsResponse>> GetArenaOpponents(ArenaOpponentsRequest request) => Ask<ArenaOpponentsResponse>("arena/get_opponents", request);
    public static Task<ApiResponse<ArenaLeaderboardResponse>> GetArenaLeaderboard() => Ask<ArenaLeaderboardResponse>("arena/get_leaderboard");
    public static Task<ApiResponse<ArenaMatchResponse>> StartArenaMatch(ArenaStartRequest request) => Ask<ArenaMatchResponse>("arena/start_match", request);
    public static Task<ApiResponse<ArenaMatchResponse>> FinishArenaMatch(ArenaFinishRequest request) => Ask<ArenaMatchResponse>("arena/finish_match", request);

    // Blitz events.
    public static Task<ApiResponse<BlitzTeamResponse>> SaveBlitzTeam(List<CharacterPointerId> characters) => Ask<BlitzTeamResponse>("blitz/save_team", new BlitzSaveTeamRequest(characters));
    public static Task<ApiResponse<BlitzStateResponse>> GetBlitzState(string eventID) => Then(Ask<BlitzStateResponse>("blitz/get_state", new BlitzStateRequest(eventID)), (rewards, state) => rewards.UpdateState(state));
    public static Task<ApiResponse<BlitzEventsResponse>> GetActiveBlitzEvents() => Ask<BlitzEventsResponse>("blitz/get_active_events", new BlitzEventsRequest());
    public static Task<ApiResponse<BlitzEventsResponse>> GetBlitzEvents() => Ask<BlitzEventsResponse>("blitz/get_events", new BlitzEventsRequest());
    public static Task<ApiResponse<BlitzLeaderboardResponse>> GetBlitzLeaderboard(string eventID) => Ask<BlitzLeaderboardResponse>("blitz/get_leaderboard", new BlitzLeaderboardRequest(eventID));
    public static Task<ApiResponse<BlitzClaimMilestoneResponse>> ClaimBlitzMilestone(BlitzClaimMilestoneRequest dto) => Then(AskOnce<BlitzClaimMilestoneResponse>("blitz/claim_milestone", dto), (rewards, claims) => rewards.UpdateClaims(claims));
    public static Task<ApiResponse<BlitzCharacterUsageResponse>> GetBlitzCharacterUsage() => Ask<BlitzCharacterUsageResponse>("blitz/get_character_usage", new BlitzCharacterUsageRequest());
    public static Task<ApiResponse<BlitzMatchStartResponse>> StartBlitzMatch(BlitzMatchStartRequest dto) => AskOnce<BlitzMatchStartResponse>("blitz/start_match", dto);
    public static Task<ApiResponse<BlitzMatchFinishResponse>> FinishBlitzMatch(BlitzMatchFinishRequest dto) => Then(AskOnce<BlitzMatchFinishResponse>("blitz/finish_match", dto, dto.MatchID), (rewards, match) => rewards.UpdateScore(match));

    // Campaigns, challenges, the death line, events, elixirs.
    public static Task<ApiResponse<GetCampaignEnergyResponse>> GetCampaignEnergy(GetCampaignEnergyRequest dto) => Ask<GetCampaignEnergyResponse>("energy/get", dto);
    public static Task<ApiResponse<PurchaseCampaignEnergyResponse>> PurchaseCampaignEnergy(PurchaseCampaignEnergyRequest dto) => AskOnce<PurchaseCampaignEnergyResponse>("energy/purchase", dto);
    public static Task<ApiResponse<CampaignAutoWinResponse>> CampaignAutoWin(CampaignAutoWinRequest dto) => AskOnce<CampaignAutoWinResponse>("level/campaign_auto_win", dto);
    public static Task<ApiResponse<CampaignRefreshAttemptsResponse>> RefreshCampaignAttempts(CampaignRefreshAttemptsRequest dto) => AskOnce<CampaignRefreshAttemptsResponse>("level/campaign_refresh_attempts", dto);
    public static Task<ApiResponse<LevelStartResponse>> SetLevelStarted(LevelStartRequest dto) => AskOnce<LevelStartResponse>("level/campaign_level_started", dto);
    public static Task<ApiResponse<LevelFinishResponse>> SetLevelFinished(LevelFinishRequest dto) => AskOnce<LevelFinishResponse>("level/campaign_level_finished", dto, dto.BattleId);
    public static Task<ApiResponse<UseElixirResponse>> UseElixir(UseElixirRequest dto) => AskOnce<UseElixirResponse>("level/use_elixir", dto);
    public static Task<ApiResponse<ChallengeStartResponse>> SetChallengeLevelStarted(LevelStartRequest dto) => AskOnce<ChallengeStartResponse>("challenge/level_started", dto);
    public static Task<ApiResponse<LevelFinishResponse>> SetChallengeLevelFinished(LevelFinishRequest dto) => AskOnce<LevelFinishResponse>("challenge/level_finished", dto);
    public static Task<ApiResponse<ChallengeAutoWinResponse>> ChallengeAutoWin(ChallengeAutoWinRequest dto) => AskOnce<ChallengeAutoWinResponse>("level/challenge_auto_win", dto);
    public static Task<ApiResponse<JObject>> SetDeathLineCharacters(List<CharacterPointerId> characters) => Ask<JObject>("death_line/set_characters", new DeathLineRequest(characters));
    public static Task<ApiResponse<DeathLineStartResponse>> SetDeathLineLevelStarted(LevelStartRequest dto) => Ask<DeathLineStartResponse>("death_line/level_started", dto);
    public static Task<ApiResponse<LevelFinishResponse>> SetDeathLineLevelFinished(LevelFinishRequest dto) => AskOnce<LevelFinishResponse>("death_line/level_finished", dto);
    public static Task<ApiResponse<LevelStartResponse>> StartEvent(EventStartRequest request) => Ask<LevelStartResponse>("event/start", request);
    public static Task<ApiResponse<LevelFinishResponse>> FinishEvent(LevelFinishRequest request) => AskOnce<LevelFinishResponse>("event/finish", request, request.BattleId);

    // Characters and their gear.
    public static Task<ApiResponse<CharacterResponse>> UnlockCharacter(CharacterRequest dto) => AskOnce<CharacterResponse>("character/unlock_character", dto);
    public static Task<ApiResponse<CharacterResponse>> UpgradeCharacterXPLevel(UpgradeXPRequest dto) => AskOnce<CharacterResponse>("character/upgrade_xp_level", dto);
    public static Task<ApiResponse<CharacterResponse>> UpgradeCharacterRankLevel(CharacterRequest dto) => AskOnce<CharacterResponse>("character/upgrade_rank_level", dto);
    public static Task<ApiResponse<CharacterResponse>> UpgradeCardLevel(UpgradeCardRequest dto) => AskOnce<CharacterResponse>("character/upgrade_card_level", dto);
    public static Task<ApiResponse<WalletResponse>> CraftGearItem(CraftGearRequest dto) => Ask<WalletResponse>("character/craft_gear_item", dto);
    public static Task<ApiResponse<CharacterResponse>> EquipGearItem(EquipGearRequest dto) => Ask<CharacterResponse>("character/equip_gear_item", dto);
    public static Task<ApiResponse<CharacterResponse>> UpgradeGearLevel(CharacterRequest dto) => AskOnce<CharacterResponse>("character/upgrade_gear_level", dto);
    public static Task<ApiResponse<CharacterResponse>> BulkUpgradeGearLevel(BulkUpgradeGearRequest dto) => AskOnce<CharacterResponse>("character/bulk_upgrade_gear_level", dto);

    // Chests and orbs. An orb's operation is noted by its service before it is opened.
    public static Task<ApiResponse<ChestResponse>> OpenChest(ChestRequest dto) => AskOnce<ChestResponse>("chest/open", dto);
    public static Task<ApiResponse<ChestResponse>> OpenOrb(ChestRequest dto) => AskOnce<ChestResponse>("chest/open-orb", dto);
    public static Task<ApiResponse<OrbResponse>> GetOrbState() => Ask<OrbResponse>("orb/get_state");
    public static Task<ApiResponse<OrbResponse>> OpenOrbs(OpenOrbRequest request) => Ask<OrbResponse>("orb/open", request);
    public static Task<ApiResponse<OrbResponse>> GetOrbResult(OrbOperationRequest request) => Ask<OrbResponse>("orb/get_result", request);
    public static Task<ApiResponse> AcknowledgeOrbResult(OrbOperationRequest request) => Tell("orb/ack_result", request);

    // Inbox, pachinko, shop.
    public static Task<ApiResponse<InboxListResponse>> GetInbox(string? cursor) => Ask<InboxListResponse>("inbox/list", new InboxListRequest { Cursor = cursor });
    public static Task<ApiResponse<InboxMessageData>> ReadInbox(string id) => Ask<InboxMessageData>("inbox/mark_read", new InboxMessageRequest { MessageId = id });
    public static Task<ApiResponse<InboxMessageData>> ClaimInbox(string id) => Ask<InboxMessageData>("inbox/claim", new InboxMessageRequest { MessageId = id });
    public static Task<ApiResponse> PreparePachinko() => Tell("pachinko/prepare", new PreparePachinkoRequest());
    public static Task<ApiResponse<PachinkoResponse>> RollPachinko() => Ask<PachinkoResponse>("pachinko/roll", new PachinkoRequest());
    public static Task<ApiResponse<GetSupplyResponse>> GetSupply(GetSupplyRequest dto) => Ask<GetSupplyResponse>("supply/get", dto);
    public static Task<ApiResponse<PurchaseSupplyResponse>> PurchaseSupply(PurchaseSupplyRequest dto) => AskOnce<PurchaseSupplyResponse>("supply/purchase", dto);
    public static Task<ApiResponse<RefreshSupplyResponse>> RefreshSupply(RefreshSupplyRequest dto) => AskOnce<RefreshSupplyResponse>("supply/refresh", dto);

    // Live matches.
    public static Task<ApiResponse<OnlineQueueResponse>> PrepareOnlineBattle(OnlinePrepareRequest input) => Ask<OnlineQueueResponse>("online/prepare", input);
    public static Task<ApiResponse> SaveOnlineTeam(OnlinePrepareRequest input) => Tell("online/save_team", input);
    public static Task<ApiResponse<OnlineQueueResponse>> GetOnlineFallback(OnlineQueueRequest input) => Ask<OnlineQueueResponse>("online/fallback", input);
    public static Task<ApiResponse<OnlineResumeResponse>> ResumeOnlineBattle() => Ask<OnlineResumeResponse>("online/resume");
    public static Task<ApiResponse> CancelOnlineBattle(OnlineQueueRequest input) => Tell("online/cancel", input);

    // Profile, and what was seen once.
    public static Task<ApiResponse<ProfileSnapshot>> GetProfile(string? userId) => Ask<ProfileSnapshot>("profile/get", new ProfileRequest(userId));
    public static Task<ApiResponse<ProfileCosmeticsResponse>> GetProfileCosmetics() => Ask<ProfileCosmeticsResponse>("profile/get_cosmetics");
    public static Task<ApiResponse<ProfileSnapshot>> SetProfileCosmetics(string characterId, string frameId) => Ask<ProfileSnapshot>("profile/set_cosmetics", new ProfileCosmeticsRequest(characterId, frameId));
    public static Task<ApiResponse<ProfileLeaderboardResponse>> GetProfileLeaderboard(ProfileLeaderboardRequest request) => Ask<ProfileLeaderboardResponse>("profile/get_leaderboard", request);
    public static Task<ApiResponse<AvatarFramePurchaseResponse>> BuyAvatarFrame(AvatarFramePurchaseRequest request) => Ask<AvatarFramePurchaseResponse>("user/buy_avatar_frame", request);
    public static Task<ApiResponse<RenameResponse>> ChangeDisplayName(string displayName, string requestId) => Ask<RenameResponse>("user/change_display_name", new ChangeDisplayNameRequest(displayName) { RequestId = requestId });
    public static Task<ApiResponse> SetTutorialViewed(int tutorialId) => Tell("user_profile/set_tutorial_viewed", new ViewTutorialDTO(tutorialId));
    public static Task<ApiResponse> SetOrbInfoViewed(string orbId) => Tell("user_profile/set_orb_info_viewed", new ViewOrbInfoDTO(orbId));
    public static Task<ApiResponse> SetCharacters(SetCharacterDTO dto) => Tell("user_profile/set_group_characters", dto);
    public static Task<ApiResponse> SetCharacterInteracted(string characterId) => Tell("user_profile/set_character_interacted", new CharacterRequest(characterId));

    private static Task<ApiResponse<T>> Post<T>(string path, object body, CancellationToken token) => CustomRequestManager.Send<T>(ApiRequest.Post(path, body), token);

    private static Task<ApiResponse> Tell(string call, RequestDTO request) => IConnection.Instance.RPC(call, request);

    private static Task<ApiResponse<T>> Ask<T>(string call, RequestDTO? request = null) => IConnection.Instance.RPC<T>(call, request ?? new RequestDTO());

    private static Task<ApiResponse<T>> AskOnce<T>(string call, RequestDTO request, string? battleId = null)
    {
        request.EnsureOperationId(battleId);
        return Ask<T>(call, request);
    }

    private static async Task<ApiResponse<T>> Then<T>(Task<ApiResponse<T>> call, Action<IBlitzRewards, T> update)
    {
        var response = await call;
        if (response is { IsSuccessful: true, Result: { } result } && Current.Find<IBlitzRewards>() is { } rewards) update(rewards, result);
        return response;
    }
}
