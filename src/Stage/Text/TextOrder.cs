using System.Text.RegularExpressions;

namespace Cowbell;

/// <summary>
/// Puts numbers and foreign names in their right places. The rules of the writing system alone turn "-۳۰" and "۳۰٪" round
/// in a Persian text, pull numbers over to a foreign name beside them, and tear "C++" apart. Digits become Persian ones,
/// except in foreign names and texts.
/// </summary>
static partial class TextOrder
{
    private const char LeftToRight = '\u200E';

    // Letters and marks, without the digits among them.
    private const string Persian = @"\u0590-\u065F\u066E-\u06EF\u06FA-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC";
    private const string Foreign = @"[\p{L}-[" + Persian + "]]";
    private const string Amount = @"[-+\u2212×xX±~#$]?\p{Nd}+(?:[%٪]?[.,:/٬٫\u2013+×=-]\p{Nd}+)*[%٪+]?";
    private const string ForeignWord = $@"(?!{Amount}(?![\p{{L}}\p{{Nd}}]))[@#$_~*+0-9-]*{Foreign}(?:{Foreign}|[\p{{M}}\p{{Nd}}!-~’])*";
    private const string ForeignNumber = @"(?>[0-9]+)(?!\p{L}|[.,]?[0-9]|[%٪/:])";

    [GeneratedRegex($"[{Persian}]")]
    private static partial Regex PersianLetter { get; }

    [GeneratedRegex($@"[{Persian}]+(?:[ \u200C]+[{Persian}]+)*")]
    private static partial Regex PersianWords { get; }

    /// <summary>Foreign words with what belongs to them: "Ali_99", "Rock &amp; Roll", "Level 12"; but only "Ali" in "Ali x25".</summary>
    [GeneratedRegex($@"(?<!{Foreign}|\p{{Nd}}){ForeignWord}(?: +(?:[&-] +)?(?:{ForeignWord}|{ForeignNumber}))*")]
    private static partial Regex ForeignWords { get; }

    [GeneratedRegex($@"(?<!\p{{Nd}}){Amount}")]
    private static partial Regex Number { get; }

    /// <summary>Whether whoever reads this does so from the left: then numbers stay as they are written.</summary>
    public static bool IsFromLeft => Stage.Playing is { ReadsFromLeft: true };

    /// <summary>Gives the letters as they are to be set, and whether they run from right to left: so does all that has Persian
    /// in it, unless it begins with the sign U+200E. A lone number runs as it is read.</summary>
    /// <param name="room">Takes those that must be arranged anew.</param>
    public static bool Arrange(TextLetters letters, TextLetters room, out TextLetters arranged)
    {
        arranged = letters;
        var text = letters.Text;
        // Most texts are plain Persian.
        if (!text.ContainsAnyInRange('0', '\u058F') && !text.ContainsAnyInRange('٠', '٩') && !text.ContainsAnyInRange('۰', '۹') && !text.ContainsAnyInRange('\u2070', '\uFB1C') && text[0] != LeftToRight) return true;

        if (IsFromLeft && !PersianLetter.IsMatch(text)) return false;

        var foreign = text[0] == LeftToRight || (!PersianLetter.IsMatch(text) && ForeignWords.IsMatch(text));
        arranged = room;
        room.Clear();
        if (!foreign && IsNumber(text))
        {
            // Nothing stands beside it that could turn it round.
            for (var i = 0; i < text.Length; i++) arranged.Add(InPersian(text, i), letters.Source(i), letters.Look(i));
            return false;
        }
        var done = 0;
        foreach (var match in (foreign ? PersianWords : ForeignWords).EnumerateMatches(text))
        {
            AddBetween(letters, done, match.Index, foreign, arranged);
            done = EndWithoutPunctuation(text, match.Index, match.Index + match.Length);
            AddIsolated(letters, match.Index, done, persianDigits: false, arranged);
        }
        AddBetween(letters, done, text.Length, foreign, arranged);
        return !foreign;
    }

    private static bool IsNumber(ReadOnlySpan<char> text)
    {
        foreach (var match in Number.EnumerateMatches(text)) return match.Length == text.Length;
        return false;
    }

    /// <summary>Leaves the sentence its full stop and its brackets, "C++" its signs, and a quotation all that it has.</summary>
    private static int EndWithoutPunctuation(ReadOnlySpan<char> text, int start, int end)
    {
        if (end < text.Length && text[end] is '»' or '”') return end;
        for (; end > start + 1; end--)
        {
            var last = text[end - 1];
            if (last is not (>= '!' and <= '/' or >= ':' and <= '@' or >= '[' and <= '`' or >= '{' and <= '~') || last is '+' or '#' or '%' or '_' or '*' or '~' or '$' or '-') break;
            if (last == ')' && text[start..end].Count(')') <= text[start..end].Count('(')) break;
        }
        return end;
    }

    private static void AddBetween(TextLetters letters, int start, int end, bool foreign, TextLetters into)
    {
        var done = start;
        if (!foreign)
            foreach (var match in Number.EnumerateMatches(letters.Text[start..end]))
            {
                for (; done < start + match.Index; done++) into.Add(letters, done);
                done += match.Length;
                AddIsolated(letters, done - match.Length, done, persianDigits: true, into);
            }
        for (; done < end; done++) into.Add(letters, done);
    }

    private static void AddIsolated(TextLetters letters, int start, int end, bool persianDigits, TextLetters into)
    {
        var text = letters.Text[start..end];
        into.Add(TextLetters.Isolate, -1, letters.Look(start));
        for (var i = 0; i < text.Length; i++) into.Add(persianDigits ? InPersian(text, i) : text[i], letters.Source(start + i), letters.Look(start + i));
        into.Add(TextLetters.EndIsolate, -1, letters.Look(end - 1));
    }

    private static char InPersian(ReadOnlySpan<char> number, int index) => number[index] switch
    {
        >= '0' and <= '9' and var digit => (char)(digit - '0' + '۰'),
        >= '٠' and <= '٩' and var digit => (char)(digit - '٠' + '۰'),
        'x' or 'X' => '×',
        '%' => '٪',
        ',' when number.Length > index + 3 => '٬',
        // One point parts decimals; more of them make a version or a date.
        '.' when number.Count('.') == 1 => '٫',
        var other => other,
    };
}
