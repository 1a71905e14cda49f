/*
 * Converts between dictionaries with enumeration keys and JSON objects whose property names are
 * the keys' numbers. Values go through the serializer that is passed in, so its settings and
 * converters hold for them too.
 */
using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Json;

/// <summary>Writes a dictionary's enumeration keys as their numbers.</summary>
public sealed class EnumKeyAsIntDictionaryConverter<TKey, TValue> : JsonConverter
    where TKey : struct, Enum
{
    public override bool CanConvert(Type objectType) => typeof(IDictionary<TKey, TValue>).IsAssignableFrom(objectType);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        if (value is null)
        {
            writer.WriteNull();
            return;
        }

        writer.WriteStartObject();
        foreach (var (key, item) in (IDictionary<TKey, TValue>)value)
        {
            // "D" gives the number in place of the name: a key with the value 3 is written as "3".
            writer.WritePropertyName(key.ToString("D"));
            serializer.Serialize(writer, item);
        }
        writer.WriteEndObject();
    }

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        // An interface can't be instantiated, so it gets a plain Dictionary; a concrete type needs
        // a public constructor without parameters.
        var entries = objectType.IsInterface
            ? new Dictionary<TKey, TValue>()
            : (IDictionary<TKey, TValue>)Activator.CreateInstance(objectType)!;
        foreach (var property in JObject.Load(reader).Properties())
        {
            // Accepts "3" and "-1"; a name throws, and so does a number beyond 32 bits.
            var key = int.Parse(property.Name, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture);
            entries[(TKey)Enum.ToObject(typeof(TKey), key)] = property.Value.ToObject<TValue>(serializer)!;
        }
        return entries;
    }
}
