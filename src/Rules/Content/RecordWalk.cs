using System.Collections;
using Cowbell.Rules.Json;
using Newtonsoft.Json.Serialization;

namespace Cowbell.Rules.Content;

/// <summary>A record somewhere inside a definition, and a way to take it out.</summary>
/// <param name="Around">The record in which it lies; none for one that stands in the definition itself.</param>
/// <param name="Place">Its path from there.</param>
internal sealed record FoundRecord(object Record, string File, FoundRecord? Around, string Place, Action Remove)
{
    /// <summary>The path that its JSON has in the file.</summary>
    public string Path => Around is null ? Place : $"{Around.Path}.{Place}";

    /// <summary>The record itself, or the nearest around it, that is of a kind.</summary>
    public T? Find<T>() where T : class => Record as T ?? Around?.Find<T>();
}

/// <summary>Goes through all records of a definition, however deep they lie.</summary>
internal sealed class RecordWalk(string file)
{
    private readonly List<FoundRecord> _found = [];

    public static List<FoundRecord> Through(object definition, string file)
    {
        var walk = new RecordWalk(file);
        walk.Members(definition, null);
        return walk._found;
    }

    private void Members(object record, FoundRecord? around)
    {
        if (Serialization.Settings.ContractResolver!.ResolveContract(record.GetType()) is not JsonObjectContract contract) return;
        foreach (var member in contract.Properties)
        {
            if (member.Ignored || !member.Readable || IsPlain(member.PropertyType!) || member.ValueProvider is not { } holder || holder.GetValue(record) is not { } value) continue;
            if (value is Array items) Items(items, around, member.PropertyName!, item => holder.SetValue(record, Without((Array)holder.GetValue(record)!, item)));
            else Visit(value, around, member.PropertyName!, () => holder.SetValue(record, null));
        }
    }

    private void Visit(object value, FoundRecord? around, string place, Action remove)
    {
        if (IsPlain(value.GetType())) return;
        switch (value)
        {
            case IDictionary entries:
                foreach (var key in entries.Keys.Cast<object>().ToList())
                    if (entries[key] is { } entry) Visit(entry, around, $"{place}.{key}", () => entries.Remove(key));
                break;
            case IList items:
                Items(items, around, place, items.Remove);
                break;
            // The dictionaries that only know their own types.
            case IEnumerable entries:
                foreach (var entry in entries)
                    if (entry.GetType().GetProperty("Value")?.GetValue(entry) is { } inner) Visit(inner, around, $"{place}.{entry.GetType().GetProperty("Key")!.GetValue(entry)}", static () => { });
                break;
            default:
                var found = new FoundRecord(value, file, around, place, remove);
                _found.Add(found);
                Members(value, found);
                break;
        }
    }

    private void Items(IList items, FoundRecord? around, string place, Action<object> remove)
    {
        for (var i = 0; i < items.Count; i++)
            if (items[i] is { } item) Visit(item, around, $"{place}[{i}]", () => remove(item));
    }

    /// <summary>Numbers and words hold no records.</summary>
    private static bool IsPlain(Type type) => type.IsValueType || type == typeof(string);

    private static Array Without(Array items, object item)
    {
        var rest = items.Cast<object?>().Where(other => other != item).ToArray();
        var copy = Array.CreateInstance(items.GetType().GetElementType()!, rest.Length);
        rest.CopyTo(copy, 0);
        return copy;
    }
}
