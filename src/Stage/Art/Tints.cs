using System.Collections.Concurrent;
using SkiaSharp;

namespace Cowbell;

/// <summary>Colour filters for pictures, made once each.</summary>
public static class Tints
{
    private static readonly ConcurrentDictionary<SKColor, SKColorFilter> _tints = new();

    /// <summary>For what is locked or out of reach.</summary>
    public static SKColorFilter Grey { get; } = SKColorFilter.CreateColorMatrix(
    [
        0.30f, 0.59f, 0.11f, 0, 0,
        0.30f, 0.59f, 0.11f, 0, 0,
        0.30f, 0.59f, 0.11f, 0, 0,
        0, 0, 0, 1, 0,
    ]);

    /// <summary>Multiplies all colours with one; none for white.</summary>
    public static SKColorFilter? Of(SKColor color) =>
        color == SKColors.White ? null : _tints.GetOrAdd(color, static tint => SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate));
}
