using Newtonsoft.Json;

namespace Cowbell.Rules.Wire;

/// <summary>What a notification is about: its code on the wire.</summary>
public enum NotificationType
{
    FriendJoinedGame = -6,
    JoinGroupRequest = -5,
    GroupRequestAccepted = -4,
    FriendRequestAccepted = -3,
    FriendRequestReceived = -2,
    ChatRequestReceived = -1,
    ServerGiftReceived = 10,
    WalletUpdate = 11,
    ReferralPrize = 12,
    DailyTaskUpdate = 13,
    AchievementUpdate = 14,
    BlitzRankingReward = 15,
    ArenaDailyReward = 16,
    GameNotification = 17,

    /// <summary>A letter lies in the inbox. It isn't kept: whoever comes later finds the letter itself.</summary>
    LetterReceived = 18,
}

/// <summary>News for one account. It is kept until the account deletes it, and pushed at once to whoever is connected: it may come twice.</summary>
public sealed record Notification
{
    [JsonProperty("id")] public string Id { get; init; } = "";
    [JsonProperty("code")] public NotificationType Code { get; init; }

    /// <summary>JSON text with the news itself under "Value".</summary>
    [JsonProperty("content")] public string Content { get; init; } = "{}";
}

/// <summary>What `GET` <see cref="Routes.Notifications"/> answers.</summary>
public sealed record NotificationList
{
    public List<Notification> Notifications { get; init; } = [];
}

/// <summary>What `POST` <see cref="Routes.DeleteNotifications"/> takes.</summary>
public sealed record DeleteNotificationsRequest(List<string>? Ids);

public enum GameNotificationKind { ResourceReceived = 1, News = 2, LinkedNews = 3 }

/// <summary>A note that the game shows as soon as it can.</summary>
public sealed record GameNotificationData
{
    public GameNotificationKind Type { get; init; }
    public RichString? Message { get; init; }
    public List<BankItem>? Rewards { get; init; }
    public string? Url { get; init; }
    public RichString? ButtonText { get; init; }
}
