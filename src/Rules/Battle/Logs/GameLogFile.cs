using System.IO.Compression;
using System.Text;
using Cowbell.Rules.Codecs;
using Cowbell.Rules.Json;

namespace Cowbell.Rules.Battle.Logs;

/// <summary>The text that a log is saved as. Of a file that was cut short, as many choices are read as are whole.</summary>
public static class GameLogFile
{
    public static string Write(GameLog log) => Serialization.Serialize(log, compress: true);

    /// <exception cref="FormatException">There is no log in it, or it ends before the first choice.</exception>
    public static GameLog Read(string text, out bool isTorn)
    {
        var json = Unpack(text);
        isTorn = !TryRead(json, out var log);
        if (!isTorn) return log!;

        // The choices stand last, each in braces of its own.
        // The last letters may be spoilt, and look like the end of one.
        var choices = json.IndexOf("\"g\":[", StringComparison.Ordinal);
        for (var end = json.LastIndexOf('}'); choices >= 0 && end > choices; end = json.LastIndexOf('}', end - 1))
            if (TryRead(json[..(end + 1)] + "]}", out log)) return log!;
        throw new FormatException($"Expected a battle's log, found {text.Length} characters that end before its first choice.");
    }

    private static bool TryRead(string json, out GameLog? log)
    {
        try
        {
            log = Serialization.Deserialize<GameLog>(json);
            return log is not null;
        }
        catch (Exception error) when (error is Newtonsoft.Json.JsonException or ArgumentOutOfRangeException)
        {
            log = null;
            return false;
        }
    }

    private static string Unpack(string text)
    {
        try
        {
            return GZip.Unzip(text);
        }
        catch (CompressionException)
        {
            return UnpackTorn(text);
        }
    }

    private static string UnpackTorn(string text)
    {
        var plain = new MemoryStream();
        try
        {
            var packed = Ascii85.Decode(text, isTorn: true);
            using var gzip = new GZipStream(new MemoryStream(packed), CompressionMode.Decompress);
            for (int next; (next = gzip.ReadByte()) >= 0;) plain.WriteByte((byte)next);
        }
        catch (Exception error) when (error is InvalidDataException or FormatException)
        {
            // Here it was torn. What came before is as good as ever.
        }

        return Encoding.UTF8.GetString(plain.ToArray());
    }
}
