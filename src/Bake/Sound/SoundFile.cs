/*
 * Turns JSON files into objects, and JSON errors into a ContentException with line and column.
 * Load parses a file and checks the steps of each chain; As then makes typed objects of the
 * tokens, which still carry their places in the file.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Bake.Sound;

/// <summary>Reads the sound files strictly: a field that nobody knows is a mistake in the file.</summary>
static class SoundFile
{
    private static readonly JsonSerializer _serializer = JsonSerializer.Create(new() { MissingMemberHandling = MissingMemberHandling.Error });

    private static readonly string[] _steps = ["lp", "hp", "bp", "peak", "drive", "gain", "trem"];

    public static JObject Load(string path)
    {
        try
        {
            using var reader = new JsonTextReader(File.OpenText(path));
            // By default the last of two equal names would win without a word.
            var file = JObject.Load(reader, new() { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error });
            // An empty step has no unknown field for the serializer to object to, so the names are
            // checked here, at any depth of the file.
            foreach (var step in file.SelectTokens("$..chain[*]"))
                if (!_steps.Any(name => step[name] != null)) throw step.Fault($"one of {string.Join(", ", _steps)}");
            return file;
        }
        catch (JsonReaderException error)
        {
            throw new ContentException(error.LineNumber, error.LinePosition, "JSON", error.Message);
        }
    }

    public static T As<T>(this JToken token)
    {
        try
        {
            return token.ToObject<T>(_serializer)!;
        }
        catch (JsonException error)
        {
            // A plain JsonException carries no place, so it is put at 1, 1.
            var (line, column) = error switch
            {
                JsonSerializationException e => (e.LineNumber, e.LinePosition),
                JsonReaderException e => (e.LineNumber, e.LinePosition),
                _ => (1, 1),
            };
            throw new ContentException(line, column, "what synth.md describes", error.Message);
        }
    }

    /// <summary>
    /// Only makes the exception; the caller throws it.
    /// </summary>
    public static ContentException Fault(this JToken token, string expected) =>
        new(((IJsonLineInfo)token).LineNumber, ((IJsonLineInfo)token).LinePosition, expected, token.ToString(Formatting.None));
}
