using System.Globalization;

namespace Cowbell.Server;

/// <summary>Notes what went wrong, for whoever looks after the server. Never a request, a token or a secret.</summary>
public sealed class ServerLog(string file, TimeProvider clock)
{
    private const long Longest = 1 << 20;

    private readonly Lock _lock = new();

    public void Write(string line)
    {
        var text = string.Create(CultureInfo.InvariantCulture, $"{clock.GetUtcNow():u} {line}\n");
        lock (_lock)
            try
            {
                // One old file stays beside the new one.
                if (new FileInfo(file) is { Exists: true, Length: > Longest }) File.Move(file, file + ".old", overwrite: true);
                File.AppendAllText(file, text);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // Players are served also where the disk is full.
                Console.Error.Write(text);
            }
    }
}
