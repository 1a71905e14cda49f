/*
 * Shows how full one drop is by the opacity of its filling, and swells the whole drop briefly on
 * demand.
 */
using System.Numerics;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>One drop of mana.</summary>
public sealed class ManaItem : Component
{
    private Box _full = null!;
    private Tween? _flash;

    /// <param name="share">From 0, dry, to 1.</param>
    public void Fill(float share) => _full.Object.Opacity = Math.Clamp(share, 0, 1);

    public void Flash()
    {
        _flash?.Finish();
        // Half a sine wave: scale 1 at the start, 1.4 halfway, 1 again at the end.
        _flash = this.Tween(static (drop, u) => drop.Object.Scale = new Vector2(1 + 0.4f * MathF.Sin(u * MathF.PI)), 0, 1, 0.3, Ease.Line);
    }
}
