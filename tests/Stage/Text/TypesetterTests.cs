/*
 * Checks the typesetter: tags, digits, shrinking, cutting, line breaks, joined letters and
 * drawing. `Set` lays out a text in a style and a given room, and the result is read back as a
 * string, measured or drawn to a bitmap. Widths depend on the fonts of the machine, so rooms and
 * expected widths are often measured from other texts instead of being written as numbers.
 */
using SkiaSharp;

namespace Cowbell.Tests;

public sealed class TypesetterTests
{
    private static readonly TextStyle _body = new();
    private static readonly TextStyle _heading = new() { Font = TextFont.Heading };

    /// <summary>
    /// The second string is the text as set: tags gone, a picture as U+FFFC and digits in Persian.
    /// 1.5 gets a decimal sign, but 1.2.3 is no number and keeps its dots. Tags that are unknown,
    /// have a bad value or close nothing stay as they were written.
    /// </summary>
    [Theory]
    [InlineData("<color=red>12</color>/50", "۱۲/۵۰")]
    [InlineData("<b>یک<size=120%><color=#FF00FF80>دو</b></size> سه", "یکدو سه")]
    [InlineData("یک<br>دو <sprite name=coin>", "یک\nدو \uFFFC")]
    [InlineData("<sprite=\"CurrencyAtlas\" name=\"coin\"> 1,200", "\uFFFC ۱٬۲۰۰")]
    [InlineData("a < b > c", "a < b > c")]
    [InlineData("یک</color> <color=nocolour>دو <size=> <foo> <", "یک</color> <color=nocolour>دو <size=> <foo> <")]
    [InlineData("12,450 و 1.5 و 1.2.3 و x3 و ٤", "۱۲٬۴۵۰ و ۱٫۵ و ۱.۲.۳ و ×۳ و ۴")]
    public void Tags_are_obeyed_or_stay_text(string text, string read) => Assert.Equal(read, new Typesetter().Set(text, _body).ToString());

    [Fact]
    public void What_players_write_has_no_tags()
    {
        const string name = "<size=900>من";
        // The digits come back unchanged as well, unlike those in a text with tags.
        Assert.Equal(name, new Typesetter().Set(name, _body, tags: false).ToString());
    }

    [Theory]
    [InlineData("عوض کردن گروه و برگشتن به ده", 1, 400, 90)]
    [InlineData("این یکی گرگ داره. «برو» رو بزن تا گروهت راه بیفتد و برگردد.", 0, 400, 130)]
    [InlineData("نمی‌خواهمشان", 0, 150, 300)]
    public void A_text_shrinks_just_as_far_as_it_must(string text, int lines, float width, float height)
    {
        var style = _heading with { Size = 84, MinSize = 10, MaxLines = lines };
        var fitted = new Typesetter().Set(text, style, width, height);
        // The string has a break where a line wraps, and the space before it is kept. Taking out
        // the breaks must give back the whole text, so shrinking has cut nothing.
        Assert.Equal(text, fitted.ToString().Replace("\n", ""));
        Assert.True(fitted.Width <= width + 1 && fitted.Height <= height + 1, $"{fitted.Width}×{fitted.Height}");

        // A line is 1.5 times as high as its letters, so the chosen size follows from the height:
        // 126 for two lines gives 42.
        var size = fitted.Height / fitted.LineCount / 1.5f;
        // One step larger must break a limit or need another line, or the text was shrunk too far.
        // `MinSize` 0 keeps this one from being shrunk in turn.
        var larger = new Typesetter().Set(text, style with { Size = size + 1, MinSize = 0 }, width, height);
        Assert.True(larger.Width > width || larger.Height > height || larger.LineCount > fitted.LineCount, $"{size} could be larger");
    }

