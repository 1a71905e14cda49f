using SkiaSharp;

namespace Cowbell.Game.App.Timelines;

/// <summary>Filters that move all colours some way towards one.</summary>
internal static class ColorShift
{
    private const int Steps = 16;

    [ThreadStatic] private static Dictionary<(SKColor, int), SKColorFilter>? _filters;

    /// <summary>Null for no way at all.</summary>
    public static SKColorFilter? Towards(SKColor color, float share)
    {
        // Nobody sees finer steps, and so each is made once.
        var step = (int)MathF.Round(Math.Clamp(share, 0, 1) * Steps);
        if (step == 0) return null;
        _filters ??= [];
        return _filters.TryGetValue((color, step), out var known) ? known : _filters[(color, step)] = Make(color, step / (float)Steps);
    }

    private static SKColorFilter Make(SKColor color, float share)
    {
        var rest = 1 - share;
        return SKColorFilter.CreateColorMatrix(
        [
            rest, 0, 0, 0, color.Red / 255f * share,
            0, rest, 0, 0, color.Green / 255f * share,
            0, 0, rest, 0, color.Blue / 255f * share,
            0, 0, 0, 1, 0,
        ]);
    }
}
