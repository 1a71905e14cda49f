using System.Collections;
using Cowbell.Rules.Json;
using Newtonsoft.Json.Serialization;

namespace Cowbell.Rules.Content;

/// <summary>A record somewhere inside a definition: its file, the path that its JSON has there, and a way to take it out.</summary>
internal sealed record FoundRecord(object Record, string File, string Path, Action Remove);

/// <summary>Goes through all records of a definition, however deep they lie.</summary>
internal static class RecordWalk
{
    public static IEnumerable<FoundRecord> Through(object definition, string file) => Walk(definition, file, "");

    private static IEnumerable<FoundRecord> Walk(object record, string file, string path)
    {
        if (Serialization.Settings.ContractResolver!.ResolveContract(record.GetType()) is not JsonObjectContract contract) yield break;
        foreach (var member in contract.Properties)
        {
            if (member.Ignored || !member.Readable || member.ValueProvider?.GetValue(record) is not { } value) continue;
            var memberPath = path.Length == 0 ? member.PropertyName! : $"{path}.{member.PropertyName}";
            foreach (var found in Visit(value, file, memberPath, replacement => member.ValueProvider.SetValue(record, replacement))) yield return found;
        }
    }

    private static IEnumerable<FoundRecord> Visit(object value, string file, string path, Action<object?> replace)
    {
        if (value is string || value.GetType().IsValueType) return [];
        return value switch
        {
            IDictionary entries => Entries(entries).SelectMany(entry => Visit(entry.Value, file, $"{path}.{entry.Key}", _ => entries.Remove(entry.Key))),
            Array items => Items(items).SelectMany(item => Visit(item.Value, file, $"{path}[{item.Index}]", _ => replace(Without(items, item.Value)))),
            IList items => Items(items).SelectMany(item => Visit(item.Value, file, $"{path}[{item.Index}]", _ => items.Remove(item.Value))),
            IEnumerable entries => Pairs(entries).SelectMany(entry => Visit(entry.Value, file, $"{path}.{entry.Key}", _ => { })),
            _ => Walk(value, file, path).Prepend(new FoundRecord(value, file, path, () => replace(null))),
        };
    }

    private static IEnumerable<(object Key, object Value)> Entries(IDictionary entries) =>
        entries.Keys.Cast<object>().Where(key => entries[key] is not null).Select(key => (key, entries[key]!)).ToList();

    private static IEnumerable<(int Index, object Value)> Items(IList items) =>
        items.Cast<object?>().Select((item, index) => (index, item)).Where(entry => entry.item is not null).Select(entry => (entry.index, entry.item!)).ToList();

    /// <summary>The dictionaries that only know their own types.</summary>
    private static IEnumerable<(object Key, object Value)> Pairs(IEnumerable entries)
    {
        foreach (var entry in entries)
        {
            var type = entry.GetType();
            if (type.GetProperty("Value")?.GetValue(entry) is { } value) yield return (type.GetProperty("Key")!.GetValue(entry)!, value);
        }
    }

    private static Array Without(Array items, object item)
    {
        var rest = items.Cast<object?>().Where(other => other != item).ToArray();
        var copy = Array.CreateInstance(items.GetType().GetElementType()!, rest.Length);
        rest.CopyTo(copy, 0);
        return copy;
    }
}
