using SkiaSharp;

namespace Cowbell;

/// <summary>A colour with all that goes with it: its shade below, its light above, the ink that can be read on it.</summary>
public sealed class Tone
{
    public string Name { get; init; } = "";

    public SKColor Base { get; init; }

    public SKColor Shade { get; init; }

    public SKColor Light { get; init; }

    public SKColor Ink { get; init; }

    /// <summary>The base while a finger is on it.</summary>
    public SKColor Press { get; init; }

    internal SKColor this[TonePart part] => part switch
    {
        TonePart.Base => Base,
        TonePart.Shade => Shade,
        TonePart.Light => Light,
        TonePart.Ink => Ink,
        _ => Press,
    };
}

internal enum TonePart { Base, Shade, Light, Ink, Press }

/// <summary>A colour by name: a fixed one, or a part of whatever tone the look is drawn in.</summary>
public readonly record struct Hue
{
    private readonly SKColor _fixedColor;
    private readonly TonePart? _part;

    public Hue(SKColor color) => _fixedColor = color;

    internal Hue(TonePart part) => _part = part;

    /// <summary>The colour, where it depends on no look.</summary>
    internal SKColor? Fixed => _part is null ? _fixedColor : null;

    public SKColor In(Tone tone) => _part is { } wanted ? tone[wanted] : _fixedColor;
}

/// <summary>What a shape is filled with: one colour, or two from top to bottom.</summary>
public readonly record struct Fill(Hue Upper, Hue? Lower = null);
