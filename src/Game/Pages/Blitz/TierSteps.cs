namespace Cowbell.Game.Pages.Blitz;

/// <summary>The levels of a tier as stars: as many shine as the player has climbed.</summary>
public sealed class TierSteps : Component
{
    private SceneObject[] _steps = null!;

    /// <summary>From 0, the lowest level, to 4. Between two levels the next star is just coming.</summary>
    public float Value
    {
        get;
        set
        {
            field = value;
            for (var step = 0; step < _steps.Length; step++) _steps[step].Opacity = Math.Clamp(value + 1 - step, 0, 1);
        }
    }
}
