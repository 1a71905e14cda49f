using System.Numerics;

namespace Cowbell.Game.App.Kit;

/// <summary>Brings a camera near to the fight and back to where all of it is seen.</summary>
public sealed class CameraZoom : Component
{
    private Tween? _zoom;
    private Vector2 _rest;

    /// <summary>How near it comes.</summary>
    public float Near { get; set; } = 1.2f;

    /// <summary>Where it looks then, from where it looks else.</summary>
    public Vector2 Position { get; set; }

    public double ZoomDuration { get; set; } = 0.6;

    public Ease ZoomEase { get; set; } = Ease.SineInOut;

    /// <summary>True when it is there; false when another zoom came between.</summary>
    public Task<bool> ZoomIn() => Zoom(Near, _rest + Position);

    /// <inheritdoc cref="ZoomIn"/>
    public Task<bool> ZoomOut() => Zoom(1, _rest);

    protected override void Enabled() => _rest = Object.Get<Camera>()!.Look;

    private Task<bool> Zoom(float zoom, Vector2 look)
    {
        _zoom?.Stop();
        var camera = Object.Get<Camera>()!;
        var (fromZoom, fromLook) = (camera.Zoom, camera.Look);
        _zoom = camera.Tween((seen, share) => (seen.Zoom, seen.Look) = (fromZoom + (zoom - fromZoom) * share, Vector2.Lerp(fromLook, look, share)), 0, 1, ZoomDuration, ZoomEase);
        return _zoom.AsTask();
    }
}
