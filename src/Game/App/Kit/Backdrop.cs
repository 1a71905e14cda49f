using System.Numerics;

namespace Cowbell.Game.App.Kit;

/// <summary>A painted ground: it grows a little where the window is wider than that.</summary>
public sealed class Backdrop : Component
{
    private const float PaintedWidth = 2400;

    protected override void LateUpdate() => Object.Scale = new Vector2(MathF.Max(1, Object.Above<Canvas>()!.Size.X / PaintedWidth));
}
