using System.Diagnostics;
using System.Globalization;
using Cowbell.Rules.Json;

namespace Cowbell.Server;

/// <summary>The server as a process of its own, which the game starts and ends: it ends by itself when the game is gone.</summary>
public sealed class ServerProcess : IDisposable
{
    public const string Ready = "ready ", Failed = "failed ";

    private static readonly TimeSpan _patience = TimeSpan.FromSeconds(5);

    private readonly Process _process;

    private ServerProcess(Process process, int port)
    {
        _process = process;
        Port = port;
    }

    public int Port { get; }
    public bool HasExited => _process.HasExited;

    /// <summary>Done when it has ended, however that came.</summary>
    public Task Ended => _process.WaitForExitAsync();

    /// <summary>What it holds of the machine's memory, in bytes.</summary>
    public long Memory
    {
        get
        {
            _process.Refresh();
            return _process.WorkingSet64;
        }
    }

    /// <summary>Starts this very program as the server of a folder, and waits until it listens.</summary>
    public static async Task<ServerProcess> Start(string folder, params string[] options)
    {
        var program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Cowbell.Desktop.exe" : "Cowbell.Desktop");
        var start = new ProcessStartInfo(program, ["server", "--child", "--folder", folder, .. options])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true, StandardOutputEncoding = System.Text.Encoding.UTF8, CreateNoWindow = true,
        };
        // A call leaves little behind, but many come: with 32 MB (hexadecimal) to fill before the young are looked through, a paying call costs a sixth less.
        start.Environment["DOTNET_GCgen0size"] = "2000000";
        var process = Process.Start(start) ?? throw new InvalidOperationException($"{program} didn't start.");
        var line = await process.StandardOutput.ReadLineAsync();
        if (line?.StartsWith(Ready, StringComparison.Ordinal) == true)
            return new ServerProcess(process, int.Parse(line.AsSpan(Ready.Length), CultureInfo.InvariantCulture));

        await process.WaitForExitAsync();
        if (line?.StartsWith(Failed, StringComparison.Ordinal) == true)
            throw new ServerFaultException(Serialization.Deserialize<ServerFault>(line[Failed.Length..])!);
        throw new IOException($"The server of {folder} ended with {process.ExitCode}: {line ?? "it said nothing"}");
    }

    /// <summary>Ends it at once, as a crash would.</summary>
    public void Kill()
    {
        _process.Kill();
        _process.WaitForExit();
    }

    public void Dispose()
    {
        if (!_process.HasExited) _process.StandardInput.Close();
        if (!_process.WaitForExit(_patience)) Kill();
        _process.Dispose();
    }
}
