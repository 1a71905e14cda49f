/*
 * Holds what bank requests carry: a list of amounts with text meta data, and three small records
 * beside it. The single-item and array constructors both end in the list constructor, which sets
 * Items and Meta. WithItem and WithMeta create their collection on first use and return the same
 * object, so calls can be chained. WithItem appends without looking for the id, whereas Append
 * merges by id.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Cowbell.Rules.Economy;

/// <summary>What a bank operation is asked to move.</summary>
[Kept("For banks that change amounts; with ours only the server does.", nameof(Append), nameof(WithItem), nameof(WithMeta))]
public sealed class BankItemsDTO
{
    public BankItemsDTO() { }

    public BankItemsDTO(BankItem item, Dictionary<string, string>? meta = null) : this(new List<BankItem> { item }, meta) { }

    /// <summary>Takes the very list.</summary>
    public BankItemsDTO(List<BankItem>? items, Dictionary<string, string>? meta = null)
    {
        Items = items;
        Meta = meta;
    }

    /// <summary>
    /// Copies the array into a new list. Null becomes an empty list here, while the list
    /// constructor keeps null as null.
    /// </summary>
    public BankItemsDTO(BankItem[]? items, Dictionary<string, string>? meta = null) : this(items?.ToList() ?? [], meta) { }

    public List<BankItem>? Items { get; set; }
    public Dictionary<string, string>? Meta { get; set; }
    public bool Force { get; set; }

    /// <summary>For a request that may have to be repeated: the server does it once.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public string? OperationId { get; set; }

    public BankItemsDTO WithItem(string currency, int count)
    {
        (Items ??= []).Add(new BankItem(currency, count));
        return this;
    }

    /// <summary>
    /// A repeated key overwrites the earlier value, and null is stored as an empty text.
    /// </summary>
    public BankItemsDTO WithMeta(string key, object? value)
    {
        (Meta ??= [])[key] = Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
        return this;
    }

    /// <summary>Adds another request's amounts; its meta data stays behind.</summary>
    public void Append(BankItemsDTO? itemsDto)
    {
        if (itemsDto?.Items is not { } more) return;
        Items ??= [];
        foreach (var item in more)
        {
            // The sum goes into the own item object, so whoever else holds that object sees it.
            if (Items.Find(own => own.Id == item.Id) is { } own) own.Value += item.Value;
            else Items.Add(new BankItem(item.Id, item.Value));
        }
    }
}

public sealed record BundleSourceDTO(string BundleId, Dictionary<string, string>? Meta);

public sealed record ReduceTimeDTO(string BundleId, int ReduceTime);

public sealed record InfiniteCurrencyDTO(string CurrencyId, long ExpirationTs);
