using System.Globalization;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Services;

/// <summary>
/// What players do and what goes wrong, a line of JSON each: `events.jsonl` in the profile's folder. It never leaves this machine
/// by itself; whoever balances the game asks a player for it.
/// </summary>
public sealed class EventJournal(string folder, TimeProvider clock) : IErrorReports
{
    private const long Longest = 4 << 20;

    private readonly string _file = Path.Combine(folder, "events.jsonl");

    public void Write(string name, params ReadOnlySpan<(string Name, object? Value)> values)
    {
        var entry = new Dictionary<string, object?> { ["time"] = clock.GetUtcNow().ToString("u", CultureInfo.InvariantCulture), ["event"] = name };
        foreach (var (key, value) in values) entry[key] = value;
        try
        {
            // One old file stays beside the new one.
            if (new FileInfo(_file) is { Exists: true, Length: > Longest }) File.Move(_file, _file + ".old", overwrite: true);
            File.AppendAllText(_file, Serialization.Serialize(entry) + "\n");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Nobody plays worse because nobody counts.
            LogManager.LogWarning($"{_file}: {error.Message}");
        }
    }

    public void SendError(string identifier, string message) => Write("error", ("identifier", identifier), ("message", message));
}
