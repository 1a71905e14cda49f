/*
 * Checks how XML templates become trees of components and what is told when a template is wrong.
 * The small classes at the top are targets: elements fill their fields by name, and Page logs the
 * order of steps. Tests write templates through ViewFixture, enter its stage, then make a view or
 * ask Check for faults; the test of a faulty style.xml builds its stage and folder itself.
 */
namespace Cowbell.Tests;

/// <summary>
/// Keeps its field private in a base class, so making a Page also proves that inherited private
/// fields are filled.
/// </summary>
public abstract class Basis : Component
{
    private Button _btnClose = null!;

    public Button Close => _btnClose;
}

public sealed class Page : Basis
{
    /// <summary>
    /// Nullable, so a template without an element of this name is accepted and the field stays
    /// null; a missing _btnClose is a fault.
    /// </summary>
    private Label? _hint;
    private Box[] _slots = null!;

    public List<string> Told { get; } = [];

    public Label? Hint => _hint;

    public Box[] Slots => _slots;

    public Part? Inner { get; set; }

    public int Level { get; set; }

    /// <summary>
    /// Reads Close, so it would throw if the fields were not filled by now; Level shows that
    /// attributes are set by then too.
    /// </summary>
    protected override void Created() => Told.Add($"created {Close.Object.Name} {Level} {Active}");

    protected override void Enabled() => Told.Add("enabled");
}

public sealed class Part : Component
{
    private Label _title = null!;

    public string Title { get => _title.Text; set => _title.Text = value; }
}

public sealed class TemplateTests
{
    /// <summary>
    /// {title} and {close} take the attributes written where Frame is used, and the children
    /// written there go in place of Slot.
    /// </summary>
    private const string Frame = """<Box size="600"><Label text="{title}"/><Row name="rowInFrame"><Slot/></Row><Button name="_btnClose" style="{close}"/></Box>""";
    /// <summary>
    /// The width here is a default: the page in the first test writes 90, which wins over 50.
    /// </summary>
    private const string PartXml = """<Part is="Row" width="50"><Label name="_title"/></Part>""";

    [Fact]
    public void A_view_gets_its_fields_then_its_set_up_then_it_is_switched_on()
    {
        using var fixture = new ViewFixture(("Frame", Frame), ("Part", PartXml), ("Page", """
            <Page Page.Level="7">
              <Frame title="@Title" close="wide">
                <Box name="_slots.1" x="1"/><Box name="_slots.0"/>
                <Part name="first" title="@Music" width="90"/>
              </Frame>
            </Page>
            """));
        using var _ = fixture.Enter();
        // The callback runs after Created and before Enabled, so a caller can hand over data while
        // the view is still inactive.
        var page = fixture.Stage.Views.Make<Page>(fixture.Canvas.Object, made => made.Told.Add($"set up {made.Active}"));
        fixture.Canvas.LayOut();

        Assert.Equal(["created _btnClose 7 False", "set up False", "enabled"], page.Told);
        Assert.Null(page.Hint);
        // _slots.1 is written first in the page, yet the number in the name decides the index, so
        // the box without an x leads.
        Assert.Equal([0, 1], page.Slots.Select(slot => slot.X));
        Assert.Equal("rowInFrame", page.Slots[0].Object.Parent!.Name);
        Assert.Equal(300, page.Close.Size.X);
        Assert.Equal("text of Title", page.Object.Below<Label>()!.Text);
        var part = page.Object.Below<Part>()!;
        Assert.Equal(("text of Page_Music", 90f), (part.Title, part.Object.Get<Row>()!.Size.X));
    }

    [Fact]
    public void Classes_of_one_name_have_a_template_each()
    {
        using var fixture = new ViewFixture(("Street.Door", """<Street.Door width="10"/>"""), ("Stable.Door", """<Stable.Door width="20"/>"""));
        using var _ = fixture.Enter();
        Assert.Empty(fixture.Stage.Views.Check());
        Assert.Equal(10, fixture.Stage.Views.Make<Street.Door>(fixture.Canvas.Object).Object.Get<Box>()!.Width.Units);
        Assert.Equal(20, fixture.Stage.Views.Make<Stable.Door>(fixture.Canvas.Object).Object.Get<Box>()!.Width.Units);
    }

    /// <summary>
    /// For en the font is its own 30 with the style's offset of -4, giving 26, although en.font is
    /// written before font. The others take the plain 40, and their x stays 0 because only en.x is
    /// written.
    /// </summary>
    [Theory]
    [InlineData("fa", 40, 0)]
    [InlineData("en", 30 - 4, 7)]
    [InlineData("de", 40, 0)]
    public void A_language_has_its_own_sizes_and_whatever_is_written_for_it(string locale, float size, float x)
    {
        using var fixture = new ViewFixture(locale, ("Trial", """<Box><Label en.font="30" font="40" en.x="7"/></Box>"""));
        using var _ = fixture.Enter();
        var label = fixture.Show().Below<Label>()!;
        Assert.Equal((size, x), (label.Font.Size, label.X));
    }

