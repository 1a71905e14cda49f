/*
 * Holds the texts by which the setting of Persian, numbers, foreign words, tags and shortened
 * lines is judged by eye. Each sample carries its own style and box size, so a drawing scene needs
 * nothing else to set it. Three base styles cover the usual cases, and a sample that needs
 * something else changes a copy through "with", which leaves the base as it is. TextsScene cuts
 * the list into sheets of twelve and writes each name above its box.
 */
namespace Cowbell.Workshop.Gallery;

/// <summary>A text in a box, as the gallery shows it.</summary>
public sealed record TextSample(string Name, string Text, TextStyle Style, float Width, float Height);

/// <summary>Texts that once came out wrong, or would first: each has its box, and a look tells whether it is right.</summary>
public static class TextSamples
{
    /// <summary>
    /// Sets nothing itself, so these samples follow the defaults of TextStyle and show at once when
    /// one of them changes.
    /// </summary>
    private static readonly TextStyle _body = new();
    /// <summary>
    /// Must stand above _number and All, because static initialisers run from top to bottom.
    /// Samples that change just the size keep the heading font, the centring and the line height
    /// from here.
    /// </summary>
    private static readonly TextStyle _title = new() { Font = TextFont.Heading, Size = 50, Align = TextAlign.Center, LineHeight = 1.2f };
    /// <summary>
    /// Takes font, centring and line height from _title, and differs in size and outline. A change
    /// to _title therefore also shows in the ratios, amounts and prices.
    /// </summary>
    private static readonly TextStyle _number = _title with { Size = 44, Outline = 0.27f };

    /// <summary>
    /// Must stay below the three styles: further up they would still be null, and the first "with"
    /// would throw. The order decides the sheet: the 47 samples fill three sheets of twelve and a
    /// fourth of eleven, and one put in the middle moves those after it. Columns there are 630
    /// apart, so a width above that would run into the next one. Some texts hold characters that
    /// can't be seen, such as the half-spaces in the first samples, which must survive editing, or
    /// the sample no longer tests anything.
    /// </summary>
    public static IReadOnlyList<TextSample> All { get; } =
    [
        new("half-spaces", "می‌رود، کارت‌ها، بزرگ‌تر، بچه‌هایشان، نمی‌خواهم", _body, 560, 110),
        new("half-spaces, heading", "خون‌ریزی و برق‌آسا", _title, 460, 70),
        new("story, wrapped", "سگ گله! سی ساله پای این گله‌ست و بیست و نه سالش رو بیدار بوده.", _body, 460, 170),
        new("hamza and marks", "هستهٔ قدرت، مرحلهٔ آخر، بُن، فعلاً، مسئول، رأی", _body, 460, 110),
        new("ligatures", "لا إله سلام بالا ملا کلاه الله", _body, 460, 60),

        new("level of", "سطح 12 از 40", _body, 300, 60),
        new("ratio", "3/10", _number, 180, 60),
        new("amount", "x25", _number, 180, 60),
        new("large amount", "x1,064", _number, 260, 60),
        new("signed", "-30 +5 ×2 -1.5", _number, 420, 60),
        new("signed in a sentence", "آسیب -۳۰ و جان +۵ و سرعت ×۲ برابر شد", _body, 460, 110),
        new("percent in a sentence", "سه گاز پشت سر هم، هر کدام 30٪ آسیب.", _body, 460, 110),
        new("percent first", "30% آسیب، و حریف کندتر می‌شود.", _body, 560, 60),
        new("time", "تا پایان 12:34:05", _body, 300, 60),
        new("decimals and thousands", "قدرت 1,234,567 و ضریب 2.5", _body, 460, 60),
        new("price, two colours", "<color=red>12</color>/50", _number, 240, 60),
        new("score", "نتیجه: 3-2 به نفع ما (5 تا 7)", _body, 460, 60),
        new("brackets", "قدرت گروه (بدون تجهیزات): 980", _body, 560, 60),

        new("foreign name", "فرمانده John Smith برنده شد.", _body, 460, 60),
        new("foreign name and number", "Ali_99 ۱۲ بار برد!", _body, 460, 60),
        new("foreign signs", "زبان C++ و Player#7 (Level 12) را دید.", _body, 460, 110),
        new("foreign alone", "Hello, world! 12%", _body, 460, 60),
        new("foreign name, then amount", "Rock & Roll x25", _body, 460, 60),
        new("Persian in foreign text", "\u200EYou beat گورخر 3 times!", _body with { Align = TextAlign.Left }, 460, 60),
        new("foreign quotation", "او گفت «Hello, John!» و رفت.", _body, 560, 60),
        new("sums", "2×3=6 و 50%+10% و 10–20 و #12", _body, 560, 60),
        new("quotes", "«بعدی» رو بزن؛ بعد «برو».", _body, 460, 60),

        new("colours inside a word", "<color=saffron>زنگ</color><color=sky>وله</color> و <color=#8FD070>سلا</color>م", _title with { Outline = 0.2f, Size = 84 }, 560, 110),
        new("sizes", "قهرمان<br><size=60%>سطح ۱۲</size> <size=34>کنار</size> بزرگ", _title, 460, 130),
        new("bold", "این <b>مهم</b> است، این نه.", _body with { Weight = 400 }, 460, 60),
        new("sizes inside a word", "<b>سل</b>ام <size=130%>می</size>روم", _body with { Size = 50 }, 460, 100),
        new("half transparent", "<color=#FFFFFF80>نیمه</color> پیدا", _title with { Size = 64, Outline = 0.2f }, 460, 80),
        new("pictures", "جایزه: <sprite name=coin>120 و <sprite name=PachinkoToken> ۳ گوی", _body, 460, 60),
        new("not tags", "۳ < ۵ و <b است </b> و <foo> و </color> و a<b", _body, 460, 110),
        new("open tag", "<color=saffron>تا آخر زرد", _body, 300, 60),

        new("victory", "پیروزی", _title with { Size = 168, Outline = 0.155f }, 600, 210),
        new("outlined body", "پیچ‌وتاب گنج و ژرفا", _body with { Size = 60, Weight = 700, Outline = 0.27f, Align = TextAlign.Center }, 600, 100),
        new("fits a button", "عوض کردن گروه و برگشتن به ده", _title with { Size = 84, MinSize = 34, MaxLines = 1 }, 400, 90),
        new("fits a box", "این یکی گرگ داره. «برو» رو بزن تا گروهت راه بیفتد و برگردد.", _body with { Size = 60, MinSize = 20 }, 400, 130),
        new("no word alone", "گرم است و ضربه را می‌خورد. بیشتر گرم است.", _title, 560, 130),
        new("cut after a word", "کدخدا دارد تازه‌اش را می‌نویسد، فردا بیا", _body with { MaxLines = 1, Ellipsis = true }, 400, 60),
        new("cut on line two", "این کارت سه حریف را با هم می‌زند، و بعد هم نگاهشان می‌کند که چه می‌کنند. حیف است نگهش داری.", _body with { MaxLines = 2, Ellipsis = true }, 400, 110),
        new("cut heading", "زنگولهٔ بزرگ روستای بالادست", _title with { MaxLines = 1, Ellipsis = true }, 400, 70),
        new("cut long name", "Wolfeschlegelsteinhausenbergerdorff", _body with { MaxLines = 1, Ellipsis = true }, 400, 60),
        new("dots in a heading", "صبر کن… رسیدیم", _title, 400, 70),
        new("letters of other fonts", "آماده ✓ ★ ← → ☺ 🐄 漢字", _body, 460, 60),
        new("empty lines", "یک<br><br>سه", _body, 200, 170),
    ];
}
