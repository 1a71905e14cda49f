using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Pages;

/// <summary>How the pages show what the server has drawn.</summary>
public sealed class DrawnPrizeTests : IDisposable
{
    private readonly Shell _shell = new();

    public void Dispose() => _shell.Dispose();

    /// <summary>Each sign that was drawn stands on so many reels, and none of the others looks like it or like another.</summary>
    [Fact]
    public void The_reels_spell_what_was_drawn()
    {
        using var _ = _shell.Stage.Enter();
        var definition = PachinkoDefinition.Instance;
        PachinkoPrize[] prizes = [.. definition.NormalPrize!.Prizes!, .. definition.PayoutPrize!.Prizes!, new() { Items = [new() { Id = PachinkoPrizeItem.Random, Count = 1 }, new() { Id = "tea", Count = 2 }] }];
        foreach (var prize in prizes)
            for (var seed = 0; seed < 50; seed++)
            {
                var signs = PachinkoPage.CreateSigns(prize, new Random(seed)).GroupBy(static sign => sign).ToDictionary(static same => same.Key, static same => same.Count());
                Assert.Equal(prize.Items!.Select(static item => item.Count).Order(), signs.Values.Order());
                Assert.All(prize.Items!.Where(static item => item.Id != PachinkoPrizeItem.Random), item => Assert.Equal(item.Count, signs[item.Id]));
            }
    }

    /// <summary>As they came, place by place; what came from none is last.</summary>
    [Fact]
    public void Prizes_of_many_orbs_stand_in_the_order_of_their_places()
    {
        var result = new OrbOperationResult { Pillars = [[new() { Id = "A" }], [new() { Id = "B" }, new() { Id = "A" }], [new() { Id = "C" }]], Rewards = [new("D", 1), new("B", 1), new("A", 1), new("C", 1)] };
        Assert.Equal(["A", "B", "C", "D"], OrbChamberPage.GetOrderedRewards(result).Select(static reward => reward.Id));
    }
}
