/*
 * Checks sequences of movements and the search for maps and zones by level. The sequences are
 * never played by a clock: Seek puts them at a moment, forwards or backwards, and End takes back
 * what they did. The searches run on a small collection that Maps builds anew for each case.
 */
using Cowbell.Game.App.Kit;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Core;

namespace Cowbell.Game.Tests.App;

public sealed class KitTests
{
    [Fact]
    public void Blows_and_loops_leave_things_where_they_were()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var thing = new SceneObject("thing", stage.Root);
        var owner = thing.Add<FloatingTransform>();
        owner.On = false;
        var sequence = new Sequence(owner)
            .MoveTo(0, 2, thing, new(100, 0), Ease.Line, loop: new(4, AndBack: true))
            .PunchScale(0, 1, thing, new(0.3f))
            .ShakeRotation(0.5, 1, thing, 20);
        // Four ways there and back share the 2 s, 0.5 s each. At 1.25 s the third is half done, so
        // X is 50; the shaking, from 0.5 to 1.5 s, is still on.
        sequence.Seek(1.25);
        Assert.Equal(50, thing.Position.X, 0.01f);
        Assert.NotEqual(0, thing.Angle);
        // Back before the shaking began: the angle must be 0 again, not what the last Seek left.
        sequence.Seek(0.25);
        Assert.Equal(50, thing.Position.X, 0.01f);
        Assert.Equal(0, thing.Angle);
        sequence.Seek(2);
        sequence.End();
        Assert.Equal((0, 1, 0), (thing.Position.X, thing.Scale.X, thing.Angle));
    }

    [Fact]
    public void Ways_end_where_they_shall_and_are_taken_back()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var (thing, target) = (new SceneObject("thing", stage.Root), new SceneObject("target", stage.Root) { Position = new(30, 40), Angle = 90 });
        var label = thing.Add(new Label { Text = "before" });
        var sequence = new Sequence(label)
            .MoveAlong(0, 1, thing, [new(10, 0), new(10, 10)], Ease.Line)
            .RotateToTarget(0, 1, thing, target)
            .Write(0, 1, label, "said");
        // Half the time is half the way: the first of two legs of length 10 is done, so the thing
        // stands at the corner.
        sequence.Seek(0.5);
        Assert.Equal((10, 0, "sai"), (thing.Position.X, thing.Position.Y, label.Text));
        sequence.Seek(1);
        Assert.Equal((10, 10, 90, "said"), (thing.Position.X, thing.Position.Y, thing.Angle, label.Text));
        // Seek to the end keeps the last values; only End restores those from before, the text
        // included.
        sequence.End();
        Assert.Equal((0, 0, 0, "before"), (thing.Position.X, thing.Position.Y, thing.Angle, label.Text));
    }

    /// <summary>
    /// Map a has levels 1 to 27 with a preview zone in the middle, map b has 28 to 54 and is a
    /// preview itself.
    /// </summary>
    private static MapCollection Maps(bool firstIsPreview = false) => new()
    {
        MapData =
        [
            new() { MapId = "a", IsPreview = firstIsPreview, ZoneData = [new() { First = 1, Last = 9 }, new() { First = 10, Last = 18, IsPreview = true }, new() { First = 19, Last = 27 }] },
            new() { MapId = "b", IsPreview = true, ZoneData = [new() { First = 28, Last = 54 }] },
        ],
    };

    /// <summary>
    /// Level 12 lies in the preview zone; without previews the zone before it is taken. Levels
    /// below or above the map get its first or last zone.
    /// </summary>
    [Theory]
    [InlineData(12, true, 0)]
    [InlineData(12, false, 1)]
    [InlineData(0, true, 0)]
    [InlineData(40, true, 2)]
    public void Levels_find_their_zone(int level, bool excludePreview, int zone) => Assert.Equal(zone, Maps().MapData[0].GetZoneData(level, excludePreview).Index);

    /// <summary>
    /// Without previews level 30 falls back to map 0, yet 99, beyond all zones, gives the last map
    /// although it is a preview. With two previews, level 5 still finds its own map.
    /// </summary>
    [Theory]
    [InlineData(30, true, false, 0)]
    [InlineData(30, false, false, 1)]
    [InlineData(99, true, false, 1)]
    [InlineData(5, true, true, 0)]
    public void Levels_find_their_map(int level, bool excludePreview, bool firstIsPreview, int map)
    {
        // GetMapIndexWithLevel isn't handed a collection; it finds the one that is entered here.
        using var _ = Rules.Core.Current.Enter(Maps(firstIsPreview));
        Assert.Equal(map, MapUtility.GetMapIndexWithLevel(level, excludePreview));
    }
}
