using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Data;

/// <summary>Every record that the game fetches from its server, and what each held before the server said anything.</summary>
public sealed class DataInstaller(Account account)
{
    private readonly Dictionary<StorageObject, string> _entryDefaults = [];

    public static DataInstaller Instance => Current.Get<DataInstaller>();

    /// <summary>The player's own records, and all definitions that a game plays by.</summary>
    public List<StorageObject> StorageObjects { get; } =
        [.. account.Catalogue.Fetched, .. account.Records, .. account.Catalogue.Characters.Characters, .. account.Catalogue.FetchedLast, .. account.Catalogue.Elixirs.Elixirs];

    /// <summary>Remembers each record as it is, once. Nobody may change them meanwhile.</summary>
    public async Task CaptureEntryDefaults()
    {
        var fresh = StorageObjects.FindAll(record => !_entryDefaults.ContainsKey(record));
        var texts = await Outside.Run(() => Task.FromResult(fresh.ConvertAll(record => Serialization.Serialize(record))), "the records' first values");
        for (var i = 0; i < fresh.Count; i++) _entryDefaults[fresh[i]] = texts[i];
    }

    /// <summary>Gives every record back what it held first: another server has other values.</summary>
    public void ResetEntryStorages() => Reset(StorageObjects);

    /// <summary>Empties the player's records, for the next player. They stay the same objects: others hold them.</summary>
    public void ResetUserStorages() => Reset(account.Records);

    private void Reset(IEnumerable<StorageObject> records)
    {
        foreach (var record in records)
        {
            if (!_entryDefaults.TryGetValue(record, out var first)) continue;
            Serialization.Populate(JObject.Parse(first), record);
            record.SetState(StorageObjectState.Pending);
        }
    }
}
