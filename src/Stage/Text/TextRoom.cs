namespace Cowbell;

/// <summary>The room that a text has, and the ways to get it in: wrap, shrink, leave words out.</summary>
readonly record struct TextRoom(float Width, float Height, TextStyle Style)
{
    private const float SizeStep = 0.5f;

    /// <summary>Whoever looks for the best width of a bubble asks for many in which the same lines are found.</summary>
    [ThreadStatic] private static (TextLetters Letters, float Size, float Width, int Lines, TypesetText Text) _balanced;

    public bool Holds(TypesetText text) =>
        text.Width <= Width + LineSetter.Tolerance && text.Height <= Height + LineSetter.Tolerance && (Style.MaxLines == 0 || text.LineCount <= Style.MaxLines);

    public TypesetText Fit(TextLetters letters)
    {
        var (room, size) = (this, Style.Size);
        var text = Set(letters, size);
        if (Style.MinSize > 0 && Style.MinSize < size && !(Holds(text) && !text.BreaksWord))
        {
            var smallest = Style.MinSize;
            var steps = (int)((size - smallest) / SizeStep);
            // One line grows with its letters, so the size that fits it is nearly known.
            var likely = Style.MaxLines == 1 ? (int)((size * Width / text.Width - smallest) / SizeStep) : steps / 2;
            var found = Largest(steps, step => room.Set(letters, smallest + step * SizeStep), wholeWords: true, out var fitting, likely);
            size = smallest + Math.Max(found, 0) * SizeStep;
            text = fitting ?? Set(letters, size);
        }
        return Holds(text) ? Balanced(letters, size, text) : Style.Ellipsis ? Cut(letters, size) : text;
    }

    /// <summary>The lines of a centred or short text are made about as long as one another, so that no word stands alone below. Two sentences get a line each.</summary>
    private TypesetText Balanced(TextLetters letters, float size, TypesetText text)
    {
        if ((Style.Align != TextAlign.Center && text.LineCount > 3) || text.LineCount < 2 || Style.MaxLines == 1 || text.BreaksWord) return text;
        if (text.LineCount == 2 && SpaceBetweenSentences(letters.Text) is > 0 and var space
            && LineSetter.Set(letters.BrokenAt(space), Style, size / Style.Size, Width) is { LineCount: 2, BreaksWord: false } apart) return apart;
        if (_balanced.Letters == letters && (_balanced.Size, _balanced.Width, _balanced.Lines) == (size, text.Width, text.LineCount)) return _balanced.Text;
        var (narrow, wide) = (text.Width / 2, text.Width);
        while (wide - narrow > size / 2)
        {
            var middle = (narrow + wide) / 2;
            if (LineSetter.CountLines(letters, Style, size / Style.Size, middle) == (text.LineCount, false)) wide = middle;
            else narrow = middle;
        }
        if (wide == text.Width) return text;
        _balanced = (letters, size, text.Width, text.LineCount, LineSetter.Set(letters, Style, size / Style.Size, wide));
        return _balanced.Text;
    }

    /// <summary>Where a text falls into two sentences of which none is much shorter than the other; -1 where it doesn't.</summary>
    private static int SpaceBetweenSentences(ReadOnlySpan<char> text)
    {
        for (var i = Math.Max(1, text.Length / 3); i < text.Length * 2 / 3; i++)
            if (text[i] == ' ' && text[i - 1] is '.' or '؟' or '?' or '!' or '…') return i;
        return -1;
    }

    /// <summary>Leaves out words from the end until the rest and "…" have room; letters only where the first word is too long.</summary>
    private TypesetText Cut(TextLetters letters, float size)
    {
        var room = this;
        var ends = new List<int>();
        for (var i = 1; i < letters.Count; i++)
            if (char.IsWhiteSpace(letters.Text[i]) && !char.IsWhiteSpace(letters.Text[i - 1])) ends.Add(i);
        if (Largest(ends.Count - 1, i => room.Set(letters.CutAfter(ends[i]), size), wholeWords: true, out var cut) < 0)
            Largest(letters.Count - 1, i => room.Set(letters.CutAfter(i), size), wholeWords: false, out cut);
        cut ??= Set(letters.CutAfter(0), size);
        cut.IsCut = true;
        return cut;
    }

    /// <summary>The last of growing texts, from 0 to a highest number, that has room; -1 if none has.</summary>
    /// <param name="likely">The number to look at first, and then its neighbour.</param>
    private int Largest(int high, Func<int, TypesetText> make, bool wholeWords, out TypesetText? best, int? likely = null)
    {
        best = null;
        var found = -1;
        var next = Math.Clamp(likely ?? high / 2, 0, Math.Max(high, 0));
        for (var (low, tried) = (0, 0); low <= high; tried++)
        {
            var text = make(next);
            var holds = Holds(text) && !(wholeWords && text.BreaksWord);
            if (holds) (best, found, low) = (text, next, next + 1);
            else high = next - 1;
            next = tried > 0 || likely is null ? (low + high) / 2 : holds ? low : high;
        }
        return found;
    }

    private TypesetText Set(TextLetters letters, float size) => LineSetter.Set(letters, Style, size / Style.Size, Style.MaxLines == 1 ? float.PositiveInfinity : Width);
}
