using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Other colours for somebody whose twin is there too: another fur, and clothes of another colour. Outlines, eyes and whatever is white stay,
/// so one still sees at once who it is. They are painted into his pixels, and cost nothing when he is drawn.
/// </summary>
public static class Coat
{
    // Which colours are fur, and which are red cloth. Outlines and white have neither.
    private const string Begin = """
        half4 main(half4 c) {
            half3 p = c.rgb / max(c.a, 0.001);
            half light = dot(p, half3(0.3, 0.59, 0.11));
            half high = max(p.r, max(p.g, p.b));
            half range = high - min(p.r, min(p.g, p.b));
            half hue = (p.g - p.b) / max(range, 0.001);
            half colour = smoothstep(0.1, 0.22, range);
            half ink = smoothstep(0.13, 0.24, light + 0.3 * range);
            half warm = step(p.b, p.r) * step(p.g, p.r);
            half red = warm * (1 - smoothstep(0.16, 0.34, hue)) * smoothstep(0.4, 0.5, range);
            half grey = smoothstep(0.25, 0.4, light);

        """;

    private const string End = "return half4(clamp(mix(p, made, ink), 0, 1) * c.a, c.a); }";

    // Silver for brown and brown for grey; red clothes become turquoise, blue ones red, green ones violet.
    private const string Silver = """
            half green = step(p.r, p.g) * step(p.b, p.g) * smoothstep(0.2, 0.5, hue);
            half3 fur = half3(0.9, 0.97, 1.04) * (0.34 + 0.66 * light);
            half3 cloth = half3(0.1 + 0.5 * p.g, 0.78 * p.r, 0.8 * p.r);
            half3 cool = mix(half3(p.b + 0.12, p.r + 0.12 * range, p.r + 0.1 * range), p.rbg, green);
            half3 brown = mix(p, p * half3(1.12, 0.93, 0.68), grey * (1 - smoothstep(0.78, 0.9, light)));
            half3 made = mix(brown, mix(cool, mix(fur, cloth, red), warm), colour);

        """;

    // Dark fur, and all clothes yellow.
    private const string Dark = """
            half3 fur = half3(0.74, 0.52, 0.46) * (0.2 + 0.76 * light);
            half3 cloth = half3(1.04, 0.78, 0.22) * (0.2 + 0.8 * high);
            half3 made = mix(mix(p, fur, grey * (1 - smoothstep(0.85, 0.97, light))), mix(cloth, fur, warm * (1 - red)), colour);

        """;

    private static readonly Lazy<SKColorFilter>[] _others = [new(static () => Make(Silver)), new(static () => Make(Dark))];

    /// <summary>How many look different, the usual one among them.</summary>
    public static int Count => _others.Length + 1;

    /// <summary>What makes a coat of the usual one; null for that one itself, which is 0.</summary>
    public static SKColorFilter? Of(int number) => number == 0 ? null : _others[number - 1].Value;

    private static SKColorFilter Make(string colours)
    {
        using var made = SKRuntimeEffect.CreateColorFilter(Begin + colours + End, out var errors);
        return made?.ToColorFilter() ?? throw new InvalidOperationException(errors);
    }
}
