using System.Text.RegularExpressions;
using SkiaSharp;
using Topten.RichTextKit;

namespace Cowbell;

/// <summary>Sets letters into lines of a width, once: joins, orders and wraps them, and gathers their glyphs for drawing.</summary>
static partial class LineSetter
{
    /// <summary>Widths come from sums that differ in their last digits.</summary>
    public const float Tolerance = 0.5f;

    private const float PictureSize = 1.2f;

    /// <summary>In the heading font the last letter of a word often reaches into the gap behind it, so that "به آخر رسید" looks like one word.</summary>
    private const float WiderSpace = 0.12f;

    private const int MostStyles = 200;

    private const char Thousands = '٬';

    /// <summary>On both sides of that sign: close to a "۱" it would make a "۲" of it.</summary>
    private const float ThousandsSpace = 0.1f;

    private const char TiedSpace = '\u00A0';

    /// <summary>What a number stands behind, as in "level 3"; everywhere else it counts the word that follows.</summary>
    private const string Numbered = "(?:سطح|فصل|نفر|ٔ|[Ll]evel)";

    [ThreadStatic] private static TextBlock? _block;
    [ThreadStatic] private static int[]? _places;
    [ThreadStatic] private static TextLetters? _room;
    [ThreadStatic] private static Dictionary<(TextFont Font, float Size, int Weight, float Spacing), Style>? _styles;

    /// <summary>What was set last: one looks for the best size and width with the same letters again and again.</summary>
    [ThreadStatic] private static (TextLetters From, bool IsFromLeft, TextLetters Arranged, bool RightToLeft, char[]? Tied) _last;

    /// <summary>Where no line ends: "3" alone at its end would be read as something else than "3 blows".</summary>
    [GeneratedRegex($@"(?<={Numbered}) (?=\u2066?\p{{Nd}})|(?<=\p{{Nd}}\u2069?) (?=تا|\p{{L}}{{3}})(?<!{Numbered} [^ ]+ )")]
    private static partial Regex SpaceAtNumber { get; }

    /// <param name="scale">Shrinks all sizes alike.</param>
    public static TypesetText Set(TextLetters letters, TextStyle style, float scale, float width)
    {
        var block = Break(ref letters, style, scale, width, out var rightToLeft, out _);
        var places = PlacesOf(letters.Text, block.Length);
        var steps = new TextStep[letters.Count];
        var lines = new TextLine[block.Lines.Count];
        var total = 0f;
        for (var i = 0; i < lines.Length; i++) total = Math.Max(total, block.Lines[i].Width);
        var middle = MiddleOf(letters.Text, style);
        using var ink = TextInk.Begin(style);
        var top = 0f;
        for (var i = 0; i < lines.Length; i++)
        {
            var line = block.Lines[i];
            var size = 0f;
            foreach (var run in line.Runs) size = Math.Max(size, letters.Look(places[run.Start]).Size * scale);
            var x = style.Align switch { TextAlign.Right => total - line.Width, TextAlign.Center => (total - line.Width) / 2, _ => 0 };
            var height = size * style.LineHeight;
            var first = places[line.Start];
            lines[i] = new TextLine(top, height, top + height / 2 + size * middle, first, places[line.End] - first);
            foreach (var run in line.Runs)
            {
                Measure(run, places, steps, x, i);
                if (run.RunKind == FontRunKind.Normal) ink.Add(run, letters, places, new SKPoint(x, lines[i].Baseline - line.YCoord - line.BaseLine), lines[i].Baseline - size * middle);
            }
            top += height;
        }
        Finish(steps, letters);
        return new TypesetText(total, top, rightToLeft, style.Align, lines, steps, ink.Layers(), ink.Pictures());
    }

    /// <summary>How many lines it would have, and whether a word, or a number with its word, were too long for one of them: nothing is drawn of a width that is only tried.</summary>
    public static (int Count, bool BreaksWord) CountLines(TextLetters letters, TextStyle style, float scale, float width)
    {
        var block = Break(ref letters, style, scale, width, out _, out var partsNumber);
        var text = letters.Text;
        var (breaksWord, place, codePoint) = (partsNumber, 0, 0);
        foreach (var line in block.Lines)
        {
            for (; codePoint < line.Start; codePoint++) place += SizeOf(text, place);
            breaksWord |= place > 0 && place < text.Length && char.IsLetterOrDigit(text[place]) && char.IsLetterOrDigit(text[place - 1]);
        }
        return (block.Lines.Count, breaksWord);
    }

    private static TextBlock Break(ref TextLetters letters, TextStyle style, float scale, float width, out bool rightToLeft, out bool partsNumber)
    {
        if (_last.From != letters || _last.IsFromLeft != TextOrder.IsFromLeft)
        {
            _last = default;
            var runsFromRight = TextOrder.Arrange(letters, _room ??= new TextLetters(64), out var arranged);
            arranged = arranged.JoinedAcrossLooks();
            _last = (letters, TextOrder.IsFromLeft, arranged, runsFromRight, TieNumbers(arranged.Text));
        }
        (letters, rightToLeft) = (_last.Arranged, _last.RightToLeft);
        var block = _block ??= new TextBlock { FontMapper = Fonts.Mapper.Instance, Alignment = TextAlignment.Left };
        block.BaseDirection = rightToLeft ? TextDirection.RTL : TextDirection.LTR;
        block.MaxWidth = float.IsFinite(width) ? Math.Max(width, 0) + Tolerance : null;
        // Only there lines end, and the other space isn't just as wide.
        var tied = block.MaxWidth is null ? null : _last.Tied;
        LayOut(block, letters, tied ?? letters.Text, style, scale);
        // Where both have no room in a line they are parted after all.
        partsNumber = tied is not null && !EndsAtSpaces(block, letters.Text);
        if (partsNumber) LayOut(block, letters, letters.Text, style, scale);
        return block;
    }

