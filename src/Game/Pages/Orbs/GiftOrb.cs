/*
 * Shows a cradle and a badge while an enabled gift orb is in stock, and opens the orb page for it
 * on a tap. Show is handed to Door.Follow whenever the component is enabled.
 */
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>An orb that somebody has given the player. It sleeps in the street until he wakes it.</summary>
public sealed class GiftOrb : Component
{
    private Button _cradle = null!;
    private NotifBadge _notif = null!;

    private static OrbData? Waiting => OrbDefinition.Instance.Orbs?.Find(static orb => orb is { Enabled: true, IsGift: true, OrbCount: > 0 });

    protected override void Created() => _cradle.Tapped += static () =>
    {
        // Looked up anew at the tap, as the stock may have changed since the cradle was last
        // drawn.
        if (Waiting is { } orb) NavigationController.Instance.NavigateToView(UIViewName.OrbPage, orb);
    };

    protected override void Enabled()
    {
        base.Enabled();
        Door.Follow(this, Show);
    }

    private void Show()
    {
        _cradle.Object.Shown = Waiting is not null && NavigationController.Instance.CanOpen(UIViewName.OrbPage);
        _notif.Show(Badge.ToTake(Waiting is null ? 0 : 1));
    }
}
