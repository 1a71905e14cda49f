using System.Numerics;

namespace Cowbell;

/// <summary>
/// Shows a world: whatever hangs below its object is measured in the world's units, and the camera decides where that is in the window.
/// At zoom 1 a height of 1080 units fills the window. On a page it shows a world that belongs to the page, and goes where that goes.
/// </summary>
public sealed class Camera : Component
{
    /// <summary>The height of the world that is seen at zoom 1.</summary>
    public const float Height = 1080;

    // The shake is counted in pixels.
    private Vector2 _look, _shake;
    private float _zoom = 1;
    private Tween? _travel, _shaking;

    /// <summary>The painted place that it looks at, if there is one.</summary>
    internal Location? Place { get; set; }

    /// <summary>The point of the world in the middle of the window.</summary>
    public Vector2 Look { get => _look; set { _look = value; Aim(); } }

    public float Zoom { get => _zoom; set { _zoom = value; Aim(); } }

    /// <summary>Stands still somewhere at once.</summary>
    public void Stand(CameraPlace place)
    {
        _travel?.Stop();
        (_look, _zoom) = (place.Look, place.Zoom);
        Aim();
    }

    /// <summary>Goes somewhere; what it sees grows evenly.</summary>
    public Tween Travel(CameraPlace to, double seconds, Ease ease = Ease.QuadInOut)
    {
        _travel?.Stop();
        var (from, near) = (_look, _zoom);
        return _travel = this.Tween((camera, u) =>
        {
            if (u < 1 && !camera.Stage.MayGlide()) return;
            (camera._look, camera._zoom) = (Vector2.Lerp(from, to.Look, u), near * MathF.Pow(to.Zoom / near, u));
            camera.Aim();
        }, 0, 1, seconds, ease, Stage.GameTime);
    }

    /// <summary>Is shaken by a blow, so many units at first; a stronger one takes over when it falls.</summary>
    public void Shake(float strength, double seconds, double delay = 0) => ShakeLater(strength, seconds, delay).Go();

    private async Task ShakeLater(float strength, double seconds, double delay)
    {
        await Clock.Game.Delay(delay, Lifetime);
        if (_shaking is { Running: true } && strength * Object.Scale.X < _shake.Length()) return;
        _shaking?.Stop();
        _shaking = this.Tween((camera, left) =>
        {
            var shake = strength * left * new Vector2(MathF.Cos(left * 31), MathF.Sin(left * 23) / 2);
            // From pixel to pixel: so texts and pictures stay as they were made, and the last bit of it, which nobody sees, costs nothing.
            shake = Vector2.Round(shake * camera.Object.Scale);
            if (shake == camera._shake || (!camera.Stage.MayChangeAll() && left > 0)) return;
            camera._shake = shake;
            camera.Aim();
        }, 1, 0, seconds, Ease.Line);
    }

    protected override void Enabled()
    {
        Stage.Screen.Changed += Aim;
        Aim();
    }

    protected override void Disabled() => Stage.Screen.Changed -= Aim;

    private void Aim()
    {
        var screen = Stage.Screen;
        var (scale, middle) = (_zoom, Vector2.Zero);
        if (Object.Parent?.Above<Canvas>() is null) (scale, middle) = (scale * Canvas.ScaleOf(screen), new Vector2(screen.Width, screen.Height) / 2);
        Object.Scale = new Vector2(scale);
        Object.Position = middle - _look * scale - _shake;
    }
}
