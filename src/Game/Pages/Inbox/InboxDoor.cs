/*
 * Leads to the inbox page and takes its badge from the unread count.
 */
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Inbox;

/// <summary>To the player's letters.</summary>
internal sealed class InboxDoor : Door
{
    public override int ViewName => UIViewName.InboxPage;
    public override Badge Badge => InboxController.Instance.UnreadCount;
}
