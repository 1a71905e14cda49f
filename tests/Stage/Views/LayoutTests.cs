/*
 * Checks where views written as markup end up, how large they become and which way round they
 * stand. A test gives ViewFixture its markup, enters the fixture's stage, calls Show to get a laid
 * out tree, and then finds elements by name to compare places and sizes. The expected places
 * assume a canvas of 1920×1080 units. A fixture made without a language begins at the right, while
 * one made with "en" is mirrored unless the canvas keeps its sides.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Tests;

public sealed class LayoutTests
{
    /// <summary>A parent of 1000×400 in the middle of the canvas, that is at 460, 340; "it" is the element asked for.</summary>
    [Theory]
    // By edges, whatever the parent is.
    [InlineData("""<Box><Box name="it" size="100 50"/></Box>""", "910 515 100 50")]
    [InlineData("""<Row><Box name="it" size="100 50" left="10" top="-20"/></Row>""", "470 320 100 50")]
    [InlineData("""<Box pad="30"><Box name="it" height="50" left="10" right="20" bottom="5"/></Box>""", "470 685 970 50")]
    [InlineData("""<Box><Box name="it" size="* 50" right="100"/></Box>""", "460 515 900 50")]
    [InlineData("""<Box pad="10 20 30 40"><Box name="it" size="*"/></Box>""", "500 350 940 360")]
    [InlineData("""<Box align="left bottom" pad="10"><Box name="it" size="100" x="5" y="-5"/></Box>""", "475 625 100 100")]
    // Rows begin at the right and share what is left.
    [InlineData("""<Row gap="10"><Box size="100"/><Box name="it" size="50"/></Row>""", "1300 515 50 50")]
    [InlineData("""<Row gap="10" mirror="true"><Box size="100"/><Box name="it" size="50"/></Row>""", "570 515 50 50")]
    [InlineData("""<Row gap="10"><Box size="100"/><Box name="it" size="* 50"/><Box size="2* 50"/></Row>""", "1056.7 515 293.3 50")]
    [InlineData("""<Row gap="10"><Box size="100"/><Label/><Box visible="false" size="70"/><Box name="it" size="50"/></Row>""", "1300 515 50 50")]
    [InlineData("""<Row align="center top" gap="10"><Box size="100"/><Box name="it" size="90 50"/></Row>""", "860 340 90 50")]
    [InlineData("""<Column gap="10"><Box size="100"/><Box name="it" size="50 20"/></Column>""", "1410 450 50 20")]
    [InlineData("""<Column><Box size="100"/><Box name="it" size="*"/></Column>""", "460 440 1000 300")]
    [InlineData("""<Grid gap="10 20" columns="2"><Box size="100"/><Box size="60"/><Box name="it" size="50"/></Grid>""", "1385 485 50 50")]
    [InlineData("""<Grid gap="10"><Box size="300 100"/><Box size="10"/><Box size="10"/><Box name="it" size="300 100"/></Grid>""", "1160 450 300 100")]
    // What nobody sized is as large as its content.
    [InlineData("""<Box><Row name="it" gap="10" pad="5"><Box size="100"/><Column gap="4"><Box size="50"/><Box size="70"/></Column></Row></Box>""", "865 473 190 134")]
    [InlineData("""<Column><Row name="it" width="*"><Box size="80"/></Row></Column>""", "460 340 1000 80")]
    [InlineData("""<Column><Scroll name="it" most="150"><Box size="100 400"/></Scroll></Column>""", "1360 340 100 150")]
    [InlineData("""<Column><Scroll name="it" most="150"><Box size="100 90"/></Scroll></Column>""", "1360 340 100 90")]
    public void Everything_has_its_place(string parent, string expected)
    {
        // Finds the end of the parent's tag name, where the size is then put in. The parent
        // therefore must not write a size itself and needs a closing tag: in a self-closed one
        // without a space the size would land behind the slash.
        var end = parent.IndexOfAny([' ', '>']);
        // The outer box fills the canvas and centres the parent, hence (1920 − 1000) / 2 = 460 and
        // (1080 − 400) / 2 = 340.
        using var fixture = new ViewFixture(("Trial", $"""<Box size="*">{parent.Insert(end, " size=\"1000 400\"")}</Box>"""));
        using var _ = fixture.Enter();
        fixture.Show();
        // Worked from the parent's right edge at 1460: after a box of 100 and a gap of 10, a box
        // of 50 starts at 1300. With shares, 1000 − 100 − 2 × 10 = 880 is split 1 to 2, so the
        // first share is 293.3 wide and starts at 1350 − 293.3 = 1056.7. Grid cells are as large
        // as the largest child: the second row spans 460 to 560, and 50 centred in it starts at
        // 485.
        Assert.Equal(expected, fixture.RectOf("it"));
    }

    [Fact]
    public void A_label_grows_with_its_text_up_to_a_limit()
    {
        using var fixture = new ViewFixture(("Trial", """<Box size="*"><Label name="short" most="300" pad="0 20" text="گاو"/><Label name="long" most="300" pad="0 20" text="گاو و گوساله و گوسفند و سگ و روباه و گرگ"/></Box>"""));
        using var _ = fixture.Enter();
        // Tuple parts are evaluated from left to right, so Show has built the tree before the
        // second search needs it.
        var (small, large) = (fixture.Show().Find("short")!.Get<Label>()!, fixture.Canvas.Object.Find("long")!.Get<Label>()!);
        // The padding of 20 on both sides makes 40, so anything from 41 up means that the text was
        // measured too.
        Assert.InRange(small.Size.X, 41, 200);
        Assert.InRange(large.Size.X, 200, 300.5f);
        Assert.True(large.Size.Y >= small.Size.Y * 2);
    }

    [Theory]
    [InlineData(1920, 1080, "1920 1080", 1)]
    [InlineData(1280, 720, "1920 1080", 0.6667)]
    [InlineData(2340, 1080, "2340 1080", 1)]
    [InlineData(3840, 1080, "2580 1080", 1)]
    [InlineData(1440, 1080, "1920 1080", 0.75)]
    [InlineData(1920, 1200, "1728 1080", 1.1111, MatchMode.Shrink)]
    [InlineData(1440, 1080, "1600 1080", 0.9, MatchMode.Shrink)]
    [InlineData(2340, 1080, "2340 1080", 1, MatchMode.Shrink)]
    public void A_canvas_grows_sideways_only(int width, int height, string units, float scale, MatchMode mode = MatchMode.Expand)
    {
        using var fixture = new ViewFixture();
        using var _ = fixture.Enter();
        fixture.Stage.Screen.MatchMode = mode;
        fixture.Stage.Screen.Resize(width, height);
        fixture.Canvas.LayOut();
        // Expand scales by the tighter side against 1920×1080, as in 1440 / 1920 = 0.75. Shrink
        // lets the width go down to 1600, as in 1440 / 1600 = 0.9. The height stays at 1080 units,
        // and a screen of 3840 pixels gets no more than 2580 units.
        Assert.Equal(units, $"{fixture.Canvas.Size.X:0} {fixture.Canvas.Size.Y:0}");
        Assert.Equal(scale, fixture.Canvas.Object.Scale.X, 0.001f);
    }

    [Fact]
    public void A_label_breaks_only_at_a_written_width()
    {
        using var fixture = new ViewFixture(("Trial", """
            <Column width="200" height="400">
              <Label name="free" text="some words that are longer"/>
              <Label name="bound" width="*" text="some words that are longer"/>
            </Column>
            """));
        using var _ = fixture.Enter();
        fixture.Show();
        var (free, bound) = (fixture.Canvas.Object.Find("free")!.Get<Label>()!, fixture.Canvas.Object.Find("bound")!.Get<Label>()!);
        Assert.True(free.Size.X > 200);
        Assert.Equal(200, bound.Size.X);
        Assert.True(bound.Size.Y > free.Size.Y * 1.9f);
    }

    /// <summary>Where teams stand, left means something in every language.</summary>
    [Fact]
    public void A_part_of_a_mirrored_page_keeps_its_sides()
    {
        using var english = new ViewFixture("en", ("Trial", """<Box size="*"><Canvas keeps-sides="true" size="*"><Button name="it" size="200 100" right="100" top="50"/></Canvas></Box>"""));
        using var _ = english.Enter();
        english.Show();
        // Counted from the right edge, 1920 − 100 − 200 / 2 = 1720, although the page around it is
        // mirrored.
        Assert.Equal(new Vector2(1720, 100), english.MiddleOf("it"));
        var taps = 0;
        Element.Of(english.Canvas.Object.Find("it")!)!.Tapped += () => taps++;
        english.Tap(new Vector2(1720, 100));
        Assert.Equal(1, taps);
    }

    /// <summary>Whoever reads from the left gets the mirrored page; its letters stay, and taps go where they are seen.</summary>
    [Fact]
    public void A_page_for_those_who_read_from_the_left_is_mirrored_but_for_its_letters()
    {
        var page = ("Trial", """<Box size="*"><Button name="it" size="200 100" right="100" top="50"/><Label text="Roger 12,450" font="200"/></Box>""");
        using var persian = new ViewFixture(page);
        using var english = new ViewFixture("en", page);
        foreach (var fixture in (ViewFixture[])[persian, english])
        {
            using var _ = fixture.Enter();
            fixture.Show();
        }
        // The mirrored middle is 1920 − 1720 = 200; the height is the same for both.
        Assert.Equal((new Vector2(1720, 100), new Vector2(200, 100)), (persian.MiddleOf("it"), english.MiddleOf("it")));
        using (english.Enter())
        {
            var taps = 0;
            Element.Of(english.Canvas.Object.Find("it")!)!.Tapped += () => taps++;
            english.Tap(new Vector2(200, 100));
            Assert.Equal(1, taps);
            // Leaves the label alone on the page. It stands in the middle, so its place is the
            // same either way and the two pictures can differ just in how its letters are painted.
            english.Canvas.Object.Find("it")!.Destroy();
        }
        using var mirrored = Paint(english);
        using (english.Enter()) english.Canvas.KeepsSides = true;
        using var asWritten = Paint(english);
        // Flipped letters of this size would differ in far more than 200 pixels; the allowance and
        // the wide alpha gap are there for soft edges.
        Assert.True(mirrored.Pixels.Zip(asWritten.Pixels).Count(static pair => Math.Abs(pair.First.Alpha - pair.Second.Alpha) > 128) < 200, "The letters are not as they are written.");
        Assert.Equal(("۱۲٬۴۵۰", "12,450"), (Digits(persian), Digits(english)));

        static string Digits(ViewFixture fixture)
        {
            // Typesetter is given no language, so the digits follow the stage that is entered
            // here.
            using var _ = fixture.Enter();
            return new Typesetter().Set("12,450", new TextStyle()).ToString();
        }

        static SKBitmap Paint(ViewFixture fixture)
        {
            // Lets a change of KeepsSides take effect before the page is drawn.
            fixture.Stage.Frame(0.02);
            var bitmap = new SKBitmap(1920, 1080);
            using var canvas = new SKCanvas(bitmap);
            fixture.Stage.Draw(canvas);
            return bitmap;
        }
    }
}
