/*
 * Checks that a Sequence gives the same picture at a given time whichever way it is reached, and
 * tells its marks once and in order. Make builds the one sequence that the tests share: two
 * changes of a lamp's light and three marks. One test jumps about in it with Seek, the other plays
 * it on the stage's time.
 */
namespace Cowbell.Tests;

public sealed class SequenceTests
{
    private sealed class Lamp : Component { public float Light = 0.5f; }

    /// <summary>
    /// The light rises to 1 from 0.2 to 0.6 seconds and falls from 1 to 0 between 0.5 and 1. The
    /// changes overlap for a tenth of a second, where the order of seeking could matter most.
    /// </summary>
    private static Sequence Make(Lamp lamp, List<string> told) => new Sequence(lamp)
        .Change(0.2, 0.4, lamp, static l => l.Light, static (l, v) => l.Light = v, 1)
        .Change(0.5, 0.5, lamp, static l => l.Light, static (l, v) => l.Light = v, 0, from: 1)
        .Mark(0, () => told.Add("start")).Mark(0.3, () => told.Add("on")).Mark(1, () => told.Add("end"));

    [Fact]
    public void A_moment_looks_the_same_however_one_gets_there()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var lamp = new SceneObject("lamp", stage.Root).Add<Lamp>();
        var sequence = Make(lamp, []);
        var shown = new Dictionary<int, float>();
        // Going forward in steps of 0.05 sets the measure; the random jumps below, many of them
        // backwards, must match it.
        for (var i = 0; i <= 20; i++)
        {
            sequence.Seek(i / 20.0);
            shown[i] = lamp.Light;
        }
        var dice = new Random(5);
        for (var i = 0; i < 500; i++)
        {
            var at = dice.Next(21);
            sequence.Seek(at / 20.0);
            Assert.Equal(shown[at], lamp.Light, 1e-5f);
        }
    }

    /// <summary>
    /// The short step meets the marks one by one; a step of 0.7 passes those at 0 and 0.3 together.
    /// </summary>
    [Theory]
    [InlineData(0.016)]
    [InlineData(0.7)]
    public void Marks_are_told_once_however_long_the_frames(double step)
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var told = new List<string>();
        var sequence = Make(new SceneObject("lamp", stage.Root).Add<Lamp>(), told);
        sequence.Play();
        stage.Advance(2, step);
        Assert.Equal(["start", "on", "end"], told);

        // A mark may end it, or take its owner away: then it was the last one.
        var cut = Make(new SceneObject("other", stage.Root).Add<Lamp>(), told);
        // Added last but due at 0.1. With the long step the mark at 0.3 falls in the same frame
        // and must still not be told.
        cut.Mark(0.1, () => cut.Stop());
        told.Clear();
        cut.Play();
        stage.Advance(2, step);
        Assert.Equal(["start"], told);
    }
}
