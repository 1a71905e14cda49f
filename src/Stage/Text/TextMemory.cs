namespace Cowbell;

/// <summary>
/// The texts that were set last on a thread: names, small numbers and signs come again and again, in the same room,
/// and setting one takes as much memory as some frames together.
/// </summary>
internal sealed class TextMemory
{
    private const int Most = 600;

    [ThreadStatic] private static TextMemory? _here;

    private readonly Dictionary<(string Text, TextStyle Style, bool Tags, bool FromLeft), (TextLetters, TypesetText)> _known = new(Most);
    private readonly Dictionary<(TypesetText Whole, float Width, float Height), TypesetText> _fitted = [];

    public static TextMemory Here => _here ??= new TextMemory();

    /// <summary>Without any limit to its room.</summary>
    public (TextLetters Letters, TypesetText Whole) Set(string text, TextStyle style, bool tags)
    {
        var key = (text, style, tags, TextOrder.IsFromLeft);
        if (_known.TryGetValue(key, out var known)) return known;
        if (_known.Count == Most)
        {
            _known.Clear();
            _fitted.Clear();
        }
        var letters = TextTags.Read(text, style, tags);
        return _known[key] = (letters, LineSetter.Set(letters, style, 1, float.PositiveInfinity));
    }

    /// <summary>The same text in a room that doesn't hold all of it in one line.</summary>
    public TypesetText Fit(TypesetText whole, TextLetters letters, TextStyle style, float width, float height)
    {
        if (_fitted.TryGetValue((whole, width, height), out var known)) return known;
        if (_fitted.Count == Most) _fitted.Clear();
        return _fitted[(whole, width, height)] = new TextRoom(width, height, style).Fit(letters);
    }
}
