using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Cowbell.Game.Core;

/// <summary>
/// Small values that outlive the program: settings, tokens, what was last seen. One encrypted file in the player's
/// folder, with a key that only this installation has. Every change is written when the call returns. Where the disk is full or locked
/// the game goes on with what it remembers, and the next change writes all of it.
/// </summary>
public sealed class Preferences
{
    private readonly string _file;
    private readonly byte[] _key;
    private readonly Dictionary<string, string> _values;

    public Preferences(string folder)
    {
        Folder = folder;
        Directory.CreateDirectory(folder);
        _file = Path.Combine(folder, "preferences");
        _key = ReadOrMakeKey(Path.Combine(folder, "preferences.key"));
        _values = Read();
    }

    /// <summary>The player's folder, where everything of his on this device lies.</summary>
    public string Folder { get; }

    /// <summary>Why the last change couldn't be written; null when it is safe.</summary>
    public Exception? Trouble { get; private set; }

    public static Preferences Instance => Current.Get<Preferences>();

    public IReadOnlyList<string> Keys => [.. _values.Keys];

    public bool Has(string key) => _values.ContainsKey(key);
    public string GetString(string key, string defaultValue = "") => _values.GetValueOrDefault(key, defaultValue);
    public int GetInt(string key, int defaultValue = 0) => int.TryParse(_values.GetValueOrDefault(key), CultureInfo.InvariantCulture, out var value) ? value : defaultValue;
    public bool GetBool(string key, bool defaultValue = false) => bool.TryParse(_values.GetValueOrDefault(key), out var value) ? value : defaultValue;

    public void Set(string key, string value) => Set([(key, value)]);

    /// <summary>Changes several at once: whatever ends the program, all of them are kept or none.</summary>
    public void Set(params ReadOnlySpan<(string Key, string Value)> values)
    {
        var changed = false;
        foreach (var (key, value) in values)
        {
            changed |= !_values.TryGetValue(key, out var old) || old != value;
            _values[key] = value;
        }
        if (changed) Write();
    }

    public void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));
    public void Set(string key, bool value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public void Delete(string key)
    {
        if (_values.Remove(key)) Write();
    }

    public void DeleteAll(Func<string, bool> except)
    {
        foreach (var key in _values.Keys.Where(key => !except(key)).ToList()) _values.Remove(key);
        Write();
    }

    private Dictionary<string, string> Read()
    {
        if (!File.Exists(_file)) return [];
        try
        {
            var bytes = File.ReadAllBytes(_file).AsSpan();
            var nonce = bytes[..AesGcm.NonceByteSizes.MaxSize];
            var tag = bytes.Slice(nonce.Length, AesGcm.TagByteSizes.MaxSize);
            var cipher = bytes[(nonce.Length + tag.Length)..];
            var plain = new byte[cipher.Length];
            using var aes = new AesGcm(_key, tag.Length);
            aes.Decrypt(nonce, cipher, tag, plain);
            return JsonConvert.DeserializeObject<Dictionary<string, string>>(Encoding.UTF8.GetString(plain)) ?? [];
        }
        catch (Exception error) when (error is CryptographicException or ArgumentOutOfRangeException or JsonException)
        {
            // The game starts with its defaults. The file is kept for whoever wants to know what happened to it.
            File.Move(_file, _file + ".broken", overwrite: true);
            LogManager.LogError($"{_file} can't be read and was put aside: {error.Message}");
            return [];
        }
    }

    private void Write()
    {
        var plain = Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(_values));
        var bytes = new byte[AesGcm.NonceByteSizes.MaxSize + AesGcm.TagByteSizes.MaxSize + plain.Length];
        var nonce = bytes.AsSpan(0, AesGcm.NonceByteSizes.MaxSize);
        var tag = bytes.AsSpan(nonce.Length, AesGcm.TagByteSizes.MaxSize);
        RandomNumberGenerator.Fill(nonce);
        using var aes = new AesGcm(_key, tag.Length);
        aes.Encrypt(nonce, plain, bytes.AsSpan(nonce.Length + tag.Length), tag);

        try
        {
            // A new file takes the old one's place whole: whatever ends the program, one of the two is there.
            File.WriteAllBytes(_file + ".tmp", bytes);
            File.Move(_file + ".tmp", _file, overwrite: true);
            Trouble = null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Trouble = error;
            LogManager.LogError($"{_file}: {error.Message}");
        }
    }

    private static byte[] ReadOrMakeKey(string file)
    {
        if (File.Exists(file) && File.ReadAllBytes(file) is { Length: 32 } known) return known;
        var key = RandomNumberGenerator.GetBytes(32);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var stream = new FileStream(file, options);
        stream.Write(key);
        return key;
    }
}
