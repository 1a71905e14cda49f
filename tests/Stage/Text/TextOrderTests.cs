/*
 * Checks the order in which mixed Persian and Latin text appears on the screen. `Seen` typesets a
 * text, asks for the box of each char and sorts the chars by their left edges.
 */
namespace Cowbell.Tests;

public sealed class TextOrderTests
{
    /// <summary>Each text with what an eye meets from left to right.</summary>
    [Theory]
    [InlineData("آسیب -30 شد", "دش -30 بیسآ")]
    [InlineData("جان +۵ شد", "دش +۵ ناج")]
    [InlineData("هر کدام ۳۰٪ آسیب.", ".بیسآ ۳۰٪ مادک ره")]
    [InlineData("-30 +5", "+5 -30")]
    [InlineData("سطح 12 از 40", "40 زا 12 حطس")]
    [InlineData("تا 12:34:05 و 3/10", "3/10 و 12:34:05 ات")]
    [InlineData("سکه x25", "x25 هکس")]
    [InlineData("قدرت 1,234.5!", "!1,234.5 تردق")]
    [InlineData("John Smith ۱۲ بار برد.", ".درب راب ۱۲ John Smith")]
    [InlineData("زبان C++ و (Level 12)", ")Level 12( و C++ نابز")]
    [InlineData("گفت «Hi, Ali!» و 50%+10%", "50%+10% و »Hi, Ali!« تفگ")]
    [InlineData("Ali_99 x25 گرفت", "تفرگ x25 Ali_99")]
    [InlineData("Hello, world! 12%", "Hello, world! 12%")]
    [InlineData("\u200EYou beat گورخر 3 times", "\u200EYou beat رخروگ 3 times")]
    public void Mixed_texts_read_in_order(string text, string seen) => Assert.Equal(seen, Seen(text));

    private static string Seen(string text)
    {
        var set = new Typesetter().Set(text, new TextStyle());
        // A char without exactly one box counts as 0, at the far left, and equal edges keep the
        // order of the text. The chars are the stored ones, so brackets that are mirrored when
        // drawn look turned round in the expected strings.
        return string.Concat(text.Select((letter, i) => (letter, Left: set.Selection(i, i + 1) is [var box] ? box.Left : 0)).OrderBy(x => x.Left).Select(x => x.letter));
    }
}
