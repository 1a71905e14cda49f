using SkiaSharp;

namespace Cowbell;

/// <summary>The colours in which a whole figure is seen.</summary>
public enum Look : byte { Plain, Grey, Frozen }

internal static class Looks
{
    private const int Steps = 16;

    private static readonly SKColorFilter _grey = SKColorFilter.CreateColorMatrix(
    [
        0.30f, 0.55f, 0.10f, 0, 0.04f,
        0.28f, 0.55f, 0.11f, 0, 0.03f,
        0.30f, 0.55f, 0.12f, 0, 0.06f,
        0, 0, 0, 1, 0,
    ]);

    private static readonly SKColorFilter _ice = SKColorFilter.CreateColorMatrix(
    [
        0.35f, 0.30f, 0.05f, 0, 0.08f,
        0.15f, 0.60f, 0.10f, 0, 0.18f,
        0.10f, 0.30f, 0.50f, 0, 0.30f,
        0, 0, 0, 1, 0,
    ]);

    // Made once in a few strengths, so that a flash costs no garbage while it fades.
    private static readonly SKColorFilter[] _flashes = [.. Enumerable.Range(0, Steps + 1).Select(i => Flash(i / (float)Steps))];

    public static SKColorFilter? FilterFor(Look look, float flash) => flash > 0
        ? _flashes[(int)MathF.Ceiling(Math.Min(1, flash) * Steps)]
        : look switch { Look.Grey => _grey, Look.Frozen => _ice, _ => null };

    // Whatever is bright becomes cream; outlines stay dark, or he would look like a ghost.
    private static SKColorFilter Flash(float strength)
    {
        var (keep, glow) = (1 - 0.4f * strength, 1.5f * strength);
        return SKColorFilter.CreateColorMatrix([.. Row(0, 1), .. Row(1, 0.95f), .. Row(2, 0.86f), 0, 0, 0, 1, 0]);

        float[] Row(int channel, float cream)
        {
            float[] row = [0.3f * glow * cream, 0.59f * glow * cream, 0.11f * glow * cream, 0, 0];
            row[channel] += keep;
            return row;
        }
    }
}
