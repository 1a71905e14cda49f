using System.Numerics;
using Newtonsoft.Json;
using SkiaSharp;

namespace Cowbell;

/// <summary>Something small that crosses a place again and again: a butterfly, birds, a gust.</summary>
public sealed record LocationPasser
{
    /// <summary>Any picture, by its address.</summary>
    public string Art { get; init; } = "";

    public float Size { get; init; } = 1;

    public float Opacity { get; init; } = 1;

    [JsonConverter(typeof(PairConverter))]
    public Vector2 From { get; init; }

    [JsonConverter(typeof(PairConverter))]
    public Vector2 To { get; init; }

    /// <summary>Seconds for its way.</summary>
    public float Time { get; init; } = 20;

    /// <summary>Seconds until it comes again.</summary>
    public float Pause { get; init; }

    /// <summary>How far it strays up and down, and how often on its way.</summary>
    public float Wave { get; init; }

    /// <inheritdoc cref="Wave"/>
    public float Waves { get; init; } = 1;

    /// <summary>Beats of its wings in a second.</summary>
    public float Beats { get; init; }

    /// <summary>How often it turns over on its way. Who turns without going anywhere, as a wheel does, stays in sight.</summary>
    public float Turns { get; init; }
}

/// <summary>One of those, on its way through a location.</summary>
internal sealed class Passer(Location location, LocationPasser way) : Component, IBreathing
{
    private const float Fading = 12;

    private double _time;

    public bool Breathes => true;

    protected override void Created()
    {
        var prop = Object.Add(new Prop { Art = way.Art });
        var frame = prop.Sprite!.Frame;
        prop.Pivot = new SKPoint(frame.MidX, frame.MidY);
    }

    protected override void LateUpdate()
    {
        _time = (_time + Stage.FrameTime.Step * location.Pace) % (way.Time + way.Pause);
        var u = (float)_time / way.Time;
        Object.Opacity = way.From == way.To ? way.Opacity : Math.Clamp(Math.Min(u, 1 - u) * Fading, 0, way.Opacity);
        if (u > 1) return;
        Object.Position = Vector2.Lerp(way.From, way.To, u) + new Vector2(0, way.Wave * MathF.Sin(u * way.Waves * MathF.Tau));
        Object.Angle = 360 * way.Turns * u;
        // Wings that close are seen from the side.
        var open = way.Beats > 0 ? 0.35f + 0.65f * MathF.Abs(MathF.Cos((float)_time * way.Beats * MathF.PI)) : 1;
        Object.Scale = way.Size * new Vector2(way.To.X < way.From.X ? -open : open, 1);
    }
}
