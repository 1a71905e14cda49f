using System.Text;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Game.Economy;

/// <summary>
/// What must survive a closed game, for the player who is here. Each entry is a file of its own that is replaced as a whole: whatever ends the program,
/// it is there as it was last written, and a torn one costs no other.
/// </summary>
/// <param name="folder">Beside his settings. It keeps its name, for older games have written there.</param>
public sealed class Journal<T>(string folder) where T : class
{
    private string Folder => Path.Combine(Preferences.Instance.Folder, folder);

    /// <summary>The oldest first.</summary>
    public List<T> All => Journal.Account is { } account && Directory.Exists(Folder)
        ? [.. new DirectoryInfo(Folder).EnumerateFiles($"{account}.*json").OrderBy(static file => file.LastWriteTimeUtc).Select(static file => Read(file.FullName)).OfType<T>()]
        : [];

    /// <summary>Before whatever it shall survive. It takes the place of the one that had this name.</summary>
    public void Write(T entry, string name = "")
    {
        if (FileOf(name) is not { } file) return;
        try
        {
            Directory.CreateDirectory(Folder);
            SafeFile.Replace(file, Encoding.UTF8.GetBytes(Serialization.Serialize(entry)));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // The game goes on: nothing is lost as long as it isn't closed.
            LogManager.LogError($"{file}: {error.Message}");
        }
    }

    public void Forget(string name = "")
    {
        if (FileOf(name) is { } file && File.Exists(file)) File.Delete(file);
    }

    /// <summary>Null for a player who is nobody yet: what he only looks at isn't his.</summary>
    private string? FileOf(string name) => Journal.Account is { } account ? Path.Combine(Folder, name.Length == 0 ? $"{account}.json" : $"{account}.{Journal.Clean(name)}.json") : null;

    private static T? Read(string file)
    {
        try
        {
            return Serialization.Deserialize<T>(File.ReadAllText(file));
        }
        catch (Exception error) when (error is JsonException or IOException)
        {
            File.Move(file, file + ".broken", overwrite: true);
            LogManager.LogError($"{file} can't be read and was put aside: {error.Message}");
            return null;
        }
    }
}

/// <summary>Whose journals they are.</summary>
internal static class Journal
{
    /// <summary>Realm and player name an account, wherever its server listens today. Null while nobody has come in.</summary>
    public static string? Account => GameServerManager.Instance.Session is { } session ? Clean($"{session.UserId}-{GameConnection.CacheRealm}") : null;

    /// <summary>Servers give names; none of them leads to another folder.</summary>
    public static string Clean(string name) => string.Concat(name.Select(static sign => char.IsLetterOrDigit(sign) || sign == '-' ? sign : '_'));

    /// <summary>The account has ended, and all that was written for it.</summary>
    public static void DeleteAll()
    {
        if (Account is not { } account) return;
        foreach (var file in Directory.EnumerateFiles(Preferences.Instance.Folder, $"{account}.*", SearchOption.AllDirectories)) File.Delete(file);
    }
}
