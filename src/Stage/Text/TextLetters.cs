using SkiaSharp;

namespace Cowbell;

/// <summary>What tags say about a stretch of letters. Stretches are told apart by reference.</summary>
sealed record TextLook(float Size, int Weight, SKColor Color, string? Picture = null);

/// <summary>A text without its tags: letters, where each came from, and how it looks.</summary>
sealed class TextLetters
{
    /// <summary>Stands for an inline picture.</summary>
    public const char Picture = '\uFFFC';

    readonly List<char> _letters;
    readonly List<int> _sources;
    readonly List<TextLook> _looks;

    public TextLetters(int capacity) => (_letters, _sources, _looks) = (new(capacity), new(capacity), new(capacity));

    public int Count => _letters.Count;
    public ReadOnlySpan<char> Text => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_letters);

    /// <summary>Place in the text as it was given; -1 for signs that the typesetter added.</summary>
    public int Source(int index) => _sources[index];

    public TextLook Look(int index) => _looks[index];

    public void Add(char letter, int source, TextLook look)
    {
        _letters.Add(letter);
        _sources.Add(source);
        _looks.Add(look);
    }

    public void Add(TextLetters other, int index) => Add(other._letters[index], other._sources[index], other._looks[index]);

    /// <summary>The first letters and "…", without the space or comma before it.</summary>
    public TextLetters CutAfter(int count)
    {
        while (count > 0 && (char.IsWhiteSpace(_letters[count - 1]) || _letters[count - 1] is '،' or ',' or '؛' or ';' or ':' or '.' or '…' or '\u200C' || char.IsHighSurrogate(_letters[count - 1]))) count--;
        var cut = new TextLetters(count + 1);
        for (var i = 0; i < count; i++) cut.Add(this, i);
        cut.Add('…', _sources[count], _looks[Math.Max(count - 1, 0)]);
        return cut;
    }
}
