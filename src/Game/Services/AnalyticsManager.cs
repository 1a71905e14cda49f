using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Services;

public enum ResourceFlowType { Sink = 0, Source = 1 }

public enum ResourceItemType { LevelReward = 0, Upgrade = 1 }

/// <summary>
/// What players do, as named events with their values. No service collects them from a desktop: they stay in the game's own log,
/// where whoever balances the game can read them.
/// </summary>
public static class AnalyticsManager
{
    /// <param name="userLevelNo">How far the player has come; a lower level is one that he fights again.</param>
    public static void SendLevelStart(int levelNo, int userLevelNo, LevelType levelType)
    {
        Send("level_start", ("level_id", levelNo), ("user_level_id", userLevelNo), ("level_type", $"{levelType}"));
        if (levelNo < userLevelNo) Send("level_retry", ("level_id", levelNo), ("user_level_id", userLevelNo), ("level_type", $"{levelType}"));
    }

    public static void SendLevelEnd(int levelNo, int userLevelNo, int starCount, bool isWin, LevelType levelType) =>
        Send("level_end", ("level_id", levelNo), ("user_level_id", userLevelNo), ("star_count", starCount), ("level_won", isWin), ("level_type", $"{levelType}"));

    /// <summary>A level was left before its end.</summary>
    public static void SendLevelExit(int levelNo, int userLevelNo, LevelType levelType) =>
        Send("level_exit", ("level_id", levelNo), ("user_level_id", userLevelNo), ("level_type", $"{levelType}"));

    public static void SendResourceEvent(BankItem item, ResourceFlowType flowType, ResourceItemType itemType, string itemId) =>
        Send("resource_change", ("flow_type", $"{flowType}"), ("currency", item.Id), ("value", item.Value), ("item_type", $"{itemType}"), ("item_id", itemId));

    public static void SendCharacterUpgrade(string characterId, int level) =>
        Send("character_upgrade", ("character_id", characterId), ("character_level", level));

    public static void SendCharacterUse(string characterId, int level, string cardId) =>
        Send("character_use", ("character_id", characterId), ("character_level", level), ("card_id", cardId));

    public static void SendTutorialStep(string tutorialId) => Send("tutorial_step", ("tutorial_id", tutorialId));

    public static void SendError(string identifier, string message) => LogManager.LogError($"{identifier}: {message}");

    private static void Send(string name, params (string Name, object Value)[] values) =>
        LogManager.Log($"{name} {Serialization.Serialize(values.ToDictionary(value => value.Name, value => value.Value))}");
}
