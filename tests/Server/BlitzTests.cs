/*
 * Plays the weekly tournament against a real test server: guests save a team, start a battle,
 * fight it out locally and report the moves, and the server judges the report. Veteran and
 * WeakenOpponents write straight into the server's database to make players strong or victories
 * certain. Begin leaves a battle open and Fight also reports it, so a test can choose when, or
 * whether, a report arrives. Asking for the state isn't only a question: it also settles a battle
 * that was left.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>The tournaments of the week on a real server: battles for points, milestones, and who is paid when they are over.</summary>
public sealed class BlitzTests
{
    /// <summary>
    /// Two teams of five, cut out by position in SaveTeam. A team has to rest after a battle, so
    /// with two of them a guest can fight twice in a row.
    /// </summary>
    private static readonly string[] _animals = ["Dog", "Onagar", "Goat", "Fox", "Sheep", "Cow", "Monkey", "Pig", "WildGoat", "Ibis"];

    [Fact]
    public async Task VictoriesScoreAndMilestonesPayOnce()
    {
        await using var test = await StartInTime();
        var guest = await Veteran(test);
        var running = (await Ask(guest, RemoteCalls.GetBlitzEvents, new BlitzEventsRequest())).Events.Single();
        var id = running.ID!;
        // The number of the team is also the number of victories so far, which is why it can be
        // compared with the level before and after.
        for (var team = 0; team < 2; team++)
        {
            await SaveTeam(guest, team);
            await WeakenOpponents(test, guest, id);
            var won = await Fight(test, guest, id, opponent: 1);
            Assert.Equal((true, team, team + 1), (won.Won, won.LevelIndexBefore, won.LevelIndexAfter));
        }
        var state = await State(guest, id);
        // The first victory is worth 100 points and the second 110, as each one raises the level.
        Assert.Equal((100 + 110, 2), (state.Score, state.LevelIndex));

        // Everybody is tired now, and the next time costs something.
        var rests = await guest.Ask(RemoteCalls.StartBlitzMatch, new BlitzMatchStartRequest(id, state.Opponents[0].ID).AtAnyPrice(BankItemId.BlitzCharge, BankItemId.PowerCore));
        // The team saved last has just fought, so the start is refused even though any price was
        // agreed to.
        Assert.Equal(ErrorKeys.BlitzInsufficientEnergy, rests.Error!.RichMessage!.Key);
        // Moves on by exactly the cooldown, after which the same team may fight again.
        test.Clock.Ahead += TimeSpan.FromSeconds(BlitzRest(await TestServer.Content));
        var definition = (await TestServer.Content).Catalogue.BlitzDefinition;
        // The cost is counted per animal, and a team has five.
        var price = 5 * definition.EnergyCosts[0];
        Assert.Equal($"{price} {BankItemId.BlitzCharge}", $"{state.Cost}");
        Assert.Equal(60 - price, (await Ask(guest, RemoteCalls.StartBlitzMatch, new BlitzMatchStartRequest(id, state.Opponents[0].ID).AtAnyPrice(BankItemId.BlitzCharge, BankItemId.PowerCore))).FinalWallet![BankItemId.BlitzCharge]);

        var coins = (await Fetch<UserWallet>(guest))[BankItemId.Coin];
        // Eight claims at the same time share four operation IDs, two each: 0, 0, 1, 1 and so on.
        // One ID wins. Its first call is paid, its twin gets the same answer marked as repeated,
        // and the other six are refused.
        var claims = await Task.WhenAll(Enumerable.Range(0, 8).Select(tap => guest.Call(RemoteCalls.ClaimBlitzMilestone, new BlitzClaimMilestoneRequest(id, 0) { OperationId = $"{tap / 2}" })));
        Assert.Equal([false, true], claims.Where(claim => claim.Successful).Select(claim => claim.Repeated).Order());
        // The coins have grown by one prize, so the repeated answer paid nothing.
        Assert.Equal(coins + definition.FindEvent(state.EventName)!.Milestones![0]!.Rewards!.Find(static prize => prize.Id == BankItemId.Coin)!.Value, (await Fetch<UserWallet>(guest))[BankItemId.Coin]);
        Assert.Equal(ErrorKeys.MilestoneNotClaimable, (await guest.Ask(RemoteCalls.ClaimBlitzMilestone, new BlitzClaimMilestoneRequest(id, 1))).Error!.RichMessage!.Key);
    }

    /// <summary>The game was closed in a battle. The lobby shows at once what that has cost, and what the next one is worth.</summary>
    [Fact]
    public async Task ABattleThatWasLeftIsLostWhenTheLobbyIsSeen()
    {
        await using var test = await StartInTime();
        var guest = await Veteran(test);
        var id = (await Ask(guest, RemoteCalls.GetBlitzEvents, new BlitzEventsRequest())).Events.Single().ID!;
        await SaveTeam(guest, 0);
        await WeakenOpponents(test, guest, id);
        await Fight(test, guest, id, opponent: 1);

        // The first team is still resting.
        await SaveTeam(guest, 1);
        // This battle is started and never reported, as if the game had been closed.
        var match = await Ask(guest, RemoteCalls.StartBlitzMatch, new BlitzMatchStartRequest(id, (await State(guest, id)).Opponents[1].ID));
        var state = await State(guest, id);
        // Asking for the state counted the open battle as a defeat: 28 points and one level are
        // gone. With the level back at 0, a victory is worth 100 again.
        Assert.Equal((100 - 28, 0, 100), (state.Score, state.LevelIndex, state.Opponents[1].WinPoints));
        // The defeat is settled, so a victory reported afterwards finds no battle and can't undo
        // it.
        Assert.Equal(ErrorKeys.BattleNotFound, (await guest.Ask(RemoteCalls.FinishBlitzMatch, new BlitzMatchFinishRequest(id, Won: true, match.MatchID, ""))).Error!.RichMessage!.Key);
        // Asking once more doesn't take the points a second time.
        Assert.Equal(state.Score, (await State(guest, id)).Score);
    }

    /// <summary>What a computer's animals look like, by their levels, is what they can do: hardly anything is added or taken away unseen.</summary>
    [Theory]
    [InlineData(900)]
    [InlineData(1200)]
    [InlineData(2500)]
    public async Task AComputersTeamIsAsStrongAsItLooks(int power)
    {
        using var _ = new Account((await TestServer.Content).Catalogue, new GameClock(TimeProvider.System)).Enter();
        // Fixed seeds make the same teams in every run, so a failure can be repeated. For a power
        // of 900 the team must come out between 855 and 945.
        for (var seed = 1; seed < 20; seed++)
        {
            var computer = Challengers.Computer(new Rules.Core.Random(seed), power, []);
            Assert.InRange(computer.TeamPower, power * 0.95, power * 1.05);
            Assert.All(computer.Characters!, static animal => Assert.InRange(animal.Boost!.Health, -1, 12));
        }
    }

    /// <summary>They all report a battle in the seconds in which the event ends. Whoever was told that he scored has these points in the final standing, and is paid once for his place.</summary>
    [Fact]
    public async Task AnEventEndsWhileEverybodyScores()
    {
        await using var test = await StartInTime();
        var guests = new List<Guest>();
        for (var i = 0; i < 10; i++) guests.Add(await Veteran(test));
        var running = (await Ask(guests[0], RemoteCalls.GetBlitzEvents, new BlitzEventsRequest())).Events.Single();
        var id = running.ID!;
        // Holds the last score the server told each guest. The final standing is measured against
        // it.
        var points = new long[guests.Count];
        // Teams alternate and rounds lie four hours apart, so each team has eight hours to rest.
        // The opponents aren't weakened here, so defeats are possible too.
        for (var round = 0; round < 6; round++, test.Clock.Ahead += TimeSpan.FromHours(4))
            for (var i = 0; i < guests.Count; i++)
            {
                await SaveTeam(guests[i], round % 2);
                points[i] = (await Fight(test, guests[i], id)).TotalScoreAfter;
            }
        // Nobody begins a battle in the last minutes before midnight.
        var end = DateTimeOffset.FromUnixTimeSeconds(running.EndTime) - TimeProvider.System.GetUtcNow();
        // Sets the offset anew instead of adding to it, since end is measured from the real time.
        test.Clock.Ahead = end - TimeSpan.FromMinutes(2);
        var reports = new List<BlitzMatchFinishRequest>();
        // The battles are fought now and their reports kept, so that all of them can be sent at
        // the deadline.
        foreach (var guest in guests) reports.Add(await Begin(test, guest, id, 0));
        // Read after the starts, which may have cost gems, and before anybody is paid.
        var gems = await Task.WhenAll(guests.Select(Gems));
        // Reports are taken until ten minutes after the end. The clock is put 50 milliseconds
        // before that, and the reports leave 10 milliseconds apart, from 0 to 90, so the deadline
        // falls among them.
        test.Clock.Ahead = DateTimeOffset.FromUnixTimeSeconds(running.EndTime).AddMinutes(10).AddSeconds(-0.05) - TimeProvider.System.GetUtcNow();
        await Task.WhenAll(guests.Select(async (guest, i) =>
        {
            await Task.Delay(TimeSpan.FromMilliseconds(10 * i), TimeProvider.System);
            var reply = await guest.Ask(RemoteCalls.FinishBlitzMatch, reports[i]);
            // Either answer is right, but it has to be kept: an accepted report changes the score,
            // and a refused one leaves the last score standing.
            if (reply.Successful) points[i] = reply.Payload!.TotalScoreAfter;
            else Assert.Equal(ErrorKeys.BlitzEventEnded, reply.Error!.RichMessage!.Key);
        }));

        // The clock was ahead, goes back and comes to the same midnight again.
        await Task.Delay(TimeSpan.FromSeconds(1.5), TimeProvider.System);
        // The server has had time to close the event. Going back an hour and forward again brings
        // the same end twice, and the prizes must not be paid twice.
        test.Clock.Ahead -= TimeSpan.FromHours(1);
        await Task.Delay(TimeSpan.FromSeconds(1.5), TimeProvider.System);
        test.Clock.Ahead += TimeSpan.FromHours(1);
        await Task.Delay(TimeSpan.FromSeconds(1.5), TimeProvider.System);
        var paid = 0;
        for (var i = 0; i < guests.Count; i++)
        {
            var board = (await Ask(guests[i], RemoteCalls.GetBlitzLeaderboard, new BlitzLeaderboardRequest(id))).Top;
            // Ranks run from 1 without gaps, and no two players share one.
            Assert.Equal(Enumerable.Range(1, board.Count).Select(rank => (long)rank), board.Select(entry => entry.Rank));
            var own = board.Single(entry => entry.User!.Id == guests[i].UserId);
            // Nobody loses points he was told he had, nor gains any from a refused report.
            Assert.Equal(points[i], own.Score);
            var prizes = (await guests[i].Get<NotificationList>(Routes.Notifications)).Notifications.Where(notification => notification.Code == NotificationType.BlitzRankingReward)
                .Select(notification => Newtonsoft.Json.Linq.JObject.Parse(notification.Content!)["Value"]!.ToObject<BlitzRankingRewardNotification>(Serialization.Serializer)!).ToList();
            // From 500 points on there is exactly one prize, and it names the rank on the board.
            // Below that there is none.
            Assert.Equal(own.Score >= 500 ? [own.Rank] : [], prizes.Select(prize => prize.Rank));
            // The gems in the wallet must have grown by what the notifications promise, so a
            // second payment without a notification would show here.
            Assert.Equal(gems[i] + prizes.Sum(prize => prize.Rewards.Sum(item => item.Id == BankItemId.PowerCore ? item.Value : 0)), await Gems(guests[i]));
            paid += prizes.Count;
        }
        // If nobody had reached 500 points, the checks above would pass without a single prize
        // having been paid.
        Assert.InRange(paid, 1, guests.Count);

        static async Task<long> Gems(Guest guest) => (await Fetch<UserWallet>(guest))[BankItemId.PowerCore];
    }

    [Fact]
    public async Task WhoeverLiesGetsNothing()
    {
        await using var test = await StartInTime();
        var (guest, other) = (await Veteran(test), await Veteran(test));
        await SaveTeam(guest, 0);
        await SaveTeam(other, 0);
        var id = (await Ask(guest, RemoteCalls.GetBlitzEvents, new BlitzEventsRequest())).Events.Single().ID!;
        // Both battles are open at the same time, so the other one's ID and moves are real ones
        // that merely belong to somebody else.
        var (own, foreign) = (await Begin(test, guest, id, 0), await Begin(test, other, id, 0));
        // None of these wrong IDs may close the guest's own battle, which is still needed below.
        foreach (var stolen in (string?[])[foreign.MatchID, "", null])
            Assert.Equal(ErrorKeys.BattleNotFound, (await guest.Ask(RemoteCalls.FinishBlitzMatch, own with { MatchID = stolen })).Error!.RichMessage!.Key);
        // The ID is his own, but the moves come from another battle and lack their last four
        // characters. The server counts it as a defeat, and a score of 0 doesn't fall any lower.
        var end = await Ask(guest, RemoteCalls.FinishBlitzMatch, own with { Won = true, Moves = foreign.Moves![..^4] });
        Assert.Equal((false, 0, 0), (end.Won, end.PointsAwarded, end.TotalScoreAfter));
        // The true report comes too late. It gets the first verdict again, marked as repeated, so
        // nobody can try several reports for one battle.
        Assert.True((await guest.Ask(RemoteCalls.FinishBlitzMatch, own)).Repeated);
        Assert.Equal(0, (await State(guest, id)).Score);
    }

    private static long BlitzRest(Cowbell.Rules.Content.GameContent content) => content.Catalogue.BlitzDefinition.CooldownSeconds;

    /// <summary>
    /// The tests expect exactly one running event, so the clock is moved before any guest joins.
    /// </summary>
    private static async Task<TestServer> StartInTime()
    {
        var test = await TestServer.Start();
        test.Clock.GoToSunday();
        return test;
    }

    /// <summary>
    /// Gives a new guest all ten animals with enough experience to fight. The animal is added
    /// first, because its data is looked up right after.
    /// </summary>
    private static async Task<Guest> Veteran(TestServer test)
    {
        var guest = await test.Welcome();
        await Change(test, guest, static player =>
        {
            foreach (var animal in _animals)
            {
                player.Record.Characters.AddCharacter(animal, userInteracted: true);
                player.Record.Characters.GetUserCharacterData(animal)!.XP = 1500;
            }
            player.Ledger.Set(BankItemId.XP, 20_000);
        });
        return guest;
    }

    /// <summary>Whoever waits for him in the lobby has hardly any strength left.</summary>
    private static async Task WeakenOpponents(TestServer test, Guest guest, string id)
    {
        // Asking for the state makes the server write down an offer of opponents. Without it there
        // would be nothing in the record to weaken.
        await State(guest, id);
        await Change(test, guest, static player =>
        {
            foreach (var animal in player.Record.Blitz.Offer!.Opponents.SelectMany(static opponent => opponent.Characters!)) animal.Boost = new() { Health = -90, Damage = -90 };
        });
    }

    /// <summary>
    /// Changes a player behind the running server's back. The write lock is taken before he is read
    /// and held until the commit, so nothing the server saves can get lost in between. The change
    /// runs inside his account, like the rules on the server.
    /// </summary>
    private static async Task Change(TestServer test, Guest guest, Action<Player> change)
    {
        using var books = Database.OpenForWriting(Path.Combine(test.Folder, "players.db"), flushes: false);
        var store = new PlayerStore(books, await TestServer.Content, new GameClock(test.Clock));
        books.Run("begin immediate");
        var player = store.Find(guest.UserId)!;
        using (player.Account.Enter()) change(player);
        store.Save(player, "test");
        books.Run("commit");
    }

    /// <summary>
    /// The result worked out here must be the one the server reaches from the moves, and so each
    /// fight also checks that both sides agree.
    /// </summary>
    private static async Task<BlitzMatchFinishResponse> Fight(TestServer test, Guest guest, string id, int opponent = 0)
    {
        var report = await Begin(test, guest, id, opponent);
        var end = await Ask(guest, RemoteCalls.FinishBlitzMatch, report);
        Assert.Equal(report.Won, end.Won);
        return end;
    }

    /// <summary>Fights a battle, and answers what is to be reported of it.</summary>
    private static async Task<BlitzMatchFinishRequest> Begin(TestServer test, Guest guest, string id, int opponent)
    {
        var rival = (await State(guest, id)).Opponents[opponent];
        var start = await Ask(guest, RemoteCalls.StartBlitzMatch, new BlitzMatchStartRequest(id, rival.ID).AtAnyPrice(BankItemId.BlitzCharge, BankItemId.PowerCore));
        // Builds the player from what the server hands out, as the game would, so the battle is
        // fought with the animals the server knows.
        var player = new Account((await TestServer.Content).Catalogue, new GameClock(test.Clock)) { Profile = await Fetch<UserProfile>(guest), Characters = await Fetch<UserCharacterCollection>(guest) };
        var (won, moves) = Play(player, rival, start.MatchID!);
        return new BlitzMatchFinishRequest(id, won, start.MatchID, moves);
    }

    /// <summary>
    /// The seed comes from the match ID, which both sides know. The same teams, seed and moves
    /// therefore give the same battle when the server checks it.
    /// </summary>
    private static (bool Won, string Moves) Play(Account player, BlitzOpponent opponent, string match)
    {
        using var _ = player.Enter();
        return Champion.Fight(new Duel(player.Profile.GetGameplayCharactersData(BlitzDefinition.TeamGroup), Duel.Line(opponent.Characters!), Duel.SeedOf(match)));
    }

    /// <summary>
    /// A new T only tells the call which storage is meant. The content lies under "Value" in the
    /// reply and is read with the game's own serializer.
    /// </summary>
    private static async Task<T> Fetch<T>(Guest guest) where T : StorageObject, new() =>
        (await Ask(guest, RemoteCalls.Fetch(new T()), new GetStorageRequest(0, ""))).Value!["Value"]!.ToObject<T>(Serialization.Serializer)!;

    /// <summary>
    /// Team 0 is Dog to Sheep and team 1 is Cow to Ibis. Slots count from 1 here.
    /// </summary>
    private static Task SaveTeam(Guest guest, int team) =>
        Ask(guest, RemoteCalls.SaveBlitzTeam, new BlitzSaveTeamRequest([.. _animals.Skip(5 * team).Take(5).Select((animal, place) => new CharacterPointerId { CharacterId = animal, SlotId = place + 1 })]));

    private static Task<BlitzStateResponse> State(Guest guest, string id) => Ask(guest, RemoteCalls.GetBlitzState, new BlitzStateRequest(id));

    /// <summary>
    /// For calls that must succeed: a refusal fails the test with the name of the call and the
    /// server's message. Tests that expect a refusal use guest.Ask and look at the error
    /// themselves.
    /// </summary>
    private static async Task<TReply> Ask<TRequest, TReply>(Guest guest, RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : class
    {
        var reply = await guest.Ask(call, request);
        Assert.True(reply.Successful, $"{call.Name}: {reply.Error?.ServerErrorMessage}");
        return reply.Payload!;
    }
}
