using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Wire;
using Cowbell.Server.Players;
using Newtonsoft.Json.Linq;

namespace Cowbell.Server.Calls;

/// <summary>The records that the game fetches whole: the player's own, and the definitions, as far as his are older.</summary>
internal static class StoredRecords
{
    private static readonly StorageObjectResponse keepYours = new();

    public static void AddTo(CallTable calls, Catalogue catalogue)
    {
        ReadOwn(calls, "user_profile", player => Members(player.Record.Profile));
        ReadOwn(calls, "user_character_collection", player => Members(player.Record.Characters));
        ReadOwn(calls, "user_level_result", player => Members(player.Record.LevelResult));
        ReadOwn(calls, "user_death_line", player => Members(player.Record.DeathLine));
        ReadOwn(calls, "wallet_get", player => player.WalletRecord());
        ReadOwn(calls, "bundles_get_all", player => Members(player.Account.Bundles));

        foreach (var definition in catalogue.Definitions)
            calls.Read<GetStorageRequest, StorageObjectResponse>(definition.GetEndpoint, (_, request) => Answer(request, definition), compressed: true);
        ReadEach(calls, catalogue.Characters.Characters);
        ReadEach(calls, catalogue.Elixirs.Elixirs);
    }

    private static void ReadOwn(CallTable calls, string name, Func<Player, JObject> record) =>
        calls.Read<GetStorageRequest, StorageObjectResponse>(name is "wallet_get" or "bundles_get_all" ? name : "get_" + name, (player, _) => Whole(record(player)));

    /// <summary>Many of a kind, asked for one by one by their key.</summary>
    private static void ReadEach<T>(CallTable calls, List<T> definitions) where T : DefinitionObject, new() =>
        calls.Read<GetStorageRequest, StorageObjectResponse>(new T().GetEndpoint, (_, request) =>
            Answer(request, definitions.Find(definition => definition.Key == request.Key) ?? throw Refusal.Field("Key", "a definition's", request.Key)), compressed: true);

    private static StorageObjectResponse Answer(GetStorageRequest request, DefinitionObject definition) =>
        request.Version >= definition.Version ? keepYours : Whole(Members(definition));

    private static StorageObjectResponse Whole(JObject members) => new() { Value = new JObject { ["Value"] = members } };

    private static JObject Members(object record) => JObject.FromObject(record, Serialization.Serializer);
}
