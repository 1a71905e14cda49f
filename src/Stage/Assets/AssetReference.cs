using System.Text.RegularExpressions;
using Newtonsoft.Json;

namespace Cowbell;

/// <summary>Names an asset by its address; in JSON it is that text.</summary>
[JsonConverter(typeof(AssetReferenceConverter))]
public abstract partial class AssetReference(string? address)
{
    /// <summary>What the asset is asked for by.</summary>
    public string? RuntimeKey { get; } = address;

    /// <summary>Whether it names anything. An address is names with slashes between them, never a path out of the content.</summary>
    public bool RuntimeKeyIsValid() => RuntimeKey is not null && Address().IsMatch(RuntimeKey);

    public override string ToString() => RuntimeKey ?? "";

    [GeneratedRegex(@"^[\w+-][\w .+-]*(/[\w+-][\w .+-]*)*\z")]
    private static partial Regex Address();
}

/// <summary>Names an asset of one type.</summary>
public class AssetReference<T>(string? address) : AssetReference(address);

/// <summary>Reads and writes references as their addresses.</summary>
public sealed class AssetReferenceConverter : JsonConverter
{
    public override bool CanConvert(Type objectType) => typeof(AssetReference).IsAssignableFrom(objectType);

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer) =>
        reader.Value is string address ? Activator.CreateInstance(objectType, address) : null;

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => writer.WriteValue(((AssetReference?)value)?.RuntimeKey);
}
