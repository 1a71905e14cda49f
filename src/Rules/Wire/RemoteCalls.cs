/*
 * Ties the name of each call to its request and reply types, in fields that game and server both
 * use. IsOrder marks what the game must name and repeat under that name, while Operation gives the
 * name under which the server does it once; where Operation is not set, an order uses the
 * request's OperationId and any other call has none. All gathers the calls by reflection, so a new
 * one must be a public static field of this class to be found, and it builds a new list at each
 * reading. Calls made by Fetch are not in that list.
 */
using System.Reflection;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Wire;

/// <summary>
/// Every call that the game makes to its server, feature by feature. A new one is a line here and a rule in the server's folder `Calls`.
/// </summary>
public static class RemoteCalls
{
    // Session and account.
    public static readonly RemoteCall<RefreshTokenRequest, TokenResponse> RefreshToken = new("refresh_auth_token");
    [Kept("A server says by any answer that it is there.")]
    public static readonly RemoteCall<RequestDTO, NoReply> Ping = new("ping");
    /// <summary>
    /// An order without an Operation of its own: the name is the OperationId of the request. If the
    /// first try carries "a7" and its answer is lost, the second must carry "a7" too, or it counts
    /// as a new operation.
    /// </summary>
    public static readonly RemoteCall<RequestDTO, NoReply> DeleteAccount = new("delete_account") { IsOrder = true };
    [Kept("Prizes that wait come as letters.")]
    public static readonly RemoteCall<string, NoReply> ClaimPendingPrize = new("user/claim_pending_prize");

    // Achievements, daily missions, level-up prizes.
    public static readonly RemoteCall<RequestDTO, GetAchievementsResponse> GetAchievements = new("achievement/get");
    public static readonly RemoteCall<ClaimAchievementRequest, ClaimAchievementResponse> ClaimAchievement = new("achievement/claim") { IsOrder = true };
    /// <summary>
    /// Reads stay without a name on purpose of their meaning: under a name, a repeat would be
    /// answered as it was the first time, with tasks that may have moved on since.
    /// </summary>
    public static readonly RemoteCall<RequestDTO, DailyTaskResponse> GetDailyTasks = new("mission/get_daily_tasks");
    public static readonly RemoteCall<ClaimDailyTaskRequest, DailyTaskRewardResponse> ClaimDailyTaskPrize = new("mission/claim_daily_task") { IsOrder = true };
    public static readonly RemoteCall<ClaimAllDailyTasksRequest, DailyTaskRewardResponse> ClaimAllDailyTasks = new("mission/claim_all_daily_tasks") { IsOrder = true };
    public static readonly RemoteCall<ClaimDailyRewardRequest, DailyRewardResponse> ClaimDailyRewardPrize = new("mission/claim_daily_reward") { IsOrder = true };
    /// <summary>
    /// A plain RequestDTO is enough, as the claim has nothing to choose; it still brings the
    /// OperationId that an order needs.
    /// </summary>
    public static readonly RemoteCall<RequestDTO, LevelUpRewardResponse> ClaimLevelUpPrize = new("user_profile/claim_levelup_prizes") { IsOrder = true };

    // Content that comes later than the game.
    public static readonly RemoteCall<ContentPackRequest, ContentPackResponse> GetContentPack = new("content/get_pack");
    /// <summary>
    /// File and Start pick the part. The names, sizes and hashes of the files come from
    /// GetContentPack, so that call goes first.
    /// </summary>
    public static readonly RemoteCall<ContentPartRequest, ContentPartResponse> GetContentPart = new("content/get_part");

