using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Economy;

/// <summary>What only a server can show that answers exactly when the test says so; the journeys have the rest.</summary>
public sealed class OrdersTests : IDisposable
{
    private const string Purchase = "energy/purchase", Start = "challenge/level_started";

    private static readonly CampaignEnergyStatus _status = new() { Enabled = true, ServerTS = 1000, Purchase = new() { Currency = "PowerCore", Price = 50 } };

    private readonly SignedInGame _game = new();

    public OrdersTests()
    {
        _game.Do(() => CampaignEnergyController.Instance.OnLoggedIn());
        _game.Answer("energy/get", 0, new GetCampaignEnergyResponse { Status = _status });
    }

    public void Dispose() => _game.Dispose();

    /// <summary>The server sits next door and answers before the finger has come down again.</summary>
    [Fact]
    public void A_double_tap_orders_once_however_fast_the_answer_comes()
    {
        Buy();
        _game.Answer(Purchase, 0, Bought(1));
        Buy();
        Assert.Single(_game.Server.Of(Purchase));
        _game.Advance(0.5);
        Buy();
        Assert.Equal(2, _game.Server.Of(Purchase).Length);
    }

    /// <summary>
    /// The reply got lost. Ordered again it is the same operation, also where the server was so slow that it had done nothing yet when
    /// the game looked. Only when the player has seen that he has it, he wants another.
    /// </summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData(200, false)]
    [InlineData(150, true)]
    public void A_lost_order_is_repeated_not_doubled(int? seen, bool wantsAnother)
    {
        _game.Do(static () => UserWallet.Instance["PowerCore"] = 200);
        Buy();
        _game.Answer(Purchase, 0, new HandConnection.Refusal(null));
        if (seen is { } amount) _game.AnswerRecords(amount);
        _game.Advance(0.5);
        Buy();
        _game.Answer(Purchase, 1, new HandConnection.Repetition(Bought(1)));
        Assert.Equal(Operation(Purchase, 0), Operation(Purchase, 1));

        Assert.Equal(wantsAnother ? 3 : 2, _game.Server.Of(Purchase).Length);
        if (!wantsAnother) return;
        Assert.NotEqual(Operation(Purchase, 1), Operation(Purchase, 2));
        _game.Answer(Purchase, 2, Bought(2));
        Assert.Equal((240, 100), _game.Ask(() => (CampaignEnergyController.Instance.Energy, UserWallet.Instance["PowerCore"])));
    }

    /// <summary>A battle that was opened unheard waits for the player, unless he has begun another one since.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_battle_whose_start_got_lost_is_the_one_that_he_fights(bool hasFoughtAnother)
    {
        Fight(0);
        _game.Answer(Start, 0, new HandConnection.Refusal(null));
        _game.AnswerRecords();
        if (hasFoughtAnother)
        {
            _game.Advance(0.5);
            Fight(1);
            _game.Answer(Start, 1, new ChallengeStartResponse());
        }
        _game.Advance(0.5);
        Fight(0);
        Assert.Equal(hasFoughtAnother, Operation(Start, 0) != Operation(Start, _game.Server.Of(Start).Length - 1));
    }

    /// <summary>Nobody knows what was done, so the button that he presses now may show an old price.</summary>
    [Fact]
    public void After_a_loss_nothing_else_is_ordered_before_the_truth_is_there()
    {
        Buy();
        _game.Answer(Purchase, 0, new HandConnection.Refusal(null));
        _game.Advance(0.5);
        Fight(0);
        Assert.Empty(_game.Server.Of(Start));
        _game.AnswerRecords();
        _game.Advance(0.5);
        Fight(0);
        Assert.Single(_game.Server.Of(Start));
    }

    /// <summary>Neither the order's own answer, nor what the game had asked for because it got none.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_answer_for_a_player_who_has_left_changes_nothing_for_the_next(bool wasLost)
    {
        Buy();
        if (wasLost) _game.Answer(Purchase, 0, new HandConnection.Refusal(null));
        _game.Do(() => GameServerManager.Instance.ResetUser());
        if (wasLost) _game.AnswerRecords(150);
        else _game.Answer(Purchase, 0, Bought(1));
        Assert.Equal(0, _game.Ask(() => UserWallet.Instance["PowerCore"]));
        _game.Advance(0.5);
        Fight(0);
        Assert.Single(_game.Server.Of(Start));
    }

    private string? Operation(string name, int order) => ((RequestDTO)_game.Server.Of(name)[order].Payload!).OperationId;

    private static PurchaseCampaignEnergyResponse Bought(int times) =>
        new() { Status = _status with { StateVersion = times, Energy = 120 * times }, FinalWallet = new() { ["PowerCore"] = 200 - 50 * times } };

    private void Buy() => _game.Do(() => CampaignEnergyController.Instance.PurchaseAsync().Go());

    private void Fight(int level) => _game.Do(() => Orders.Send(RemoteCalls.SetChallengeLevelStarted, new LevelStartRequest("NightWatch", level), OrderTerms.Battle).Go());
}
