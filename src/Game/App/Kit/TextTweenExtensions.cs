using System.Globalization;

namespace Cowbell.Game.App.Kit;

/// <summary>Numbers that count, texts that roll over into others.</summary>
public static class TextTweenExtensions
{
    /// <summary>Counts from the number that stands there, or from 0.</summary>
    public static Tween DoNumberTween(this Label label, long endValue, double duration) =>
        label.DoNumberTween(long.TryParse(label.Text, NumberStyles.Any, CultureInfo.InvariantCulture, out var now) ? now : 0, endValue, duration);

    /// <param name="dress">Puts the number into words or colours.</param>
    public static Tween DoNumberTween(this Label label, long startValue, long endValue, double duration, Func<string, string>? dress = null) =>
        label.Tween((text, share) =>
        {
            // Whole numbers all the way: a wallet holds more than a share of 32 bits can tell apart.
            var value = share >= 1 ? endValue : startValue + (long)((endValue - (double)startValue) * share);
            var number = value.ToString("N0", CultureInfo.InvariantCulture);
            text.Text = dress?.Invoke(number) ?? number;
        }, 0, 1, duration);

    /// <summary>Rolls each letter over into the one that shall stand there.</summary>
    public static Tween DoTextChange(this Label label, string startingText, string endValue, double duration)
    {
        var length = Math.Max(startingText.Length, endValue.Length);
        var (from, to) = (startingText.PadRight(length), endValue.PadRight(length));
        return label.Tween((text, share) => text.Text = share >= 1 ? endValue
            : string.Create(length, (from, to, share), static (letters, way) =>
            {
                for (var i = 0; i < letters.Length; i++) letters[i] = (char)(way.from[i] + (way.to[i] - way.from[i]) * way.share);
            }), 0, 1, duration, Ease.Line);
    }
}
