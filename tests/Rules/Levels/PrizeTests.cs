/*
 * Checks how a level's first-time, guaranteed and random rewards merge into one list of promised
 * prizes.
 */
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Tests.Levels;

public sealed class PrizeTests
{
    /// <summary>
    /// Before the first win Coin is 20 + 5 = 25, afterwards the 20 drops out. The random Coin 1 is
    /// not added in either case, though the random PowerCore is listed.
    /// </summary>
    [Theory]
    [InlineData(false, "Coin 25, XP 3, PowerCore 2")]
    [InlineData(true, "Coin 5, XP 3, PowerCore 2")]
    public void A_level_promises_only_what_is_sure(bool isWon, string prizes)
    {
        var level = new LevelData
        {
            FirstTimeRewards = [Of(new BankItem("Coin", 20))],
            GuaranteedRewards = Of(new("Coin", 5), new("XP", 3)),
            RandomRewards = Of(new("Coin", 1), new("PowerCore", 2)),
        };
        using var _ = Game.NewAccount().Enter();
        Assert.Equal(prizes, string.Join(", ", level.GetAggregatedPrizes(isWon).Select(static prize => $"{prize.Id} {prize.Value}")));
    }

    private static BankItemList Of(params BankItem[] items) => new() { Items = [.. items] };
}
