using System.Numerics;

namespace Cowbell.Game.App.Kit;

/// <summary>How a shake is: how long, how fast, how far, and after which pause.</summary>
/// <param name="Speed">Radians in its whole time.</param>
/// <param name="Magnitude">Units of the world.</param>
/// <param name="UIShakeFactor">How much of it the interface takes part in.</param>
public sealed record ShakeParams(double Duration = 0.5, float Speed = 30, float Magnitude = 14, double Delay = 0, float UIShakeFactor = 0.5f);

/// <summary>Shakes a camera, and parts of the interface with it. One shake at a time; it fades in its last quarter.</summary>
public sealed class PeriodicShake : Component
{
    private readonly List<SceneObject> _uiLayers = [];
    private bool _isShaking;

    /// <summary>Takes a part of the interface along.</summary>
    public void TakeAlong(SceneObject layer) => _uiLayers.Add(layer);

    public void PlayShake(ShakeParams shake)
    {
        if (_isShaking) return;
        _isShaking = true;
        Shake(shake).Go();
    }

    protected override void Disabled() => End();

    private async Task Shake(ShakeParams shake)
    {
        var camera = Object.Get<Camera>() ?? throw new InvalidOperationException($"'{Object.Name}' has no camera to shake.");
        var token = Showing;
        await Clock.Real.Delay(shake.Delay, token);
        var (x, y) = (Stage.Dice.NextSingle() * 2000 - 1000, Stage.Dice.NextSingle() * 2000 - 1000);
        await this.Tween((owner, share) =>
        {
            var left = 1 - Math.Clamp(4 * share - 3, 0, 1);
            var way = new Vector2(MathF.Sin(x + share * shake.Speed), MathF.Cos(y + share * shake.Speed)) * shake.Magnitude * left;
            camera.Shake = way;
            foreach (var layer in owner._uiLayers)
                if (layer.Alive()) layer.Position = way * shake.UIShakeFactor;
        }, 0, 1, shake.Duration, Ease.Line, Clock.Real).With(token);
        End();
    }

    private void End()
    {
        _isShaking = false;
        if (Object.Get<Camera>() is { } camera) camera.Shake = Vector2.Zero;
        foreach (var layer in _uiLayers)
            if (layer.Alive()) layer.Position = Vector2.Zero;
    }
}
