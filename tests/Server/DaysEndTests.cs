/*
 * Moves a test clock by hand and rewrites the save file to check what the server does when days
 * pass, when the clock jumps and when a save is older or newer than itself. A battle id serves as
 * the fingerprint of a remembered answer: Begin with the same operation id returns the same battle
 * while the answer is kept, and a new one once it is forgotten. What the server does in its own
 * time is awaited by polling through Until. After a restart the tests go on with the guest that
 * Back returns, who is the same player.
 */
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Storage;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>What the server does by itself, when its time has come.</summary>
public sealed class DaysEndTests
{
    /// <summary>The server slept for weeks; later its clock was set back. Each time old answers are forgotten when a month is over, and newer ones are not.</summary>
    [Fact]
    public async Task OldAnswersAreForgottenAlsoAfterAPauseAndAfterAClockThatWasAhead()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        await guest.Ask(RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Dog" }]));
        // Kept for comparison: as long as the answer to "first" is remembered, asking again brings
        // this battle id and starts no new battle.
        var first = await Begin(guest, "first");

        // The server is closed before the clock moves, so that the twenty days pass while nothing
        // runs.
        await test.Server.DisposeAsync();
        test.Clock.Ahead = TimeSpan.FromDays(20);
        await test.Open();
        guest = await Back(test, guest);
        var second = await Begin(guest, "second");
        Assert.Equal(first, await Begin(guest, "first"));

        // "first" is now 45 days old and "second" 25, so a limit of a month must part them.
        test.Clock.Ahead = TimeSpan.FromDays(45);
        await Until(async () =>
        {
            // On a busy machine the server may only have noted by now when the next day begins.
            test.Clock.Ahead += TimeSpan.FromMinutes(30);
            return await Begin(guest, "first") != first;
        });
        Assert.Equal(second, await Begin(guest, "second"));

        // From here the clock is behind what the server has already seen. "third" is begun at day
        // 0 and ages by six hours a try, so a month takes about 120 of the 400 tries.
        test.Clock.Ahead = TimeSpan.Zero;
        var third = await Begin(guest, "third");
        await Until(async () =>
        {
            test.Clock.Ahead += TimeSpan.FromHours(6);
            return await Begin(guest, "third") != third;
        });
        // The upper bound lies below the 45 days that the clock had shown before. Were the server
        // to wait until that day came round again, "third" would be forgotten too late and this
        // would fail.
        Assert.InRange(test.Clock.Ahead.TotalDays, 30, 44);
    }

    /// <summary>A file from before there were lists, an agenda and dated answers: nothing of it is lost, and its players are ranked.</summary>
    [Fact]
    public async Task PlayersOfOlderGamesGoOn()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        await guest.Ask(RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Dog" }]));
        var battle = await Begin(guest, "once");
        await test.Server.DisposeAsync();
        var file = Path.Combine(test.Folder, "players.db");
        // Takes the file back to an old shape while no server holds it: the newer tables, triggers
        // and the date column go, and version 0 makes the next start bring it up to date.
        using (var books = Database.OpenForWriting(file))
            books.Run("""
                drop trigger player_banned; drop table face; drop table tally; drop table agenda; drop table served; drop table letter; drop table opened; drop table score;
                drop trigger seat_lost; drop trigger seat_left; drop table seat; drop table attack;
                drop index operation_at; alter table operation drop column at; pragma user_version = 0;
                """);

        await test.Open();
        guest = await Back(test, guest);
        Assert.Equal(battle, await Begin(guest, "once"));
        // The ranking is filled some time after the start, so it is asked for until the player
        // appears.
        await Until(async () => (await guest.Ask(RemoteCalls.GetProfileLeaderboard, new ProfileLeaderboardRequest())).Payload!.Entries.Exists(entry => entry.User!.Id == guest.UserId));

        await test.Server.DisposeAsync();
        // The true version is noted before it is overwritten, so that the file can be mended
        // below.
        long version;
        using (var books = Database.OpenForWriting(file))
        {
            version = books.Number("pragma user_version");
            books.Run("pragma user_version = 1000");
        }
        Assert.Equal(ServerTrouble.NewerSaves, (await Assert.ThrowsAsync<ServerFaultException>(test.Open)).Fault.Trouble);
        // A plain connection puts the version back. Without pooling the file is really closed at
        // the end of the block, before the server opens it again.
        using (var books = new Microsoft.Data.Sqlite.SqliteConnection($"Data Source={file};Pooling=False"))
        {
            books.Open();
            using var command = books.CreateCommand();
            command.CommandText = $"pragma user_version = {version}";
            command.ExecuteNonQuery();
        }
        await test.Open();
    }

    /// <summary>The clock was a year ahead and is right again: tasks are those of today, and what charges goes on charging.</summary>
    [Fact]
    public async Task NobodyWaitsForADayThatTheClockNamedTooEarly()
    {
        await using var test = await TestServer.Start();
        test.Clock.Ahead = TimeSpan.FromDays(366);
        var guest = await test.Welcome();
        await guest.Ask(RemoteCalls.GetCampaignEnergy, new GetCampaignEnergyRequest(true, null));
        // Proves that the wrong day was really stored; otherwise the second half would show
        // nothing.
        Assert.True((await Tasks()).LastResetTS > TimeProvider.System.GetUtcNow().ToUnixTimeSeconds());

        test.Clock.Ahead = TimeSpan.Zero;
        guest = await Back(test, guest);
        await guest.Ask(RemoteCalls.GetCampaignEnergy, new GetCampaignEnergyRequest(true, null));
        // The last reset must lie within the past 24 hours by the real clock, neither in the
        // future nor further back.
        Assert.InRange(TimeProvider.System.GetUtcNow().ToUnixTimeSeconds() - (await Tasks()).LastResetTS, 0, 24 * 60 * 60);
        var orb = await Orb();
        // One interval and a minute to spare: enough for exactly one more charge.
        test.Clock.Ahead = TimeSpan.FromSeconds(orb.IntervalSeconds + 60);
        Assert.Equal(orb.Charges + 1, (await Orb()).Charges);

        // Both local functions capture the variable guest, so after it is assigned anew they ask
        // through the new sign-in.
        async Task<DailyTaskResponse> Tasks() => (await guest.Ask(RemoteCalls.GetDailyTasks, new RequestDTO())).Payload!;
        async Task<TimedOrbStatus> Orb() => (await guest.Ask(RemoteCalls.GetOrbState, new RequestDTO())).Payload!.Timed!;
    }

    private static async Task<Guest> Back(TestServer test, Guest guest) => await test.Welcome(guest.Secret);

    /// <summary>
    /// Needs a team for Campaign1, which the tests set beforehand; a refused start has no payload
    /// and fails here.
    /// </summary>
    private static async Task<string> Begin(Guest guest, string operation) =>
        (await guest.Ask(RemoteCalls.SetLevelStarted, new LevelStartRequest("Campaign1", 0) { OperationId = operation })).Payload!.BattleId!;

    /// <summary>
    /// Asks first and waits afterwards, so a condition already met costs no time. 400 pauses of 25
    /// ms make about ten seconds of real time, besides what the asking takes, before the test
    /// fails.
    /// </summary>
    private static async Task Until(Func<Task<bool>> done)
    {
        for (var tries = 0; !await done(); tries++)
        {
            Assert.True(tries < 400, "It never happened.");
            await Task.Delay(TimeSpan.FromMilliseconds(25), TimeProvider.System);
        }
    }
}
