/*
 * Deletes one of two equally furnished players and compares what the database holds of each before
 * and after. Traces reads the tables and their columns from the schema itself, so a table added
 * later is searched without a change here, provided that it keeps the player's key in an integer
 * column.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Storage;

namespace Cowbell.Tests;

/// <summary>A player who wants to be forgotten.</summary>
public sealed class DeletionTests
{
    /// <summary>He asks again, as a game does that has lost the answer. Of him only that answer stays, and nobody else notices.</summary>
    [Fact]
    public async Task NothingOfHimStays()
    {
        await using var test = await TestServer.Start();
        var (leaver, other) = (await test.Welcome(), await test.Welcome());
        foreach (var player in (string[])[leaver.UserId, other.UserId])
        {
            // One letter with a gift and one mere notice for each of them, so that there is more
            // to delete than a fresh account has.
            var letter = new Letter { Title = "…", Message = "…", Resources = [new BankItem(BankItemId.Coin, 5)], IsGranted = true };
            Accounts.Send(test.Folder, await TestServer.Content, letter, player, test.Clock);
            Accounts.Send(test.Folder, await TestServer.Content, new Letter { Message = "…", IsNotice = true }, player, test.Clock);
        }
        var before = Traces(other.UserId);
        // Guards against an empty comparison: if Traces found next to nothing, the checks below
        // would pass for no reason.
        Assert.True(before.Count > 4);

        var order = new RequestDTO { OperationId = "farewell" };
        Assert.True((await leaver.Call(RemoteCalls.DeleteAccount, order)).Successful);
        Assert.True((await leaver.Call(RemoteCalls.DeleteAccount, order)).Repeated);
        // The one row left is the remembered answer to "farewell", without which the repeated
        // order could not be recognised.
        Assert.Equal(["operation 1"], Traces(leaver.UserId));
        Assert.Equal(before, Traces(other.UserId));
        await TestServer.AssertUnknown(leaver);
        // The old secret opens a new account, not the deleted one.
        Assert.NotEqual(leaver.UserId, (await test.Welcome(leaver.Secret)).UserId);

        List<string> Traces(string id)
        {
            using var books = Database.OpenForReading(Path.Combine(test.Folder, "players.db"));
            // Yields a pair of table and column for each integer column. A table with two columns
            // that hold the key therefore appears twice in the result.
            var tables = books.All("select t.name, c.name from sqlite_schema t, pragma_table_info(t.name) c where t.type = 'table' and c.type like 'integer'", row => (row.GetString(0), row.GetString(1)));
            return [.. from table in tables let rows = books.Number($"select count(*) from {table.Item1} where {table.Item2} = ?1", PlayerStore.Key(id)) where rows > 0 select $"{table.Item1} {rows}"];
        }
    }
}
