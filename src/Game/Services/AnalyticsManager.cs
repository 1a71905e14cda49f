/*
 * Turns what happens in play into named events, each with a list of name and value pairs. The
 * public senders hold no state; they choose the event and its parameters and hand them to the
 * private Send, which looks up the current EventJournal and writes there. Errors take another way,
 * to whatever IErrorReports is found. Both lookups may come back empty, and then the call does
 * nothing, so callers need not check first.
 */
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.Services;

/// <summary>
/// The member's name is written into the event as text, not its number, so renaming a member
/// changes what is recorded.
/// </summary>
public enum ResourceFlowType { Sink = 0, Source = 1 }

public enum ResourceItemType { LevelReward = 0, Upgrade = 1 }

/// <summary>
/// What players do, as named events with their values. They go into the profile's <see cref="EventJournal"/>.
/// </summary>
public static class AnalyticsManager
{
    /// <summary>
    /// These texts are the recorded names themselves: a changed value starts a different event as
    /// far as the journal is concerned.
    /// </summary>
    public const string EventLevelStart = "level_start";
    public const string EventLevelEnd = "level_end";
    public const string EventLevelExit = "level_exit";
    public const string EventLevelRetry = "level_retry";
    public const string EventResource = "resource_change";
    public const string EventCharacterUpgrade = "character_upgrade";
    public const string EventCharacterUse = "character_use";
    public const string EventTutorialStep = "tutorial_step";

    /// <summary>
    /// One parameter name serves several events, so changing its text touches all the senders that
    /// use it.
    /// </summary>
    public const string ParameterLevelId = "level_id";
    public const string ParameterLevelType = "level_type";
    public const string ParameterUserLevelId = "user_level_id";
    public const string ParameterStarCount = "star_count";
    public const string ParameterLevelWon = "level_won";
    public const string ParameterStore = "store";
    public const string ParameterFlowType = "flow_type";
    public const string ParameterCurrency = "currency";
    public const string ParameterValue = "value";
    public const string ParameterItemType = "item_type";
    public const string ParameterItemId = "item_id";
    public const string ParameterCharacterId = "character_id";
    public const string ParameterCharacterLevel = "character_level";
    public const string ParameterCardId = "card_id";
    public const string ParameterTutorialId = "tutorial_id";

    /// <param name="userLevelNo">How far the player has come; a lower level is one that he fights again.</param>
    public static void SendLevelStart(int levelNo, int userLevelNo, LevelType levelType)
    {
        // The start is written for a repeated level too. With levelNo 3 and userLevelNo 7 there
        // are two events, level_start and then level_retry; with 7 and 7 there is only
        // level_start.
        Send(EventLevelStart, (ParameterLevelId, levelNo), (ParameterUserLevelId, userLevelNo), (ParameterLevelType, $"{levelType}"));
        if (levelNo < userLevelNo) Send(EventLevelRetry, (ParameterLevelId, levelNo), (ParameterUserLevelId, userLevelNo), (ParameterLevelType, $"{levelType}"));
    }

    public static void SendLevelEnd(int levelNo, int userLevelNo, int starCount, bool isWin, LevelType levelType) =>
        Send(EventLevelEnd, (ParameterLevelId, levelNo), (ParameterUserLevelId, userLevelNo), (ParameterStarCount, starCount), (ParameterLevelWon, isWin), (ParameterLevelType, $"{levelType}"));

    /// <summary>A level was left before its end.</summary>
    public static void SendLevelExit(int levelNo, int userLevelNo, LevelType levelType) =>
        Send(EventLevelExit, (ParameterLevelId, levelNo), (ParameterUserLevelId, userLevelNo), (ParameterLevelType, $"{levelType}"));

    /// <summary>
    /// The amount goes in just as the item holds it, with no sign added; whether it was gained or
    /// spent stands in flow_type alone.
    /// </summary>
    public static void SendResourceEvent(BankItem item, ResourceFlowType flowType, ResourceItemType itemType, string itemId) =>
        Send(EventResource, (ParameterFlowType, $"{flowType}"), (ParameterCurrency, item.Id), (ParameterValue, item.Value), (ParameterItemType, $"{itemType}"), (ParameterItemId, itemId));

    public static void SendCharacterUpgrade(string characterId, int level) =>
        Send(EventCharacterUpgrade, (ParameterCharacterId, characterId), (ParameterCharacterLevel, level));

    public static void SendCharacterUse(string characterId, int level, string cardId) =>
        Send(EventCharacterUse, (ParameterCharacterId, characterId), (ParameterCharacterLevel, level), (ParameterCardId, cardId));

    public static void SendTutorialStep(string tutorialId) => Send(EventTutorialStep, (ParameterTutorialId, tutorialId));

    /// <summary>
    /// This bypasses Send, so the journal gets no event from it.
    /// </summary>
    public static void SendError(string identifier, string message) => Current.Find<IErrorReports>()?.SendError(identifier, message);

    /// <summary>Who plays from now on, and with which build.</summary>
    public static void SetUserProfile(string userId, string displayName) => Send("user_profile",
        ("user_id", userId), ("name", displayName), (ParameterStore, $"{GameVersion.Instance.Store}"), ("build", GameVersion.Instance.Version));

    /// <summary>
    /// The values come as a span, which can't be kept on the heap: the journal has to read or copy
    /// them before Write returns.
    /// </summary>
    private static void Send(string name, params ReadOnlySpan<(string Name, object? Value)> values) => Current.Find<EventJournal>()?.Write(name, values);
}
