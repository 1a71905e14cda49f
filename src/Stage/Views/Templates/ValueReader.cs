using System.Globalization;
using System.Numerics;
using System.Reflection;
using SkiaSharp;

namespace Cowbell;

/// <summary>Turns what is written into what a member takes. Every kind of name has a type of its own, so that a misspelt one is found here.</summary>
internal sealed class ValueReader(Stylesheet style, string locale, Func<string, string?> texts)
{
    /// <summary>What a game has names for reads them itself.</summary>
    private static readonly MethodInfo _parse = typeof(ValueReader).GetMethod(nameof(Parse), BindingFlags.NonPublic | BindingFlags.Static)!;

    /// <param name="view">The view that the template describes; its own texts go first.</param>
    public object? Read(Type type, string text, string? view)
    {
        // A `float?` is read just as a `float`.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string)) return text.StartsWith('@') ? Text(text[1..], view) : text;
        if (type == typeof(float)) return Number(text);
        if (type == typeof(int)) return int.TryParse(text, CultureInfo.InvariantCulture, out var whole) ? whole : throw Wrong("a whole number", text);
        if (type == typeof(bool)) return text switch { "true" or "on" => true, "false" or "off" => false, _ => throw Wrong("true or false", text) };
        if (type.IsEnum) return EnumOf(type, text);
        if (type == typeof(Length)) return LengthOf(text);
        // One number counts for both axes: `2` gives (2, 2), `2 3` gives (2, 3).
        if (type == typeof(Vector2)) return Numbers(text, 1, 2) is var pair && pair.Length == 1 ? new Vector2(pair[0]) : new Vector2(pair[0], pair[1]);
        if (type == typeof(Edges)) return EdgesOf(text);
        if (type == typeof(Align)) return AlignOf(text);
        if (type == typeof(Font)) return FontOf(text);
        if (type == typeof(Hue)) return HueOf(text);
        // A hue may depend on the look and then has no Fixed colour; a plain SKColor can't wait
        // for a look, so such a hue is refused.
        if (type == typeof(SKColor)) return HueOf(text) is var hue && hue.Fixed is { } color ? color : throw Wrong("a colour that needs no look", text);
        // Exactly two words are two hues; anything else is read as one.
        if (type == typeof(Fill)) return text.Split(' ') is [var upper, var lower] ? new Fill(HueOf(upper), HueOf(lower)) : new Fill(HueOf(text));
        if (type == typeof(Tone)) return Known(style.Tones, text, "tone");
        if (type == typeof(Skin)) return Known(style.Looks, text, "look");
        if (type == typeof(Entrance)) return Known(style.Entrances, text, "motion");
        if (type == typeof(ArtName)) return ArtOf(text);
        if (type == typeof(SoundName)) return new SoundName(text) is var sound && sound.Exists ? sound : throw new MissingException($"there is no sound '{text}'", sound);
        if (type == typeof(Extent)) return text.EndsWith('%') ? new Extent(null, Share(text)) : new Extent(Number(text));
        if (type == typeof(Corners)) return CornersOf(text);
        if (type == typeof(LookCondition)) return ConditionOf(text);
        if (type == typeof(PartName)) return new PartName(text);
        // Without DoNotWrapExceptions a FormatException from Parse would arrive inside a
        // TargetInvocationException, and a handler for FormatException would not see it.
        if (typeof(IParsable<>).MakeGenericType(type).IsAssignableFrom(type)) return _parse.MakeGenericMethod(type).Invoke(null, BindingFlags.DoNotWrapExceptions, null, [text], null);
        throw new FormatException($"nothing written can become a {type.Name}");
    }

    /// <summary>
    /// `T.Parse` is a static interface member and needs a type parameter, so Read closes this
    /// method over the type at run time through _parse.
    /// </summary>
    [Kept("Called for whatever type a template fills.")]
    private static T Parse<T>(string text) where T : IParsable<T> => T.Parse(text, CultureInfo.InvariantCulture);

    /// <summary>
    /// Returns the exception instead of throwing it, so that it fits into `throw` expressions.
    /// </summary>
    private static FormatException Wrong(string expected, string text) => new($"expected {expected}, got '{text}'");

    internal static T Known<T>(Dictionary<string, T> all, string name, string kind) =>
        all.TryGetValue(name, out var found) ? found : throw new FormatException($"there is no {kind} '{name}'{FaultList.Guess(name, all.Keys)}");

    private string Text(string key, string? view) =>
        (view != null ? texts($"{view}_{key}") : null) ?? texts(key)
        ?? throw new MissingException(view != null ? $"there is no label '{view}_{key}' and none '{key}'" : $"there is no label '{key}'", key);

    private static ArtName ArtOf(string text)
    {
        var pictures = PictureIndex.Default;
        if (pictures.Has(text)) return new ArtName(text);
        throw new MissingException($"there is no picture '{text}'{pictures.Guess(text)}", new ArtName(text));
    }

    /// <summary>
    /// The point is the decimal sign in every locale, and thousands separators are refused: `1.5`
    /// is read, `1,000` is not.
    /// </summary>
    private static float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : throw Wrong("a number", text);