    /// <summary>
    /// `room` is a text whose width is the room given. In the first two cases it is a little wider
    /// than the result, enough for part of what follows, which must not appear. A comma before the
    /// cut goes too, and a text that fits gets no dots.
    /// </summary>
    [Theory]
    [InlineData("کدخدا دارد تازه‌اش را می‌نویسد، فردا بیا", 1, "کدخدا دارد تازه‌اش را…م", "کدخدا دارد تازه‌اش را…")]
    [InlineData("کدخدا دارد می‌نویسد، فردا دوباره بیا", 1, "کدخدا دارد می‌نویسد…، ف", "کدخدا دارد می‌نویسد…")]
    [InlineData("این کارت سه حریف را با هم نمی‌ترساندشان و بعد می‌خندد", 2, "این کارت سه حریف", "این کارت سه حریف را با هم…")]
    [InlineData("جان", 1, "جانان", "جان")]
    public void A_cut_text_ends_after_a_whole_word(string text, int lines, string room, string read)
    {
        // Not every machine has the game's own fonts.
        var width = new Typesetter().Set(room, _body).Width;
        var cut = new Typesetter().Set(text, _body with { MaxLines = lines, Ellipsis = true }, width);
        Assert.Equal(read, cut.ToString());
        Assert.Equal(read != text, cut.IsCut);
        Assert.True(cut.Width <= width + 1 && cut.LineCount <= lines);
    }

    [Theory]
    [InlineData(TextAlign.Center)]
    [InlineData(TextAlign.Right)]
    public void A_short_text_leaves_no_word_alone(TextAlign align)
    {
        const string text = "گرم است و ضربه را می‌خورد، بیشتر گرم است.";
        // 85% of the width on one line, so a second line is needed. Filling the first would leave
        // little for the second.
        var room = new Typesetter().Set(text, _heading).Width * 0.85f;
        var set = new Typesetter().Set(text, _heading with { Align = align }, room);
        Assert.Equal(2, set.LineCount);
        // `Width` is that of the widest line. Below 0.8 * 0.85 = 0.68 of the whole text, the two
        // lines must be fairly even.
        Assert.True(set.Width < room * 0.8, $"{set.Width} of {room}");
    }

    /// <summary>Each would fall into more even lines.</summary>
    [Theory]
    [InlineData("برو ۳ ضربه‌گیر", "۳ ضربه‌گیر")]
    [InlineData("Win 3 battles", "3 battles")]
    [InlineData("به سطح ۱۴ می‌رسد", "به سطح ۱۴")]
    public void A_number_stays_with_what_it_counts_or_stands_behind(string text, string longestLine)
    {
        // Just too narrow for one line, so there is exactly one break to place.
        var set = new Typesetter().Set(text, _body, new Typesetter().Set(text, _body).Width * 0.95f);
        Assert.Equal(2, set.LineCount);
        // The widest line has the width of the expected words, which shows where the break fell.
        Assert.Equal(new Typesetter().Set(longestLine, _body).Width, set.Width, 1.0);
    }

    [Fact]
    public void Where_a_number_and_its_word_have_no_room_together_each_has_its_line()
    {
        // Room for the word alone: keeping the number beside it would overflow, so here the rule
        // gives way.
        var room = new Typesetter().Set("تجربه.", _body).Width;
        Assert.Equal((2, room), (new Typesetter().Set("1800 تجربه.", _body, room).LineCount, new Typesetter().Set("1800 تجربه.", _body, room).Width));
    }

    [Fact]
    public void Two_centred_sentences_have_a_line_each()
    {
        const string first = "کار جابه‌جایی نیمه ماند.", text = first + " یک بار دیگر بزن.";
        // 90% of the room for both sentences forces a break, and it has to fall between them, even
        // if other lines would be more even.
        var centred = new Typesetter().Set(text, _heading with { Align = TextAlign.Center }, new Typesetter().Set(text, _heading).Width * 0.9f);
        Assert.Equal((2, new Typesetter().Set(first, _heading).Width), (centred.LineCount, centred.Width));

        // A space and one letter are no sentences.
        Assert.Equal(2, new Typesetter().Set(" گ", _heading with { Align = TextAlign.Center }, new Typesetter().Set("گ", _heading).Width).LineCount);
    }

    [Fact]
    public void Words_stay_joined_where_their_look_changes()
    {
        float Width(string text) => new Typesetter().Set(text, _body).Width;
        // Letters shaped apart would lose their joined forms and change the width. The slightly
        // different size forces a change of look, and the tolerance covers its own small effect.
        Assert.Equal(Width("سطس"), Width("س<size=36.01>ط</size>س"), 0.1);
        // ا joins the letter before it but not the one after, so the last letter has to stand
        // alone here.
        Assert.Equal(Width("ساس"), Width("س<size=36.01>ا</size>س"), 0.1);
        Assert.Equal(Width("سطس"), Width("س<color=red>ط</color>س"), 0.01);
    }

