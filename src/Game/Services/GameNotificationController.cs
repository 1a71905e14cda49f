namespace Cowbell.Game.Services;

/// <summary>Short notices: news, a page to look at, or something that the player was given.</summary>
public sealed class GameNotificationController() : HomeNotices<GameNotificationController, GameNotificationData>(NotificationType.GameNotification, UIViewName.GameNotificationPopUp)
{
    protected override bool IsValid(GameNotificationData notice) => notice is { Message: not null } && notice.Type switch
    {
        GameNotificationKind.ResourceReceived => notice.Rewards is { Count: > 0 },
        GameNotificationKind.News => true,
        GameNotificationKind.LinkedNews => notice.ButtonText is not null && WebLink.IsValid(notice.Url),
        _ => false,
    };
}
