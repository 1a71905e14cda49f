using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Game.Economy.Bank;

/// <summary>
/// What was won and spent on the device and not yet confirmed by the server, one sum for each id. It outlives the program.
/// A request once made stays the same until the server has it, so that a lost reply neither loses nor doubles anything.
/// </summary>
public sealed class PendingBankItems
{
    private const string PreferenceKey = "PendingBankItems";
    private const string Reason = "sync-offline-data";

    [JsonProperty("_pendingItemsDic")] private Dictionary<string, long>? _pendingItemsDic;
    [JsonProperty("_sentSource", NullValueHandling = NullValueHandling.Ignore)] private BankItemsDTO? _sentSource;
    [JsonProperty("_sentSink", NullValueHandling = NullValueHandling.Ignore)] private BankItemsDTO? _sentSink;

    /// <summary>Won and spent in the same measure.</summary>
    private string[] Settled => [.. (_pendingItemsDic ?? []).Where(entry => entry.Value == 0).Select(entry => entry.Key)];

    /// <summary>What the last run left behind. Something unreadable is thrown away.</summary>
    public static PendingBankItems Load()
    {
        var text = Preferences.Instance.GetString(PreferenceKey);
        if (text.Length == 0) return new PendingBankItems();
        try
        {
            return Serialization.Deserialize<PendingBankItems>(text) ?? new PendingBankItems();
        }
        catch (Exception error) when (error is JsonException or FormatException)
        {
            LogManager.LogWarning($"The bank's unsent changes can't be read: {error.Message}");
            Preferences.Instance.Delete(PreferenceKey);
            return new PendingBankItems();
        }
    }

    public void Save() => Preferences.Instance.Set(PreferenceKey, Serialization.Serialize(this));

    public bool ExistPendingItems() => _pendingItemsDic is { Count: > 0 };

    /// <summary>What it changes in the server's amounts.</summary>
    public List<BankItem> GetChanges(IWallet wallet) =>
        [.. (_pendingItemsDic ?? []).Select(entry => new BankItem(entry.Key, IsSet(entry.Key) ? entry.Value - wallet[entry.Key] : entry.Value))];

    /// <param name="source">True for what was won, false for what was spent.</param>
    public void AppendPendingItems(BankItemsDTO? itemsDTO, bool source)
    {
        if (itemsDTO?.Items is not { } items) return;
        _pendingItemsDic ??= [];
        foreach (var item in items)
            _pendingItemsDic[item.Id] = IsSet(item.Id) ? item.Value : _pendingItemsDic.GetValueOrDefault(item.Id) + (source ? item.Value : -item.Value);
        Save();
    }

    /// <summary>The request to add; null where there is nothing to add.</summary>
    public BankItemsDTO? GetSourceItemsDTO() => GetRequest(ref _sentSource, sign: 1);

    /// <summary>The request to take; null where there is nothing to take.</summary>
    public BankItemsDTO? GetSinkItemsDTO() => GetRequest(ref _sentSink, sign: -1);

    /// <summary>The server has added what was asked for last.</summary>
    public void RemoveSourceItems() => Settle(ref _sentSource, sign: 1);

    /// <summary>The server has taken what was asked for last.</summary>
    public void RemoveSinkItems() => Settle(ref _sentSink, sign: -1);

    public void RemoveItems(IReadOnlyCollection<string> keys, bool autoSave)
    {
        foreach (var id in keys) _pendingItemsDic?.Remove(id);
        if (autoSave && keys.Count > 0) Save();
    }

    private BankItemsDTO? GetRequest(ref BankItemsDTO? sent, int sign)
    {
        if (sent is not null) return sent;
        if (_pendingItemsDic is null) return null;
        RemoveItems(Settled, autoSave: true);
        var items = _pendingItemsDic.Where(entry => Math.Sign(entry.Value) == sign).Select(entry => new BankItem(entry.Key, entry.Value * sign)).ToList();
        if (items.Count == 0) return null;
        sent = new BankItemsDTO(items, new() { ["reason"] = Reason }) { OperationId = Guid.NewGuid().ToString("D") };
        Save();
        return sent;
    }

    // Only what was sent: more may have come while the call was on its way.
    private void Settle(ref BankItemsDTO? sent, int sign)
    {
        if (sent?.Items is not { } items || _pendingItemsDic is null) return;
        foreach (var item in items)
        {
            var change = item.Value * sign;
            var now = _pendingItemsDic.GetValueOrDefault(item.Id);
            if (!IsSet(item.Id)) _pendingItemsDic[item.Id] = now - change;
            else if (now == change) _pendingItemsDic.Remove(item.Id);
        }
        sent = null;
        RemoveItems(Settled, autoSave: false);
        Save();
    }

    private static bool IsSet(string id) => Current.Find<Catalogue>()?.BankDef.Currencies.GetValueOrDefault(id)?.Operator == BankOperator.Set;
}
