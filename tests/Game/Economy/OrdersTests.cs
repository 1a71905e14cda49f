using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Economy;

public sealed class OrdersTests
{
    /// <summary>The server sits next door and answers before the finger has come down again.</summary>
    [Fact]
    public void A_double_tap_orders_once_however_fast_the_answer_comes()
    {
        using var game = new SignedInGame();
        Order();
        var name = Assert.Single(game.Server.Calls).Name;
        game.Answer(name, 0, new WalletResponse());
        Order();
        Assert.Single(game.Server.Of(name));

        game.Do(static () => { });
        game.Do(static () => { });
        Order();
        Assert.Equal(2, game.Server.Of(name).Length);

        void Order() => game.Do(static () => Orders.Send(ServerRPC.CraftGearItem, new CraftGearRequest("bell-1_Gear", 1)).Go());
    }
}
