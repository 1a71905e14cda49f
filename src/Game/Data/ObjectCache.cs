using System.Security.Cryptography;
using System.Text;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Data;

/// <summary>
/// The definitions' files on the device. Each is encrypted anew at every write, with a key among the player's settings. That the key is written
/// is the moment from which the new file counts: a game that ends in the middle finds the old one or the new one, whole.
/// </summary>
internal sealed class ObjectCache(string folder)
{
    private const string Extension = ".wf";

    /// <summary>The name under which a record is kept.</summary>
    public static string NameOf(IStorageObject record)
    {
#pragma warning disable CA5351 // A short name for a file; nothing is protected by it.
        return Convert.ToHexString(MD5.HashData(Encoding.UTF8.GetBytes($"{record.GetType().Name}-{record.Key}")));
#pragma warning restore CA5351
    }

    /// <summary>The kept text; null where there is none, or one that isn't ours. That one is put aside.</summary>
    public async Task<string?> Read(string name)
    {
        if (AesEncryption.KeyOf(name) is not { } key) return null;
        var file = FileOf(name);
        return await Outside.Run(async () =>
        {
            // The new file waits beside the old one until it counts.
            if (await Open(NewOf(file), key) is { } interrupted)
            {
                File.Move(NewOf(file), file, overwrite: true);
                return interrupted;
            }
            if (await Open(file, key) is { } text) return text;
            if (File.Exists(file)) PutAside(name);
            return null;
        }, name);
    }

    public async Task Write(string name, string text)
    {
        var file = FileOf(name);
        var (bytes, key) = await Outside.Run(async () =>
        {
            var (bytes, key) = AesEncryption.Encrypt(text);
            Directory.CreateDirectory(folder);
            await File.WriteAllBytesAsync(NewOf(file), bytes);
            return (bytes, key);
        }, name);
        AesEncryption.Keep(name, key);
        await Outside.Run(() =>
        {
            File.Move(NewOf(file), file, overwrite: true);
            return Task.CompletedTask;
        }, name);
    }

    public void Delete(string name)
    {
        if (Directory.Exists(folder)) File.Delete(FileOf(name));
    }

    /// <summary>Keeps a file that can't be used for whoever wants to know what happened to it.</summary>
    public void PutAside(string name)
    {
        var file = FileOf(name);
        LogManager.LogWarning($"{Path.GetFileName(file)} can't be used and was put aside; it is fetched again.");
        File.Move(file, file + ".broken", overwrite: true);
    }

    private static async Task<string?> Open(string file, CacheKey key) =>
        File.Exists(file) ? AesEncryption.Decrypt(await File.ReadAllBytesAsync(file), key) : null;

    private static string NewOf(string file) => file + ".new";

    private string FileOf(string name) => Path.Combine(folder, name + Extension);
}
