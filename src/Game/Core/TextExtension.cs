namespace Cowbell.Game.Core;

/// <summary>Lets a text appear as if it were being spoken.</summary>
public static class TextExtension
{
    /// <summary>Letter by letter or word by word; null where there is nothing to say. It ends with its label.</summary>
    public static Tween? DoText(this Label text, string? textToDisplay, double timeToDisplay, bool wordByWord = false)
    {
        text.Text = "";
        if (string.IsNullOrEmpty(textToDisplay)) return null;
        var steps = Steps(textToDisplay, wordByWord).ToArray();
        return text.Tween((label, value) =>
        {
            var step = (int)value;
            label.Text = step >= steps.Length ? textToDisplay : textToDisplay[..steps[step]] + (wordByWord ? " " : "");
        }, 0, steps.Length, timeToDisplay);
    }

    /// <summary>The lengths at which the text pauses.</summary>
    private static IEnumerable<int> Steps(string text, bool wordByWord)
    {
        for (var length = wordByWord ? 0 : 1; length < text.Length; length++)
            if (wordByWord ? text[length] == ' ' : !char.IsHighSurrogate(text[length - 1])) yield return length;
        yield return text.Length;
    }
}
