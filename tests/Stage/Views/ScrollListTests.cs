/*
 * Checks that Row.Fill and ScrollList reuse their entry views while the things shown change. Entry
 * records the index that the callback of Fill hands it, so a test can read back which thing a view
 * stands for. A ScrollList is filled, scrolled or resized first and checked after a stage frame,
 * since its layout follows then.
 */
namespace Cowbell.Tests;

public sealed class Entry : Component
{
    /// <summary>
    /// Nothing in this class sets it. The markup gives a Label the same name, and Show relies on
    /// the field being filled by then.
    /// </summary>
    private Label _text = null!;

    public int Index { get; private set; } = -1;

    public void Show(int index) => _text.Text = (Index = index).ToString();
}

public sealed class ScrollListTests
{
    [Fact]
    public void A_row_is_filled_with_the_views_that_it_has()
    {
        using var fixture = new ViewFixture(("Entry", """<Entry><Label name="_text"/></Entry>"""), ("Trial", """<Row><Box name="first"/></Row>"""));
        using var _ = fixture.Enter();
        var row = fixture.Show().Get<Row>()!;
        var before = Fill(3, 4, 5);
        Assert.Equal([3, 4, 5], before.Select(entry => entry.Index));
        Assert.Equal(before[..1], Fill(7));
        // Two of the three views were inactive meanwhile; they come back in their old order and
        // just one is new.
        var after = Fill(1, 2, 3, 4);
        Assert.Equal(before, after[..3]);
        Assert.Equal([1, 2, 3, 4], after.Select(entry => entry.Index));

        Entry[] Fill(params int[] numbers)
        {
            row.Fill<Entry, int>(numbers, static (entry, number) => entry.Show(number));
            return [.. row.Object.All<Entry>(inactiveToo: false)];
        }
    }

    [Fact]
    public void A_list_grows_with_its_things_up_to_a_limit()
    {
        using var fixture = new ViewFixture(("Entry", """<Entry><Label name="_text"/></Entry>"""), ("Trial", """<Column><ScrollList item="90 100" gap="10" most="250"/></Column>"""));
        using var _ = fixture.Enter();
        var list = fixture.Show().Below<ScrollList>()!;
        list.Fill<Entry>(2, static (entry, index) => entry.Show(index));
        fixture.Stage.Frame(0.02);
        Assert.Equal((210, 0), (list.Size.Y, list.Longest));
        list.Resize(9);
        fixture.Stage.Frame(0.02);
        // Nine things take 9 × 100 + 8 × 10 = 980, of which the window shows 250.
        Assert.Equal((250, 980 - 250), (list.Size.Y, list.Longest));
    }

    [Theory]
    [InlineData(1, "down")]
    [InlineData(3, "down")]
    [InlineData(2, "sideways")]
    public void Only_what_is_in_sight_exists_and_it_is_always_the_right_thing(int columns, string axis)
    {
        using var fixture = new ViewFixture(("Entry", """<Entry look="box"><Label name="_text"/></Entry>"""),
            ("Trial", $"""<ScrollList name="list" size="600" item="90 100" gap="10" columns="{columns}" axis="{axis}"/>"""));
        using var _ = fixture.Enter();
        var list = fixture.Show().Get<ScrollList>()!;
        list.Fill<Entry>(500, static (entry, index) => entry.Show(index));
        for (var step = 0; step <= 20; step++)
        {
            // Jumps between both ends, 0, 0.95, 0.1, 0.85 and so on, so that neighbouring frames
            // have few entries in common. The last step lands on 1, which the check after Resize
            // builds on.
            list.Share = step % 2 == 0 ? step / 20f : 1 - step / 20f;
            fixture.Stage.Frame(0.02);
            Check();
        }
        Assert.InRange(fixture.Canvas.Object.All<Entry>().Count(), 6 * columns, 10 * columns);

        list.Resize(500 - 7);
        fixture.Stage.Frame(0.02);
        Assert.Equal(1, list.Share);
        Check();
        list.Center(250);
        fixture.Stage.Advance(0.5);
        Check();
        Assert.InRange((list.RowOf(250)!.ScreenPlace - list.Object.ScreenPlace).Length(), 0, 160);

        void Check()
        {
            // Nothing missing in the window, and everything where its number belongs.
            var seen = fixture.Canvas.Object.All<Entry>(inactiveToo: false).OrderBy(entry => entry.Index).ToList();
            Assert.Equal(Enumerable.Range(seen[0].Index, seen.Count), seen.Select(entry => entry.Index));
            foreach (var entry in seen)
            {
                var from = entry.Object.ScreenPlace - list.Object.ScreenPlace;
                var line = entry.Index / columns;
                // Distance from the window's leading edge to that of the entry, worked out from
                // their middles: 300 is half the window, 50 and 45 are half an entry. Sideways
                // lists begin at the right, so X counts backwards.
                var along = axis == "down" ? from.Y + 300 - 50 : 300 - 45 - from.X;
                Assert.Equal(line * (axis == "down" ? 110 : 100) - list.Position, along, 0.1f);
            }
            var step = axis == "down" ? 110 : 100;
            Assert.True(seen[0].Index / columns * step <= list.Position);
            Assert.True(seen[^1].Index == list.Count - 1 || (seen[^1].Index / columns + 1) * step >= list.Position + 600);
        }
    }
}