    [Fact]
    public void A_page_opens_without_a_text_or_picture_that_nobody_has()
    {
        using var fixture = new ViewFixture(("Page", """<Page><Button name="_btnClose" text="@Titel"/><Image art="icons/marks/lok"/><Box name="_slots"/></Page>"""));
        using var _ = fixture.Enter();
        var page = fixture.Show("Page");
        Assert.Equal("Titel", page.Below<Button>()!.Text);
        // Keeps the bare message: taking the text after the last colon drops file and place, and
        // the cut at the semicolon drops what follows it.
        Assert.Equal(["there is no label 'Page_Titel' and none 'Titel'", "there is no picture 'icons/marks/lok'"], fixture.Stage.Views.Check().Select(fault => fault.Split(": ")[^1].Split(';')[0]));
    }

    [Fact]
    public void Two_looks_or_styles_of_one_name_are_told()
    {
        using var _ = new Stage().Enter();
        var folder = Directory.CreateTempSubdirectory("style");
        // A Tone and a Look may share a name, and a Box with a style differs from one without, so
        // only the second Look and the second Row are repeats. Columns point at the element name:
        // the second Look opens at 49 and is told at 50.
        File.WriteAllText(Path.Combine(folder.FullName, "style.xml"), """<Style><Tone name="a"/><Look name="a" tone="a"/><Look name="a" tone="a"/><Row/><Box/><Box style="a"/><Row/></Style>""");
        var wrong = Assert.Throws<ViewException>(() => new Views(folder.FullName, "fa", static _ => null));
        folder.Delete(recursive: true);
        Assert.Equal(["""style.xml(1,50): <Look name="a"> is there twice""", """style.xml(1,103): <Row> is there twice"""], wrong.Faults);
    }

    /// <summary>
    /// Each case pairs a page with fragments of the faults it must raise, several at once where
    /// several things are wrong. An unknown attribute is told where it starts, as topp at column
    /// 32, and an unknown element at its name.
    /// </summary>
    [Theory]
    [InlineData("""<Page><Button name="_btnClos"/><Box name="_slots"/></Page>""",
        "Page.xml(1,2): Page._btnClose finds no <Button name=\"_btnClose\">; did you mean '_btnClos'?", "Page.xml(1,8): Page has no field '_btnClos'; did you mean '_btnClose'?")]
    [InlineData("""<Page><Box name="_btnClose"/><Box name="_slots"/></Page>""", "Page.xml(1,8): Page._btnClose is a Button, but here is a <Box>")]
    [InlineData("""<Page><Button name="_btnClose"/><Button name="_btnClose"/><Box name="_slots"/></Page>""", "Page.xml(1,34): '_btnClose' is there twice, and Page has one field for it")]
    [InlineData("""<Page><Button name="_btnClose" topp="3"/><Box name="_slots"/></Page>""", "Page.xml(1,32): <Button> has no 'topp'; did you mean 'top'?")]
    [InlineData("""<Page><Button name="_btnClose" top="3 px"/><Box name="_slots"/></Page>""", "Page.xml(1,32): top: expected a number, got '3 px'")]
    [InlineData("""<Page><Button name="_btnClose" Lable.text="3"/><Box name="_slots"/></Page>""", "Page.xml(1,8): there is no component Lable; did you mean 'Label'?")]
    [InlineData("""<Page><Buton name="_btnClose"/></Page>""", "Page.xml(1,8): there is no <Buton>; did you mean 'Button'?")]
    [InlineData("""<Page><Box name="_slots"/><Button name="_btnClose" style="wyde" show="popp" tone="safron" text="@Titel" icon="icons/marks/lok"/></Page>""",
        "<Button> has no style 'wyde'; did you mean 'wide'?", "there is no motion 'popp'; did you mean 'pop'?", "there is no tone 'safron'; did you mean 'saffron'?",
        "there is no label 'Page_Titel' and none 'Titel'", "there is no picture 'icons/marks/lok'")]
    [InlineData("""<Page><Button name="_btnClose" with="Part"/><Part name="_slots"><Label name="_titel"/></Part></Page>""",
        "Page.xml(1,32): Part has fields to fill and needs an element of its own", "Page.xml(1,46): Part._title finds no <Label name=\"_title\">; did you mean '_titel'?")]
    [InlineData("""<Page><Button name="_btnClose"/><Box name="_slots"/><Toggle opens="_slot"/></Page>""", "Page.xml(1,61): there is no element '_slot' to open; did you mean '_slots'?")]
    [InlineData("<Page><Box></Page>", "Page.xml(1,14): The 'Box' start tag")]
    public void What_is_wrong_is_told_with_its_place(string xml, params string[] expected)
    {
        using var fixture = new ViewFixture(("Page", xml));
        using var _ = fixture.Enter();
        var wrong = Assert.Throws<ViewException>(() => fixture.Show("Page"));
        foreach (var fault in expected) Assert.Contains(wrong.Faults, told => told.Contains(fault, StringComparison.Ordinal));
        // Check must give the same faults in the same order, even after making the page has
        // failed.
        Assert.Equal(wrong.Faults, fixture.Stage.Views.Check());
    }
}