    [Fact]
    public void A_letter_that_the_heading_font_lacks_comes_from_another()
    {
        // U+E123 is for private use and shows what a missing letter looks like. If № had no font
        // either, the two pictures would be the same.
        Assert.NotEqual(Picture("\uE123"), Picture("№"));

        static string Picture(string text)
        {
            using var bitmap = new SKBitmap(80, 60);
            using var canvas = new SKCanvas(bitmap);
            new Typesetter().Set(text, _heading).Draw(canvas, SKRect.Create(80, 60));
            return Convert.ToHexString(bitmap.Bytes);
        }
    }

    [Theory]
    [InlineData("<sprite name=coin>12 <b>س</b>کهٔ <sprite name=bell>", 500, "coin bell")]
    [InlineData("<sprite name=coin> سکه‌های بسیار", 90, "coin")]
    public void Pictures_stand_inside_the_text_once(string text, float width, string names)
    {
        using var canvas = new SKCanvas(new SKBitmap(10, 10));
        var (drawn, box) = (new List<string>(), SKRect.Create(width, 60));
        // Draw hands each picture's name and place to this callback. In the narrow case the text
        // is cut, and the coin must still come exactly once.
        new Typesetter().Set(text, _body with { MaxLines = 1, Ellipsis = true }, width).Draw(canvas, box, 1, (_, name, place, _) =>
        {
            drawn.Add(name);
            Assert.True(box.Contains(place), $"{name} at {place}");
        });
        Assert.Equal(names, string.Join(' ', drawn));
    }

    [Fact]
    public void Outlines_never_cover_the_neighbouring_colour()
    {
        using var bitmap = new SKBitmap(300, 120);
        using var canvas = new SKCanvas(bitmap);
        var style = _heading with { Size = 80, Outline = 0.3f, OutlineColor = SKColors.Black };
        int Count(string text, SKColor color)
        {
            // The bitmap is shared, so the last text has to go before counting.
            canvas.Clear();
            new Typesetter().Set(text, style).Draw(canvas, SKRect.Create(300, 120));
            // Exact matches leave out the blended pixels at the edges.
            return bitmap.Pixels.Count(x => x == color);
        }
        var plain = Count("سسس", style.Color);
        // Red and the style's own colour together must fill nearly as much as the word in one
        // colour. An outline drawn over a neighbour would take pixels from that sum.
        Assert.InRange(Count("<color=#FF0000>س</color>س<color=#FF0000>س</color>", SKColors.Red) + Count("<color=#FF0000>س</color>س<color=#FF0000>س</color>", style.Color), plain * 0.95, plain);
    }

    [Fact]
    public void Texts_are_the_same_from_many_threads()
    {
        string[] texts = ["می‌رود", "سطح 12 از 40", "John x25 برد", "لا <b>إله</b> ✓", "سه گاز پشت سر هم، هر کدام 30٪ آسیب."];
        // Measured one after another first, as the widths to expect.
        var alone = texts.Select(x => new Typesetter().Set(x, _heading, 200).Width).ToArray();
        // Every run has its own typesetter, so a difference would come from something they share.
        // Each text is set 80 times, and widths must match exactly.
        Parallel.For(0, 400, new ParallelOptions { MaxDegreeOfParallelism = 4 }, i => Assert.Equal(alone[i % texts.Length], new Typesetter().Set(texts[i % texts.Length], _heading, 200).Width));
    }

    [Fact]
    public void Drawing_allocates_nothing()
    {
        using var canvas = new SKCanvas(new SKBitmap(300, 100));
        // One typesetter for all frames, as what it keeps from one to the next is what makes this
        // possible.
        var set = new Typesetter();
        var style = _heading with { Outline = 0.27f };
        void Frame() => set.Set("<color=red>12</color>/50 سکه", style, 300, 100).Draw(canvas, SKRect.Create(300, 100), 0.5f);
        // Fills whatever is kept between frames before measuring begins.
        for (var i = 0; i < 100; i++) Frame();
        Assert.Equal(0, Memory.TakenBy(() => { for (var i = 0; i < 100; i++) Frame(); }));
    }
}
