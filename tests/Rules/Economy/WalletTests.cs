/*
 * Checks the player's wallet as a record synced from the server, as a store of endless currencies
 * and as something others can wait for, and the summing of prizes besides. Announcements go to
 * whichever IStorageNews is entered in Current, so the tests enter a recording News around the
 * changes they want to hear of. Time comes from a HandClock that is moved by hand, which makes the
 * ends of grants exact to the second.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Storage;

namespace Cowbell.Rules.Tests.Economy;

public sealed class WalletTests
{
    [Fact]
    public void The_servers_amounts_are_taken_over_and_announced()
    {
        var news = new News();
        using var _ = Current.Enter<IStorageNews>(news);
        var wallet = new UserWallet { ["Coin"] = 5, ["XP"] = 2 };

        // A sync overwrites the currencies it names and leaves the others, so XP stays 2. Of the
        // three calls two are announced, and neither the empty nor the null one clears anything.
        wallet.SyncWallet(new Dictionary<string, long> { ["Coin"] = 3 });
        wallet.SyncWallet(new Dictionary<string, long>());
        wallet.SyncWallet(null);
        Assert.Equal((3, 2), (wallet["Coin"], wallet["XP"]));
        Assert.Equal(["wallet_get", "wallet_get"], news.Names);
    }

    /// <summary>
    /// Three billion is above int.MaxValue (2,147,483,647). A plain unchecked cast would turn it
    /// into a negative amount, so GetCoin has to stop at the maximum.
    /// </summary>
    [Fact]
    public void Whoever_is_very_rich_has_no_debts() => Assert.Equal(int.MaxValue, new UserWallet { ["Coin"] = 3_000_000_000 }.GetCoin());

    [Fact]
    public void A_currency_without_end_lasts_for_all_its_grants()
    {
        var clock = new HandClock("2024-03-26T12:00Z");
        using var _ = Current.Enter(new GameClock(clock));
        var wallet = new UserWallet();
        // Both names feed the same grant and the seconds add up: 60 + 60 = 120. After 119 seconds
        // one is left, and at exactly 120 the grant is over and its end reads 0.
        wallet.SetCurrencyInfinite("CampaignEnergy", 60);
        wallet.SetCurrencyInfinite("InfiniteCampaignEnergy", 60);

        clock.Plus(119);
        Assert.True(wallet.IsCurrencyInfinite("CampaignEnergy", out var end));
        Assert.Equal(clock.Now.AddSeconds(1).ToUnixTimeSeconds(), end);
        Assert.False(wallet.RemoveInfiniteCurrency("CampaignEnergy"));
        clock.Plus(1);
        Assert.False(wallet.IsCurrencyInfinite("CampaignEnergy", out end));
        Assert.Equal(0, end);
        Assert.False(wallet.RemoveInfiniteCurrency("InfiniteCampaignEnergy"));
    }

    [Fact]
    public void Prizes_are_summed_by_kind_and_the_given_ones_stay()
    {
        BankItem[] prizes = [new("Coin", 5), new("XP", 2), new("Coin", 3)];
        // Kinds come out in the order of their first appearance, with 5 + 3 = 8 Coin ahead of XP.
        Assert.Equal("8 Coin, 2 XP", string.Join(", ", Aggregator.Aggregate(prizes)));
        var request = new BankItemsDTO(prizes[0]);
        request.Append(new BankItemsDTO(prizes[1..]));
        Assert.Equal("8 Coin, 2 XP", string.Join(", ", request.Items!));
        Assert.Equal(2, prizes[1].Value);
    }

    [Fact]
    public async Task Waiting_for_a_record_ends_with_its_load_or_with_ones_patience()
    {
        var news = new News();
        var wallet = new UserWallet();
        // A cancelled wait answers false instead of throwing.
        Assert.False(await wallet.EnsureObjectSynced(new CancellationToken(canceled: true)));

        // The wait begins before any load has started. Loading must not complete it, Synced must.
        var waiting = wallet.EnsureObjectSynced(CancellationToken.None);
        wallet.SetState(StorageObjectState.Loading);
        Assert.False(waiting.IsCompleted);
        Sync();
        Assert.True(await waiting);
        Assert.Equal(["wallet_get"], news.Names);

        // A failed load also answers false at once. With a token that cannot be cancelled, the
        // test would otherwise hang here.
        wallet.SetState(StorageObjectState.Failed);
        Assert.False(await wallet.EnsureObjectSynced(CancellationToken.None));

        // A function of its own keeps the entered news to this one change of state, so the single
        // announcement belongs to Synced.
        void Sync()
        {
            using var _ = Current.Enter<IStorageNews>(news);
            wallet.SetState(StorageObjectState.Synced);
        }
    }

    private sealed class News : IStorageNews
    {
        public List<string> Names { get; } = [];

        public void Updated(StorageObject record) => Names.Add(record.ObjectName);
    }
}
