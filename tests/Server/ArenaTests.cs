/*
 * Runs a real game server in a temporary folder and lets guests climb its arena ladder through the
 * same remote calls as the game. Time is moved with a MovableClock, and since the server works
 * through midnights on its own, the tests poll for letters or wait a little in real time. The
 * folder outlives a server, so a test can stop one, move the clock and start the next on the same
 * database.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Calls;
using Cowbell.Server.Storage;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>The ladder on the server: who may climb it, and what it pays.</summary>
public sealed class ArenaTests : IDisposable
{
    /// <summary>
    /// The number of midnights slept through. It is also the step of the loop that turns the clock
    /// back, which therefore visits just day 0 and day 3.
    /// </summary>
    private const int Nights = 3;

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-arena-");

    /// <summary>
    /// xUnit calls this after each test, when the test has already stopped its server, so the
    /// database is no longer in use.
    /// </summary>
    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task OnlyABattleWinsAPlace()
    {
        // Eighty honest battles may be won or lost, but none may be denied. The sixty false
        // reports must all be found out, as lies or as borrowed battles, with none believed and
        // nobody left in a wrong place.
        var result = await new ArenaTrial(_folder.FullName, TestServer.FindContent(), fighters: 12).Run(players: 300, seconds: 0, battles: 80, lies: 60);
        Assert.InRange(result.Duels.Won, 1, 80);
        Assert.Equal((0, 60, 0, 0), (result.Duels.Denied, result.Duels.Lies + result.Duels.Borrowed, result.Duels.Believed, result.Misplaced));
    }

    /// <summary>Above him there is nobody whom he could fight, and the day's prize wants all tasks done. At night the next ones come for his place; he is paid for the day, and reads who has it now.</summary>
    [Fact]
    public async Task WhoeverIsFirstHasToHoldHisPlace()
    {
        var (rules, clock) = (ArenaTrial.OpenToAll(TestServer.FindContent()), new MovableClock());
        await using var server = await GameServer.Start(_folder.FullName, 0, clock, Task.FromResult(rules), new ServerOptions(Flushes: false));
        using var first = await Join(server, null);
        await first.Ask(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest());
        // The server is running on the same database. "begin immediate" takes the write lock at
        // once, so the server can't write between the reading of the player here and the commit,
        // and neither overwrites the other.
        using (var books = Database.OpenForWriting(Path.Combine(_folder.FullName, "players.db"), flushes: false))
        {
            var store = new PlayerStore(books, rules, new GameClock(clock));
            books.Run("begin immediate");
            // He trades places with whoever holds the first one, so the ladder still has everybody
            // in it once.
            store.Ladder.Swap(first.UserId, store.Ladder.Between(1, 1)[0].Id);
            var player = store.Find(first.UserId)!;
            using (player.Account.Enter())
            {
                (player.Record.MissionPhase, player.Profile.LastDailyTaskReset) = (3, 0);
                DailyMissions.Snapshot(player);
                // Set after the snapshot, so that the arena is his only task of the day.
                player.Profile.DailyMissionTypes = [DailyTaskType.PlayArena];
            }
            store.Save(player, "test");
            books.Run("commit");
        }
        Assert.Empty((await first.Ask(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest())).Payload!.Opponents);
        // He has fought no battle, yet the arena task is claimable, since nobody is there to
        // fight. Otherwise the first in the ladder could never finish his day.
        Assert.Equal(1, (await first.Ask(RemoteCalls.GetDailyTasks, new())).Payload!.MissionSnapshot!.ClaimableCount);

        clock.Ahead = TimeSpan.FromDays(1);
        Assert.Equal(rules.Catalogue.ArenaDefinition.DailyRewards![0]!.Rewards[0].Value, (await Letters(first, 1))[0].Resources![0].Value);
        // The letter with the prize has been waited for above, so the work of the night has
        // reached him before the news is looked up.
        var news = (await first.Ask(RemoteCalls.GetInbox, new InboxListRequest())).Payload!.Messages.Find(static letter => letter.Title!.Key == "Inbox_ArenaLostTitle");
        Assert.Equal(InboxMessageKind.Announcement, news?.Kind);
        // He has lost one place, and so there is somebody above him again whom he can challenge.
        Assert.Equal(2, (await first.Ask(RemoteCalls.GetArenaState, new RequestDTO())).Payload!.Rank);
        Assert.Equal(1, (await first.Ask(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest())).Payload!.Opponents[0].Rank);
    }

    /// <summary>Three midnights pass while the server sleeps: everybody is paid once for each by his place, and reads it in a letter. Tickets come back by themselves.</summary>
    [Fact]
    public async Task APlacePaysAtMidnight()
    {
        var (rules, clock) = (ArenaTrial.OpenToAll(TestServer.FindContent()), new MovableClock());
        // Both are offered the same neighbours.
        rules.Catalogue.ArenaDefinition.TopAdjacentLimit = 100;
        var server = await GameServer.Start(_folder.FullName, 0, clock, Task.FromResult(rules), new ServerOptions(Flushes: false));
        using var first = await Join(server, null);
        using var second = await Join(server, null);
        var offer = (await first.Ask(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest())).Payload!;
        // The ladder has 60 residents, so the first guest enters at 61 and is offered the three
        // places above him.
        Assert.Equal([58, 59, 60], offer.Opponents.Select(opponent => opponent.Rank));
        var start = new ArenaStartRequest { RequestID = "once", SelectionVersion = offer.SelectionVersion, OpponentID = offer.Opponents[1].User!.Id }.AtAnyPrice(BankItemId.ArenaCharge);
        var match = (await first.Ask(RemoteCalls.StartArenaMatch, start)).Payload!;
        // Sent twice with the same RequestID, the request leads to the same match. One ticket of
        // five is gone.
        Assert.Equal((match.Match!.ID, 4), ((await first.Ask(RemoteCalls.StartArenaMatch, start)).Payload!.Match!.ID, match.State!.Charges));
        var taken = (await second.Ask(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest())).Payload!;
        // The selection version belongs to the first player's offer, so the second can't use it.
        Assert.Equal(ErrorKeys.ArenaStaleOpponent, (await second.Ask(RemoteCalls.StartArenaMatch, start)).Error!.RichMessage!.Key);
        start = start with { SelectionVersion = taken.SelectionVersion };
        // With his own version the second gets further, but the opponent is still in battle with
        // the first.
        Assert.Equal(ErrorKeys.ArenaOpponentLocked, (await second.Ask(RemoteCalls.StartArenaMatch, start)).Error!.RichMessage!.Key);
        // To a clock that was ahead when the first battle began, that one isn't there.
        clock.Ahead = TimeSpan.FromMinutes(-1);
        // The request still carries the ID "once". Neither another player's use of it nor the
        // refusals before have used it up.
        Assert.True((await second.Ask(RemoteCalls.StartArenaMatch, start)).Successful);
        // Read after the battles have begun and before any midnight, so that the prizes are the
        // only difference later.
        var before = await Gems(first);
        // The first player's place is the one below the residents.
        var pay = rules.Catalogue.ArenaDefinition.DailyRewards!.Find(static band => band!.From <= 61 && 61 <= band.To)!.Rewards[0].Value;

        await server.DisposeAsync();
        clock.Ahead = TimeSpan.FromDays(Nights);
        // The second start finds the same three midnights already paid. It must show the same
        // letters and the same gems as the first.
        for (var times = 0; times < 2; times++)
        {
            server = await GameServer.Start(_folder.FullName, 0, clock, Task.FromResult(rules), new ServerOptions(Flushes: false));
            using var back = await Join(server, first.Secret);
            var letters = await Letters(back, Nights);
            // Letters returns as soon as there are enough, so this comparison is what catches one
            // too many.
            Assert.Equal(Enumerable.Repeat((pay, InboxTransactionState.Granted), Nights), letters.Select(static letter => (letter.Resources![0].Value, letter.TransactionState)));
            // Not the same words every morning.
            Assert.Equal(Nights, letters.Select(static letter => letter.Title!.Key).Distinct().Count());
            Assert.Equal(before + pay * Nights, await Gems(back));
            var state = (await back.Ask(RemoteCalls.GetArenaState, new RequestDTO())).Payload!;
            // The battle he never reported has ended by timeout and won him nothing: he is still
            // at 61. His tickets are back to five.
            Assert.Equal((61, 5, "Timeout"), (state.Rank, state.Charges, state.LastMatch!.Reason));
            // Set back over the midnights that have been paid, the clock comes to them again.
            for (var days = 0; times == 0 && days <= Nights; days += Nights)
            {
                clock.Ahead = TimeSpan.FromDays(days);
                // Waits in real time, since the server needs a moment to notice that its clock has
                // jumped.
                await Task.Delay(TimeSpan.FromSeconds(1.5), TimeProvider.System);
            }
            // Stopped inside the loop, because the next pass opens the same folder.
            await server.DisposeAsync();
        }
    }

    /// <summary>
    /// Without a secret a new player is made; with one, the same player comes back. Both roles get
    /// a team, as he needs one to attack with and one that defends his place.
    /// </summary>
    private static async Task<Guest> Join(GameServer server, string? secret)
    {
        var guest = new Guest(server.Port, server.Key, secret);
        await guest.SignIn();
        await guest.Connect();
        string[] team = ["Dog", "Onagar", "Goat", "Sheep", "Fox"];
        foreach (var role in (string[])["Attack", "Defense"])
            Assert.True((await guest.Ask(RemoteCalls.SaveArenaTeam, new ArenaTeamRequest { Role = role, Characters = [.. team.Select((animal, slot) => new CharacterPointerId { CharacterId = animal, SlotId = slot })] })).Successful);
        return guest;
    }

    /// <summary>
    /// Asks again every 25 milliseconds, because letters are written by the server in its own time.
    /// It may return more than expected, so callers compare the whole list.
    /// </summary>
    private static async Task<List<InboxMessageData>> Letters(Guest guest, int expected)
    {
        while (true)
        {
            var letters = (await guest.Ask(RemoteCalls.GetInbox, new InboxListRequest())).Payload!.Messages.FindAll(letter => letter.Kind == InboxMessageKind.RewardReceipt);
            if (letters.Count >= expected) return letters;
            await Task.Delay(TimeSpan.FromMilliseconds(25), TimeProvider.System);
        }
    }

    private static async Task<long> Gems(Guest guest) =>
        (long)(await guest.Ask(RemoteCalls.Fetch(new UserWallet()), new GetStorageRequest(0, ""))).Payload!.Value!["Value"]!["Wallet"]![BankItemId.PowerCore]!;
}
