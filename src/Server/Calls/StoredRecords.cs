using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;
using Newtonsoft.Json.Linq;

namespace Cowbell.Server.Calls;

/// <summary>The records that the game fetches whole: the player's own, and the definitions, as far as his are others.</summary>
internal static class StoredRecords
{
    private static readonly StorageObjectResponse _keepYours = new();

    public static void AddTo(CallTable calls)
    {
        ReadOwn(calls, player => player.Record.Profile);
        ReadOwn(calls, player => player.Record.Characters);
        ReadOwn(calls, player => player.Record.LevelResult);
        ReadOwn(calls, player => player.Record.DeathLine);
        ReadOwn(calls, player => player.Account.Bundles);
        calls.Add(new WalletCall<GetStorageRequest, StorageObjectResponse>(RemoteCalls.Fetch(new UserWallet()), amounts => Whole(Wallet(amounts))));

        foreach (var definition in calls.Catalogue.Definitions) calls.Read(RemoteCalls.Fetch(definition), (_, request) => Answer(request, definition));
        ReadEach(calls, calls.Catalogue.Characters.Characters);
        ReadEach(calls, calls.Catalogue.Elixirs.Elixirs);
    }

    private static void ReadOwn<T>(CallTable calls, Func<Player, T> record) where T : StorageObject, new() =>
        calls.Read(RemoteCalls.Fetch(new T()), (player, _) => Whole(Members(record(player))));

    /// <summary>Many of a kind, asked for one by one by their key.</summary>
    private static void ReadEach<T>(CallTable calls, List<T> definitions) where T : DefinitionObject, new() =>
        calls.Read(RemoteCalls.Fetch(new T()), (_, request) =>
            Answer(request, definitions.Find(definition => definition.Key == request.Key) ?? throw Refusal.Field("Key", "a definition's", request.Key)));

    private static StorageObjectResponse Answer(GetStorageRequest request, DefinitionObject definition) =>
        request.Version == definition.Version ? _keepYours : Whole(Members(definition));

    private static StorageObjectResponse Whole(JObject members) => new() { Value = new JObject { ["Value"] = members } };

    private static JObject Members(object record) => JObject.FromObject(record, Serialization.Serializer);

    /// <summary>Amounts, and apart from them when the currencies without end do end, and when more is due of those that fill up by themselves.</summary>
    private static JObject Wallet(IEnumerable<KeyValuePair<string, long>> held)
    {
        var amounts = new JObject();
        var (endless, due) = (new JObject(), new JObject());
        foreach (var (item, amount) in held)
            if (Ledger.IsTimer(item)) due[item[BankItemId.DuePrefix.Length..]] = amount;
            else (Ledger.IsEndless(item) ? endless : amounts)[item] = amount;
        return new JObject { ["Wallet"] = amounts, ["AutoSourceRemTimes"] = due, ["InfiniteCurrencies"] = endless };
    }
}
