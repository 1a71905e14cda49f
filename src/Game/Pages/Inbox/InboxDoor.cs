using Cowbell.Game.App;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Pages.Inbox;

/// <summary>Letters and gifts.</summary>
internal sealed class InboxDoor : Door
{
    public override int ViewName => UIViewName.InboxPage;

    public override bool CallsHome => UserProfile.Instance.HasUnclaimedDailyRewards();
}
