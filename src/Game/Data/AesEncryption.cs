using System.Security.Cryptography;
using System.Text;

namespace Cowbell.Game.Data;

/// <summary>What opens one kept file, and proves that it is the one that was written.</summary>
internal sealed record CacheKey(byte[] Key, byte[] IV, byte[] Sum);

/// <summary>The cipher of the definitions' files. Every file has a key of its own, kept among the player's settings.</summary>
internal static class AesEncryption
{
    public static (byte[] Bytes, CacheKey Key) Encrypt(string plainText)
    {
        using var aes = Aes.Create();
        var bytes = aes.EncryptCbc(Encoding.UTF8.GetBytes(plainText), aes.IV);
        return (bytes, new CacheKey(aes.Key, aes.IV, SHA256.HashData(bytes)));
    }

    /// <summary>Null when these are other bytes than those that were written.</summary>
    public static string? Decrypt(byte[] bytes, CacheKey key)
    {
        if (!SHA256.HashData(bytes).AsSpan().SequenceEqual(key.Sum)) return null;
        using var aes = Aes.Create();
        aes.Key = key.Key;
        return Encoding.UTF8.GetString(aes.DecryptCbc(bytes, key.IV));
    }

    public static void Keep(string hashName, CacheKey key) => Preferences.Instance.Set(
        ($"{hashName}-key", Convert.ToBase64String(key.Key)),
        ($"{hashName}-iv", Convert.ToBase64String(key.IV)),
        ($"{hashName}-sum", Convert.ToBase64String(key.Sum)));

    public static CacheKey? KeyOf(string hashName)
    {
        var preferences = Preferences.Instance;
        byte[] Read(string part) => Convert.FromBase64String(preferences.GetString($"{hashName}-{part}"));
        var key = new CacheKey(Read("key"), Read("iv"), Read("sum"));
        return key.Key.Length > 0 && key.IV.Length > 0 ? key : null;
    }
}