    // The arena.
    public static readonly RemoteCall<RequestDTO, ArenaStateResponse> GetArenaState = new("arena/get_state");
    public static readonly RemoteCall<ArenaTeamRequest, ArenaStateResponse> SaveArenaTeam = new("arena/save_team");
    public static readonly RemoteCall<ArenaOpponentsRequest, ArenaOpponentsResponse> GetArenaOpponents = new("arena/get_opponents");
    public static readonly RemoteCall<RequestDTO, ArenaLeaderboardResponse> GetArenaLeaderboard = new("arena/get_leaderboard");
    /// <summary>
    /// Operation is set but IsOrder is not: the server knows the start by RequestID, and the call
    /// is not marked as one that the game names by itself. Whoever builds the request must
    /// therefore fill in RequestID and keep it for a repeat.
    /// </summary>
    public static readonly RemoteCall<ArenaStartRequest, ArenaMatchResponse> StartArenaMatch = new("arena/start_match") { Operation = start => start.RequestID };
    /// <summary>
    /// Named by the match, so a match is finished once: two requests with MatchID "m1" are one
    /// operation, and the second gets the answer of the first.
    /// </summary>
    public static readonly RemoteCall<ArenaFinishRequest, ArenaMatchResponse> FinishArenaMatch = new("arena/finish_match") { Operation = finish => finish.MatchID };

    // Blitz events.
    public static readonly RemoteCall<BlitzSaveTeamRequest, BlitzTeamResponse> SaveBlitzTeam = new("blitz/save_team");
    public static readonly RemoteCall<BlitzStateRequest, BlitzStateResponse> GetBlitzState = new("blitz/get_state");
    public static readonly RemoteCall<BlitzEventsRequest, BlitzEventsResponse> GetActiveBlitzEvents = new("blitz/get_active_events");
    public static readonly RemoteCall<BlitzEventsRequest, BlitzEventsResponse> GetBlitzEvents = new("blitz/get_events");
    public static readonly RemoteCall<BlitzLeaderboardRequest, BlitzLeaderboardResponse> GetBlitzLeaderboard = new("blitz/get_leaderboard");
    public static readonly RemoteCall<BlitzClaimMilestoneRequest, BlitzClaimMilestoneResponse> ClaimBlitzMilestone = new("blitz/claim_milestone") { IsOrder = true };
    public static readonly RemoteCall<BlitzCharacterUsageRequest, BlitzCharacterUsageResponse> GetBlitzCharacterUsage = new("blitz/get_character_usage");
    /// <summary>
    /// The start goes by OperationId, as there is no match yet to name it; the finish below goes by
    /// the match.
    /// </summary>
    public static readonly RemoteCall<BlitzMatchStartRequest, BlitzMatchStartResponse> StartBlitzMatch = new("blitz/start_match") { IsOrder = true };
    /// <summary>
    /// With both set, Operation wins over the default. Requests for match "m1" with the
    /// OperationIds "a" and "b" both yield "m1", so the second changes nothing; IsOrder still marks
    /// the call for the game.
    /// </summary>
    public static readonly RemoteCall<BlitzMatchFinishRequest, BlitzMatchFinishResponse> FinishBlitzMatch = new("blitz/finish_match") { IsOrder = true, Operation = finish => finish.MatchID };

