/*
 * Orders orbs in a signed-in game whose server is answered by hand, and checks how OrbController
 * settles an order that was lost, spoilt on disk or refused. Order starts a purchase without
 * waiting for it. Each test then answers the calls by name and number, in the sequence in which
 * the controller makes them, and looks at the calls sent and at the controller's state.
 */
using Cowbell.Game.Core;
using Cowbell.Game.Services.Orbs;
using Cowbell.Game.Tests.Economy;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Services;

/// <summary>What becomes of an orb whose order goes wrong. The journeys kill games and servers besides.</summary>
public sealed class OrbTests : IDisposable
{
    private const string State = "orb/get_state", Open = "orb/open", Result = "orb/get_result";

    private static readonly OrbOperationResult _prizes = new() { OperationId = "earlier", OrbId = "orb-leaf", Count = 1 };

    private readonly SignedInGame _game = new();

    private static OrbController Orbs => OrbController.Instance;

    public void Dispose() => _game.Dispose();

    /// <summary>The answer to an order got lost. If the server has done it, the player sees what came out; if not, the same order goes out again.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_lost_order_is_settled_before_another_is_made(bool wasDone)
    {
        Order();
        // A refusal without a key leaves open whether the order was carried out, so it must be
        // kept and asked about.
        _game.Answer(Open, 0, new HandConnection.Refusal(null));
        _game.AnswerRecords();
        _game.Do(static () => Orbs.RecoverAsync().Go());
        _game.Answer(State, 0, new OrbResponse());
        _game.Answer(Result, 0, new OrbResponse { Result = wasDone ? _prizes : null });
        // With a result from the server, the one order is enough. Without one it is sent a second
        // time, under the same OperationId, so that it can't count as two.
        Assert.Equal(wasDone ? 1 : 2, _game.Server.Of(Open).Length);
        Assert.Single(_game.Server.Of(Open).Select(static call => ((RequestDTO)call.Payload!).OperationId).Distinct());
        Assert.Equal(wasDone, _game.Ask(static () => Orbs.PendingResult is not null));
    }

    [Fact]
    public void A_spoilt_journal_is_put_aside_and_the_server_still_knows()
    {
        // The order stays unanswered, so that its journal file is on the disk.
        Order();
        var file = Directory.GetFiles(Path.Combine(_game.Ask(static () => Preferences.Instance.Folder), "orb-operations")).Single();
        Assert.DoesNotContain(_game.Ask(static () => new RequestDTO().DeviceId!), File.ReadAllText(file));
        // Cut off in the middle, this is no valid JSON. The prizes must then come from the
        // server's state, and the file is kept under another name.
        File.WriteAllText(file, "{\"PendingRequest\": ");
        _game.Do(static () => Orbs.ResetSession());
        _game.Do(static () => Orbs.RefreshAsync().Go());
        _game.Answer(State, 0, new OrbResponse { Result = _prizes });
        Assert.Equal("earlier", _game.Ask(static () => Orbs.PendingResult?.OperationId));
        Assert.True(File.Exists(file + ".broken"));
    }

    /// <summary>What the player saw of it is out of date: nothing was ordered, and he sees the new price next.</summary>
    [Fact]
    public void Changed_definitions_are_fetched()
    {
        Order();
        _game.Answer(Open, 0, new HandConnection.Refusal(ErrorKeys.OrbDefinitionChanged));
        // Unlike a lost answer, this refusal says for certain that nothing was ordered, so nothing
        // is left to settle.
        Assert.False(_game.Ask(static () => Orbs.HasUnresolvedRequest));
        _game.AnswerRecords();
        var before = _game.Server.Calls.Count;
        _game.Do(static () => Orbs.RefreshAsync().Go());
        // A version one higher than the game's own makes its definitions out of date. That costs
        // two calls: the state and then the definitions.
        _game.Answer(State, 0, new OrbResponse { DefinitionVersion = _game.Ask(static () => OrbDefinition.Instance.Version) + 1 });
        Assert.Contains("orb_definition", _game.Server.Calls[^1].Name);
        Assert.Equal(before + 2, _game.Server.Calls.Count);
    }

    /// <summary>
    /// Steps of ten up to 100, then the affordable number itself if it isn't among them: 35 gives
    /// 10, 20, 30, 35, and 150 follows directly on 100.
    /// </summary>
    [Theory]
    [InlineData(1, "")]
    [InlineData(10, "10")]
    [InlineData(11, "10 11")]
    [InlineData(35, "10 20 30 35")]
    [InlineData(150, "10 20 30 40 50 60 70 80 90 100 150")]
    public void Many_can_be_chosen_in_steps(int affordable, string counts) => Assert.Equal(counts, string.Join(' ', OrbController.GetBatchCounts(affordable)));

    private void Order() => _game.Do(static () => Orbs.OpenAsync("orb-leaf", 1, OrbPayment.Fragments, OrbDefinition.Instance.Version).Go());
}
