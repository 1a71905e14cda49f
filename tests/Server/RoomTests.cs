/*
 * Tests the rooms in which live matches are held, with a small EchoRoom in place of a battle. A
 * guest sends Said, the room makes a step of it and pushes Echoed to its seats, and whoever joins
 * is first told HowThingsStand. Every push carries the room's Sequence, so the pairs that Heard
 * returns show at once whether somebody missed a step or heard it twice.
 */
using System.Net.WebSockets;
using System.Text;
using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Matches;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>Live matches over real sockets: who has no seat stays outside, and who has one misses nothing.</summary>
public sealed class RoomTests
{
    private const int Said = 1, Echoed = 100, HowThingsStand = 102;

    [Fact]
    public async Task WhoeverDoesntReadLosesHisLineAndMissesNothing()
    {
        await using var test = await TestServer.Start();
        var (speaker, sleeper, stranger) = (await test.Welcome(), await test.Welcome(), await test.Welcome());
        var echo = new EchoRoom(speaker.UserId, sleeper.UserId);
        test.Server.Rooms.Open(echo);
        var join = new MatchJoin(echo.Id);
        Assert.Equal(ErrorKeys.InvalidInput, (await stranger.Ask(RemoteCalls.JoinMatch, join)).Error!.RichMessage!.Key);
        Assert.Equal(ErrorKeys.InvalidInput, (await stranger.Ask(RemoteCalls.SendMatchState, new MatchState(echo.Id, Said, []))).Error!.RichMessage!.Key);
        foreach (var player in (Guest[])[speaker, sleeper]) Assert.Equal(echo.Id, (await player.Ask(RemoteCalls.JoinMatch, join)).Payload!.MatchId);

        var steps = 0;
        // The sleeper, in the second seat, never reads, so what is sent to him piles up until the
        // server drops his line. The speaker goes on meanwhile; 1000 steps are the end if that
        // doesn't happen.
        for (; echo.Seats[1].Line is not null && steps < 1000; steps++) Assert.True((await speaker.Ask(RemoteCalls.SendMatchState, new MatchState(echo.Id, Said, new byte[40_000]))).Successful);
        Assert.Equal([(HowThingsStand, 0), .. Enumerable.Range(1, steps).Select(step => (Echoed, step))], Heard(speaker));
        // At least 60 steps of 40,000 bytes, some 2.4 million, must fit before he is dropped, so a
        // short pause costs nobody his line.
        Assert.InRange(steps, 60, 999);
        // He first reads what was still under way and then meets the broken socket. An orderly end
        // would give null, leave the loop without an exception and fail the test.
        await Assert.ThrowsAsync<WebSocketException>(async () => { while (await sleeper.ReadFrame() is not null) { } });

        await sleeper.Connect();
        sleeper.Heard.Clear();
        await sleeper.Ask(RemoteCalls.JoinMatch, join);
        await speaker.Ask(RemoteCalls.SendMatchState, new MatchState(echo.Id, Said, [1]));
        await sleeper.Ask(RemoteCalls.GetProfile, new ProfileRequest(null));
        // He isn't sent the lost steps one by one: the greeting names the last of them, and the
        // next echo follows on it without a gap.
        Assert.Equal([(HowThingsStand, steps), (Echoed, steps + 1)], Heard(sleeper));
    }

    /// <summary>A match that fails is gone, for its players alone; one that everybody has left stays for a minute.</summary>
    [Fact]
    public async Task MatchesEndWithoutHurtingAnybody()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        var (broken, left) = (new EchoRoom(guest.UserId), new EchoRoom(guest.UserId));
        test.Server.Rooms.Open(broken);
        test.Server.Rooms.Open(left);
        await guest.Ask(RemoteCalls.JoinMatch, new MatchJoin(broken.Id));
        // The room throws at any code but Said. That must end this room, while the guest's line
        // and his other room live on, as the next calls show.
        await guest.Ask(RemoteCalls.SendMatchState, new MatchState(broken.Id, -1, []));
        Assert.False((await guest.Ask(RemoteCalls.JoinMatch, new MatchJoin(broken.Id))).Successful);

        Assert.True((await guest.Ask(RemoteCalls.JoinMatch, new MatchJoin(left.Id))).Successful);
        // Ten minutes pass with the guest in the room, far more than an empty one is given, and it
        // must still be there. The short real wait lets the server look after its rooms.
        test.Clock.Ahead = TimeSpan.FromMinutes(10);
        await Task.Delay(TimeSpan.FromMilliseconds(300), TimeProvider.System);
        Assert.True((await guest.Ask(RemoteCalls.LeaveMatch, new Match(left.Id))).Successful);
        Assert.True((await guest.Ask(RemoteCalls.JoinMatch, new MatchJoin(left.Id))).Successful);
        await guest.Ask(RemoteCalls.LeaveMatch, new Match(left.Id));
        // Speaking needs a seat, not a joined line, so success shows that the room still exists.
        // Each try moves the clock by ten seconds; a minute is over after about six.
        for (var tries = 0; (await guest.Ask(RemoteCalls.SendMatchState, new MatchState(left.Id, Said, []))).Successful; tries++)
        {
            Assert.True(tries < 100, "It is still there.");
            test.Clock.Ahead += TimeSpan.FromSeconds(10);
            await Task.Delay(TimeSpan.FromMilliseconds(100), TimeProvider.System);
        }
    }

    private static List<(int, int)> Heard(Guest guest) => [.. guest.Heard.Where(static push => push.Event == SocketEvents.MatchState).Select(push => push.Data.ToObject<MatchState>()!)
        .Select(state => ((int)state.OpCode, Serialization.Deserialize<Echo>(Encoding.UTF8.GetString(state.State))!.Sequence))];

    private sealed record Echo(int Sequence, byte[]? Words);

    /// <summary>Everybody hears what anybody says.</summary>
    private sealed class EchoRoom(params string[] players) : Room(players)
    {
        protected override void Welcome(Seat seat) => Tell(seat, HowThingsStand, new Echo((int)Sequence, null));

        protected internal override void Hear(Seat seat, long code, byte[] state)
        {
            if (code != Said) throw new InvalidOperationException("It doesn't know what to do.");
            // The echo is made inside the step, when Sequence already counts it: the first one
            // bears 1, while a greeting before any step bears 0.
            Step(Echoed, _ => new Echo((int)Sequence, state));
        }
    }
}
