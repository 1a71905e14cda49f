namespace Cowbell.Game.Core;

/// <summary>Lets a text appear as if it were being spoken.</summary>
[Kept("People here say a line at once.", nameof(DoText))]
public static class TextExtension
{
    /// <summary>Letter by letter or word by word; null where there is nothing to say. It ends with its label.</summary>
    public static Tween? DoText(this Label text, string? textToDisplay, double timeToDisplay, bool wordByWord = false)
    {
        text.Text = "";
        if (string.IsNullOrEmpty(textToDisplay)) return null;
        var spoken = Speak(textToDisplay, wordByWord);
        return text.Tween((label, share) => label.Text = spoken(share), 0, 1, timeToDisplay);
    }

    /// <summary>What has been said after a share of the time.</summary>
    public static Func<float, string> Speak(string text, bool wordByWord = false)
    {
        var steps = Steps(text, wordByWord).ToArray();
        return share => (int)(share * steps.Length) is var step && step < steps.Length ? text[..steps[step]] + (wordByWord ? " " : "") : text;
    }

    /// <summary>The lengths at which the text pauses.</summary>
    private static IEnumerable<int> Steps(string text, bool wordByWord)
    {
        for (var length = wordByWord ? 0 : 1; length < text.Length; length++)
            if (wordByWord ? text[length] == ' ' : !char.IsHighSurrogate(text[length - 1])) yield return length;
        yield return text.Length;
    }
}
