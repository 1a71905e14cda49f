/*
 * Pins the game's own random numbers by known values, by comparison with System.Random, and by
 * going on from a saved state. It also covers GameTool.PickXRandom, which draws from the same
 * generator.
 */
using Cowbell.Rules.Core;
using Random = Cowbell.Rules.Core.Random;

namespace Cowbell.Rules.Tests.Core;

/// <summary>The battles' random numbers must be these and no others, for good.</summary>
public sealed class RandomTests
{
    [Fact]
    public void A_seed_gives_the_numbers_that_it_always_gave()
    {
        var random = new Random(12345);
        Assert.Equal([6, 7, 77, 51, 79, 82, 16, 73, 26, 50], Enumerable.Range(0, 10).Select(_ => random.Next(0, 100)));
        // The seed from a text must be the same in each run, which string.GetHashCode doesn't
        // promise between processes.
        Assert.Equal(-1871226016, new Random("زنگوله").Seed);
    }

    /// <summary>
    /// int.MinValue has no positive counterpart in an int, so a plain Math.Abs on the seed would
    /// throw.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(-7)]
    [InlineData(int.MinValue)]
    [InlineData(int.MaxValue)]
    public void The_platform_agrees(int seed)
    {
        var (ours, theirs) = (new Random(seed), new System.Random(seed));
        for (var i = 0; i < 200; i++)
        {
            Assert.Equal(theirs.Next(), ours.Next());
            Assert.Equal(theirs.Next(-5, 1000), ours.Next(-5, 1000));
            // This span is 4294967295 wide and overflows an int. The calls alternate on one pair
            // of generators, so a call that uses up too many draws also spoils those after it.
            Assert.Equal(theirs.Next(int.MinValue, int.MaxValue), ours.Next(int.MinValue, int.MaxValue));
            Assert.Equal(theirs.NextDouble(), ours.NextDouble());
        }
    }

    [Fact]
    public void A_saved_state_goes_on_where_it_was()
    {
        var random = new Random(3);
        Assert.Equal(Random.GetInitialRandomStateForSeed(3), random.SaveState());
        for (var i = 0; i < 77; i++) random.Next();
        // Both generators draw during one comparison below, so they must not disturb each other's
        // state.
        var again = new Random(random.SaveState());
        Assert.Equal(Enumerable.Range(0, 99).Select(_ => random.Next()), Enumerable.Range(0, 99).Select(_ => again.Next()));
    }

    [Fact]
    public void Picking_takes_the_picked_out_of_their_list_unless_it_takes_all()
    {
        var random = new Random(1);
        List<int> source = [1, 2, 3, 4];
        var picked = GameTool.PickXRandom(source, [], 3, random);
        Assert.Equal([1, 2, 3, 4], picked.Concat(source).Order());
        Assert.Single(source);
        // Three are wanted from a list of three, so the list itself comes back, neither copied nor
        // emptied; changing the result then changes the source.
        Assert.Same(picked, GameTool.PickXRandom(picked, [], 3, random));
        Assert.Equal("minValue", Assert.Throws<ArgumentOutOfRangeException>(() => random.Next(5, 3)).ParamName);
    }
}
