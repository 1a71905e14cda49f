using System.Text;
using Cowbell.Rules.Core;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server.Matches;
using Cowbell.Server.Trials;

namespace Cowbell.Tests;

/// <summary>Live matches between players whose lines are cut, who leave, fall silent, and say what makes no sense.</summary>
public sealed class LiveBattleTests
{
    [Fact]
    public async Task MatchesEndAlikeForBothWhateverHappens()
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-");
        var result = await new LiveTrial(folder.FullName, TestServer.FindContent(), players: 8, trouble: 0.05, nonsense: 2, thought: TimeSpan.Zero, pace: 20).Run(12);
        folder.Delete(recursive: true);
        Assert.Empty(result.Faults);
        Assert.Equal(0, result.Apart);
        Assert.InRange(result.Ended, 6, 12);
        Assert.True(result is { Cuts: > 0, Nonsense: > 0 });
    }

    [Fact]
    public async Task WhoeverComesAfterTheOtherHasLeftHearsThatItNeverBegan()
    {
        await using var test = await TestServer.Start();
        var (hasty, late) = (await test.Welcome(), await test.Welcome());
        var catalogue = (await TestServer.Content).Catalogue;
        LiveBattle battle;
        using (Current.Enter(catalogue)) battle = new LiveBattle(catalogue, test.Clock, new OnlineBattleSettings(), new Rules.Core.Random(1), Fighter(hasty), Fighter(late));
        test.Server.Rooms.Open(battle);

        await hasty.Ask(RemoteCalls.JoinMatch, new MatchJoin(battle.Id));
        await hasty.Ask(RemoteCalls.SendMatchState, new MatchState(battle.Id, OnlineCode.Leave, "{}"u8.ToArray()));
        await late.Ask(RemoteCalls.JoinMatch, new MatchJoin(battle.Id));
        await late.Ask(RemoteCalls.GetProfile, new ProfileRequest(null));
        var heard = Assert.Single(late.Heard, static push => push.Event == SocketEvents.MatchState).Data.ToObject<MatchState>()!;
        Assert.Equal(ErrorKeys.OnlineMatchUnavailable, Serialization.Deserialize<OnlineEnvelope>(Encoding.UTF8.GetString(heard.State))!.Error);
    }

    /// <summary>Each takes a megabyte, and somebody begins one after the other.</summary>
    [Fact]
    public async Task AMatchThatIsCalledOffGoesAtOnce()
    {
        await using var test = await TestServer.Start();
        var (hasty, catalogue) = (await test.Welcome(), (await TestServer.Content).Catalogue);
        using (Current.Enter(catalogue))
            test.Server.Rooms.Open(new LiveBattle(catalogue, test.Clock, new OnlineBattleSettings(), new Rules.Core.Random(1), Fighter(hasty, "queue"),
                new Contestant(new OnlinePlayerPreview { UserId = "bot", Bot = true, Characters = [new CharacterDynamicData("Dog", true)] }, null)));
        await hasty.Ask(RemoteCalls.CancelOnlineBattle, new OnlineQueueRequest { QueueId = "queue" });
        Assert.Empty(test.Server.Rooms.Find<LiveBattle>());
    }

    private static Contestant Fighter(Guest guest, string? queue = null) => new(new OnlinePlayerPreview { UserId = guest.UserId, Characters = [new CharacterDynamicData("Dog", true)] }, queue);
}
