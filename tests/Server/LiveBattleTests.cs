/*
 * Plays live battles over a real server and looks at what the players are told. The first test
 * leaves everything to LiveTrial; the others build a LiveBattle while the catalogue is entered,
 * open it in the server's Rooms, and then act as the players do, with JoinMatch and
 * SendMatchState. A battle's answers come as pushes, not as replies, so Hear collects them from
 * the guest's Heard and turns them into envelopes. To move, a test takes the newest envelope,
 * finds whose turn it is, and sends its Sequence back as ActionNo.
 */
using System.Text;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Matches;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>Live matches between players whose lines are cut, who leave, fall silent, and say what makes no sense.</summary>
public sealed class LiveBattleTests
{
    [Fact]
    public async Task MatchesEndAlikeForBothWhateverHappens()
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-");
        // Lines are cut and nonsense is said at the rates given here, with no time for thought and
        // a quickened pace, so that many matches go through much trouble in a short while.
        var result = await new LiveTrial(folder.FullName, TestServer.FindContent(), players: 8, trouble: 0.05, nonsense: 2, thought: TimeSpan.Zero, pace: 20).Run(12);
        folder.Delete(recursive: true);
        Assert.Empty(result.Faults);
        Assert.Equal(0, result.Apart);
        // Trouble may keep some matches from ending, so half of the number handed to Run is
        // enough.
        Assert.InRange(result.Ended, 6, 12);
        // Without a single cut or piece of nonsense, the checks above would have proved nothing.
        Assert.True(result is { Cuts: > 0, Nonsense: > 0 });
    }

    [Fact]
    public async Task WhoeverComesAfterTheOtherHasLeftHearsThatItNeverBegan()
    {
        await using var test = await TestServer.Start();
        var (hasty, late) = (await test.Welcome(), await test.Welcome());
        var catalogue = (await TestServer.Content).Catalogue;
        LiveBattle battle;
        // The arguments are evaluated within the using as well, so the fighters' animals are made
        // with the catalogue entered, too.
        using (Current.Enter(catalogue)) battle = new LiveBattle(catalogue, test.Clock, new OnlineBattleSettings(), new Rules.Core.Random(1), Fighter(hasty), Fighter(late));
        test.Server.Rooms.Open(battle);

        await hasty.Ask(RemoteCalls.JoinMatch, new MatchJoin(battle.Id));
        // The order matters: he joins and leaves before the other has come at all, so there is no
        // opponent yet who could win.
        await hasty.Ask(RemoteCalls.SendMatchState, new MatchState(battle.Id, OnlineCode.Leave, "{}"u8.ToArray()));
        await late.Ask(RemoteCalls.JoinMatch, new MatchJoin(battle.Id));
        // The answer to this comes after whatever the match has pushed, so Heard is complete when
        // it is looked at.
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
        // The guest's contestant carries the queue id by which he calls the match off below; the
        // computer's has none. Nobody joins, so the match is gone through the cancelling alone,
        // and without any wait.
        using (Current.Enter(catalogue))
            test.Server.Rooms.Open(new LiveBattle(catalogue, test.Clock, new OnlineBattleSettings(), new Rules.Core.Random(1), Fighter(hasty, "queue"),
                new Contestant(new OnlinePlayerPreview { UserId = "bot", Bot = true, Characters = [new CharacterDynamicData("Dog", true)] }, null)));
        await hasty.Ask(RemoteCalls.CancelOnlineBattle, new OnlineQueueRequest { QueueId = "queue" });
        Assert.Empty(test.Server.Rooms.Find<LiveBattle>());
    }

    /// <summary>As everywhere else, a fox who plays by himself doesn't know how to use his second card.</summary>
    [Fact]
    public async Task WhoeverIsPlayedForHasTheComputersLimits()
    {
        await using var test = await TestServer.Start();
        Guest[] players = [await test.Welcome(), await test.Welcome()];
        var catalogue = (await TestServer.Content).Catalogue;
        LiveBattle battle;
        using (Current.Enter(catalogue)) battle = new LiveBattle(catalogue, test.Clock, new OnlineBattleSettings { MatchSeconds = 400, TurnSeconds = 40 }, new Rules.Core.Random(1), Fighter(players[0], animal: "Fox"), Fighter(players[1], animal: "Fox"));
        test.Server.Rooms.Open(battle);
        foreach (var player in players)
        {
            await player.Ask(RemoteCalls.JoinMatch, new MatchJoin(battle.Id));
            await Say(player, OnlineCode.Ready, new OnlineInput());
        }

        // The first envelope creates the battle and lists both sides' cards in order. Kept by
        // character, they tell later whether a played card was a fox's first (0) or second (1).
        var cards = Changes((await Hear(players[0]))[0]).OfType<CreateBattleChange>().Single().PlayersData!.SelectMany(static side => side.CharactersData!).ToDictionary(static fox => fox.CharacterId, static fox => fox.CardIds!);
        for (var step = (await Hear(players[0]))[^1]; !step.Result!.IsFinished; step = (await Hear(players[0]))[^1])
        {
            // The last switch of turn in a step is the one that holds now. The envelope is
            // players[0]'s own, so its PlayerId is his: if the turn bears that id he moves,
            // otherwise players[1].
            var turn = Changes(step).OfType<SwitchTurnChange>().Last();
            // Card -1 with no target names nothing, so the choice falls to the server, which plays
            // for both. ActionNo must be the sequence of the newest step, for the move answers
            // that one.
            await Say(players[turn.TurnPlayerId == step.PlayerId ? 0 : 1], OnlineCode.Move, new OnlineInput { ActionNo = (int)step.Sequence, CasterId = turn.TurnCharacterId, TargetId = CharacterId.Null(), CardId = new CardId(-1) });
        }
        var played = (await Hear(players[0])).SelectMany(Changes).OfType<PlayCardChange>().Select(card => Array.IndexOf(cards[card.CasterId], card.CardId)).ToList();
        // The first card must turn up, or the absence of the second would mean only that nobody
        // played anything.
        Assert.Contains(0, played);
        Assert.DoesNotContain(1, played);

        Task Say(Guest player, long code, OnlineInput input) => player.Ask(RemoteCalls.SendMatchState, new MatchState(battle.Id, code, Encoding.UTF8.GetBytes(Serialization.Serialize(input))));

        // The root goes in front of its sub-changes, because it may itself be the change that is
        // sought, such as a switch of turn.
        static IEnumerable<Change> Changes(OnlineEnvelope step) => step.Result!.Root!.GetAllSubChanges().Prepend(step.Result.Root!);
    }

    /// <summary>Whoever he may strike strikes back harder than he can bear.</summary>
    [Fact]
    public async Task WhoseCardsWouldAllCostHimHisLifeMayWait()
    {
        await using var test = await TestServer.Start();
        Guest[] players = [await test.Welcome(), await test.Welcome()];
        var catalogue = (await TestServer.Content).Catalogue;
        LiveBattle battle;
        using (Current.Enter(catalogue)) battle = new LiveBattle(catalogue, test.Clock, new OnlineBattleSettings { MatchSeconds = 400, TurnSeconds = 40 }, new Rules.Core.Random(1), Grown(players[0], "Onagar", 30), Grown(players[1], "Calf", 40));
        test.Server.Rooms.Open(battle);
        foreach (var player in players)
        {
            await player.Ask(RemoteCalls.JoinMatch, new MatchJoin(battle.Id));
            await Say(player, OnlineCode.Ready, new OnlineInput());
        }

        var step = (await Hear(players[0]))[^1];
        // The server chooses for both until somebody is cornered. Should the battle finish before
        // that, the loop ends too, and the checks below fail instead of passing by chance.
        for (; step is { IsCornered: false, Result.IsFinished: false }; step = (await Hear(players[0]))[^1]) await Play(-1);
        // NoCard says that he waits, unlike -1, which asks for a card to be chosen for him.
        await Play(OnlineInput.NoCard);
        var next = (await Hear(players[0]))[^1];
        // Waiting is accepted without an error and makes exactly one step, whose root hands over
        // the turn; no card is played.
        Assert.Equal((null, step.Sequence + 1), (next.Error, next.Sequence));
        Assert.IsType<SwitchTurnChange>(next.Result!.Root);

        Task Play(int card)
        {
            // Reads the captured step, so the loop has to fetch the newest one before it calls
            // this again; otherwise the caster and ActionNo would be those of a move already made.
            var turn = step.Result!.Root!.GetAllSubChanges().Prepend(step.Result.Root!).OfType<SwitchTurnChange>().Last();
            return Say(players[turn.TurnPlayerId == step.PlayerId ? 0 : 1], OnlineCode.Move, new OnlineInput { ActionNo = (int)step.Sequence, CasterId = turn.TurnCharacterId, TargetId = CharacterId.Null(), CardId = new CardId(card) });
        }

        Task Say(Guest player, long code, OnlineInput input) => player.Ask(RemoteCalls.SendMatchState, new MatchState(battle.Id, code, Encoding.UTF8.GetBytes(Serialization.Serialize(input))));

        static Contestant Grown(Guest guest, string animal, int level)
        {
            // The experience is what the levels before have cost: for level 30 it is the sum for
            // 29. The definition is read from its Instance, so this is called while the catalogue
            // is entered.
            var one = new CharacterDynamicData(animal, true) { RankLevel = 6, XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(level - 1) };
            foreach (var card in one.Cards!) card.Level = 2;
            return new Contestant(new OnlinePlayerPreview { UserId = guest.UserId, Characters = [one] }, null);
        }
    }

    private static async Task<List<OnlineEnvelope>> Hear(Guest player)
    {
        // Whatever was said before has come when this is answered.
        await player.Ask(RemoteCalls.GetProfile, new ProfileRequest(null));
        // The list holds everything since the beginning, as nothing clears Heard here: the first
        // entry is the start of the battle and the last is how things stand now. It is empty if
        // the match has pushed nothing yet.
        return [.. player.Heard.Where(static push => push.Event == SocketEvents.MatchState).Select(static push => Serialization.Deserialize<OnlineEnvelope>(Encoding.UTF8.GetString(push.Data.ToObject<MatchState>()!.State))!)];
    }

    private static Contestant Fighter(Guest guest, string? queue = null, string animal = "Dog") => new(new OnlinePlayerPreview { UserId = guest.UserId, Characters = [new CharacterDynamicData(animal, true)] }, queue);
}
