using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>Another look for a whole figure. Its colours change as if it were one picture, so nothing shines through anything.</summary>
public sealed class Glaze
{
    // Light goes over it in bands, so many units apart and so many a second.
    private const float Distance = 520, Pace = 230;

    private static readonly SKShader _bands = SKShader.CreateLinearGradient(
        new SKPoint(0, 0), new SKPoint(Distance * 0.9f, Distance * 0.43f), [new(0x70FFFFFF), new(0x70FFFFFF), SKColors.White, new(0x70FFFFFF)], [0, 0.55f, 0.8f, 1], SKShaderTileMode.Repeat);
    [ThreadStatic] private static SKPaint? _light;

    private readonly bool _isLit;

    private Glaze(string colors, bool isLit = false)
    {
        // What comes in is multiplied with its opacity, and so must be what goes out.
        using var made = SKRuntimeEffect.CreateColorFilter($"half4 main(half4 c) {{ half ink = smoothstep(0.42, 0.14, dot(c.rgb, half3(0.3, 0.59, 0.11)) / max(c.a, 0.001)); {colors} }}", out var errors);
        Colors = made?.ToColorFilter() ?? throw new InvalidOperationException(errors);
        _isLit = isLit;
    }

    /// <summary>Only a shimmer is left: faint lines, over which light goes.</summary>
    public static Glaze Shimmer { get; } = new("return half4(0.93, 1, 0.98, 1) * (c.a * (0.3 + 0.6 * ink));", isLit: true);

    /// <summary>The same where nobody shall look: fainter, and no light goes over it.</summary>
    public static Glaze Faint { get; } = new("return half4(0.62, 0.6, 0.72, 1) * (c.a * (0.14 + 0.3 * ink));");

    /// <summary>As if he were only told of, but one sees who it is.</summary>
    public static Glaze Pale { get; } = new("return half4(mix(c.rgb, half3(0.93, 1, 0.98) * c.a, 0.35), c.a) * 0.9;");

    /// <summary>A black shape, and in it the bones.</summary>
    public static Glaze Xray { get; } = new("return half4(0.11, 0.07, 0.13, 1) * c.a;");

    /// <summary>What cards call them.</summary>
    public static IReadOnlyDictionary<string, Glaze> All { get; } = new Dictionary<string, Glaze> { ["pale"] = Pale, ["xray"] = Xray };

    /// <summary>What it makes of the colours of a figure that is drawn as one picture.</summary>
    internal SKColorFilter Colors { get; }

    /// <summary>Lets its light go over a figure that is drawn already.</summary>
    /// <param name="time">Seconds, for what moves.</param>
    internal void Light(Paper canvas, float time)
    {
        if (!_isLit) return;
        _light ??= new SKPaint { Shader = _bands, BlendMode = SKBlendMode.DstIn };
        var way = new Vector2(0.9f, 0.43f) * (time * Pace % Distance);
        var clean = canvas.Save();
        canvas.Translate(way.X, way.Y);
        canvas.DrawPaint(_light);
        canvas.RestoreToCount(clean);
    }
}
