/*
 * Packs text or bytes with gzip and writes them as Ascii85; Unzip takes the same steps backwards.
 * ZipRaw and the byte overload of Unzip leave out the Ascii85 step, which lets TextCipher put its
 * encryption in between. Failures inside the try blocks come out as CompressionException with the
 * cause attached.
 */
using System.IO.Compression;
using System.Text;

namespace Cowbell.Rules.Codecs;

/// <summary>Compressed text: UTF-8, gzip, Ascii85.</summary>
public static class GZip
{
    /// <summary>
    /// Throws on malformed input instead of putting in replacement characters, so damaged text
    /// fails rather than changing silently.
    /// </summary>
    private static readonly UTF8Encoding _utf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    public static string Zip(string text) => Ascii85.Encode(ZipRaw(text));

    public static string Zip(byte[] bytes) => Ascii85.Encode(ZipRaw(bytes));

    public static byte[] ZipRaw(string text)
    {
        try
        {
            // The byte overload wraps its own failures; the filter below lets those through, so
            // they aren't wrapped twice.
            return ZipRaw(_utf8.GetBytes(text));
        }
        catch (Exception error) when (error is not CompressionException)
        {
            throw new CompressionException("Compression failed", error);
        }
    }

    public static byte[] ZipRaw(byte[] bytes)
    {
        try
        {
            using var packed = new MemoryStream();
            // Gzip writes its last block and trailer when disposed, so this inner using must end
            // before ToArray reads the result.
            using (var gzip = new GZipStream(packed, CompressionLevel.Optimal)) gzip.Write(bytes);
            return packed.ToArray();
        }
        catch (Exception error)
        {
            throw new CompressionException("Compression failed", error);
        }
    }

    /// <param name="longest">In bytes. A few of them can unpack to millions: whoever reads what strangers wrote says how many he takes.</param>
    public static string Unzip(string compressed, int longest = int.MaxValue)
    {
        try
        {
            // A failure in the byte overload arrives already wrapped and is wrapped again here,
            // which puts its first cause one level deeper.
            return Unzip(Ascii85.Decode(compressed), longest);
        }
        catch (Exception error)
        {
            throw new CompressionException("Decompression failed. Make sure compression is enabled on the server.", error);
        }
    }

    public static string Unzip(byte[] bytes, int longest = int.MaxValue)
    {
        try
        {
            using var gzip = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
            using var plain = new MemoryStream();
            var part = new byte[4096];
            // Checks before writing, so the buffer never holds more than the limit; exactly that
            // many bytes still pass. With a limit of 5000, a part of 4096 is kept and a further
            // 905 throw.
            for (int count; (count = gzip.Read(part)) > 0; plain.Write(part, 0, count))
                if (plain.Length + count > longest) throw new InvalidDataException($"Expected at most {longest} bytes, found more.");
            // GetBuffer spares a copy but can be longer than what was written, hence the explicit
            // length.
            return _utf8.GetString(plain.GetBuffer(), 0, (int)plain.Length);
        }
        catch (Exception error)
        {
            throw new CompressionException("Decompression failed2. Make sure compression is enabled on the server.", error);
        }
    }
}

/// <summary>A text could not be packed or unpacked.</summary>
public sealed class CompressionException(string message, Exception cause) : Exception(message, cause);
