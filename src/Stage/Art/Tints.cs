using System.Collections.Concurrent;
using SkiaSharp;

namespace Cowbell;

/// <summary>Colour filters for pictures, made once each.</summary>
public static class Tints
{
    private const int Steps = 16, StepsOfLight = 32;

    private static readonly ConcurrentDictionary<SKColor, SKColorFilter> _tints = new(), _veils = new();

    // Asked for at each picture in each frame.
    private static readonly ConcurrentDictionary<SKColorFilter, bool> _covering = new();

    // As the blend mode `SrcATop`, with less work.
    private static readonly SKRuntimeEffect _veil = Make("uniform half4 veil; half4 main(half4 c) { return half4(mix(c.rgb, veil.rgb * c.a, veil.a), c.a); }");

    // Everybody lights up in his own colours, or one wouldn't know just then who he is; outlines stay dark. A colour matrix would do the same, but first
    // take out each pixel's opacity: three times the work.
    private static readonly SKRuntimeEffect _light = Make(
        "uniform half keep, glow; half4 main(half4 c) { return half4(min(c.rgb * keep + dot(c.rgb, half3(0.3, 0.59, 0.11)) * glow * half3(1, 0.95, 0.86), c.a), c.a); }");

    // Made once in a few strengths, so that a light costs no garbage while it fades.
    private static readonly SKColorFilter[] _lights = [.. Enumerable.Range(0, Steps + 1).Select(step => Light(step / (float)Steps))];

    /// <summary>For what is locked or out of reach.</summary>
    public static SKColorFilter Grey { get; } = SKColorFilter.CreateColorMatrix(
    [
        0.523f, 0.304f, 0.057f, 0, 0,
        0.133f, 0.630f, 0.049f, 0, 0,
        0.173f, 0.340f, 0.431f, 0, 0,
        0, 0, 0, 1, 0,
    ]);

    /// <summary>Multiplies all colours with one; none for white.</summary>
    public static SKColorFilter? Of(SKColor color) =>
        color == SKColors.White ? null : _tints.GetOrAdd(color, static tint => SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate));

    /// <summary>For what lies below a colour that shines through; none below a clear one. Nothing becomes clear by it.</summary>
    public static SKColorFilter? Below(SKColor color)
    {
        var step = (color.Alpha * StepsOfLight + 254) / 255;
        return step == 0 ? null : _veils.GetOrAdd(color.WithAlpha((byte)(step * 255 / StepsOfLight)), static veil =>
        {
            using var numbers = new SKRuntimeEffectUniforms(_veil) { ["veil"] = new[] { veil.Red / 255f, veil.Green / 255f, veil.Blue / 255f, veil.Alpha / 255f } };
            var filter = _veil.ToColorFilter(numbers);
            _covering[filter] = true;
            return filter;
        });
    }

    /// <summary>Whether what is opaque stays so.</summary>
    internal static bool Fills(SKColorFilter? filter) => filter is null || _covering.ContainsKey(filter);

    /// <summary>For whoever lights up, from 1 down to 0, where there is none.</summary>
    public static SKColorFilter? Lit(float strength) => strength > 0 ? _lights[(int)MathF.Ceiling(Math.Min(1, strength) * Steps)] : null;

    private static SKRuntimeEffect Make(string program) => SKRuntimeEffect.CreateColorFilter(program, out var errors) ?? throw new InvalidOperationException(errors);

    private static SKColorFilter Light(float strength)
    {
        using var numbers = new SKRuntimeEffectUniforms(_light) { ["keep"] = 1 + 0.35f * strength, ["glow"] = 0.25f * strength };
        return _light.ToColorFilter(numbers);
    }
}
