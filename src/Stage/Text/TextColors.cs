using System.Globalization;
using SkiaSharp;

namespace Cowbell;

/// <summary>Colours that a text may name in its tags: a few that can be read on dark grounds, and all tones of the stylesheet.</summary>
public static class TextColors
{
    public static readonly SKColor Cream = new(0xFFFFF3DC);
    public static readonly SKColor Plum = new(0xFF2A1B2E);

    private static readonly Dictionary<string, SKColor> _named = new(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = Cream,
        ["black"] = SKColors.Black,
        ["red"] = new(0xFFF0625A),
        ["green"] = new(0xFF8FD070),
        ["blue"] = new(0xFF8FD3E8),
        ["yellow"] = new(0xFFF7B538),
        ["orange"] = new(0xFFF08A3C),
        ["gray"] = new(0xFFC3B8C6),
    };

    /// <summary>Reads "#RRGGBB", "#RRGGBBAA" or a name.</summary>
    public static bool TryRead(ReadOnlySpan<char> text, out SKColor color)
    {
        color = default;
        if (!text.StartsWith("#")) return _named.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(text, out color) || Stage.Playing?.TryReadTone(text, out color) == true;
        if (text.Length is not (7 or 9) || !uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)) return false;
        color = text.Length == 7 ? new SKColor(0xFF000000 | value) : new SKColor(value >> 8 | value << 24);
        return true;
    }
}
