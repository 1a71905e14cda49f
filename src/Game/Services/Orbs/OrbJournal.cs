using System.Text;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Game.Services.Orbs;

/// <summary>
/// What must not be lost when the game is closed between the order of an orb and the look into it. Each account on each server has a
/// file of its own, which is replaced as a whole.
/// </summary>
internal sealed class OrbJournal
{
    private const int MostRemembered = 128;

    private OrbJournal(string key) => Key = key;

    [JsonConstructor] private OrbJournal() { }

    /// <summary>The order that is under way. It is written down before it is sent, and forgotten when the player has seen what it brought.</summary>
    [JsonProperty] public OpenOrbRequest? PendingRequest { get; private set; }

    /// <summary>Animals whose fragments are complete and whom the player hasn't met yet.</summary>
    [JsonProperty] public List<string> RecruitmentQueue { get; private set; } = [];

    /// <summary>Openings whose prizes this game knows of, the oldest first.</summary>
    [JsonProperty] public List<string> ProcessedOperations { get; private set; } = [];

    [JsonIgnore] public string Key { get; private set; } = "";

    public static string CurrentKey =>
        $"{GameServerManager.Instance.Session?.UserId}-{GameConnection.Current.Host}-{GameConnection.Current.Port}-{GameConnection.CacheRealm}";

    private string LocalPath => Path.Combine(Preferences.Instance.Folder, "orb-operations", $"{string.Concat(Key.Select(static sign => char.IsLetterOrDigit(sign) || sign == '-' ? sign : '_'))}.json");

    public static OrbJournal Open(string key)
    {
        var journal = new OrbJournal(key);
        var file = journal.LocalPath;
        if (!File.Exists(file)) return journal;
        try
        {
            journal = Serialization.Deserialize<OrbJournal>(File.ReadAllText(file)) ?? journal;
            journal.Key = key;
            // Who asks is written in at each start: it is nobody's business who reads the file.
            if (journal.PendingRequest is { } request) request.DeviceId = new RequestDTO().DeviceId;
            return journal;
        }
        catch (Exception error) when (error is JsonException or IOException)
        {
            // The server still knows what was opened.
            File.Move(file, file + ".broken", overwrite: true);
            LogManager.LogError($"{Path.GetFileName(file)} can't be read and was put aside: {error.Message}");
            return new OrbJournal(key);
        }
    }

    public void Begin(OpenOrbRequest request)
    {
        PendingRequest = request;
        Save();
    }

    /// <summary>An order has come to its end, whatever that was.</summary>
    public void End(string? operation)
    {
        if (PendingRequest?.OperationId != operation) return;
        PendingRequest = null;
        Save();
    }

    /// <returns>False for one that is known.</returns>
    public bool Remember(string operation)
    {
        if (ProcessedOperations.Contains(operation)) return false;
        ProcessedOperations.Add(operation);
        if (ProcessedOperations.Count > MostRemembered) ProcessedOperations.RemoveAt(0);
        return true;
    }

    public void Save()
    {
        var file = LocalPath;
        var written = new OrbJournal { PendingRequest = PendingRequest is null ? null : PendingRequest with { DeviceId = null }, RecruitmentQueue = RecruitmentQueue, ProcessedOperations = ProcessedOperations };
        // A new file takes the old one's place whole: whatever ends the program, one of the two is there.
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file + ".tmp", Serialization.Serialize(written), new UTF8Encoding(false));
            File.Move(file + ".tmp", file, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // The server keeps what was opened until the player has seen it.
            LogManager.LogError($"{file}: {error.Message}");
        }
    }
}
