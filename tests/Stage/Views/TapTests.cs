/*
 * Checks which element an input reaches and what comes of it: taps, holds, drags, throws,
 * switches, sliders and guarded actions. A test shows markup through ViewFixture, hooks up
 * handlers that write into the list _told, sends input at points of the canvas with Tap, Drag or
 * Do, and compares the list, order included. Do sends a single press, move or release, so a test
 * that uses it has to end its own gesture. Where something moves by itself, the stage is advanced
 * before the check.
 */
using System.Numerics;

namespace Cowbell.Tests;

public sealed class TapTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so the list starts empty.
    /// </summary>
    private readonly List<string> _told = [];

    private void Listen(ViewFixture fixture, params string[] names)
    {
        foreach (var name in names) Of<Element>(fixture, name).Tapped += () => _told.Add(name);
    }

    private static T Of<T>(ViewFixture fixture, string name) where T : Element => fixture.Canvas.Object.Find(name)!.Get<T>()!;

    [Fact]
    public void A_tap_goes_to_the_uppermost_thing_that_listens()
    {
        using var fixture = new ViewFixture(("Trial", """
            <Box size="*">
              <Button name="below" size="300"/>
              <Box name="panel" look="box" size="200">
                <Label name="text" text="label"/>
                <Button name="badge" size="40" left="-100"/>
              </Box>
              <Button name="off" left="100" top="100" usable="false"/>
              <Box left="300" top="100" size="100" clip="true"><Button name="cut" left="80"/></Box>
              <Box left="600" top="100"><Button name="under"/><Box look="box" size="100" input="off"/></Box>
              <Button name="wide" left="900" top="100" reach="30"/>
            </Box>
            """));
        using var _ = fixture.Enter();
        fixture.Show();
        Listen(fixture, "below", "panel", "badge", "off", "cut", "under", "wide");

        fixture.Tap(fixture.MiddleOf("text"));
        fixture.Tap(fixture.MiddleOf("panel") + new Vector2(130, 0));
        fixture.Tap(fixture.MiddleOf("badge"));
        fixture.Tap(fixture.MiddleOf("off"));
        fixture.Tap(fixture.MiddleOf("cut"));
        fixture.Tap(fixture.MiddleOf("under"));
        fixture.Tap(fixture.MiddleOf("wide") + new Vector2(75, 0));
        // The label has no listener, so its tap goes to the panel. 130 right of the middle lies
        // beyond the panel's 100 but within the 150 of below. The badge hangs outside its panel
        // and is hit all the same, off and cut leave nothing, and under is reached through the box
        // whose input is off.
        Assert.Equal(["panel", "below", "badge", "under", "wide"], _told);

        // Down on one, up on another is no tap; back on the first is.
        _told.Clear();
        // 140 to the left is still on the button, whose half is 150, but clear of the panel that
        // covers its middle.
        fixture.Do(InputKind.Press, fixture.MiddleOf("below") - new Vector2(140, 0));
        fixture.Do(InputKind.Move, fixture.MiddleOf("under"));
        Assert.Equal(LookState.None, Of<Button>(fixture, "below").State);
        fixture.Do(InputKind.Release, fixture.MiddleOf("under"));
        Assert.Empty(_told);
    }

    [Fact]
    public void What_stands_in_the_world_is_touched_where_the_camera_shows_it()
    {
        using var fixture = new ViewFixture(("Trial", """<Button name="it" size="100 40"/>"""));
        using var _ = fixture.Enter();
        var world = new SceneObject("world", fixture.Stage.Root);
        var camera = world.Add<Camera>();
        (camera.Zoom, camera.Look) = (2, new Vector2(500, 500));
        var bars = new SceneObject("bars", world) { Position = new Vector2(700, 400) }.Add<Canvas>();
        fixture.Stage.Views.Make("Trial", bars.Object);
        fixture.Stage.Frame(0.02);
        bars.Object.Find("it")!.Get<Button>()!.Tapped += () => _told.Add("it");

        // The camera puts the canvas (700 − 500) × 2 = 400 to the right of the screen's middle and
        // (400 − 500) × 2 = −200 above it. At zoom 2 the button reaches 100 by 40 from its own
        // middle, so 95 and 35 hit and 105 misses.
        fixture.Tap(new Vector2(960 + 400 + 95, 540 - 200 + 35));
        fixture.Tap(new Vector2(960 + 400 + 105, 540 - 200));
        Assert.Equal(["it"], _told);
    }

    [Fact]
    public void A_finger_that_rests_holds_instead_of_tapping()
    {
        using var fixture = new ViewFixture(("Trial", """<Button name="it"/>"""));
        using var _ = fixture.Enter();
        fixture.Show();
        Listen(fixture, "it");
        Of<Button>(fixture, "it").Held += held => _told.Add("held " + held);
        Of<Button>(fixture, "it").Dragged += drag => _told.Add("dragged");
        fixture.Tap(fixture.MiddleOf("it"));
        fixture.Do(InputKind.Press, fixture.MiddleOf("it"));
        // Long enough for the press to become a hold, after which the move and the release may
        // bring nothing but the end of that hold.
        fixture.Stage.Advance(1);
        // It has asked for something: wherever it goes now, it takes nothing along.
        fixture.Do(InputKind.Move, fixture.MiddleOf("it") - new Vector2(0, 300));
        fixture.Do(InputKind.Release, fixture.MiddleOf("it") - new Vector2(0, 300));
        Assert.Equal(["it", "held True", "held False"], _told);
    }

    [Fact]
    public void Each_scroll_view_takes_the_drags_of_its_own_way()
    {
        using var fixture = new ViewFixture(("Trial", """
            <Scroll name="down" size="400">
              <Column>
                <Scroll name="sideways" axis="sideways" width="400">
                  <Row name="row" gap="10"><Button name="it" size="300"/><Button size="300"/></Row>
                </Scroll>
                <Box size="400 600"/>
              </Column>
            </Scroll>
            """));
        using var _ = fixture.Enter();
        fixture.Show();
        Listen(fixture, "it");
        var (down, sideways) = (Of<Scroll>(fixture, "down"), Of<Scroll>(fixture, "sideways"));
        // The column is 300 + 600 high and the row 300 + 10 + 300 wide; less the window of 400
        // that leaves 500 and 210.
        Assert.Equal((500, 210), (down.Longest, sideways.Longest));

        var place = new Vector2(960, 500);
        // The larger part of the movement picks the scroll view, and the smaller one, 5 here and
        // 20 in the next drag, is dropped. Sideways, a pull to the right goes forward, since rows
        // begin there.
        fixture.Drag(place, new Vector2(5, -90));
        Assert.Equal((90, 0), (down.Position, sideways.Position));
        fixture.Drag(place, new Vector2(120, 20));
        Assert.Equal((90, 120), (down.Position, sideways.Position));
        Assert.Empty(_told);

        // What it can't do stops at its ends; let go in full run it runs on, and a finger stops it without a tap.
        fixture.Drag(place, new Vector2(0, 400));
        Assert.Equal(0, down.Position);
        fixture.Do(InputKind.Press, place);
        for (var i = 1; i <= 5; i++) fixture.Do(InputKind.Move, place - new Vector2(0, 30 * i));
        fixture.Do(InputKind.Release, place - new Vector2(0, 150));
        fixture.Stage.Advance(0.1);
        // The finger itself moved 150, so a position above 200 comes from running on.
        Assert.True(down.Moving && down.Position > 200, $"{down.Position}");
        fixture.Tap(place);
        Assert.False(down.Moving);
        Assert.Empty(_told);

        down.Share = 1;
        Assert.Equal(500, down.Position);
        down.Center(Of<Button>(fixture, "it"));
        fixture.Stage.Advance(0.5);
        // Centring the button, whose middle is at 150, in a window of 400 would need −50, which is
        // held at 0.
        Assert.Equal(0, down.Position);
    }

    [Fact]
    public void A_strip_that_settles_rests_on_an_item_however_it_was_moved()
    {
        using var fixture = new ViewFixture(("Trial", """
            <Scroll name="strip" axis="sideways" settles="true" size="400"><Row name="row"><Box size="300"/><Box size="300"/><Box size="300"/><Box size="300"/></Row></Scroll>
            """));
        using var _ = fixture.Enter();
        fixture.Show();
        var strip = Of<Scroll>(fixture, "strip");
        var place = new Vector2(960, 540);

        fixture.Drag(place, new Vector2(170, 0));
        fixture.Stage.Advance(1);
        // Item k, counted from 0, is centred at 300 × k + 150 − 200, that is at 250 for the second
        // and 550 for the third. From 170, the 250 is nearer than the start at 0.
        Assert.Equal(250, strip.Position, 0.5);

        // Thrown, it goes on to where it would have run out; a finger that stops it on the way changes its mind.
        fixture.Do(InputKind.Press, place);
        for (var i = 1; i <= 5; i++) fixture.Do(InputKind.Move, place + new Vector2(30 * i, 0));
        fixture.Do(InputKind.Release, place + new Vector2(150, 0));
        fixture.Stage.Advance(0.05);
        fixture.Tap(place);
        fixture.Stage.Advance(1);
        // The finger moved the strip from 250 to 400, halfway to 550, and it ran on a little
        // before it was stopped, so the third item is the nearest.
        Assert.Equal(550, strip.Position, 0.5);
    }

    [Fact]
    public void A_tint_lets_taps_through_its_holes_only_to_what_they_are_for()
    {
        using var fixture = new ViewFixture(("Trial", """
            <Box size="*">
              <Button name="it" size="200"/>
              <Button name="over" size="60" x="80"/>
              <Button name="other" left="0"/>
              <Tint name="tint" size="*" color="#00000000"/>
            </Box>
            """));
        using var _ = fixture.Enter();
        fixture.Show();
        Listen(fixture, "it", "over", "other", "tint");
        var tint = Of<Tint>(fixture, "tint");
        tint.Open(fixture.Canvas.Object.Find("it")!, margin: 20);

        fixture.Tap(fixture.MiddleOf("it"));
        // This point lies on both buttons, with over on top. The hole was opened for the one
        // below, so that one gets the tap.
        fixture.Tap(fixture.MiddleOf("over"));
        // 110 is past the button's own 100 but within the margin of 20: the hole is wider than
        // what it lets taps through to.
        fixture.Tap(fixture.MiddleOf("it") + new Vector2(110, 0));
        fixture.Tap(fixture.MiddleOf("other"));
        tint.CloseAll();
        fixture.Tap(fixture.MiddleOf("it"));
        Assert.Equal(["it", "it", "tint", "tint", "tint"], _told);
    }

    [Fact]
    public void Switches_of_a_group_turn_each_other_off_and_tabs_open_their_part()
    {
        using var fixture = new ViewFixture(("Trial", """
            <Column>
              <Toggle name="a" size="100" look="box" group="tabs" opens="first" on="true"/>
              <Toggle name="b" size="100" look="box" group="tabs" opens="second"/>
              <Toggle name="free" size="100" look="box"/>
              <Box name="first" size="10"/><Box name="second" size="10"/>
            </Column>
            """));
        using var _ = fixture.Enter();
        fixture.Show();
        foreach (var name in new[] { "a", "b", "free" }) Of<Toggle>(fixture, name).Changed += on => _told.Add($"{name} {on}");
        // Names both parts if both are shown, so the comparison also catches one that was left
        // open.
        string Open() => string.Join(' ', new[] { "first", "second" }.Where(part => fixture.Canvas.Object.Find(part)!.Shown));

        Assert.Equal("first", Open());
        fixture.Tap(fixture.MiddleOf("b"));
        Assert.Equal("second", Open());
        // A switch of a group that is already on stays on when tapped, so nothing is told.
        fixture.Tap(fixture.MiddleOf("b"));
        fixture.Tap(fixture.MiddleOf("free"));
        fixture.Tap(fixture.MiddleOf("free"));
        Of<Toggle>(fixture, "free").SetSilently(true);
        Assert.Equal(["a False", "b True", "free True", "free False"], _told);
    }

    [Fact]
    public void A_slider_follows_the_finger_in_whole_steps()
    {
        using var fixture = new ViewFixture(("Trial", """<Slider name="it" size="400 40" value="2" most="10" step="1" handle="box"/>"""));
        using var _ = fixture.Enter();
        fixture.Show();
        var slider = Of<Slider>(fixture, "it");
        Assert.Equal(2, slider.Value);
        slider.Changed += value => _told.Add($"{value}");
        // Counted from the right end at 1160, this point lies 115 of 400 along, which is about 2.9
        // of 10 and becomes 3.
        fixture.Tap(new Vector2(960 + 85, 540));
        // Goes past the left end, so the value stops at 10. The drag begins where 3 is already
        // set, which is why 3 is told once.
        fixture.Drag(new Vector2(1045, 540), new Vector2(-400, 0));
        slider.SetSilently(4.4f);
        Assert.Equal(["3", "4", "5", "6", "7", "8", "9", "10"], _told);
        Assert.Equal(4, slider.Value);
    }

    /// <summary>However its action ends, the button is there again; meanwhile neither it nor what goes with it takes a tap.</summary>
    [Theory]
    [InlineData("done")]
    [InlineData("failed")]
    [InlineData("cancelled")]
    public void A_double_tap_begins_once(string end)
    {
        using var fixture = new ViewFixture(("Trial", """<Row gap="50"><Button name="buy"/><Button name="leave"/></Row>"""));
        using var _ = fixture.Enter();
        fixture.Show();
        var errors = new List<Exception>();
        fixture.Stage.Failed += errors.Add;
        // The task stays open until the test ends it, and the shared page is what lets a running
        // buy hold back leave as well.
        var (server, page) = (new TaskCompletionSource(), new OneAtATime());
        Of<Button>(fixture, "buy").Runs(async () =>
        {
            _told.Add("buy");
            await server.Task;
        }, page);
        Of<Button>(fixture, "leave").Runs(() =>
        {
            _told.Add("leave");
            return Task.CompletedTask;
        }, page);

        foreach (var name in new[] { "buy", "buy", "leave" }) fixture.Tap(fixture.MiddleOf(name));
        Assert.Equal(["buy"], _told);
        if (end == "done") server.SetResult();
        else if (end == "failed") server.SetException(new InvalidOperationException(end));
        else server.SetCanceled(TestContext.Current.CancellationToken);
        fixture.Stage.Frame(0.02);
        foreach (var name in new[] { "leave", "leave", "buy" }) fixture.Tap(fixture.MiddleOf(name));
        Assert.Equal(["buy", "leave", "leave", "buy"], _told);
        // The source stays failed, so the last tap on buy fails again and makes the second error.
        // A cancellation is not reported as an error.
        Assert.Equal(end == "failed" ? 2 : 0, errors.Count);
    }
}