    /// <summary>
    /// `50%` gives 0.5. The last character is cut off unseen, so callers must have checked that it
    /// is the percent sign.
    /// </summary>
    private static float Share(string text) => Number(text[..^1]) / 100;

    /// <summary>
    /// Repeated spaces don't count. The length of the result is one of the counts asked for, and
    /// callers pick their case by it without another check.
    /// </summary>
    private static float[] Numbers(string text, params int[] counts)
    {
        float[] numbers = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Number)];
        return counts.Contains(numbers.Length) ? numbers : throw Wrong($"{string.Join(" or ", counts)} numbers", text);
    }

    /// <summary>
    /// Hyphens and case don't matter, so `top-left` finds `TopLeft`. TryParse would also take `3`
    /// as a value, hence the look at the first character; it comes after TryParse, which has
    /// already refused an empty text.
    /// </summary>
    internal static object EnumOf(Type type, string text) =>
        Enum.TryParse(type, text.Replace("-", "", StringComparison.Ordinal), ignoreCase: true, out var value) && !char.IsDigit(text[0]) ? value
        : throw new FormatException($"there is no {type.Name} '{text}'; there are {string.Join(", ", Enum.GetNames(type))}");

    /// <summary>
    /// `40` gives a fixed length, `2*` gives 2 as the second argument, and `*` alone counts as
    /// `1*`.
    /// </summary>
    private static Length LengthOf(string text) =>
        !text.EndsWith('*') ? new Length(Number(text)) : new Length(null, text.Length == 1 ? 1 : Number(text[..^1]));

    /// <summary>
    /// Two numbers repeat crosswise: `4 8` becomes 4, 8, 4, 8.
    /// </summary>
    private static Edges EdgesOf(string text) => Numbers(text, 1, 2, 4) switch
    {
        [var all] => new Edges(all),
        [var upright, var sideways] => new Edges(upright, sideways, upright, sideways),
        var each => new Edges(each[0], each[1], each[2], each[3]),
    };

    private static Align AlignOf(string text)
    {
        // Words change one axis each, in any order; an axis that no word names keeps the value of
        // a new Align, and of two words for one axis the later counts.
        var align = new Align();
        foreach (var word in text.Split(' '))
            align = word switch
            {
                "left" => align with { X = 0 },
                "center" => align with { X = 0.5f },
                "right" => align with { X = 1 },
                "top" => align with { Y = 0 },
                "middle" => align with { Y = 0.5f },
                "bottom" => align with { Y = 1 },
                _ => throw Wrong("left, center, right, top, middle, bottom", text),
            };
        return align;
    }

    private Font FontOf(string text)
    {
        var words = text.Split(' ');
        // Without `body` the whole text must be one number, the size of a heading. `body 16 700`
        // gives size 16 and weight 700.
        if (words[0] != "body") return new Font(TextFont.Heading, SizeOf(text));
        return words.Length switch
        {
            2 => new Font(TextFont.Body, SizeOf(words[1])),
            3 => new Font(TextFont.Body, SizeOf(words[1]), (int)Number(words[2])),
            _ => throw Wrong("a size, or 'body', a size and perhaps a weight", text),
        };
    }

    /// <summary>
    /// The offset of the current language is added to whatever size is written; a locale without an
    /// entry adds 0.
    /// </summary>
    private float SizeOf(string text) => Number(text) + (style.Languages.GetValueOrDefault(locale)?.FontSizeOffset ?? 0);

    private Hue HueOf(string text)
    {
        if (text.StartsWith('#'))
            return TextColors.TryRead(text, out var color) ? new Hue(color) : throw Wrong("#RRGGBB or #RRGGBBAA", text);
        // Names of tone parts go before those of the stylesheet, so a hue there with the same name
        // is not reached from here.
        if (Enum.TryParse<TonePart>(text, ignoreCase: true, out var part)) return new Hue(part);
        return style.HueOf(text);
    }

    private static Corners CornersOf(string text)
    {
        // Each corner is a radius or a share, and they may be mixed: `8 50% 8 50%`. A doubled
        // space leaves an empty corner, which Number refuses.
        Corner[] corners = [.. text.Split(' ').Select(corner => corner.EndsWith('%') ? new Corner(0, Share(corner)) : new Corner(Number(corner)))];
        return corners switch
        {
            [var all] => new Corners(all, all, all, all),
            [var a, var b, var c, var d] => new Corners(a, b, c, d),
            _ => throw Wrong("one radius or four", text),
        };
    }

    private static LookCondition ConditionOf(string text)
    {
        // Words with `!` gather in one set of flags and the rest in the other, so `a !b` requires
        // a and forbids b.
        LookState must = 0, mustNot = 0;
        foreach (var word in text.Split(' '))
            if (word.StartsWith('!')) mustNot |= (LookState)EnumOf(typeof(LookState), word[1..]);
            else must |= (LookState)EnumOf(typeof(LookState), word);
        return new LookCondition(must, mustNot);
    }
}

/// <summary>The name of another element of the same template.</summary>
public readonly record struct PartName(string Name);
