namespace Cowbell.Game.BattleView.Hud;

/// <summary>For displays that stand on both sides of the screen, each turned to the middle.</summary>
internal static class Ends
{
    /// <summary>Puts something at the left or right end of what it lies on.</summary>
    public static void PutAtEnd(this Element? element, bool right, float distance)
    {
        if (element is null) return;
        element.Left = right ? null : distance;
        element.Right = right ? distance : null;
    }
}
