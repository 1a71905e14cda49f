/*
 * Checks the two halves of a text field: where the typesetter puts carets and selections, and how
 * `TextEntry` changes its text. The two share nothing but places in the string, counted in chars.
 * Persian text with marks, joiners, emoji and Latin words makes chars, letters and positions on
 * the screen differ, which is what these tests are about.
 */
namespace Cowbell.Tests;

public sealed class TextFieldTests
{
    private static readonly TextStyle _style = new();

    [Theory]
    [InlineData("سلام بالا، می‌رود")]
    [InlineData("بُز John را 12 بار زد")]
    [InlineData("یک خط بلند که باید بشکند و یک خط دیگر هم دارد")]
    [InlineData("یک\nدو\n")]
    [InlineData("")]
    public void A_tap_on_a_caret_finds_its_place(string text)
    {
        var set = new Typesetter().Set(text, _style, 240, tags: false);
        var entry = new TextEntry { TakesLines = true };
        entry.Set(text);
        // `Set` leaves the caret at the end, so it has to go back first.
        entry.MoveTo(0);
        // Ends when a step no longer moves the caret. Starting from -1 lets the empty text have
        // its one round too.
        for (var last = -1; last != entry.Caret; entry.Step(1))
        {
            last = entry.Caret;
            var caret = set.CaretAt(last);
            var found = set.PlaceAt(caret.Left, caret.MidY);
            // Two places may share one spot where directions meet, or where a line wraps.
            Assert.Equal(caret, set.CaretAt(found));
        }
    }

    [Fact]
    public void Carets_and_selection_follow_the_reading_direction()
    {
        var set = new Typesetter().Set("سلام Ali", _style, tags: false);
        Assert.True(set.RightToLeft);
        // The text reads from the right, so its first caret stands at the right edge.
        Assert.Equal(set.Width, set.CaretAt(0).Left, 0.01);
        Assert.True(set.CaretAt(1).Left > set.CaretAt(2).Left && set.CaretAt(3).Left > set.CaretAt(4).Left, "a ligature has a place inside");
        // Within the Latin word carets go to the right again.
        Assert.True(set.CaretAt(6).Left < set.CaretAt(7).Left);
        Assert.Single(set.Selection(0, 8));
        // From the third letter up to and including the A. On screen the rest of the Latin word
        // lies between the two ends, so one stretch of text needs two boxes.
        Assert.Equal(2, set.Selection(2, 6).Count);
    }

    [Fact]
    public void Typing_keeps_letters_whole_and_ends_at_the_limit()
    {
        var changes = 0;
        var entry = new TextEntry { MaxLength = 6 };
        entry.Changed += () => changes++;
        entry.Set("بُز");
        // `Set` puts the caret at the end and raises no event.
        Assert.Equal((3, 0), (entry.Caret, changes));

        entry.Insert("🐄می\n\u202Eرود");
        // The limit counts whole letters: ب with its mark, ز, the cow, م, ی and a space are six,
        // though they take 8 chars. The line break became the space and the direction mark was
        // dropped.
        Assert.Equal(("بُز🐄می ", 1), (entry.Text, changes));
        entry.Insert("x");
        Assert.Equal(1, changes);

        entry.MoveTo(3);
        entry.DeleteForward();
        // The cow's two chars go together, and so does ب with its mark below.
        Assert.Equal("بُزمی ", entry.Text);
        entry.DeleteBack();
        entry.DeleteBack();
        Assert.Equal(("می ", 0, 4), (entry.Text, entry.Caret, changes));

        // A whole book in the clipboard holds nobody up.
        entry.Insert(new string('x', 1_000_000));
        // Three letters were left, so three fit in, at the caret.
        Assert.Equal("xxxمی ", entry.Text);
    }

    [Fact]
    public void Words_are_stepped_selected_and_cut()
    {
        var entry = new TextEntry();
        entry.Set("بز، کارت‌ها را می‌برد");
        entry.Step(-1, word: true);
        entry.Step(-1, word: true, select: true);
        // A step by words stops at the beginning of a word, so the space behind it is selected
        // too.
        Assert.Equal("را ", entry.Selected);
        entry.MoveTo(4);
        entry.Step(1, word: true, select: true);
        Assert.Equal("کارت‌ها ", entry.Cut());
        Assert.Equal("بز، را می‌برد", entry.Text);
        // The joiner at the end is deleted alone and the letter before it stays.
        entry.Set("می‌");
        entry.DeleteBack();
        Assert.Equal("می", entry.Text);
    }
}
