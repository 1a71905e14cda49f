/*
 * Turns a text with inline tags into letters that carry a source index and a look, ready for line
 * setting. Read walks the text once and hands what stands between '<' and the next '>' to Apply, a
 * local function that shares its letters, current look and list of open tags. Apply either takes
 * the tag, and Read jumps past it, or refuses it, and the '<' is kept as a letter.
 */
using System.Globalization;

namespace Cowbell;

/// <summary>Reads the tags of a text: color, size, b, br and sprite. What is no tag stays text.</summary>
public static class TextTags
{
    internal static TextLetters Read(string text, TextStyle style, bool tags)
    {
        var letters = new TextLetters(text.Length + 4);
        var look = new TextLook(style.Size, style.Weight, style.Color);
        List<(string Name, string Value)>? open = null;
        for (var i = 0; i < text.Length; i++)
        {
            // After a refused '<' the walk goes on by one character only, so a tag further on is
            // still found: in "a < b <b>c" the first '<' stays and "<b>" is read.
            if (tags && text[i] == '<' && text.IndexOf('>', i) is > 0 and var end && Apply(text.AsSpan(i + 1, end - i - 1), i)) i = end;
            else if (text[i] != '\r') letters.Add(text[i] == '\t' ? ' ' : text[i], i, look);
        }

        // An empty line has a height too, and a place for the caret.
        if (letters.Count == 0 || letters.Text[^1] == '\n') letters.Add('\u200B', text.Length, look);
        return letters;

        bool Apply(ReadOnlySpan<char> tag, int at)
        {
            var closes = tag.StartsWith("/");
            if (closes) tag = tag[1..];
            // A picture may name the collection that it is from: sprite="…" name="coin".
            if (tag.StartsWith("sprite=") && tag.IndexOf(" name=") is > 0 and var named) tag = $"sprite{tag[named..]}";
            var equals = tag.IndexOf('=');
            var name = (equals < 0 ? tag : tag[..equals]).ToString().ToLowerInvariant();
            var value = equals < 0 ? "" : tag[(equals + 1)..].Trim('"').ToString();
            switch (name)
            {
                case "br" when equals < 0:
                    letters.Add('\n', at, look);
                    return true;
                case "sprite name" when value.Length > 0:
                    letters.Add(TextLetters.Picture, at, look with { Picture = value });
                    return true;
                case "color" or "size" or "b" when closes:
                    // The latest open tag of that name ends, whatever was opened after it. With
                    // none open, the closing tag stays text.
                    var last = open?.FindLastIndex(x => x.Name == name) ?? -1;
                    if (last < 0) return false;
                    open!.RemoveAt(last);
                    break;
                // Values are checked before they join the open list, so the loop below may take
                // whatever is neither color nor size for b.
                case "color" when TextColors.TryRead(value, out _):
                case "size" when TryReadSize(value, style.Size, out _):
                case "b" when equals < 0:
                    (open ??= []).Add((name, value));
                    break;
                default:
                    return false;
            }

            // Tags may cross one another, so the look is what all open ones say together.
            look = new TextLook(style.Size, style.Weight, style.Color);
            // Later tags win, and a size counts from the style's, not from the tag around it: with
            // 36, "120%" inside "+6" gives 43.2, not 50.4.
            foreach (var (key, said) in open!)
                look = key switch
                {
                    "color" when TextColors.TryRead(said, out var color) => look with { Color = color },
                    "size" when TryReadSize(said, style.Size, out var size) => look with { Size = size },
                    _ => look with { Weight = style.Weight < 600 ? 700 : 900 },
                };
            return true;
        }
    }

    /// <summary>"48", "120%", "+6" or "-6".</summary>
    private static bool TryReadSize(string value, float around, out float size)
    {
        var share = value.EndsWith('%');
        if (!float.TryParse(share ? value[..^1] : value, NumberStyles.Float, CultureInfo.InvariantCulture, out size)) return false;
        if (share) size *= around / 100;
        else if (value[0] is '+' or '-') size += around;
        // Also refuses NaN, and "-40" around 36, which comes to -4.
        return size is > 0 and < 2000;
    }
}
