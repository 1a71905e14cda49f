namespace Cowbell;

/// <summary>
/// The texts that were set last on a thread, without any limit to their room: names, small numbers and signs come again and again,
/// and setting one takes as much memory as some frames together.
/// </summary>
internal sealed class TextMemory
{
    private const int Most = 600;

    [ThreadStatic] private static TextMemory? _here;

    private readonly Dictionary<(string Text, TextStyle Style, bool Tags, bool FromLeft), (TextLetters, TypesetText)> _known = new(Most);

    public static TextMemory Here => _here ??= new TextMemory();

    public (TextLetters Letters, TypesetText Whole) Set(string text, TextStyle style, bool tags)
    {
        var key = (text, style, tags, TextOrder.IsFromLeft);
        if (_known.TryGetValue(key, out var known)) return known;
        if (_known.Count == Most) _known.Clear();
        var letters = TextTags.Read(text, style, tags);
        return _known[key] = (letters, LineSetter.Set(letters, style, 1, float.PositiveInfinity));
    }
}
