using System.IO.Compression;
using System.Text;

namespace Cowbell.Rules.Codecs;

/// <summary>Compressed text: UTF-8, gzip, Ascii85.</summary>
public static class GZip
{
    private static readonly UTF8Encoding _utf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    public static string Zip(string text) => Ascii85.Encode(ZipRaw(text));

    public static string Zip(byte[] bytes) => Ascii85.Encode(ZipRaw(bytes));

    public static byte[] ZipRaw(string text)
    {
        try
        {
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
            using (var gzip = new GZipStream(packed, CompressionLevel.Optimal)) gzip.Write(bytes);
            return packed.ToArray();
        }
        catch (Exception error)
        {
            throw new CompressionException("Compression failed", error);
        }
    }

    public static string Unzip(string compressed)
    {
        try
        {
            return Unzip(Ascii85.Decode(compressed));
        }
        catch (Exception error)
        {
            throw new CompressionException("Decompression failed. Make sure compression is enabled on the server.", error);
        }
    }

    public static string Unzip(byte[] bytes)
    {
        try
        {
            using var gzip = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
            using var plain = new MemoryStream();
            gzip.CopyTo(plain, 4096);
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
