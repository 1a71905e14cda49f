using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Cowbell.Server;

/// <summary>The folder in which one server lives: its players, its key, its port. Only one process holds it at a time.</summary>
public sealed class ServerFolder : IDisposable
{
    private const int FirstPort = 20_000;
    private const int LastPort = 32_767;
    private const int KeyBytes = 32;

    /// <summary>How long to wait for what an ending server still holds.</summary>
    internal static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    private readonly FileStream _lock;

    private ServerFolder(string path, FileStream held)
    {
        Path = path;
        _lock = held;
    }

    public string Path { get; }
    public string PlayersFile => System.IO.Path.Combine(Path, "players.db");
    public string StatusFile => System.IO.Path.Combine(Path, "status.json");
    public string LogFile => System.IO.Path.Combine(Path, "server.log");

    /// <summary>Takes the folder; a <see cref="ServerFaultException"/> when another server keeps it.</summary>
    public static ServerFolder Take(string path)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(path);
        else Directory.CreateDirectory(path, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);

        // The server of a game that was killed outlives it a little.
        var start = TimeProvider.System.GetTimestamp();
        while (true)
            try
            {
                return new ServerFolder(path, new FileStream(System.IO.Path.Combine(path, "server.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
            }
            catch (IOException error) when (error.IsHeldElsewhere())
            {
                if (TimeProvider.System.GetElapsedTime(start) > Patience)
                    throw new ServerFaultException(new ServerFault(ServerTrouble.OpenElsewhere, $"Another server already holds {path}.", path), error);
                Thread.Sleep(20);
            }
    }

    /// <summary>What a game has to show to be served: drawn at the first start, readable for its owner only.</summary>
    public static string ReadKey(string path) => ReadOrDraw(path, "server.key",
        static text => text.Length == 2 * KeyBytes && text.All(char.IsAsciiHexDigitLower), static () => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(KeyBytes)));

    /// <summary>
    /// Drawn at the first start and kept, so that a killed server comes back where it was. Below the range from which
    /// systems take the ports of outgoing connections: one of those could hold it meanwhile.
    /// </summary>
    /// <param name="anew">Another program has settled on the old one.</param>
    public static int ReadPort(string path, bool anew = false) => int.Parse(ReadOrDraw(path, "server.port",
        text => !anew && int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var port) && port is >= FirstPort and <= LastPort,
        static () => RandomNumberGenerator.GetInt32(FirstPort, LastPort + 1).ToString(CultureInfo.InvariantCulture)), CultureInfo.InvariantCulture);

    public void Dispose() => _lock.Dispose();

    /// <summary>What the file says, as long as it can be true; else it is drawn anew.</summary>
    private static string ReadOrDraw(string path, string name, Func<string, bool> isTrue, Func<string> draw)
    {
        var file = System.IO.Path.Combine(path, name);
        if (File.Exists(file) && File.ReadAllText(file).Trim() is var kept && isTrue(kept)) return kept;

        var text = draw();
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var stream = new FileStream(file + ".new", options))
        {
            stream.Write(Encoding.ASCII.GetBytes(text));
            stream.Flush(flushToDisk: true);
        }
        File.Move(file + ".new", file, overwrite: true);
        return text;
    }
}
