namespace Cowbell;

/// <summary>The room that a text has, and the ways to get it in: wrap, shrink, leave words out.</summary>
readonly record struct TextRoom(float Width, float Height, TextStyle Style)
{
    const float SizeStep = 0.5f;

    public bool Holds(TypesetText text) =>
        text.Width <= Width + LineSetter.Tolerance && text.Height <= Height + LineSetter.Tolerance && (Style.MaxLines == 0 || text.LineCount <= Style.MaxLines);

    public TypesetText Fit(TextLetters letters)
    {
        var shrinks = Style.MinSize > 0 && Style.MinSize < Style.Size;
        var text = Set(letters, Style.Size);
        if (Holds(text) && !(shrinks && text.BreaksWord)) return text;

        var size = shrinks ? Style.MinSize : Style.Size;
        if (shrinks)
        {
            var (room, min) = (this, size);
            if (Largest((int)((Style.Size - min) / SizeStep), step => room.Set(letters, min + step * SizeStep), wholeWords: true) is { } fitting) return fitting;
            text = Set(letters, size);
            if (Holds(text)) return text;
        }
        return Style.Ellipsis ? Cut(letters, size) : text;
    }

    /// <summary>Leaves out words from the end until the rest and "…" have room; letters only where the first word is too long.</summary>
    TypesetText Cut(TextLetters letters, float size)
    {
        var room = this;
        var ends = new List<int>();
        for (var i = 1; i < letters.Count; i++)
            if (char.IsWhiteSpace(letters.Text[i]) && !char.IsWhiteSpace(letters.Text[i - 1])) ends.Add(i);
        var cut = Largest(ends.Count - 1, i => room.Set(letters.CutAfter(ends[i]), size), wholeWords: true)
            ?? Largest(letters.Count - 1, i => room.Set(letters.CutAfter(i), size), wholeWords: false)
            ?? Set(letters.CutAfter(0), size);
        cut.IsCut = true;
        return cut;
    }

    /// <summary>The last of growing texts, from 0 to a highest number, that has room.</summary>
    TypesetText? Largest(int high, Func<int, TypesetText> make, bool wholeWords)
    {
        TypesetText? best = null;
        for (var low = 0; low <= high;)
        {
            var middle = (low + high) / 2;
            var text = make(middle);
            if (Holds(text) && !(wholeWords && text.BreaksWord)) (best, low) = (text, middle + 1);
            else high = middle - 1;
        }
        return best;
    }

    TypesetText Set(TextLetters letters, float size) => LineSetter.Set(letters, Style, size / Style.Size, Style.MaxLines == 1 ? float.PositiveInfinity : Width);
}
