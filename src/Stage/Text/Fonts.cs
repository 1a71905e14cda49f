using System.Collections.Concurrent;
using System.Globalization;
using SkiaSharp;
using Topten.RichTextKit;

namespace Cowbell;

/// <summary>The typefaces of the game, and those that help out where a letter is missing in them.</summary>
static class Fonts
{
    // The build names its files Family_600SemiBold.ttf.
    private static readonly string[] _families = ["Vazirmatn", "Lalezar"];
    private static readonly ConcurrentDictionary<(TextFont, int), SKTypeface> _typefaces = new();
    private static readonly ConcurrentDictionary<int, SKTypeface?> _helpers = new();
    private static readonly ConcurrentDictionary<TextFont, float> _digits = new();
    private static readonly Lazy<float> _pictureAdvance = new(MeasurePicture);

    public static SKTypeface Get(TextFont font, int weight) => _typefaces.GetOrAdd((font, weight), static key => Open(key.Item1, key.Item2));

    /// <summary>A typeface that has the letter; null for signs that only steer others and need no glyph.</summary>
    public static SKTypeface? With(int codePoint) => _helpers.GetOrAdd(codePoint, static letter =>
    {
        if (letter < ' ' || letter is >= 0x200B and <= 0x200F or >= 0x2028 and <= 0x202E or >= 0x2060 and <= 0x206F or >= 0xFE00 and <= 0xFE0F) return null;
        var body = Get(TextFont.Body, 700);
        using var probe = new SKFont(body);
        return probe.ContainsGlyph(letter) ? body : SKFontManager.Default.MatchCharacter(null, SKFontStyle.Bold, ["fa"], letter);
    });

    /// <summary>How high digits are, as a share of their size.</summary>
    public static float DigitHeight(TextFont font) => _digits.GetOrAdd(font, static x =>
    {
        using var probe = new SKFont(Get(x, 600), 100);
        probe.MeasureText("۵", out var box);
        return -box.Top / 100;
    });

    /// <summary>How wide the sign that stands for an inline picture is by itself, as a share of its size.</summary>
    public static float PictureAdvance => _pictureAdvance.Value;

    private static float MeasurePicture()
    {
        using var probe = new SKFont(With(TextLetters.Picture) ?? Get(TextFont.Body, 600), 100);
        return probe.MeasureText(TextLetters.Picture.ToString()) / 100;
    }

    private static SKTypeface Open(TextFont font, int weight)
    {
        var family = _families[(int)font];
        var folder = Path.Combine(ContentFolder.Baked, "fonts");
        var file = !Directory.Exists(folder) ? null : Directory.EnumerateFiles(folder, family + "_*.ttf")
            .OrderBy(x => Math.Abs(WeightOf(x) - weight)).ThenBy(x => x, StringComparer.Ordinal).FirstOrDefault();
        if (file is not null) return SKTypeface.FromFile(file) ?? throw new InvalidDataException($"{file}: expected a font file");

        var style = new SKFontStyle(weight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright);
        return SKFontManager.Default.MatchFamily(family, style) is { } installed && installed.FamilyName == family ? installed
            : SKFontManager.Default.MatchCharacter(null, style, ["fa"], 'گ') ?? SKTypeface.Default;
    }

    private static int WeightOf(string file)
    {
        var name = Path.GetFileNameWithoutExtension(file);
        return int.Parse(name.AsSpan(name.IndexOf('_') + 1, 3), CultureInfo.InvariantCulture);
    }

    /// <summary>Gives the text library our typefaces; by itself it asks the system at every text.</summary>
    internal sealed class Mapper : FontMapper, ICharacterMatcher
    {
        public static readonly Mapper Instance = new();

        private Mapper() => FontFallback.CharacterMatcher = this;

        public override SKTypeface TypefaceFromStyle(IStyle style, bool ignoreFontVariants) =>
            Get(style.FontFamily == nameof(TextFont.Heading) ? TextFont.Heading : TextFont.Body, style.FontWeight);

        public SKTypeface? MatchCharacter(string familyName, int weight, int width, SKFontStyleSlant slant, string[]? languages, int character) => With(character);
    }
}
