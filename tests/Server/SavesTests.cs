/*
 * Damages, locks or ages the files in a test server's folder and checks what the next opening
 * makes of them. The tests that touch players.db follow one path: start a server, sign guests in,
 * dispose the server, change the file with Damage or Write, then open again and compare. The
 * server is disposed before each such change, so the file is altered while closed. An opening that
 * cannot go on throws ServerFaultException, and the caller then answers with Saves.Copy or
 * Saves.None. Guests are recognised by their secret, so signing in again with the same one shows
 * whether the player survived.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Storage;
using Microsoft.Data.Sqlite;

namespace Cowbell.Tests;

/// <summary>What becomes of the players when something has happened to their files.</summary>
public sealed class SavesTests
{
    /// <summary>
    /// Each name picks one kind of damage in Damage. All must lead to the same fault, and to the
    /// same two ways out of it: back to the copy, or on without the players.
    /// </summary>
    [Theory, InlineData("half"), InlineData("zeros"), InlineData("text"), InlineData("empty"), InlineData("nobody"), InlineData("another program's"), InlineData("another program's third"), InlineData("without a table"), InlineData("a flipped bit")]
    public async Task DamagedSavesAreNamedAndTheCopyBringsThePlayersBack(string damage)
    {
        await using var test = await TestServer.Start();
        var player = test.Stranger();
        await player.SignIn();
        await test.Server.DisposeAsync();

        var file = Path.Combine(test.Folder, "players.db");
        Damage(file, damage);
        var damaged = await File.ReadAllBytesAsync(file);
        var fault = (await Assert.ThrowsAsync<ServerFaultException>(test.Open)).Fault;
        Assert.Equal((ServerTrouble.UnreadableSaves, test.Folder, true), (fault.Trouble, fault.Folder, fault.CopyTS > 0));
        // A refused opening must leave a foreign database byte for byte as it was. The prefix
        // matches both of the "another program's" cases.
        if (damage.StartsWith("another", StringComparison.Ordinal)) Assert.Equal(damaged, await File.ReadAllBytesAsync(file));

        await test.Open(Saves.Copy);
        Assert.False((await test.Stranger(player.Secret).SignIn()).IsNewUser);
        // The damaged file is not thrown away: going back to the copy puts a players.db into a
        // folder of its own, beside the new one.
        Assert.Contains(Directory.GetDirectories(test.Folder, "aside-*"), aside => File.Exists(Path.Combine(aside, "players.db")));

        await test.Server.DisposeAsync();
        // Giving up the saves must last through the restart as well, so the same secret now counts
        // as a new user.
        await test.Open(Saves.None);
        await test.Restart();
        Assert.True((await test.Stranger(player.Secret).SignIn()).IsNewUser);
    }

    /// <summary>Several play there. Whoever lost his record gets back what the copy has of him; what the others have done since stays done.</summary>
    [Fact]
    public async Task TheCopyBringsBackOnlyWhoseRecordIsTorn()
    {
        await using var test = await TestServer.Start();
        var (torn, other) = (test.Stranger(), test.Stranger());
        await torn.SignIn();
        await other.SignIn();
        await test.Server.DisposeAsync();
        var file = Path.Combine(test.Folder, "players.db");
        // Read before the damage, as this is the amount the copy should bring back.
        var welcome = Read(file, Coins(torn));
        // The first update has no player in its condition, so both guests hold 7 coins. Afterwards
        // the torn one must have his old amount from the copy, while the other's 7 shows that his
        // rows were left alone. The second update puts a z in place of the record's first
        // character; substr counts from 1.
        Write(file, $"update wallet set amount = 7 where item = 'Coin'; update player set record = 'z' || substr(record, 2) where id = {Key(torn)}");

        Assert.True((await Assert.ThrowsAsync<ServerFaultException>(test.Open)).Fault.CopyTS > 0);
        await test.Open(Saves.Copy);
        await test.Restart();
        Assert.Equal((welcome, 7L), (Read(file, Coins(torn)), Read(file, Coins(other))));
        Assert.False((await test.Stranger(torn.Secret).SignIn()).IsNewUser);
        Assert.Single(Directory.GetDirectories(test.Folder, "aside-*"));

        // The user id is the hexadecimal form of the number in the database: "1F" there is 31
        // here.
        static long Key(Guest player) => Convert.ToInt64(player.UserId, 16);
        static string Coins(Guest player) => $"select amount from wallet where item = 'Coin' and player = {Key(player)}";
    }

    /// <summary>He pays for something, empties one letter, and gets two others. What he paid for is gone with his record, so he has the price again; all else stays his, once.</summary>
    [Fact]
    public async Task LettersAndGiftsThatCameAfterTheCopyStay()
    {
        await using var test = await TestServer.Start();
        var player = await test.Welcome();
        await test.Server.DisposeAsync();
        var copy = Assert.Single(Directory.GetFiles(Path.Combine(test.Folder, "copies")));
        // Kept in memory because the server runs again before the damage. Written back later,
        // these bytes make sure that the copy knows nothing of the claimed letter or the gifts.
        var copied = await File.ReadAllBytesAsync(copy);

        await test.Open();
        player = await test.Welcome(player.Secret);
        var welcome = (await Letters()).First(static letter => letter.Kind == InboxMessageKind.Reward);
        var coins = (await Claim(welcome)).Payload!.FinalWallet![BankItemId.Coin];
        await Send(7, isGranted: true);
        await Send(5, isGranted: false);
        await test.Server.DisposeAsync();
        var (file, key) = (Path.Combine(test.Folder, "players.db"), Convert.ToInt64(player.UserId, 16));
        // The price is taken from ledger and wallet alike, so the two still agree when the record
        // is torn.
        Write(file, $"""
            insert into ledger values({key}, 0, 'characters/upgrade', 'Coin', -60); update wallet set amount = amount - 60 where player = {key} and item = 'Coin';
            update player set record = 'z' || substr(record, 2)
            """);
        await File.WriteAllBytesAsync(copy, copied);

        await test.Open(Saves.Copy);
        player = await test.Welcome(player.Secret);
        // Claim makes a new operation id each time, so the refusal must come from the letter
        // having been emptied already, not from a repeated request.
        Assert.False((await Claim(welcome)).Successful);
        // With 100 coins after the welcome letter, the purchase leaves 40. The 60 come back, the
        // granted 7 count without being claimed here, and the pending 5 are claimed now, which
        // makes 112.
        Assert.Equal(coins + 7 + 5, (await Claim((await Letters()).First(static letter => letter.TransactionState == InboxTransactionState.Pending))).Payload!.FinalWallet![BankItemId.Coin]);
        Assert.Equal(0, Read(file, "select count(*) from wallet w where amount <> (select sum(change) from ledger l where l.player = w.player and l.item = w.item)"));

        // These local functions use the variable player, not the guest it held at first, so after
        // each new welcome they speak for the new session.
        async Task<List<InboxMessageData>> Letters() => (await player.Ask(RemoteCalls.GetInbox, new InboxListRequest { Limit = 10 })).Payload!.Messages!;
        Task<ServerResponse<InboxMessageData>> Claim(InboxMessageData letter) => player.Call(RemoteCalls.ClaimInbox, new InboxMessageRequest { MessageId = letter.Id, OperationId = $"{Guid.NewGuid()}" });
        async Task Send(int amount, bool isGranted) => Accounts.Send(test.Folder, await TestServer.Content,
            new Letter { Title = "A gift", Message = "A gift", Resources = [new BankItem(BankItemId.Coin, amount)], IsGranted = isGranted }, player.UserId, test.Clock);
    }

    /// <summary>There is no copy to go back to. Everybody else plays, the night does its work, and the next copy has all but him.</summary>
    [Fact]
    public async Task OneTornRecordStopsNobodyElse()
    {
        await using var test = await TestServer.Start();
        var (torn, other) = (test.Stranger(), test.Stranger());
        await torn.SignIn();
        await other.SignIn();
        await test.Server.DisposeAsync();
        var copies = Path.Combine(test.Folder, "copies");
        Directory.Delete(copies, recursive: true);
        Write(Path.Combine(test.Folder, "players.db"), $"update player set record = 'z' || substr(record, 2) where id = {Convert.ToInt64(torn.UserId, 16)}; update face set user = 'z' || substr(user, 2)");

        // The same tear stops the opening when a copy exists. With the copies deleted, it has to
        // go through.
        await test.Open();
        other = await test.Welcome(other.Secret);
        Assert.Contains(await Ranked(), user => user.Id == torn.UserId);
        test.Clock.Ahead = TimeSpan.FromDays(1);
        // Patience is measured by the system's clock, since the test's own has just been moved a
        // day ahead. The night's work runs on its own, so the ranking is asked every 50
        // milliseconds, for a minute at most, until the torn name is whole again.
        var patience = TimeProvider.System.GetTimestamp();
        while (!(await Ranked()).Exists(user => user.Id == other.UserId && user.DisplayName!.Length > 0))
        {
            Assert.InRange(TimeProvider.System.GetElapsedTime(patience).TotalSeconds, 0, 60);
            await Task.Delay(TimeSpan.FromMilliseconds(50), TimeProvider.System);
        }
        // Else his game would take him for gone, and begin anew.
        var back = test.Stranger(torn.Secret);
        await back.SignIn();
        // Signing in works for him and does not make him new, but a call that would change his
        // characters is answered with an error.
        Assert.Equal(500, (await back.Call(RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", []))).Error!.StatusCode);
        await test.Server.DisposeAsync();
        Assert.Equal(Convert.ToInt64(other.UserId, 16), Read(Assert.Single(Directory.GetFiles(copies)), "select id from player"));
        await test.Open();

        async Task<List<User>> Ranked() => (await other.Ask(RemoteCalls.GetProfileLeaderboard, new ProfileLeaderboardRequest())).Payload!.Entries.ConvertAll(static entry => entry.User!);
    }

    /// <summary>
    /// For a locked file the fault's Folder holds the path of the file itself, not of the folder
    /// around it.
    /// </summary>
    [Fact]
    public async Task ALockedFileIsNamedAtTheStartAndCanBeUnlocked()
    {
        await using var test = await TestServer.Start();
        await test.Server.DisposeAsync();
        var file = Path.Combine(test.Folder, "players.db");
        File.SetAttributes(file, FileAttributes.ReadOnly);
        var fault = (await Assert.ThrowsAsync<ServerFaultException>(test.Open)).Fault;
        Assert.Equal((ServerTrouble.LockedSaves, file), (fault.Trouble, fault.Folder));
        File.SetAttributes(file, FileAttributes.Normal);
        await test.Open();
    }

    /// <summary>The clock was ahead for a while: its copy is no newer than today's.</summary>
    [Fact]
    public async Task TheCopiesOfTheLastThreeDaysAreKept()
    {
        await using var test = await TestServer.Start();
        await test.Stranger().SignIn();
        foreach (var day in (int[])[0, 1, 2, 3, 400, 4])
        {
            test.Clock.Ahead = TimeSpan.FromDays(day);
            await test.Restart();
        }
        await test.Server.DisposeAsync();
        var today = DateOnly.FromDateTime(test.Clock.GetUtcNow().UtcDateTime);
        // The clock ends at day 4, so days 2, 3 and 4 remain: 0 and 1 are too old, and 400 lies in
        // the future. Sorting is needed because the directory listing promises no order.
        Assert.Equal([today.AddDays(-2), today.AddDays(-1), today], Directory.GetFiles(Path.Combine(test.Folder, "copies")).Select(copy => DateOnly.Parse(Path.GetFileNameWithoutExtension(copy))).Order());
        await test.Open();
    }

    /// <summary>
    /// The same text goes into both files. 70000 is a number, but above 65535, the highest port
    /// there is.
    /// </summary>
    [Theory, InlineData("\0\0\0\0\0"), InlineData("hello"), InlineData("\n"), InlineData(""), InlineData("70000")]
    public async Task ADamagedPortOrKeyIsDrawnAnew(string damage)
    {
        await using var test = await TestServer.Start();
        var (port, key) = (Path.Combine(test.Folder, "server.port"), Path.Combine(test.Folder, "server.key"));
        await File.WriteAllTextAsync(port, damage);
        await File.WriteAllTextAsync(key, damage);
        Assert.InRange(ServerFolder.ReadPort(test.Folder), 20_000, 32_767);
        Assert.Equal(64, ServerFolder.ReadKey(test.Folder).Length);

        // Somebody has looked at them with an editor.
        var kept = ServerFolder.ReadKey(test.Folder);
        // A line break at the end is no damage: the key must stay the same and not be drawn anew.
        await File.AppendAllTextAsync(key, "\r\n");
        Assert.Equal(kept, ServerFolder.ReadKey(test.Folder));
    }

    private static void Damage(string file, string damage)
    {
        switch (damage)
        {
            case "half": File.WriteAllBytes(file, File.ReadAllBytes(file)[..(int)(new FileInfo(file).Length / 2)]); break;
            case "zeros": File.WriteAllBytes(file, new byte[new FileInfo(file).Length]); break;
            case "text": File.WriteAllText(file, "torn by some other program"); break;
            case "empty": File.WriteAllText(file, ""); break;
            // The database stays readable here and merely has no players, which must count as
            // damage too.
            case "nobody": Write(file, "delete from player"); break;
            case "a flipped bit": Write(file, "update player set record = 'z' || substr(record, 2)"); break;
            case "without a table": Write(file, "drop table wallet"); break;
            // Both foreign databases come here. The old file has to go first, so that SQLite
            // creates a new one holding only a table of songs; user_version is 3 for the name
            // ending in "third" and 0 for the other.
            default:
                File.Delete(file);
                Write(file, $"create table song(title text); pragma user_version = {(damage.EndsWith("third", StringComparison.Ordinal) ? 3 : 0)}");
                break;
        }
    }

    private static void Write(string file, string sql) => Read(file, sql);

    /// <summary>
    /// Gives the first column of the first row, or 0 when there is no row or the value is no
    /// integer; Write relies on this for statements that return nothing. Without pooling, the file
    /// is released on return, so that the test or the server can replace it.
    /// </summary>
    private static long Read(string file, string sql)
    {
        using var books = new SqliteConnection($"Data Source={file};Pooling=False");
        books.Open();
        using var command = books.CreateCommand();
#pragma warning disable CA2100 // The texts stand above.
        command.CommandText = sql;
#pragma warning restore CA2100
        return command.ExecuteScalar() as long? ?? 0;
    }
}
