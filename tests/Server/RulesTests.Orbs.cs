/*
 * Calls Orbs, Pachinko and Chests directly on a fresh player and compares each reply with what the
 * ledger wrote. A test enters the player's account, sets a balance with Ledger.Set, makes its
 * call, and looks only at the entries added since. Orders come from Order, whose fixed operation
 * id "order" is the one that GetResult and Acknowledge must name later. An opened orb blocks the
 * next Open until it is acknowledged, so the sequence of calls matters. Time passes only when a
 * test moves _clock.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;

namespace Cowbell.Tests;

// Orbs and the slot machine.
public sealed partial class RulesTests
{
    private const string Leaf = "orb-leaf", Timed = "Timed_Orb";

    /// <summary>Paid once, given at once, and nothing else is opened before the player has seen it.</summary>
    [Fact]
    public async Task WhatCameOutOfAnOrbWaitsUntilItIsSeen()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        // Three leaf orbs cost 15 fragments, so 17 pays for three. The theory below holds the same
        // 17 and is refused four.
        player.Ledger.Set("OrbFragment-leaf", 17);
        // Counted after Set, which writes an entry of its own; Skip(before) then leaves only what
        // the opening wrote.
        var before = player.Ledger.Entries.Count;

        var opened = Orbs.Open(player, Order(count: 3)).Result!;

        Assert.Equal(("OrbFragment-leaf", 15, 3), (opened.Cost!.Id, opened.Cost.Value, opened.Pillars.Count));
        // The order was for three orbs, so the occurrences in each pillar must add up to 3.
        Assert.All(opened.Pillars, pillar => Assert.Equal(3, pillar.Sum(outcome => outcome.Occurrences)));
        // Both sides become text of the form "value id", with the price as a negative item, and
        // are sorted, so a missing, extra or doubled entry fails while the order of payment
        // doesn't matter.
        Assert.Equal(opened.Rewards.Append(new BankItem("OrbFragment-leaf", -15)).Select(item => $"{item}").Order(), player.Ledger.Entries.Skip(before).Select(entry => $"{entry.Change} {entry.Item}").Order());
        // The waiting result blocks a different orb with a different way of paying too, not just a
        // repeat of the same order.
        Assert.Equal(ErrorKeys.OrbPendingResult, Refused(() => Orbs.Open(player, Order(method: OrbPayment.Timer, orb: Timed))));
        Assert.Equal(opened, Orbs.State(player).Result);
        Assert.Equal(opened, Orbs.GetResult(player, new OrbOperationRequest { OperationId = "order" }).Result);
        // An unknown operation id is answered with no result, not with a refusal.
        Assert.Null(Orbs.GetResult(player, new OrbOperationRequest { OperationId = "another" }).Result);
        // Acknowledging another operation must leave the waiting result where it is.
        Orbs.Acknowledge(player, new OrbOperationRequest { OperationId = "another" });
        Assert.NotNull(Orbs.State(player).Result);
        Orbs.Acknowledge(player, new OrbOperationRequest { OperationId = "order" });
        Assert.Null(Orbs.State(player).Result);
        AssertBalanced(player);
    }

    /// <summary>
    /// Each row spoils one thing about an order. The rows also mark the upper limit: 100,001 is
    /// invalid input, while 100,000 passes that check and fails only for want of currency. The last
    /// number before the key is added to the definition's version, so 1 stands for a game that
    /// knows other definitions.
    /// </summary>
    [Theory]
    [InlineData(Leaf, OrbPayment.Fragments, 0, 0, ErrorKeys.InvalidInput)]
    [InlineData(Leaf, OrbPayment.Fragments, 100_001, 0, ErrorKeys.InvalidInput)]
    [InlineData(Leaf, OrbPayment.Timer, 1, 0, ErrorKeys.InvalidInput)]
    [InlineData(Leaf, "Promise", 1, 0, ErrorKeys.InvalidInput)]
    [InlineData(Timed, OrbPayment.Fragments, 1, 0, ErrorKeys.InvalidInput)]
    [InlineData(Timed, OrbPayment.Timer, 2, 0, ErrorKeys.InvalidInput)]
    [InlineData("TutorialOrb", OrbPayment.Fragments, 1, 0, ErrorKeys.InvalidInput)]
    [InlineData("Nothing", OrbPayment.Fragments, 1, 0, ErrorKeys.InvalidInput)]
    [InlineData("orb-bell", OrbPayment.Currency, 1, 0, ErrorKeys.OrbLocked)]
    [InlineData(Leaf, OrbPayment.Fragments, 1, 1, ErrorKeys.OrbDefinitionChanged)]
    [InlineData(Leaf, OrbPayment.Fragments, 4, 0, ErrorKeys.NotEnoughCurrency)]
    [InlineData(Leaf, OrbPayment.Currency, 100_000, 0, ErrorKeys.NotEnoughCurrency)]
    public async Task AnOrbThatCanNotBeHadCostsNothing(string orb, string method, int count, ulong newer, string reason)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Set("OrbFragment-leaf", 17);
        var before = player.Ledger.Entries.Count;
        Assert.Equal(reason, Refused(() => Orbs.Open(player, Order(count, method, orb) with { DefinitionVersion = OrbDefinition.Instance.Version + newer })));
        // Counting entries is stricter than comparing balances: a price taken and given back would
        // show here.
        Assert.Equal(before, player.Ledger.Entries.Count);
    }

    /// <summary>A full one begins to charge when it is used, and what was charged meanwhile isn't lost.</summary>
    [Fact]
    public async Task TheFreeOrbCharges()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var interval = TimeSpan.FromSeconds(TimedOrbDefinition.Instance.IntervalSeconds);
        // Five intervals pass for an orb that is already full. They must add nothing: the first
        // opening leaves one charge, and the next is a whole interval away.
        _clock.Now += 5 * interval;

        Assert.Equal((1, DateTimePro.UnixNow + interval.TotalSeconds), Open());
        _clock.Now += 0.5 * interval;
        // Half an interval after the first use the second charge goes, and the half already waited
        // still counts, so half is left.
        Assert.Equal((0, DateTimePro.UnixNow + 0.5 * interval.TotalSeconds), Open());
        Assert.Equal(ErrorKeys.NotEnoughCurrency, Refused(() => Open()));
        _clock.Now += 0.75 * interval;
        // Now 1.25 intervals have passed since the first use: one charge came at 1.0 and is spent
        // here, and 0.25 counts towards the next, which leaves 0.75.
        Assert.Equal((0, DateTimePro.UnixNow + 0.75 * interval.TotalSeconds), Open());

        (int, double) Open()
        {
            var state = Orbs.Open(player, Order(method: OrbPayment.Timer, orb: Timed));
            // Without this the next Open would be refused for its pending result and never reach
            // the charges.
            Orbs.Acknowledge(player, new OrbOperationRequest { OperationId = "order" });
            return (state.Timed!.Charges, state.Timed.NextChargeAt);
        }
    }

    /// <summary>The gift of the first lesson: for its fragments, and seen at once.</summary>
    [Fact]
    public async Task AGiftIsOpenedOnce()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Set("TutorialOrb", 1);
        Assert.Equal("10 Dog_Shard", $"{Assert.Single(Orbs.OpenGift(player, new ChestRequest("TutorialOrb")).Currencies)}");
        Assert.Equal(ErrorKeys.NotEnoughCurrency, Refused(() => Orbs.OpenGift(player, new ChestRequest("TutorialOrb"))));
        // An ordinary orb can't be opened as a gift, just as Orbs.Open refuses the gift in the
        // theory above.
        Assert.Equal(ErrorKeys.InvalidInput, Refused(() => Orbs.OpenGift(player, new ChestRequest("orb-leaf"))));
    }

    /// <summary>Each turn costs its token and gives what its signs say, three of a kind open the better prizes, and a chest can be opened.</summary>
    [Fact]
    public async Task TheSlotMachineGivesWhatItDrew()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Set(BankItemId.PachinkoToken, 0);
        Assert.Equal(ErrorKeys.NotEnoughCurrency, Refused(() => Roll()));

        player.Ledger.Set(BankItemId.PachinkoToken, 1);
        // Nobody's first turn is in vain.
        Assert.NotNull(Roll().Chest);
        // The test's own record of which prize table should be in force; it follows the jackpots
        // that the replies report.
        var isGenerous = false;
        for (var turn = 0; turn < 2000; turn++)
        {
            // The token is set before the entries are counted, so that this entry isn't taken for
            // part of the turn.
            player.Ledger.Set(BankItemId.PachinkoToken, 1);
            var before = player.Ledger.Entries.Count;
            var table = isGenerous ? PachinkoDefinition.Instance.PayoutPrize! : PachinkoDefinition.Instance.NormalPrize!;
            var reply = Roll();
            Assert.Contains(reply.RawPrize!, table.Prizes!);
            // Here the order counts: first the token is taken, then the prize is given. A turn
            // without a prize leaves the token's entry alone.
            Assert.Equal((reply.Prize is null ? [] : new[] { $"{reply.Prize}" }).Prepend("-1 PachinkoToken"), player.Ledger.Entries.Skip(before).Select(entry => $"{entry.Change} {entry.Item}"));
            if (reply.Chest is { } chest) Assert.NotEmpty(Chests.Open(player, new ChestRequest(chest.Id)).Currencies);
            // Once true it stays true, for the clock stands still during the loop and the generous
            // time can't run out.
            isGenerous |= reply.RawPrize!.IsJackpot;
        }
        // Without a jackpot in all those turns the generous table would never have been tested.
        Assert.True(isGenerous);
        AssertBalanced(player);
        // He has never left the machine, but nobody stands there that long.
        player.Record.PachinkoGenerousUntil -= 60 * 60;
        player.Ledger.Set(BankItemId.PachinkoToken, 1);
        Assert.Contains(Roll().RawPrize!, PachinkoDefinition.Instance.NormalPrize!.Prizes!);

        PachinkoResponse Roll() => Pachinko.Roll(player, new PachinkoRequest());
    }

    /// <summary>
    /// By default one leaf orb for fragments, with the version now in force, so that a test names
    /// only what it wants to differ.
    /// </summary>
    private static OpenOrbRequest Order(int count = 1, string method = OrbPayment.Fragments, string orb = Leaf) =>
        new() { OperationId = "order", OrbId = orb, Count = count, PaymentMethod = method, DefinitionVersion = OrbDefinition.Instance.Version };
}
