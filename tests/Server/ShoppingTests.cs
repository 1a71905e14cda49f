/*
 * Sends 200 guests shopping at the same time on one real server and then audits the database that
 * the server has written. The test gives every guest the same gift first, because the orders have
 * to be paid from it, then starts all the shopping loops together and waits for the last one. The
 * loops share the server and its movable clock, while dice and purchases belong to one guest
 * alone. A double sale is caught inside a loop, a wrong balance only by the query at the end.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Workshop.Trials;
using Microsoft.Data.Sqlite;

namespace Cowbell.Tests;

/// <summary>Everybody comes to the shop at once.</summary>
public sealed class ShoppingTests
{
    /// <summary>
    /// 200 guests with 40 wishes make 8,000 tries, so 5,000 sales mean that five in eight succeed.
    /// Without this floor a shop that refused everybody would pass.
    /// </summary>
    private const int Players = 200, Wishes = 40, Least = 5000;

    /// <summary>
    /// Some order the same thing twice at once, some have shelves filled anew, and in the middle new goods come. Nobody pays without getting,
    /// or gets one offer twice.
    /// </summary>
    [Fact]
    public async Task EveryPurseEqualsItsBookAndNoOfferIsSoldTwice()
    {
        await using var test = await TestServer.Start();
        var content = await TestServer.Content;
        var guests = await Task.WhenAll(Enumerable.Range(0, Players).Select(_ => test.Welcome()));
        var gift = new Letter { Title = "Rich", Message = "Rich", Days = 1, Resources = [new BankItem(BankItemId.Coin, 1_000_000), new BankItem(BankItemId.PowerCore, 10_000)], IsGranted = true };
        foreach (var guest in guests) Accounts.Send(test.Folder, content, gift, guest.UserId, test.Clock);

        // The guest's number is the seed, so the dice repeat from run to run, although the order
        // in which requests reach the server does not.
        var sold = (await Task.WhenAll(guests.Select((guest, number) => GoShopping(guest, new Random(number), test.Clock)))).Sum();
        Assert.True(sold >= Least, $"Only {sold} things were sold.");

        // Without pooling the file is let go as soon as the connection is disposed, which happens
        // before the test server deletes its folder.
        using var players = new SqliteConnection($"Data Source={Path.Combine(test.Folder, "players.db")};Pooling=false");
        players.Open();
        using var command = players.CreateCommand();
        // Counts the wallets whose amount differs from the sum of their ledger lines. A wallet
        // without lines would give null, and a comparison with null drops the row; coalesce makes
        // it 0, so such a wallet holding 5 is still counted.
        command.CommandText = "select count(*) from wallet w where amount <> (select coalesce(sum(change), 0) from ledger l where l.player = w.player and l.item = w.item)";
        Assert.Equal(0L, command.ExecuteScalar());
    }

    /// <returns>How much he has bought.</returns>
    private static async Task<int> GoShopping(Guest guest, Random dice, MovableClock clock)
    {
        var bought = new HashSet<string>();
        for (var wish = 0; wish < Wishes; wish++)
        {
            // At wish 20 the clock goes ahead by one whole reset interval. It is one clock for
            // everybody, and each guest sets the same value, so the first to get here moves it and
            // the others change nothing.
            if (wish == Wishes / 2) clock.Ahead = TimeSpan.FromMinutes(SupplyDefinitionOf(await TestServer.Content).ResetIntervalMinutes);
            var shop = (await guest.Ask(RemoteCalls.GetSupply, new GetSupplyRequest())).Payload!;
            var shelf = shop.Tabs.Find(tab => tab.Id == "Main")!.SubTabs![dice.Next(2)];
            var open = shelf.Offers!.FindAll(offer => !offer.Purchased);
            // An empty shelf, or one throw in eight, spends the wish on a refresh, if the shelf
            // offers one, instead of a purchase.
            if (open.Count == 0 || dice.Next(8) == 0)
            {
                if (shelf.RefreshCost is not null) await guest.Call(RemoteCalls.RefreshSupply, new RefreshSupplyRequest("Main", shelf.Id) { OperationId = $"{wish}", Price = [shelf.RefreshCost] });
                continue;
            }
            var offer = open[dice.Next(open.Count)];
            // One or two orders for the same offer leave together. Their operation ids differ,
            // such as "3-0" and "3-1", so they count as two orders and not as one sent again.
            var orders = await Task.WhenAll(Enumerable.Range(0, 1 + dice.Next(2)).Select(hand =>
                guest.Call(RemoteCalls.PurchaseSupply, new PurchaseSupplyRequest("Main", shelf.Id, offer.Slot, offer.Item!.Id) { Seen = offer, OperationId = $"{wish}-{hand}", Price = [offer.Price!] })));
            // The key joins reset time, shelf, refresh count and slot. The same slot may thus be
            // bought again after a refresh or reset, but not twice from the same filling.
            foreach (var order in orders.Where(static order => order.Successful))
                Assert.True(bought.Add($"{order.Payload!.NextResetTS} {shelf.Id} {order.Payload.SubTab!.RefreshCount} {offer.Slot}"), "An offer was sold twice.");
        }
        return bought.Count;
    }

    private static SupplyDefinition SupplyDefinitionOf(Rules.Content.GameContent content) => content.Catalogue.SupplyDefinition;
}
