using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Server;

/// <summary>Whether the server may be played on now, and by which builds of the game: `status.json` in its folder, which counts as soon as it is written.</summary>
public sealed record ServerStatus
{
    /// <summary>When the pause ends, in Unix seconds. Then everybody may play again, as where it is 0.</summary>
    public long MaintenanceEndTS { get; init; }

    public int LatestBuild { get; init; } = 1;

    /// <summary>Older builds are sent to fetch a newer one.</summary>
    public int RequiredBuild { get; init; }

    public string Changelog { get; init; } = "";
}

/// <summary>Looks at that file with each call. Without one, everybody may play.</summary>
internal sealed class StatusFile(string file, ServerLog log)
{
    private (DateTime Written, ServerStatus Status) _read = (default, new());

    public ServerStatus Status
    {
        get
        {
            var read = _read;
            // A file that isn't there was written at a fixed moment long ago.
            var written = File.GetLastWriteTimeUtc(file);
            if (read.Written == written) return read.Status;
            _read = read = (written, Read() ?? read.Status);
            return read.Status;
        }
    }

    /// <summary>Null for one that can't be read: then nothing changes.</summary>
    private ServerStatus? Read()
    {
        try
        {
            return File.Exists(file) ? Serialization.Deserialize<ServerStatus>(File.ReadAllText(file)) : new ServerStatus();
        }
        catch (Exception error) when (error is IOException or JsonException)
        {
            log.Write($"{file}: {error.Message}");
            return null;
        }
    }
}
