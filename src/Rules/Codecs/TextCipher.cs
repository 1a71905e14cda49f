using System.Security.Cryptography;
using System.Text;

namespace Cowbell.Rules.Codecs;

/// <summary>The key of encrypted texts. It comes from the installation's own settings and never stands in the code.</summary>
public sealed record CipherKey(string Key, string IV);

/// <summary>Encrypted text: UTF-8, gzip, AES with the <see cref="CipherKey"/> in progress, Ascii85.</summary>
public static class TextCipher
{
    public static string Encrypt(string input)
    {
        using var aes = Create(out var iv);
        return Ascii85.Encode(aes.EncryptCbc(GZip.ZipRaw(input), iv));
    }

    public static string Decrypt(string input)
    {
        using var aes = Create(out var iv);
        return GZip.Unzip(aes.DecryptCbc(Ascii85.Decode(input), iv));
    }

    private static Aes Create(out byte[] iv)
    {
        var key = Current.Find<CipherKey>() ?? throw new InvalidOperationException(
            "Encrypted texts need a key and an initialisation vector, and this installation has none in its settings.");
        iv = Encoding.UTF8.GetBytes(key.IV);
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key.Key);
        return aes;
    }
}
