using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Json;

/// <summary>
/// Reads one family of records in which one member, as a rule "Type", names the record's kind, by name or by number.
/// It answers only for the family's base type; writing needs no help, since every record writes its own kind.
/// </summary>
public abstract class KindConverter<TBase, TKind>() : KindConverter(typeof(TBase), typeof(TKind))
    where TBase : class
    where TKind : struct, Enum
{
    /// <summary>Makes an empty record of a kind; it is filled from the JSON afterwards.</summary>
    protected abstract TBase Create(TKind kind);

    /// <summary>The last word on a record that has been read, with the JSON that it came from.</summary>
    protected virtual TBase Complete(TBase record, JObject json) => record;

    private protected sealed override object Make(object kind) => Create((TKind)kind);

    private protected sealed override object Finish(object record, JObject json) => Complete((TBase)record, json);
}

/// <summary>What all families share stands here once: for each kind of its own it would be compiled anew at every start.</summary>
public abstract class KindConverter : JsonConverter
{
    private readonly Type _family, _kinds;

    private protected KindConverter(Type family, Type kinds) => (_family, _kinds) = (family, kinds);

    /// <summary>The member that names the kind.</summary>
    protected virtual string KindMember => "Type";

    /// <summary>The word that the error messages use for the missing member.</summary>
    protected virtual string MemberName => "Type";

    /// <summary>The word that the error messages use for a kind that nobody knows.</summary>
    protected virtual string KindName => _kinds.Name;

    public sealed override bool CanWrite => false;

    public sealed override bool CanConvert(Type objectType) => objectType == _family;

    public sealed override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        var json = Take(reader);
        var type = json[KindMember]?.ToString() ?? throw new JsonSerializationException($"Missing '{MemberName}' property.");
        if (!Enum.TryParse(_kinds, type, out var kind)) throw new JsonSerializationException($"Unknown {KindName}: {type}");

        var record = Make(kind);
        using var members = json.CreateReader();
        members.MaxDepth = reader.MaxDepth;
        serializer.Populate(members, record);
        return Finish(record, json);
    }

    public sealed override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) =>
        throw new NotSupportedException($"{GetType().Name} only reads.");

    private protected abstract object Make(object kind);

    private protected abstract object Finish(object record, JObject json);

    /// <summary>The whole record. One inside another has already been loaded with it and isn't copied once more.</summary>
    private static JObject Take(JsonReader reader)
    {
        if (reader is not JTokenReader { CurrentToken: JObject loaded }) return JObject.Load(reader);
        reader.Skip();
        return loaded;
    }
}
