namespace Cowbell.Rules.Wire;

/// <summary>What the server says when it refuses: each is the key of a text, and features compare with it.</summary>
public static class ErrorKeys
{
    /// <summary>The request itself is wrong: a field is missing or can't be.</summary>
    public const string InvalidInput = "InvalidInputError";

    /// <summary>The server doesn't do this yet.</summary>
    public const string FeatureNotReady = "FeatureNotReadyError";

    /// <summary>Too many requests at once.</summary>
    public const string TooManyRequests = "TooManyRequestsError";

    public const string Network = "NetworkError";

    /// <summary>Nothing can be kept any more where the server runs.</summary>
    public const string DiskFull = "DiskFullError";

    public const string GameEntryRestartRequired = "GameEntryRestartRequiredError";
    public const string GameUpdateRequired = "GameUpdateRequiredError";
    public const string NotEnoughCurrency = "NotEnoughCurrencyError";
    public const string LevelIsLocked = "LevelIsLockedError";
    public const string RequireProfileLevel = "RequireProfileLevelError";
    public const string BattleNotFound = "BattleNotFoundError";
    public const string CharacterNotSelected = "CharacterNotSelectedError";
    public const string EnergyInsufficient = "EnergyInsufficientError";
    public const string CampaignAttemptsExhausted = "CampaignAttemptsExhaustedError";
    public const string EnergyDisabled = "EnergyDisabledError";
    public const string EnergyPurchaseLimit = "EnergyPurchaseLimitError";
    public const string AttemptRefreshNotNeeded = "AttemptRefreshNotNeededError";
    public const string AttemptRefreshLimit = "AttemptRefreshLimitError";

    /// <summary>The level hasn't been won with enough stars.</summary>
    public const string AutoWinLocked = "AutoWinLockedError";

    public const string AutoWinBatchInvalid = "AutoWinBatchInvalidError";

    /// <summary>What the popups for energy and tries wait for, in place of <see cref="NotEnoughCurrency"/>: they then lead to the shop.</summary>
    public const string InsufficientCurrency = "InsufficientCurrencyError";

    /// <summary>It stands open on other days of the week.</summary>
    public const string ChallengeClosed = "ChallengeClosedError";

    public const string NoChallengeAttemptsLeft = "NoChallengeAttemptsLeftError";

    /// <summary>The death line runs once a day.</summary>
    public const string DeathLineHasLeft = "DeathLineHasLeftError";

    public const string OrbLocked = "OrbLocked";

    /// <summary>What the player saw of it is out of date, its price perhaps.</summary>
    public const string OrbDefinitionChanged = "OrbDefinitionChanged";

    /// <summary>He hasn't seen yet what came out of the last one.</summary>
    public const string OrbPendingResult = "OrbPendingResult";

    public const string SupplyAlreadyPurchased = "SupplyAlreadyPurchasedError";

    /// <summary>Another thing lies there by now, or it has another price.</summary>
    public const string SupplyOfferChanged = "SupplyOfferChangedError";

    /// <summary>Another window has bought meanwhile, and the next one costs something else.</summary>
    public const string PriceChanged = "PriceChangedError";

    public const string SupplyTabLocked = "SupplyTabLockedError";
    public const string LetterIsExpired = "LetterIsExpiredError";
    public const string LetterIsClaimed = "LetterIsClaimedError";

    /// <summary>It isn't finished, or has been paid.</summary>
    public const string TaskNotClaimable = "TaskNotClaimableError";

    public const string AchievementNotClaimable = "AchievementNotClaimableError";

    public const string BlitzEventEnded = "BlitzEventEndedError";

    /// <summary>Animals rest, or what they cost isn't there: gems, where the message names them.</summary>
    public const string BlitzInsufficientEnergy = "BlitzInsufficientEnergyError";

    /// <summary>He was offered before something changed.</summary>
    public const string BlitzOpponentGone = "BlitzOpponentGoneError";

    /// <summary>It isn't reached, or has been paid.</summary>
    public const string MilestoneNotClaimable = "MilestoneNotClaimableError";

    /// <summary>Neither a ticket for the arena nor the gems for one.</summary>
    public const string ArenaInsufficientEnergy = "ArenaInsufficientEnergyError";

    /// <summary>Somebody else fights him just now.</summary>
    public const string ArenaOpponentLocked = "ArenaOpponentLockedError";

    /// <summary>He or the player has another place by now.</summary>
    public const string ArenaStaleOpponent = "ArenaStaleOpponentError";

    public const string ChestNotFound = "ChestNotFoundError";
    public const string CardIsLocked = "CardIsLockedError";

    public const string RequiredCharacterLevel = "RequiredCharacterLevelDesc";

    /// <summary>It has all that there is.</summary>
    public const string TopReached = "TopReached";

    /// <summary>An animal can't outgrow its player: food would be wasted.</summary>
    public const string TrainingModuleWarning = "TrainingModuleWarning";

    // Live matches. The first three end one.
    public const string OnlineBattleUnavailable = "OnlineBattleUnavailable";
    public const string OnlineMatchUnavailable = "OnlineMatchUnavailable";
    public const string OnlineJoinTimeout = "OnlineJoinTimeout";
    public const string OnlineInvalidTeam = "OnlineInvalidTeam";
    public const string OnlineInvalidInput = "OnlineInvalidInput";
    public const string OnlineNotReady = "OnlineNotReady";
    public const string OnlineNoOpponentFound = "OnlineNoOpponentFound";
}
