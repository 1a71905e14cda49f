using System.Globalization;

namespace Cowbell.Game.Pages.Parts;

/// <summary>A red star on something that waits for the player: with how many things it has, or just there.</summary>
public sealed class NotifBadge : Component
{
    public void Show(Badge badge)
    {
        Object.Shown = badge.IsShown;
        Object.Get<Label>()!.Text = badge.Count?.ToString(CultureInfo.InvariantCulture) ?? "!";
    }
}