    // Campaigns, challenges, the death line, events, elixirs. A battle is settled once, whatever its operation is called.
    public static readonly RemoteCall<GetCampaignEnergyRequest, GetCampaignEnergyResponse> GetCampaignEnergy = new("energy/get");
    public static readonly RemoteCall<PurchaseCampaignEnergyRequest, PurchaseCampaignEnergyResponse> PurchaseCampaignEnergy = new("energy/purchase") { IsOrder = true };
    public static readonly RemoteCall<CampaignAutoWinRequest, CampaignAutoWinResponse> CampaignAutoWin = new("level/campaign_auto_win") { IsOrder = true };
    public static readonly RemoteCall<CampaignRefreshAttemptsRequest, CampaignRefreshAttemptsResponse> RefreshCampaignAttempts = new("level/campaign_refresh_attempts") { IsOrder = true };
    /// <summary>
    /// LevelStartRequest also starts challenges and death line levels, each with its own reply
    /// type. A change to it touches all three starts.
    /// </summary>
    public static readonly RemoteCall<LevelStartRequest, LevelStartResponse> SetLevelStarted = new("level/campaign_level_started") { IsOrder = true };
    /// <summary>
    /// The battle is the name, so finishing it again, even under another OperationId, is the same
    /// operation. LevelFinishRequest serves four finishing calls, and they don't all choose their
    /// name alike.
    /// </summary>
    public static readonly RemoteCall<LevelFinishRequest, LevelFinishResponse> SetLevelFinished = new("level/campaign_level_finished") { IsOrder = true, Operation = finish => finish.BattleId };
    public static readonly RemoteCall<UseElixirRequest, UseElixirResponse> UseElixir = new("level/use_elixir") { IsOrder = true };
    public static readonly RemoteCall<LevelStartRequest, ChallengeStartResponse> SetChallengeLevelStarted = new("challenge/level_started") { IsOrder = true };
    /// <summary>
    /// Prefers the battle and takes the OperationId only if BattleId is null: "b2" and "o5" give
    /// "b2", null and "o5" give "o5". The fallback is spelled out because the default steps in only
    /// where no Operation is set, not where one returns null.
    /// </summary>
    public static readonly RemoteCall<LevelFinishRequest, LevelFinishResponse> SetChallengeLevelFinished = new("challenge/level_finished") { IsOrder = true, Operation = finish => finish.BattleId ?? finish.OperationId };
    public static readonly RemoteCall<ChallengeAutoWinRequest, ChallengeAutoWinResponse> ChallengeAutoWin = new("level/challenge_auto_win") { IsOrder = true };
    /// <summary>
    /// The reply is a JObject, so the compiler doesn't compare its fields between the two sides.
    /// Whoever changes them must check both by hand.
    /// </summary>
    public static readonly RemoteCall<DeathLineRequest, JObject> SetDeathLineCharacters = new("death_line/set_characters") { IsOrder = true };
    public static readonly RemoteCall<LevelStartRequest, DeathLineStartResponse> SetDeathLineLevelStarted = new("death_line/level_started") { IsOrder = true };
    /// <summary>
    /// Unlike the other finishing calls it goes by OperationId alone. Two requests for one battle
    /// under different ids are two operations, and the settling itself has to see that the battle
    /// is already done.
    /// </summary>
    public static readonly RemoteCall<LevelFinishRequest, LevelFinishResponse> SetDeathLineLevelFinished = new("death_line/level_finished") { IsOrder = true };
    /// <summary>
    /// RequestId comes first and OperationId stands in when it is null. A repeat must keep
    /// whichever of them was used.
    /// </summary>
    public static readonly RemoteCall<EventStartRequest, LevelStartResponse> StartEvent = new("event/start") { IsOrder = true, Operation = start => start.RequestId ?? start.OperationId };
    /// <summary>
    /// Named by BattleId only, while StartEvent is named by its request: the two never share a name
    /// by design of these lines, and BattleId has to be filled in for the finish to have one.
    /// </summary>
    public static readonly RemoteCall<LevelFinishRequest, LevelFinishResponse> FinishEvent = new("event/finish") { IsOrder = true, Operation = finish => finish.BattleId };

    // Characters and their gear.
    public static readonly RemoteCall<CharacterRequest, CharacterResponse> UnlockCharacter = new("character/unlock_character") { IsOrder = true };
    public static readonly RemoteCall<UpgradeXPRequest, CharacterResponse> UpgradeCharacterXPLevel = new("character/upgrade_xp_level") { IsOrder = true };
    public static readonly RemoteCall<CharacterRequest, CharacterResponse> UpgradeCharacterRankLevel = new("character/upgrade_rank_level") { IsOrder = true };
    public static readonly RemoteCall<UpgradeCardRequest, CharacterResponse> UpgradeCardLevel = new("character/upgrade_card_level") { IsOrder = true };
    public static readonly RemoteCall<CraftGearRequest, WalletResponse> CraftGearItem = new("character/craft_gear_item") { IsOrder = true };
    public static readonly RemoteCall<EquipGearRequest, CharacterResponse> EquipGearItem = new("character/equip_gear_item") { IsOrder = true };
    public static readonly RemoteCall<CharacterRequest, CharacterResponse> UpgradeGearLevel = new("character/upgrade_gear_level") { IsOrder = true };
    public static readonly RemoteCall<BulkUpgradeGearRequest, CharacterResponse> BulkUpgradeGearLevel = new("character/bulk_upgrade_gear_level") { IsOrder = true };

