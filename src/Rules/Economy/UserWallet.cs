using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Economy;

/// <summary>Amounts by id, 0 of what isn't there: all that is needed to work out whether a price can be paid.</summary>
public interface IWallet
{
    long this[string id] { get; }
}

/// <summary>All that a player holds, by id: currencies, items, and how far he has come in each campaign.</summary>
[Kept("The indexer adds as well.", nameof(WalletAdd))]
public sealed class UserWallet : StorageObject, IWallet
{
    [JsonProperty(nameof(Wallet))] private SDictionary<string, long> _wallet = [];
    [JsonProperty("AutoSourceRemTimes")] private SDictionary<string, long> _nextAutoSourceTimes = [];
    [JsonProperty("InfiniteCurrencies")] private SDictionary<string, long> _infiniteCurrencies = [];

    public static UserWallet Instance => Account.Instance.Wallet;

    public override string ObjectName => "wallet_get";
    public override ulong Version => 0;
    [JsonIgnore] public override string? Key { get; set; }

    /// <summary>Only the server changes it for good.</summary>
    public override bool ReadOnly => true;

    public IReadOnlyDictionary<string, long> Wallet => _wallet;

    /// <summary>When the next unit of a currency that fills by itself is due, in Unix seconds.</summary>
    public IReadOnlyDictionary<string, long> NextAutoSourceTimes => _nextAutoSourceTimes;

    public long this[string id]
    {
        get => _wallet.TryGetValue(id, out var amount) ? amount : 0;
        set => _wallet[id] = value;
    }

    public void WalletAdd(string key, long value) => _wallet.Add(key, value);

    public void SetTimer(string key, long value) => _nextAutoSourceTimes[key] = value;

    public bool HasEnoughCurrency(params BankItem[] currencies) => Array.TrueForAll(currencies, item => this[item.Id] >= item.Value);

    /// <summary>Takes over the amounts that a server's reply names, and tells everybody.</summary>
    public void SyncWallet(IReadOnlyDictionary<string, long>? updatedWallet)
    {
        if (updatedWallet is null) return;
        foreach (var (id, amount) in updatedWallet) _wallet[id] = amount;
        PublishSignal();
    }

    public TempWallet GetTempWallet() => new(_wallet);

    /// <summary>Grants a currency without end for some seconds, on top of what is left of an earlier grant.</summary>
    public void SetCurrencyInfinite(string currency, long duration) =>
        _infiniteCurrencies[InfiniteId(currency)] = (IsCurrencyInfinite(currency, out var endTs) ? endTs : DateTimePro.UnixNow) + duration;

    /// <summary>Whether a currency has no end just now; a grant that ran out is forgotten.</summary>
    public bool IsCurrencyInfinite(string currency, out long endTs)
    {
        if (_infiniteCurrencies.TryGetValue(InfiniteId(currency), out endTs))
        {
            if (DateTimePro.UnixNow < endTs) return true;
            _infiniteCurrencies.Remove(InfiniteId(currency));
        }
        endTs = 0;
        return false;
    }

    /// <summary>Takes the full id, with its "Infinite".</summary>
    public bool RemoveInfiniteCurrency(string id) => _infiniteCurrencies.Remove(id);

    private static string InfiniteId(string currency) =>
        currency.StartsWith(BankItemId.InfiniteCurrencyPrefix, StringComparison.Ordinal)
            ? currency
            : BankItemId.InfiniteCurrencyPrefix + currency;
}

/// <summary>A copy of the amounts to reckon with; the wallet never hears of it.</summary>
[Kept("A `Deal` says what is missing.", nameof(HasEnoughCurrency))]
public sealed class TempWallet(IReadOnlyDictionary<string, long> wallet) : IWallet
{
    private readonly Dictionary<string, long> _wallet = new(wallet);

    public long this[string id]
    {
        get => _wallet.GetValueOrDefault(id);
        set => _wallet[id] = value;
    }

    public void WalletAdd(string key, long value) => this[key] += value;

    public void AddItems(IEnumerable<BankItem> currencies)
    {
        foreach (var item in currencies) WalletAdd(item.Id, item.Value);
    }

    public bool HasEnoughCurrency(List<BankItem>? currencies) => currencies?.TrueForAll(item => this[item.Id] >= item.Value) ?? true;
}
