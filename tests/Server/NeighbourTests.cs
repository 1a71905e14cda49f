/*
 * Checks what players do to each other in one players' file. The first test needs no server: it
 * opens a Vault and a CallTable of its own, lets six players change each other at once, and
 * compares purses, counters and notifications with the number of calls that succeeded. The second
 * fills the table behind a running server's leaderboard, has a guest train an animal, and compares
 * his place, the pages of the whole list and the profiles. Both work on a file in a temporary
 * folder.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>Players who share a server: one changes another, and all see who is the strongest.</summary>
public sealed class NeighbourTests
{
    /// <summary>Everybody gives his next neighbour a coin, all at the same time; every third gift is refused when both have changed already.</summary>
    [Fact]
    public async Task ACallChangesTwoPlayersOrNone()
    {
        const int players = 6, rounds = 20;
        var folder = Directory.CreateTempSubdirectory("cowbell-");
        var file = Path.Combine(folder.FullName, "players.db");
        // Calls run side by side, so the vault may report from several threads at once.
        var told = new System.Collections.Concurrent.ConcurrentQueue<string>();
        var content = await TestServer.Content;
        await using (var vault = new Vault(file, Database.OpenForWriting(file, flushes: false), content, new GameClock(TimeProvider.System), (player, _) => told.Enqueue(player)))
        {
            var ids = new List<string>();
            for (var i = 0; i < players; i++) ids.Add(await vault.Write(store => store.Create($"{i}", build: 1).Id));
            var calls = new CallTable(content.Catalogue, null!);
            var give = new RemoteCall<ProfileRequest, WalletResponse>("test/give");
            calls.Change(give, (player, request, others) =>
            {
                var other = others.Find(request.UserId)!;
                // Whoever looks himself up must get the very object he already has; with two
                // copies, one would overwrite the other's changes.
                Assert.Same(player, others.Find(player.Id));
                player.Ledger.Take(new BankItem(BankItemId.Coin, 1));
                other.Ledger.Give(new BankItem(BankItemId.Coin, 1));
                // The counter serves as a record: 1 for a gift made, 100 for one received. With 2
                // made and none received, the next try reaches 3 and is refused, which puts it
                // back to 2, and so it stays until a neighbour's gift makes it 102; then 103 goes
                // through.
                player.Record.RenameCount++;
                other.Record.RenameCount += 100;
                other.Tell(NotificationType.WalletUpdate, player.Id);
                // Thrown last on purpose: both purses and counters are changed and the other is
                // told, so a refusal has to undo all of it.
                return player.Record.RenameCount % 3 == 0 ? throw new Refusal(ErrorKeys.LevelIsLocked) : new WalletResponse { FinalWallet = player.Ledger.FinalWallet };
            });

            var given = await Task.WhenAll(ids.Select(async (id, i) =>
            {
                var successes = 0;
                for (var round = 0; round < rounds; round++)
                    try
                    {
                        // The last player's neighbour is the first: (5 + 1) % 6 = 0.
                        await calls.Find(give.Name)!.Answer(vault, id, Call.Text(new ProfileRequest(ids[(i + 1) % players]) { Price = [new BankItem(BankItemId.Coin, 1)] }));
                        successes++;
                    }
                    catch (Refusal)
                    {
                        // Both must be as they were.
                    }
                return successes;
            }));

            for (var i = 0; i < players; i++)
            {
                // Gifts come from the one before him; for player 0 that is (0 + 5) % 6 = 5.
                var (mine, gifts) = (given[i], given[(i + players - 1) % players]);
                var player = vault.Read(store => store.Find(ids[i]))!;
                // A refused gift may leave no trace on either side: 100 coins from the start, one
                // less for each made, one more for each received. Twenty rounds can't empty the
                // purse.
                Assert.Equal((100 + gifts - mine, mine + 100 * gifts), (player.Ledger[BankItemId.Coin], player.Record.RenameCount));
                // News of a gift is told and stored only if the call went through, hence as often
                // as gifts arrived.
                Assert.Equal((gifts, gifts), (told.Count(id => id == ids[i]), vault.Read(store => store.Notifications(ids[i], 100)).Count));
            }
            // Somebody must have known both success and refusal, or the undoing wasn't tested.
            Assert.Contains(given, successes => successes is > 0 and < rounds);
        }
        folder.Delete(recursive: true);
    }

    /// <summary>Among two thousand, many of them equally strong, whoever trains an animal finds himself at his new place at once.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public async Task EverybodyIsRankedByHisPower(int type)
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        using var books = Database.OpenForWriting(Path.Combine(test.Folder, "players.db"), flushes: false);
        // Writes 2000 players straight into the table, the id in hexadecimal beside the same
        // number. Power is i * 7919 % 1500, so i = 1 and i = 1501 both have 419, and 500 values
        // occur twice: enough equals to test their order.
        books.Run("""
            with recursive n(i) as (select 1 union all select i + 1 from n where i < 2000)
            insert into face(player, user, collection, team) select i * 1000000007, json_object('Id', printf('%x', i * 1000000007)), i * 7919 % 1500, i * 7919 % 1500 from n
            """);
        books.Run("insert into wallet values(?1, 'TrainingModule1', 5)", Convert.ToInt64(guest.UserId, 16));
        // Those of the computer come by themselves.
        while (books.Number("select count(*) from face where player < 0") == 0) await Task.Delay(TimeSpan.FromSeconds(0.01), TimeProvider.System);

        var before = await Place();
        Assert.True((await guest.Ask(RemoteCalls.UpgradeCharacterXPLevel, new UpgradeXPRequest { CharacterId = "Onagar", XPModules = [new("TrainingModule1", 1)], Price = [new("TrainingModule1", 1), new(BankItemId.Coin, 1000)] })).Successful);
        var after = await Place();
        Assert.True(after.Rank < before.Rank && after.Power > before.Power, $"{before} → {after}");
        // The pattern always matches and just gives the profile a name; the type then chooses
        // which of its two powers the list must agree with.
        Assert.Equal(after.Power, (await guest.Ask(RemoteCalls.GetProfile, new ProfileRequest(null))).Payload!.Profile! is var profile && type == 0 ? profile.TotalCollectionPower : profile.StrongestTeamPower);

        var all = new List<ProfileLeaderboardEntry>();
        for (string? cursor = ""; cursor is not null;)
        {
            var page = (await guest.Ask(RemoteCalls.GetProfileLeaderboard, new ProfileLeaderboardRequest { Type = type, Cursor = cursor })).Payload!;
            all.AddRange(page.Entries);
            cursor = page.NextCursor;
        }
        // 2000 written above, the guest, and 60 of the computer's. Ranks run without a gap and
        // nobody shares one, however equal the power.
        Assert.Equal(Enumerable.Range(1, 2001 + 60).Select(rank => (long)rank), all.Select(entry => entry.Rank));
        // Among equals the smaller number stands first, which keeps the order the same from page
        // to page.
        Assert.Equal(all.OrderByDescending(entry => entry.Power).ThenBy(entry => Residents.Holder(entry.User!.Id) ?? Convert.ToInt64(entry.User!.Id, 16)), all);
        Assert.Equal((after.Rank, after.Power), all.Where(entry => entry.User!.Id == guest.UserId).Select(entry => (entry.Rank, entry.Power)).Single());

        // Whoever stands there can be visited.
        var computer = all.First(entry => Residents.Holder(entry.User!.Id) is not null);
        // Compared with the team's power for both types, so a computer's player must have the same
        // power in either list.
        Assert.Equal(computer.Power, (await guest.Ask(RemoteCalls.GetProfile, new ProfileRequest(computer.User!.Id))).Payload!.Profile!.StrongestTeamPower);

        // Around the guest, fifty stand before him, so he is at index 50. That holds as long as at
        // least fifty are stronger.
        async Task<ProfileLeaderboardEntry> Place() =>
            (await guest.Ask(RemoteCalls.GetProfileLeaderboard, new ProfileLeaderboardRequest { Type = type, AroundMe = true })).Payload!.Entries[50];
    }
}
