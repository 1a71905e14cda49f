using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Json;

/// <summary>
/// Reads one family of records in which one member, as a rule "Type", names the record's kind, by name or by number.
/// It answers only for the family's base type; writing needs no help, since every record writes its own kind.
/// </summary>
public abstract class KindConverter<TBase, TKind> : JsonConverter
    where TBase : class
    where TKind : struct, Enum
{
    /// <summary>Makes an empty record of a kind; it is filled from the JSON afterwards.</summary>
    protected abstract TBase Create(TKind kind);

    /// <summary>The last word on a record that has been read, with the JSON that it came from.</summary>
    protected virtual TBase Complete(TBase record, JObject json) => record;

    /// <summary>The member that names the kind.</summary>
    protected virtual string KindMember => "Type";

    /// <summary>The word that the error messages use for the missing member.</summary>
    protected virtual string MemberName => "Type";

    /// <summary>The word that the error messages use for a kind that nobody knows.</summary>
    protected virtual string KindName => typeof(TKind).Name;

    public sealed override bool CanWrite => false;

    public sealed override bool CanConvert(Type objectType) => objectType == typeof(TBase);

    public sealed override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        var json = Take(reader);
        var type = json[KindMember]?.ToString() ?? throw new JsonSerializationException($"Missing '{MemberName}' property.");
        if (!Enum.TryParse<TKind>(type, out var kind)) throw new JsonSerializationException($"Unknown {KindName}: {type}");

        var record = Create(kind);
        using var members = json.CreateReader();
        members.MaxDepth = reader.MaxDepth;
        serializer.Populate(members, record);
        return Complete(record, json);
    }

    /// <summary>The whole record. One inside another has already been loaded with it and isn't copied once more.</summary>
    private static JObject Take(JsonReader reader)
    {
        if (reader is not JTokenReader { CurrentToken: JObject loaded }) return JObject.Load(reader);
        reader.Skip();
        return loaded;
    }

    public sealed override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) =>
        throw new NotSupportedException($"{GetType().Name} only reads.");
}
