using System.Runtime.InteropServices;
using SkiaSharp;

namespace Cowbell;

/// <summary>What tags say about a stretch of letters.</summary>
sealed record TextLook(float Size, int Weight, SKColor Color, string? Picture = null)
{
    /// <summary>Whether letters of both are shaped together; colours make no difference.</summary>
    public bool ShapesLike(TextLook other) => ReferenceEquals(this, other) || (Size == other.Size && Weight == other.Weight && Picture is null && other.Picture is null);
}

/// <summary>A text without its tags: letters, where each came from, and how it looks.</summary>
sealed class TextLetters
{
    /// <summary>Stands for an inline picture.</summary>
    public const char Picture = '\uFFFC';

    /// <summary>Signs without a picture of their own: what stands between two isolates keeps its direction to itself.</summary>
    public const char Isolate = '\u2066', EndIsolate = '\u2069', Joiner = '\u200D';

    private readonly List<char> _letters;
    private readonly List<int> _sources;

    /// <summary>Each with the first letter that has it: as a rule all have the same.</summary>
    private readonly List<(int First, TextLook Look)> _looks = new(1);

    public TextLetters(int capacity) => (_letters, _sources) = (new(capacity), new(capacity));

    public int Count => _letters.Count;
    public ReadOnlySpan<char> Text => CollectionsMarshal.AsSpan(_letters);

    /// <summary>Place in the text as it was given; -1 for signs that the typesetter added.</summary>
    public int Source(int index) => _sources[index];

    public TextLook Look(int index)
    {
        var place = _looks.Count - 1;
        while (_looks[place].First > index) place--;
        return _looks[place].Look;
    }

    public void Clear()
    {
        _letters.Clear();
        _sources.Clear();
        _looks.Clear();
    }

    public void Add(char letter, int source, TextLook look)
    {
        if (_looks.Count == 0 || !ReferenceEquals(_looks[^1].Look, look)) _looks.Add((Count, look));
        _letters.Add(letter);
        _sources.Add(source);
    }

    public void Add(TextLetters other, int index) => Add(other._letters[index], other._sources[index], other.Look(index));

    /// <summary>The first letters and "…", without the space or comma before it.</summary>
    public TextLetters CutAfter(int count)
    {
        while (count > 0 && (char.IsWhiteSpace(_letters[count - 1]) || _letters[count - 1] is '،' or ',' or '؛' or ';' or ':' or '.' or '…' or '\u200C' || char.IsHighSurrogate(_letters[count - 1]))) count--;
        var cut = new TextLetters(count + 1);
        for (var i = 0; i < count; i++) cut.Add(this, i);
        cut.Add('…', _sources[count], Look(Math.Max(count - 1, 0)) with { Picture = null });
        return cut;
    }

    /// <summary>The same with a new line in place of a space.</summary>
    public TextLetters BrokenAt(int space)
    {
        var broken = new TextLetters(Count);
        for (var i = 0; i < Count; i++) broken.Add(i == space ? '\n' : _letters[i], _sources[i], Look(i));
        return broken;
    }

    /// <summary>Letters are shaped look by look; a joiner on both sides keeps a word whole whose half is bold.</summary>
    public TextLetters JoinedAcrossLooks()
    {
        TextLetters? joined = null;
        for (var i = 0; i < Count; i++)
        {
            if (i > 0 && !Look(i).ShapesLike(Look(i - 1)) && JoinsNext(_letters[i - 1]) && IsPersian(_letters[i]))
            {
                if (joined is null)
                {
                    joined = new TextLetters(Count + 8);
                    for (var j = 0; j < i; j++) joined.Add(this, j);
                }
                joined.Add(Joiner, -1, Look(i - 1));
                joined.Add(Joiner, -1, Look(i));
            }
            joined?.Add(this, i);
        }
        // The text library sees joiners as foreign to a Persian word unless the text has a stretch of its own direction.
        joined?.Add(Isolate, -1, _looks[^1].Look with { Picture = null });
        joined?.Add(EndIsolate, -1, _looks[^1].Look with { Picture = null });
        return joined ?? this;
    }

    private static bool IsPersian(char letter) => letter is >= '\u0620' and <= '\u06D3' && char.IsLetter(letter);

    private static bool JoinsNext(char letter) => IsPersian(letter) && !"ءآأؤإاةدذرزژوٱۀ".Contains(letter);
}
