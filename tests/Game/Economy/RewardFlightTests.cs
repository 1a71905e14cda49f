/*
 * Tests the flying reward icons: how many there are, what listeners hear during a flight, and
 * where a flight ends. The flight runs on the Shell's stage, whose time the test moves itself,
 * while an Ear component records the signals in order.
 */
using System.Numerics;
using Cowbell.Game.Core;
using Cowbell.Game.Economy.Rewards;
using Cowbell.Game.Tests.App;

namespace Cowbell.Game.Tests.Economy;

public sealed class RewardFlightTests : IDisposable
{
    private readonly Shell _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Small counts fly one by one. The rows above 9 fit ten times the decimal logarithm, rounded:
    /// 12 gives 10.8, so 11. The last count is too large for an int.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(9, 9)]
    [InlineData(12, 11)]
    [InlineData(100, 20)]
    [InlineData(5_000_000_000, 97)]
    public void Large_rewards_are_a_few_pieces_more(long count, int pieces) => Assert.Equal(pieces, RewardController.CountOfIcons(count));

    /// <summary>The counter climbs with every piece, then heeds the wallet again, and nothing is left on the screen.</summary>
    [Theory]
    [InlineData(RewardType.Coin, 100, 20)]
    [InlineData(RewardType.Coin, 0, 0)]
    [InlineData(RewardType.None, 100, 0)]
    public void A_flight_ends_on_time_and_leaves_nothing(RewardType type, long count, int landed)
    {
        // The ear must listen before the flight starts, or it would miss Initialize.
        var ear = _game.Ask(() => new SceneObject("ear", _game.Stage.Root).Add<Ear>());
        Task flight = null!;
        _game.Do(() => flight = RewardController.Instance.PlayFullRewardAnim(type, count, Vector2.Zero, new Vector2(600, -500)), seconds: 2);

        Assert.True(flight.IsCompletedSuccessfully);
        // A flight without pieces still sends Initialize and Done, so listeners can rely on the
        // pair.
        Assert.Equal([SignalType.Initialize, .. Enumerable.Repeat(SignalType.Update, landed), SignalType.Done], ear.Heard);
        Assert.Empty(_game.Ask(() => RewardController.Instance.Canvas.Object.Children));
        Assert.Empty(_game.Errors);
    }

    /// <summary>Nothing has flown yet when the first coin asks for its way.</summary>
    [Fact]
    public void The_first_flight_knows_the_way()
    {
        var corner = _game.Ask(() => new SceneObject("corner", _game.Stage.Root) { Position = new Vector2(100, 50) });
        // This is asked before the stage has advanced; a place that needed a first frame would
        // differ from the later one.
        var first = _game.Ask(() => RewardController.Instance.PlaceOf(corner));
        _game.Stage.Advance(0.1);
        Assert.Equal(_game.Ask(() => RewardController.Instance.PlaceOf(corner)), first);
    }

    private sealed class Ear : Component
    {
        public List<SignalType> Heard { get; } = [];

        protected override void Enabled() => Listen<AnimateRewardUpdate>(news => Heard.Add(news.SignalType));
    }
}