    private static void LayOut(TextBlock block, TextLetters letters, ReadOnlySpan<char> text, TextStyle style, float scale)
    {
        block.Clear();
        AddRuns(block, letters, text, style.Font, scale, spread: style.Font == TextFont.Heading);
        block.Layout();
    }

    private static bool EndsAtSpaces(TextBlock block, ReadOnlySpan<char> text)
    {
        var places = PlacesOf(text, block.Length);
        foreach (var line in block.Lines)
            if (places[line.Start] is > 0 and var first && !char.IsWhiteSpace(text[first - 1])) return false;
        return true;
    }

    /// <param name="tied">The letters, with other spaces where no line may end.</param>
    private static void AddRuns(TextBlock block, TextLetters letters, ReadOnlySpan<char> tied, TextFont font, float scale, bool spread)
    {
        var text = letters.Text;
        for (int start = 0, end; start < text.Length; start = end)
        {
            var look = letters.Look(start);
            // The heading font draws "…" as a single dot.
            var (dots, room) = (text[start] == '…', RoomAfter(text, start, spread));
            for (end = start + 1; end < text.Length && letters.Look(end).ShapesLike(look) && text[end] == '…' == dots && RoomAfter(text, end, spread) == room;) end++;
            var size = look.Size * scale;
            block.AddText(HighThousands(tied[start..end]), StyleOf(
                dots || look.Picture is not null ? TextFont.Body : font, size, dots && font == TextFont.Heading ? 900 : look.Weight,
                look.Picture is not null ? size * (PictureSize - Fonts.PictureAdvance) : size * room));
        }
    }

    private static Style StyleOf(TextFont font, float size, int weight, float spacing)
    {
        var styles = _styles ??= [];
        if (styles.TryGetValue((font, size, weight, spacing), out var known)) return known;
        // Texts that shrink to fit have any size.
        if (styles.Count == MostStyles) styles.Clear();
        return styles[(font, size, weight, spacing)] = new Style { FontFamily = font.ToString(), FontSize = size, FontWeight = weight, LetterSpacing = spacing };
    }

    private static float RoomAfter(ReadOnlySpan<char> text, int place, bool spread) =>
        text[place] == Thousands || (place + 1 < text.Length && text[place + 1] == Thousands) ? ThousandsSpace : spread && text[place] == ' ' ? WiderSpace : 0;

    /// <summary>The same with spaces at which no line ends; null where it has no numbers.</summary>
    private static char[]? TieNumbers(ReadOnlySpan<char> text)
    {
        char[]? tied = null;
        foreach (var space in SpaceAtNumber.EnumerateMatches(text)) (tied ??= text.ToArray())[space.Index] = TiedSpace;
        return tied;
    }

    /// <summary>Both fonts draw the sign between thousands as a comma on the line; it belongs up where the digits end.</summary>
    private static ReadOnlySpan<char> HighThousands(ReadOnlySpan<char> text) => text.Contains(Thousands) ? text.ToString().Replace(Thousands, '’') : text;

    /// <summary>The text library counts whole code points, we count letters as strings do.</summary>
    private static int[] PlacesOf(ReadOnlySpan<char> text, int codePoints)
    {
        if (_places is null || _places.Length <= codePoints) _places = new int[Math.Max(64, 2 * codePoints)];
        var places = _places;
        for (int i = 0, at = 0; i <= codePoints; i++)
        {
            places[i] = at;
            if (at < text.Length) at += SizeOf(text, at);
        }
        return places;
    }

    private static int SizeOf(ReadOnlySpan<char> text, int place) => char.IsHighSurrogate(text[place]) && place + 1 < text.Length ? 2 : 1;

    /// <summary>How far the baseline lies below the middle that the eye sees: digits are taller than most words.</summary>
    private static float MiddleOf(ReadOnlySpan<char> text, TextStyle style)
    {
        var words = false;
        foreach (var letter in text) words |= char.IsLetter(letter);
        return Fonts.DigitHeight(style.Font) * (words ? 0.43f : 0.5f);
    }

    private static void Measure(FontRun run, int[] places, TextStep[] steps, float x, int line)
    {
        var end = run.Direction == TextDirection.RTL ? run.XCoord : run.XCoord + run.Width;
        for (var i = run.End - 1; i >= run.Start; i--)
        {
            var lead = run.GetXCoordOfCodePointIndex(i);
            for (var place = places[i + 1] - 1; place >= places[i]; place--)
                steps[place] = new TextStep { Line = line, Lead = x + (place == places[i] ? lead : end), Trail = x + end };
            end = lead;
        }
    }

    private static void Finish(TextStep[] steps, TextLetters letters)
    {
        for (var i = 0; i < steps.Length; i++)
        {
            ref var step = ref steps[i];
            (step.Letter, step.Source) = (letters.Text[i], letters.Source(i));
            if (step.Letter == '\n') step.Trail = step.Lead;
            // "لا" is one glyph; the caret stands between its letters all the same.
            if (i > 0 && step.Lead == step.Trail && char.IsLetter(step.Letter) && char.IsLetter(steps[i - 1].Letter) && steps[i - 1].Line == step.Line)
                steps[i - 1].Trail = step.Lead = (steps[i - 1].Lead + step.Trail) / 2;
        }
    }
}
