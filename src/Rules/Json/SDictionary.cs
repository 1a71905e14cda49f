/*
 * Wraps a Dictionary and gives it two stored forms: a JSON object through Converter, and a list of
 * pairs through OnBeforeSerialize and OnAfterDeserialize. Lookups and changes work on _dict alone.
 * _editor is a snapshot, so neither side sees a change to the other until one of those two methods
 * copies it across. Converter passes the list by and hands the inner dictionary to the serializer.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;

namespace Cowbell.Rules.Json;

/// <summary>The dictionary of stored records: a plain JSON object from key to value, and a list of pairs where an asset keeps it.</summary>
[JsonConverter(typeof(SDictionary<,>.Converter))]
[Kept("For stores that keep a list of pairs; ours keep JSON.", nameof(OnBeforeSerialize), nameof(OnAfterDeserialize), nameof(Pairs))]
[Kept("Whoever goes through it asks its interface.", nameof(GetEnumerator))]
public sealed class SDictionary<TKey, TValue> : IDictionary<TKey, TValue>, IReadOnlyDictionary<TKey, TValue>
    where TKey : notnull
{
    /// <summary>One entry of the stored list.</summary>
    public sealed class Pair
    {
        public required TKey Key { get; set; }
        public required TValue Value { get; set; }
    }

    private readonly List<Pair> _editor = [];
    /// <summary>
    /// Never replaced after construction, only emptied and refilled. If the caller passed a
    /// dictionary in, both sides see each other's changes.
    /// </summary>
    private readonly Dictionary<TKey, TValue> _dict;

    public SDictionary() : this(null) { }

    /// <summary>Takes the dictionary itself, not a copy.</summary>
    public SDictionary(Dictionary<TKey, TValue>? dictionary) => _dict = dictionary ?? [];

    /// <summary>The stored form; up to date between <see cref="OnBeforeSerialize"/> and the next change.</summary>
    public List<Pair> Pairs => _editor;

    /// <summary>
    /// Rebuilds the list from the dictionary, so edits made to Pairs are lost unless
    /// OnAfterDeserialize has taken them over first.
    /// </summary>
    public void OnBeforeSerialize()
    {
        _editor.Clear();
        foreach (var (key, value) in _dict) _editor.Add(new Pair { Key = key, Value = value });
    }

    /// <summary>Reads the stored list; of a doubled key the first pair counts.</summary>
    public void OnAfterDeserialize()
    {
        _dict.Clear();
        // TryAdd skips a key that is already there, where Add would throw: the pairs a:1 and a:2
        // leave a:1.
        foreach (var pair in _editor) _dict.TryAdd(pair.Key, pair.Value);
    }

    /// <summary>
    /// Reading a missing key throws; TryGetValue doesn't. Setting adds the key or replaces its
    /// value, whereas Add throws on a known key.
    /// </summary>
    public TValue this[TKey key] { get => _dict[key]; set => _dict[key] = value; }
    /// <summary>
    /// A live view of the keys, not a copy; Values is one as well.
    /// </summary>
    public Dictionary<TKey, TValue>.KeyCollection Keys => _dict.Keys;
    public Dictionary<TKey, TValue>.ValueCollection Values => _dict.Values;
    public int Count => _dict.Count;
    public bool IsReadOnly => false;

    public void Add(TKey key, TValue value) => _dict.Add(key, value);
    public bool Remove(TKey key) => _dict.Remove(key);
    public bool ContainsKey(TKey key) => _dict.ContainsKey(key);
    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => _dict.TryGetValue(key, out value);
    public void Clear() => _dict.Clear();
    /// <summary>
    /// Returns the dictionary's own struct enumerator, so a foreach over this type needs no boxing;
    /// through an interface it is boxed.
    /// </summary>
    public Dictionary<TKey, TValue>.Enumerator GetEnumerator() => _dict.GetEnumerator();

    public override string ToString() => $"[{string.Join(", ", _dict.Select(entry => $"{entry.Key}:{entry.Value}"))}]";

    ICollection<TKey> IDictionary<TKey, TValue>.Keys => _dict.Keys;
    ICollection<TValue> IDictionary<TKey, TValue>.Values => _dict.Values;
    IEnumerable<TKey> IReadOnlyDictionary<TKey, TValue>.Keys => _dict.Keys;
    IEnumerable<TValue> IReadOnlyDictionary<TKey, TValue>.Values => _dict.Values;
    void ICollection<KeyValuePair<TKey, TValue>>.Add(KeyValuePair<TKey, TValue> item) => _dict.Add(item.Key, item.Value);
    bool ICollection<KeyValuePair<TKey, TValue>>.Contains(KeyValuePair<TKey, TValue> item) => _dict.Contains(item);
    void ICollection<KeyValuePair<TKey, TValue>>.CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex) =>
        ((ICollection<KeyValuePair<TKey, TValue>>)_dict).CopyTo(array, arrayIndex);
    /// <summary>
    /// Removes the entry only if the value matches too: with a:1 held, removing a:2 returns false
    /// and changes nothing.
    /// </summary>
    bool ICollection<KeyValuePair<TKey, TValue>>.Remove(KeyValuePair<TKey, TValue> item) =>
        ((ICollection<KeyValuePair<TKey, TValue>>)_dict).Remove(item);
    IEnumerator<KeyValuePair<TKey, TValue>> IEnumerable<KeyValuePair<TKey, TValue>>.GetEnumerator() => _dict.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => _dict.GetEnumerator();

    /// <summary>Writes the entries as one JSON object; reading always makes a new dictionary.</summary>
    public sealed class Converter : JsonConverter<SDictionary<TKey, TValue>>
    {
        /// <summary>
        /// Passes on the inner Dictionary, a type that this converter doesn't answer for; passing
        /// the SDictionary itself would lead straight back here. A null value is written as JSON
        /// null.
        /// </summary>
        public override void WriteJson(JsonWriter writer, SDictionary<TKey, TValue>? value, JsonSerializer serializer) =>
            serializer.Serialize(writer, value?._dict);

        /// <summary>
        /// JSON null gives null, not an empty dictionary. Otherwise the freshly read entries are
        /// wrapped without another copy, and existingValue is left untouched.
        /// </summary>
        public override SDictionary<TKey, TValue>? ReadJson(JsonReader reader, Type objectType,
            SDictionary<TKey, TValue>? existingValue, bool hasExistingValue, JsonSerializer serializer) =>
            serializer.Deserialize<Dictionary<TKey, TValue>>(reader) is { } entries ? new(entries) : null;
    }
}