    // Chests and orbs. An orb's operation is noted by its service before it is opened.
    public static readonly RemoteCall<ChestRequest, ChestResponse> OpenChest = new("chest/open") { IsOrder = true };
    /// <summary>
    /// Takes and gives the same types as OpenChest. The hyphen is part of the name; with an
    /// underscore, as in other names, it would be a different call.
    /// </summary>
    public static readonly RemoteCall<ChestRequest, ChestResponse> OpenOrb = new("chest/open-orb") { IsOrder = true };
    public static readonly RemoteCall<RequestDTO, OrbResponse> GetOrbState = new("orb/get_state");
    public static readonly RemoteCall<OpenOrbRequest, OrbResponse> OpenOrbs = new("orb/open") { IsOrder = true };
    /// <summary>
    /// Asks about an operation by the request that AcknowledgeOrbResult takes too. Being a read, it
    /// has no name of its own, so each repeat is answered afresh.
    /// </summary>
    public static readonly RemoteCall<OrbOperationRequest, OrbResponse> GetOrbResult = new("orb/get_result");
    /// <summary>
    /// Not an order, so a repeated acknowledgement reaches the service again and has to be harmless
    /// there.
    /// </summary>
    public static readonly RemoteCall<OrbOperationRequest, NoReply> AcknowledgeOrbResult = new("orb/ack_result");

    // Inbox, pachinko, shop.
    public static readonly RemoteCall<InboxListRequest, InboxListResponse> GetInbox = new("inbox/list");
    public static readonly RemoteCall<InboxMessageRequest, InboxMessageData> ReadInbox = new("inbox/mark_read");
    /// <summary>
    /// Has the same types as ReadInbox. IsOrder is the difference that matters: marking a letter
    /// read may happen again, claiming what lies in it may not.
    /// </summary>
    public static readonly RemoteCall<InboxMessageRequest, InboxMessageData> ClaimInbox = new("inbox/claim") { IsOrder = true };
    public static readonly RemoteCall<PreparePachinkoRequest, NoReply> PreparePachinko = new("pachinko/prepare");
    public static readonly RemoteCall<PachinkoRequest, PachinkoResponse> RollPachinko = new("pachinko/roll") { IsOrder = true };
    public static readonly RemoteCall<GetSupplyRequest, GetSupplyResponse> GetSupply = new("supply/get");
    public static readonly RemoteCall<PurchaseSupplyRequest, PurchaseSupplyResponse> PurchaseSupply = new("supply/purchase") { IsOrder = true };
    public static readonly RemoteCall<RefreshSupplyRequest, RefreshSupplyResponse> RefreshSupply = new("supply/refresh") { IsOrder = true };

    // What a game may pay its player by itself, and take from him.
    public static readonly RemoteCall<BankItemsDTO, NoReply> SourceItems = new("generic_source") { Operation = batch => batch.OperationId };
    /// <summary>
    /// Named like SourceItems, so that a repeated batch is taken from the player only once.
    /// </summary>
    public static readonly RemoteCall<BankItemsDTO, NoReply> SinkItems = new("generic_sink") { Operation = batch => batch.OperationId };

