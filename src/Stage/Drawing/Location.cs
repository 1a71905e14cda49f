using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// A painted place below a camera. Its layers drift when the camera looks along it; a battle, where the camera stays,
/// shows all that lies behind the fighters as one picture, which costs a tenth.
/// </summary>
public sealed class Location : Component
{
    private readonly List<(SceneObject Layer, float Drift)> _layers = [];
    private Camera _camera = null!;
    private Prop? _still;
    private Tween? _light;

    public required LocationData Place { get; init; }

    /// <summary>The zoom for which everything behind the fighters is painted as one still picture; 0 for layers that drift.</summary>
    public float Still { get; init; }

    /// <summary>Where the front stands among fighters, effects and numbers; everything else lies behind them.</summary>
    public DrawOrder Front { get; init; } = new(10);

    /// <summary>How fast whatever passes through it moves; 0 stops it.</summary>
    public float Pace { get; set; } = 1;

    /// <summary>
    /// Lights up what lies behind the fighters for a moment, where that is one picture. A new light takes the place of the last:
    /// rays that strike seven at once don't blind anybody.
    /// </summary>
    /// <param name="rise">The share of its time in which it grows.</param>
    public Tween LightUp(SKColor color, double seconds, float rise, Ease fading)
    {
        _light?.Stop();
        return _light = this.Tween((place, u) =>
        {
            if (u < 1 && !place.Stage.MayChangeAll()) return;
            var strength = u < rise ? u / rise : 1 - fading.At((u - rise) / (1 - rise));
            if (place._still is { } ground) ground.Light = color.WithAlpha((byte)(color.Alpha * strength));
        }, 0, 1, seconds, Ease.Line, Stage.GameTime);
    }

    protected override void Created()
    {
        _camera = Object.Above<Camera>() ?? throw new InvalidOperationException($"The location '{Place.Name}' stands below no camera.");
        _camera.Place = this;
        if (Still > 0) _still = Lay(string.Join('+', Place.Layers.SkipLast(1).Select(layer => layer.Art)), 1).Get<Prop>();
        else foreach (var layer in Place.Layers.SkipLast(1)) Lay(layer.Art, layer.Drift);
        foreach (var way in Place.Passers) new SceneObject(way.Art, Object).Add(new Passer(this, way));
        var front = Place.Layers[^1];
        Lay(front.Art, Still > 0 ? 1 : front.Drift).DrawOrder = Front;
    }

    protected override void LateUpdate()
    {
        // Sideways only, and measured from the middle: so the layers' spare edges last at both ends.
        var way = _camera.Look.X - Place.Width / 2;
        foreach (var (layer, drift) in _layers) layer.Position = new Vector2(way * (1 - drift), 0);
    }

    private SceneObject Lay(string art, float drift)
    {
        var layer = new SceneObject(art, Object);
        // A story may be told before anybody sees it: time enough to paint it.
        layer.Add(new Prop { Art = Place.Address(art), Pivot = SKPoint.Empty, Zoom = Still }).Prepare();
        if (drift != 1) _layers.Add((layer, drift));
        return layer;
    }
}
