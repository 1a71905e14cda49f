using System.Globalization;
using System.Text;
using Cowbell.Rules.Codecs;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Json;

/// <summary>
/// Turns records into text and back, compressed or encrypted where asked. A family of records names its converter
/// on its base record (<c>[JsonConverter(typeof(LockConverter))]</c>); nothing has to be registered.
/// </summary>
[Kept("Answers come as text; this reads them from bytes, or from a part of another.", nameof(Deserialize))]
public static class Serialization
{
    /// <summary>How every record of the game is read and written. What a record held before is replaced, never added to.</summary>
    public static JsonSerializerSettings Settings { get; } = new()
    {
        ContractResolver = new GenericContractResolver(),
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        DateParseHandling = DateParseHandling.None,
        // What comes from outside names no types and no references.
        MetadataPropertyHandling = MetadataPropertyHandling.Ignore,
        Culture = CultureInfo.InvariantCulture,
        // The changes of one battle step hang in each other up to ninety deep.
        MaxDepth = 512,
    };

    public static JsonSerializer Serializer { get; } = JsonSerializer.Create(Settings);

    public static string Serialize<T>(T obj, bool compress = false, bool encrypt = false)
    {
        var body = obj as string ?? JsonConvert.SerializeObject(obj, Settings);
        return encrypt ? TextCipher.Encrypt(body) : compress ? GZip.Zip(body) : body;
    }

    public static T? Deserialize<T>(string input, bool decompress = false, bool decrypt = false)
    {
        if (decrypt) input = TextCipher.Decrypt(input);
        else if (decompress) input = GZip.Unzip(input);

        if (typeof(T) == typeof(string)) return (T)(object)input;
        if (typeof(T) == typeof(int)) return (T)(object)int.Parse(input, NumberStyles.Integer, CultureInfo.InvariantCulture);
        if (typeof(T) == typeof(bool)) return (T)(object)bool.Parse(input);
        return JsonConvert.DeserializeObject<T>(input, Settings);
    }

    public static T? Deserialize<T>(byte[] input, bool decompress = false, bool decrypt = false) =>
        Deserialize<T>(Encoding.ASCII.GetString(input), decompress, decrypt);

    public static T? Deserialize<T>(JToken input) => input.ToObject<T>(Serializer);

    /// <summary>Reads onto an existing record: members that the JSON names are replaced, the others keep their values.</summary>
    public static void Populate(JToken input, object target)
    {
        using var reader = input.CreateReader();
        Serializer.Populate(reader, target);
    }
}