    // Live matches. The last six go over the socket only.
    public static readonly RemoteCall<OnlinePrepareRequest, OnlineQueueResponse> PrepareOnlineBattle = new("online/prepare");
    public static readonly RemoteCall<OnlinePrepareRequest, NoReply> SaveOnlineTeam = new("online/save_team");
    /// <summary>
    /// Answers with the same record as PrepareOnlineBattle, so the game can read both alike; here
    /// the request brings the QueueId instead of a team.
    /// </summary>
    public static readonly RemoteCall<OnlineQueueRequest, OnlineQueueResponse> GetOnlineFallback = new("online/fallback");
    public static readonly RemoteCall<RequestDTO, OnlineResumeResponse> ResumeOnlineBattle = new("online/resume");
    public static readonly RemoteCall<OnlineQueueRequest, NoReply> CancelOnlineBattle = new("online/cancel");
    [Kept("For pages that open without the start before them.")]
    public static readonly RemoteCall<StatusUpdate, NoReply> UpdateStatus = new("status/update");
    /// <summary>
    /// The ticket in the reply is the very record that RemoveMatchmaker takes, so the caller must
    /// keep it to leave the queue.
    /// </summary>
    public static readonly RemoteCall<MatchmakerAdd, MatchmakerTicket> AddMatchmaker = new("matchmaker/add");
    public static readonly RemoteCall<MatchmakerTicket, NoReply> RemoveMatchmaker = new("matchmaker/remove");
    /// <summary>
    /// Its reply is what LeaveMatch takes, in the same way as the ticket above.
    /// </summary>
    public static readonly RemoteCall<MatchJoin, Match> JoinMatch = new("match/join");
    public static readonly RemoteCall<Match, NoReply> LeaveMatch = new("match/leave");
    public static readonly RemoteCall<MatchState, NoReply> SendMatchState = new("match/send_state");

    // Profile, and what was seen once.
    public static readonly RemoteCall<ProfileRequest, ProfileSnapshot> GetProfile = new("profile/get");
    [Kept("Answered as agreed, though the game has it with the profile.")]
    public static readonly RemoteCall<RequestDTO, ProfileCosmeticsResponse> GetProfileCosmetics = new("profile/get_cosmetics");
    /// <summary>
    /// Replies with the whole profile as GetProfile does, so the game needs no second call to see
    /// the change.
    /// </summary>
    public static readonly RemoteCall<ProfileCosmeticsRequest, ProfileSnapshot> SetProfileCosmetics = new("profile/set_cosmetics");
    public static readonly RemoteCall<ProfileLeaderboardRequest, ProfileLeaderboardResponse> GetProfileLeaderboard = new("profile/get_leaderboard");
    /// <summary>
    /// Named by RequestId, not by the inherited OperationId, and not marked as an order: the caller
    /// provides the id, and uses it again for a second try of the same purchase.
    /// </summary>
    public static readonly RemoteCall<AvatarFramePurchaseRequest, AvatarFramePurchaseResponse> BuyAvatarFrame = new("user/buy_avatar_frame") { Operation = purchase => purchase.RequestId };
    public static readonly RemoteCall<ChangeDisplayNameRequest, RenameResponse> ChangeDisplayName = new("user/change_display_name") { Operation = change => change.RequestId };
    public static readonly RemoteCall<ViewTutorialDTO, NoReply> SetTutorialViewed = new("user_profile/set_tutorial_viewed");
    public static readonly RemoteCall<ViewOrbInfoDTO, NoReply> SetOrbInfoViewed = new("user_profile/set_orb_info_viewed");
    public static readonly RemoteCall<SetCharacterDTO, NoReply> SetCharacters = new("user_profile/set_group_characters");
    /// <summary>
    /// Shares its request type with orders such as UnlockCharacter, but is none itself: an
    /// OperationId in the request is not used as a name here.
    /// </summary>
    public static readonly RemoteCall<CharacterRequest, NoReply> SetCharacterInteracted = new("user_profile/set_character_interacted");

    /// <summary>All that stand above.</summary>
    public static IReadOnlyList<RemoteCall> All =>
        [.. typeof(RemoteCalls).GetFields(BindingFlags.Public | BindingFlags.Static).Select(call => call.GetValue(null)).OfType<RemoteCall>()];

    /// <summary>Fetches a stored record. Definitions are long, and travel packed.</summary>
    public static RemoteCall<GetStorageRequest, StorageObjectResponse> Fetch(IStorageObject record) => new(record.GetEndpoint) { IsCompressed = record is IDefinitionObject };
}
