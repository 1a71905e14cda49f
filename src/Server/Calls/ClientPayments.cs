/*
 * Applies amounts that the game itself reports, one entry after the other. Source and Sink both
 * draw their entries through Read, which refuses unknown currencies, amounts below 1, and
 * currencies whose definition forbids that direction.
 */
namespace Cowbell.Server.Calls;

/// <summary>What a game pays its player, or takes from him, without any other rule: only where the currency's definition lets it.</summary>
internal static class ClientPayments
{
    private const string WalletNegative = "WalletNegativeError";

    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.SourceItems, Source);
        calls.Change(RemoteCalls.SinkItems, Sink);
    }

    public static void Source(Player player, BankItemsDTO request)
    {
        // With 5 in the ledger, an entry of 3 leaves 3 where the operator is Set, and 8 otherwise.
        foreach (var (item, currency) in Read(request, static currency => currency.ClientCanSource))
            if (currency.Operator == BankOperator.Set) player.Ledger.Set(item.Id, item.Value);
            else player.Ledger.Give([item]);
    }

    public static void Sink(Player player, BankItemsDTO request)
    {
        foreach (var (item, _) in Read(request, static currency => currency.ClientCanSink))
        {
            // Read hands out entries lazily, so this sees what earlier ones have taken: of two
            // entries of 6 against 10, the second meets only 4 and is refused.
            if (player.Ledger[item.Id] < item.Value) throw new Refusal(WalletNegative, item.Id);
            player.Ledger.Take(item);
        }
    }

    private static IEnumerable<(BankItem, CurrencyDef)> Read(BankItemsDTO request, Func<CurrencyDef, bool> isAllowed)
    {
        foreach (var item in request.Items ?? throw Refusal.Field("Items", "a list", null))
        {
            if (item is not { Value: > 0, Id: not null } || !BankDef.Instance.Currencies.TryGetValue(item.Id, out var currency) || !isAllowed(currency))
                throw Refusal.Field("Items", "amounts that a game may change by itself", item);
            yield return (item, currency);
        }
    }
}
