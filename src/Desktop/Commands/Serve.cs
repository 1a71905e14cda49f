using System.Globalization;
using System.Runtime.InteropServices;
using Cowbell.Rules.Content;
using Cowbell.Server;

namespace Cowbell.Desktop.Commands;

/// <summary>The game's server. The game starts it as its child; by hand it serves several players in one network.</summary>
internal sealed class Serve : Command
{
    public override string Name => "server";

    public override string About => "[--profile NAME | --folder PATH] [--port N] [--network] [--content PATH]  serves players, with --network also those on other machines";

    public override int Run(string[] args)
    {
        var isChild = args.Contains("--child");
        // Ctrl+C in a terminal reaches the child too; the game decides when it ends.
        using var interrupt = isChild ? PosixSignalRegistration.Create(PosixSignal.SIGINT, signal => signal.Cancel = true) : null;
        var folder = Option(args, "--folder") ?? ProfileFolder.ServerOf(Option(args, "--profile") ?? ProfileFolder.Usual);
        return Serving(folder, args, isChild).GetAwaiter().GetResult();
    }

    private static async Task<int> Serving(string folder, string[] args, bool isChild)
    {
        var content = Task.Run(() => new GameContent(Option(args, "--content") ?? ContentFolder.Written));
        var clock = new MovableClock();
        var port = Option(args, "--port") is { } wanted ? int.Parse(wanted, CultureInfo.InvariantCulture) : (int?)null;
        GameServer server;
        try
        {
            server = await GameServer.Start(folder, port, clock, content, new ServerOptions(ForNetwork: args.Contains("--network")));
        }
        catch (IOException error)
        {
            Console.WriteLine(error.Message);
            return 1;
        }

        await using (server)
        {
            Console.WriteLine($"{ServerProcess.Ready}{server.Port}");
            if (isChild) await Task.Run(() => Obey(server, clock));
            else await Task.Delay(Timeout.InfiniteTimeSpan, TimeProvider.System);
        }
        return 0;
    }

    /// <summary>Only the game that started it can speak here. When it is gone, so is the server.</summary>
    private static void Obey(GameServer server, MovableClock clock)
    {
        while (Console.In.ReadLine() is { } line)
        {
            if (line.Split(' ') is not [var order, var number] || !long.TryParse(number, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var seconds)) continue;
            if (order == "clock") clock.Ahead = TimeSpan.FromSeconds(seconds);
            else if (order == "pause") server.Status = server.Status with { MaintenanceEndTS = seconds == 0 ? 0 : clock.GetUtcNow().ToUnixTimeSeconds() + seconds };
        }
    }

    private static string? Option(string[] args, string name) =>
        Array.IndexOf(args, name) is >= 0 and var at && at + 1 < args.Length ? args[at + 1] : null;
}
