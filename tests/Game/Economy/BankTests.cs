/*
 * Tests the bank's bookkeeping: unsent changes, prices, a currency that fills by itself, the
 * offline bank and the lock that queues callers. xUnit builds the class anew for each test, so
 * each gets a fresh Shell, and code that touches the game's singletons runs inside its Ask or Do.
 * Where a server is needed, a HandConnection collects the requests and the test decides when and
 * how they are answered.
 */
using Cowbell.Game.Core;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;

namespace Cowbell.Game.Tests.Economy;

public sealed class BankTests : IDisposable
{
    private readonly Shell _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>The server got a request, its answer was lost, the game was closed: the same request comes again, and what was won since isn't in it.</summary>
    [Fact]
    public void Unsent_changes_survive_a_lost_reply_and_are_sent_once() => _game.Ask(() =>
    {
        var pending = PendingBankItems.Load();
        pending.AppendPendingItems(new BankItemsDTO().WithItem("Coin", 30).WithItem("XP", 5), source: true);
        pending.AppendPendingItems(new BankItemsDTO().WithItem("PowerCore", 4), source: false);
        // Asking for the batch fixes its content and OperationId. Both must be stored by then,
        // because the next line loads anew as after a restart.
        var first = pending.GetSourceItemsDTO()!;

        pending = PendingBankItems.Load();
        // With source: false the 50 Coin join the 4 PowerCore on the sink side, so the source
        // batch stays at 30 Coin and 5 XP.
        pending.AppendPendingItems(new BankItemsDTO().WithItem("Coin", 50), source: false);
        var again = pending.GetSourceItemsDTO()!;
        Assert.Equal(first.OperationId, again.OperationId);
        Assert.Equal("30 Coin, 5 XP", Text(again));

        pending.RemoveSourceItems();
        Assert.Null(pending.GetSourceItemsDTO());
        Assert.Equal("50 Coin, 4 PowerCore", Text(pending.GetSinkItemsDTO()!));
        pending.RemoveSinkItems();
        // A fresh load shows that the removals were stored too, not just made in memory.
        Assert.False(PendingBankItems.Load().ExistPendingItems());
        return true;

        static string Text(BankItemsDTO request) => string.Join(", ", request.Items!.OrderBy(item => item.Id, StringComparer.Ordinal));
    });

    [Fact]
    public void A_price_is_taken_whole_or_not_at_all() => _game.Ask(() =>
    {
        var wallet = UserWallet.Instance;
        (wallet["Coin"], wallet["XP"]) = (50, 5);
        var bank = (BankApi)IBankApi.Instance;

        // 30 of 50 Coin could be paid, but 10 of 5 XP could not, so the Coin must stay untouched
        // as well.
        Assert.Equal(BankApi.WalletNegative, bank.SinkLocal(new BankItemsDTO().WithItem("Coin", 30).WithItem("XP", 10))?.Key);
        Assert.Equal((50, 5), (wallet["Coin"], wallet["XP"]));
        // Null means paid. A price equal to the balance is allowed: 5 - 5 leaves 0 XP.
        Assert.Null(bank.SinkLocal(new BankItemsDTO().WithItem("Coin", 30).WithItem("XP", 5)));
        Assert.Equal((20, 0), (wallet["Coin"], wallet["XP"]));
        return true;
    });

    /// <summary>However long the player was away: not more than there is room for.</summary>
    [Fact]
    public void A_currency_that_fills_by_itself_stops_when_it_is_full()
    {
        _game.Do(() =>
        {
            var definition = new BankDef { Currencies = { ["BlitzCharge"] = new() { Id = "BlitzCharge", HasMax = true, MaxCapacity = 5, IsAutoSource = true, AutoSourceInterval = 600 } } };
            var wallet = UserWallet.Instance;
            wallet["BlitzCharge"] = 3;
            // 6000 / 600 makes ten intervals, so 3 + 10 would be 13; the capacity cuts it to 5.
            wallet.SetTimer("BlitzCharge", DateTimePro.UnixNow - 6000);
            GameContext.Instance.Put<IConnection>(new HandConnection());
            GameContext.Instance.Put<IBankApi>(new OnlineBankApi(IConnection.Instance, wallet, definition));
        }, seconds: 1.5);
        Assert.Equal(5, _game.Ask(() => UserWallet.Instance["BlitzCharge"]));
    }

    /// <summary>The server does what it is told, but its answer is lost. It is told again under the same name, and only then of what came later.</summary>
    [Fact]
    public void A_bank_without_a_line_writes_down_and_tells_each_thing_once() => _game.Ask(() =>
    {
        var (wallet, server) = (UserWallet.Instance, new HandConnection());
        wallet["Coin"] = 10;
        var bank = new HybridBankApi(server, wallet, BankDef.Instance);
        GameContext.Instance.Put<IBankApi>(bank);

        var won = bank.Source("Coin", 5, offline: true);
        // A Refusal without a key is a lost connection. The offline gain still counts as a
        // success, and the next one is written down without a second call.
        server.Of("generic_source")[0].Answer.SetResult(new HandConnection.Refusal(null));
        Assert.True(won.Result.IsSuccessful);
        Assert.True(bank.Source("Coin", 7, offline: true).Result.IsSuccessful);
        Assert.Equal(22, wallet["Coin"]);
        Assert.Single(server.Calls);

        // This repeats the first batch: 5 Coin under the old OperationId, without the 7 won later.
        // Those go out as the third call, once the repetition is answered.
        var told = bank.ExecutePendingRequests();
        var batches = server.Of("generic_source").Select(static call => (BankItemsDTO)call.Payload!).ToList();
        Assert.Equal((5, batches[0].OperationId), (batches[1].Items![0].Value, batches[1].OperationId));
        server.Calls[1].Answer.SetResult(null);
        Assert.True(told.Result.IsSuccessful);
        bank.ExecutePendingRequests().Go();
        Assert.Equal(7, ((BankItemsDTO)server.Calls[2].Payload!).Items![0].Value);
        return true;
    });

    [Fact]
    public void Whoever_comes_first_is_served_first() => _game.Ask(() =>
    {
        var block = new ExclusiveBlock(abortOnBlock: false);
        var served = new List<int>();
        var holder = block.Lock().Result;
        foreach (var number in Enumerable.Range(1, 3)) Take(number).Go();
        // Releasing the holder lets number 1 in, whose own release lets in number 2, and so on.
        // All of it is over when Dispose returns, as the list is compared at once.
        holder.Dispose();
        Assert.Equal([1, 2, 3], served);
        Assert.False(block.IsLocked);
        return true;

        async Task Take(int number)
        {
            using var _ = await block.Lock();
            served.Add(number);
        }
    });
}
