using System.Globalization;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>Stands for the statuses that have no room, and says how many they are.</summary>
public sealed class StatusOverflowItem : Component
{
    private Label _txtCount = null!;

    public void SetCount(int count) => _txtCount.Text = count.ToString(CultureInfo.InvariantCulture);
}
