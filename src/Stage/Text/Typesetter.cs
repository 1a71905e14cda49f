namespace Cowbell;

/// <summary>Sets one text into its room, and remembers it while text, style and room stay the same. Whoever shows a text keeps one.</summary>
public sealed class Typesetter
{
    private string? _text;
    private TextStyle? _style;
    private bool _tags;
    private TextLetters _letters = null!;
    private TypesetText _whole = null!;
    private (float Width, float Height) _room;
    private TypesetText? _fitted;

    /// <param name="tags">False for what players write: then "&lt;b&gt;" is three letters.</param>
    public TypesetText Set(string text, TextStyle style, float width = float.PositiveInfinity, float height = float.PositiveInfinity, bool tags = true)
    {
        if (text != _text || tags != _tags || style != _style)
        {
            (_text, _style, _tags, _fitted) = (text, style, tags, null);
            (_letters, _whole) = TextMemory.Here.Set(text, style, tags);
        }
        if (new TextRoom(width, height, style).Holds(_whole)) return _whole;
        if (_fitted is not null && _room == (width, height)) return _fitted;
        _room = (width, height);
        return _fitted = TextMemory.Here.Fit(_whole, _letters, style, width, height);
    }
}
