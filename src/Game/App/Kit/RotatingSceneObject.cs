namespace Cowbell.Game.App.Kit;

/// <summary>Turns steadily, clockwise: rays, wheels.</summary>
public sealed class RotatingSceneObject : Component
{
    /// <summary>Degrees a second.</summary>
    public float Speed { get; set; } = 25;

    protected override void Update() => Object.Angle = (Object.Angle + Speed * (float)Clock.Game.Step) % 360;
}
