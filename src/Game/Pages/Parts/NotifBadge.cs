using System.Globalization;

namespace Cowbell.Game.Pages.Parts;

/// <summary>A red star on something that waits for the player: with how many things it has, or just there.</summary>
public sealed class NotifBadge : Component
{
    public void SetCount(int count)
    {
        Set(count > 0);
        Object.Get<Label>()!.Text = count.ToString(CultureInfo.InvariantCulture);
    }

    public void Set(bool shown) => Object.Shown = shown;
}
