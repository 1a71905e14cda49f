/*
 * Pins down the arithmetic of campaign energy and the choice between server statuses. Most tests
 * call the static CampaignEnergyRules with copies of one shared status, so no row can disturb
 * another. The last one takes a CampaignEnergyState through a first status, a used attempt and a
 * second status. Times are passed in as numbers, so no game or clock has to run.
 */
using Cowbell.Game.Economy.Energy;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Economy;

public sealed class CampaignEnergyTests
{
    /// <summary>3 of 5 points, the next one at 1000 and one every 100 seconds.</summary>
    private static readonly CampaignEnergyStatus _growing = new() { Energy = 3, Cap = 5, NextEnergyTS = 1000, RegenIntervalSeconds = 100 };

    /// <summary>
    /// A point counts from its very second: 4 at 1000 and 5 at 1100. At 1250 a sixth would be due,
    /// but the cap holds, and a full store has 0 as its next time.
    /// </summary>
    [Theory]
    [InlineData(999, 3, 1000)]
    [InlineData(1000, 4, 1100)]
    [InlineData(1250, 5, 0)]
    public void Energy_grows_by_the_clock_until_it_is_full(long now, long energy, long next)
    {
        Assert.Equal(energy, CampaignEnergyRules.GetDisplayedEnergy(_growing, now));
        Assert.Equal(next, CampaignEnergyRules.GetNextEnergyTS(_growing, now));
        // Energy above the cap is shown as it is, not cut down to 5.
        Assert.Equal(7, CampaignEnergyRules.GetDisplayedEnergy(_growing with { Energy = 7 }, now));
        // Without an interval nothing can grow, so even 3 of 5 counts as full.
        Assert.True(CampaignEnergyRules.IsFull(_growing with { RegenIntervalSeconds = 0 }, now));
    }

    /// <summary>
    /// The fourth point comes at 1000 and the fifth at 1100. Nine are beyond the cap of 5, so
    /// regeneration can't bring them and the answer is the new day at 1200.
    /// </summary>
    [Theory]
    [InlineData(999, 4, 1000)]
    [InlineData(999, 5, 1100)]
    [InlineData(1000, 5, 1100)]
    [InlineData(999, 9, 1200)]
    public void Enough_energy_comes_point_by_point_or_with_the_new_day(long now, long energy, long time) =>
        Assert.Equal(time, CampaignEnergyRules.GetEnergyTS(_growing with { NextDayTS = 1200 }, energy, now));

    [Theory]
    [InlineData(0, 0, CampaignStartBlocker.NoAttempts)]
    [InlineData(1, 4, CampaignStartBlocker.NotEnoughEnergy)]
    [InlineData(1, 5, CampaignStartBlocker.None)]
    public void A_level_needs_an_attempt_first_and_then_energy(int remaining, long energy, CampaignStartBlocker blocker) =>
        Assert.Equal(blocker, CampaignEnergyRules.GetStartBlocker(new CampaignEnergyNodeStatus { Remaining = remaining, EnergyCost = 5 }, energy));

    /// <summary>
    /// 20 / 5 pays for 4 wins, more than the triple button offers, so the variable one appears;
    /// with 3 it stays hidden. Two remaining attempts limit the count to 2 and disable the triple
    /// button. A cost of 0 gives a count of 0.
    /// </summary>
    [Theory]
    [InlineData(20, 5, 10, 10, AutoWinButtonState.Enabled, AutoWinButtonState.Enabled, 4)]
    [InlineData(15, 5, 10, 10, AutoWinButtonState.Enabled, AutoWinButtonState.Hidden, 3)]
    [InlineData(90, 5, 2, 10, AutoWinButtonState.Disabled, AutoWinButtonState.Hidden, 2)]
    [InlineData(90, 0, 9, 10, AutoWinButtonState.Enabled, AutoWinButtonState.Hidden, 0)]
    public void Auto_wins_go_as_far_as_energy_and_attempts(long energy, long cost, int remaining, int batch, AutoWinButtonState triple, AutoWinButtonState variable, int count)
    {
        var options = CampaignEnergyRules.GetAutoWinOptions(energy, cost, remaining, batch);
        Assert.Equal((triple, variable, count), (options.Triple, options.Variable, options.VariableCount));
    }

    /// <summary>Replies overtake each other; the held one is of rules 3, state 10.</summary>
    [Theory]
    [InlineData(3, true, 9, false)]
    [InlineData(3, true, 10, true)]
    [InlineData(4, true, 1, true)]
    [InlineData(2, true, 1, true)]
    [InlineData(3, false, 1, true)]
    public void Only_news_are_taken_over(ulong definition, bool enabled, long state, bool taken)
    {
        var energy = new CampaignEnergyState();
        energy.TryApply(new() { Enabled = true, DefinitionVersion = 3, StateVersion = 10, ServerTS = 1_000_000, Nodes = [new() { Campaign = "Campaign1", Level = 2, Remaining = 3 }] }, 50.5);
        energy.UseAttempt("Campaign1", 2);
        // The local clock went from 50.5 to 59.9, so 9.4 seconds are added to the server's time
        // and the fraction is dropped.
        Assert.Equal(1_000_009, energy.GetServerNow(59.9));

        // State versions are compared within the same rules version, where an equal one is still
        // taken. Other rules, even lower ones, or a disabled status are taken whatever their
        // state.
        Assert.Equal(taken, energy.TryApply(new() { Enabled = enabled, DefinitionVersion = definition, StateVersion = state, ServerTS = 1_000_060 }, 60));
        // The second status names no nodes, so the used attempt (3 - 1 = 2) must outlast it; a
        // disabled status hides the node.
        Assert.Equal(enabled ? 2 : null, energy.GetNode("Campaign1", 2)?.Remaining);
    }
}
