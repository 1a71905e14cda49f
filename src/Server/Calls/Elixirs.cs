/*
 * Takes one potion of the requested kind out of the player's ledger and answers with an empty
 * response; an unknown id or an empty stock is refused before anything is taken.
 */
namespace Cowbell.Server.Calls;

/// <summary>The potions that players use up in battles.</summary>
internal static class Elixirs
{
    public static void AddTo(CallTable calls) => calls.Change(RemoteCalls.UseElixir, Use);

    public static UseElixirResponse Use(Player player, UseElixirRequest request)
    {
        var elixir = ElixirCollection.Instance.GetElixirData(request.ElixirId) ?? throw Refusal.Field("ElixirId", "a potion", request.ElixirId);
        if (player.Ledger[elixir.BankItemId] < 1) throw new Refusal(ErrorKeys.NotEnoughCurrency);
        player.Ledger.Take(new BankItem(elixir.BankItemId, 1));
        return new UseElixirResponse();
    }
}
