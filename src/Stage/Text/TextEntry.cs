using System.Globalization;
using System.Text;

namespace Cowbell;

/// <summary>
/// What a text field edits: its text, caret and selection. It draws nothing; keys, pointer and clipboard come from the control.
/// Letters with their marks, and signs of two characters, are one step.
/// </summary>
public sealed class TextEntry
{
    private const char HalfSpace = '\u200C';

    /// <summary>After every change that came from the player.</summary>
    public event Action? Changed;

    public string Text { get; private set; } = "";
    public int Caret { get; private set; }

    /// <summary>The selection lies between here and the caret.</summary>
    public int Anchor { get; private set; }

    /// <summary>In letters as a reader counts them; 0 for no end.</summary>
    public int MaxLength { get; set; }

    public bool TakesLines { get; set; }

    public int SelectionStart => Math.Min(Caret, Anchor);
    public int SelectionEnd => Math.Max(Caret, Anchor);
    public string Selected => Text[SelectionStart..SelectionEnd];

    /// <summary>Sets the text from the game's side: nobody is told.</summary>
    public void Set(string text)
    {
        Text = Shorten("", Clean(text), "");
        Caret = Anchor = Text.Length;
    }

    /// <summary>Types or pastes in place of the selection, as much as has room.</summary>
    public void Insert(string text) => Replace(SelectionStart, SelectionEnd, Clean(text));

    /// <summary>Removes the selection and gives it to the clipboard.</summary>
    public string Cut()
    {
        var selected = Selected;
        Insert("");
        return selected;
    }

    public void DeleteBack(bool word = false)
    {
        // A half-space can be taken back without the letter that it follows.
        var start = !word && Caret > 0 && Text[Caret - 1] == HalfSpace ? Caret - 1 : PlaceBeside(Caret, -1, word);
        if (Caret == Anchor) Replace(start, Caret, "");
        else Insert("");
    }

    public void DeleteForward(bool word = false)
    {
        if (Caret == Anchor) Replace(Caret, PlaceBeside(Caret, 1, word), "");
        else Insert("");
    }

    /// <summary>Moves the caret by a letter or word, -1 or 1 in reading direction. Without selecting, a selection ends at its edge.</summary>
    public void Step(int direction, bool word = false, bool select = false)
    {
        if (select || word || Caret == Anchor) MoveTo(PlaceBeside(Caret, direction, word), select);
        else MoveTo(direction < 0 ? SelectionStart : SelectionEnd);
    }

    public void MoveTo(int place, bool select = false)
    {
        Caret = Steps().First(x => x >= Math.Min(place, Text.Length));
        if (!select) Anchor = Caret;
    }

    public void SelectAll() => (Anchor, Caret) = (0, Text.Length);

    private void Replace(int start, int end, string by)
    {
        var (before, after) = (Text[..start], Text[end..]);
        by = Shorten(before, by, after);
        if (start == end && by.Length == 0) return;
        Text = before + by + after;
        Caret = Anchor = start + by.Length;
        Changed?.Invoke();
    }

    private string Shorten(string before, string text, string after)
    {
        // One letter more than have room: the first may join the one before it.
        if (MaxLength > 0 && StringInfo.ParseCombiningCharacters(text) is var letters && letters.Length > MaxLength + 1) text = text[..letters[MaxLength + 1]];
        while (MaxLength > 0 && text.Length > 0 && new StringInfo(before + text + after).LengthInTextElements > MaxLength)
            text = text[..StringInfo.ParseCombiningCharacters(text)[^1]];
        return text;
    }

    /// <summary>Pasted text may bring signs that turn the direction of all that follows.</summary>
    private string Clean(string text)
    {
        var clean = new StringBuilder(text.Length);
        foreach (var letter in text.ReplaceLineEndings("\n"))
        {
            if (letter == '\n' && TakesLines) clean.Append(letter);
            else if (letter is '\n' or '\t') clean.Append(' ');
            else if (!char.IsControl(letter) && letter is not (>= '\u202A' and <= '\u202E' or >= '\u2066' and <= '\u2069')) clean.Append(letter);
        }
        return clean.ToString();
    }

    private int PlaceBeside(int place, int direction, bool word)
    {
        if (!word) return direction < 0 ? Steps().LastOrDefault(x => x < place) : Steps().First(x => x > place || x == Text.Length);
        if (direction < 0)
        {
            while (place > 0 && !IsWord(Text[place - 1])) place--;
            while (place > 0 && IsWord(Text[place - 1])) place--;
        }
        else
        {
            while (place < Text.Length && IsWord(Text[place])) place++;
            while (place < Text.Length && !IsWord(Text[place])) place++;
        }
        return place;
    }

    private IEnumerable<int> Steps() => StringInfo.ParseCombiningCharacters(Text).Append(Text.Length);

    private static bool IsWord(char letter) => letter == HalfSpace || !(char.IsWhiteSpace(letter) || char.IsPunctuation(letter));
}
