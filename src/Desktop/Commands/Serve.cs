using System.Runtime.InteropServices;
using Cowbell.Rules.Content;
using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Storage;
using Cowbell.Server.Web;

namespace Cowbell.Desktop.Commands;

/// <summary>The game's server. The game starts it as its child; by hand it serves several players in one network.</summary>
internal sealed class Serve : Command
{
    public override string Name => "server";

    public override string About => "[--profile NAME | --folder PATH] [--port N] [--network | --join INVITATION] [--content PATH] [--lessons] [--saves copy|none]: serves players, with --network also friends on other machines, for whom it prints an invitation; with --join it leads to the server of whoever has sent that; with --lessons new players learn the game from its first battle on; --saves puts damaged saves aside and begins with the newest copy, or with nobody";

    /// <summary>A system that shuts down gives everybody some seconds.</summary>
    private static readonly TimeSpan _farewell = TimeSpan.FromSeconds(10);

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var isChild = options.Has("child");
        var (end, ended) = (new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously), new TaskCompletionSource());
        // Ctrl+C in a terminal reaches the child too; the game decides when it ends.
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, isChild ? static signal => signal.Cancel = true : End);
        // A system that shuts down says so to everybody at once.
        using var shutdown = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        using var hangup = PosixSignalRegistration.Create(PosixSignal.SIGHUP, End);
        try
        {
            return Serving(options, isChild, end.Task).GetAwaiter().GetResult();
        }
        finally
        {
            ended.SetResult();
        }

        // Once this returns, some systems end the program, whatever it still has to write.
        void End(PosixSignalContext signal)
        {
            signal.Cancel = true;
            end.TrySetResult();
            ended.Task.Wait(_farewell);
        }
    }

    private static async Task<int> Serving(Options options, bool isChild, Task end)
    {
        var content = Task.Run(() => OpenContent(options.Get("content", ContentFolder.Written)));
        var folder = options.Get("folder", ProfileFolder.ServerOf(options.Get("profile", ProfileFolder.Usual)));
        var port = options.Has("port") ? options.Get("port", 0) : (int?)null;
        var saves = options.Get("saves", "") switch
        {
            "" => Saves.Own,
            "copy" => Saves.Copy,
            "none" => Saves.None,
            var other => throw new FormatException($"--saves: expected copy or none, found '{other}'."),
        };
        var friend = options.Get("join", "") is { Length: > 0 } text ? Invitation.Parse(text) : ServerFolder.ReadInvitation(folder);
        GameServer server;
        try
        {
            if (friend is not null)
            {
                await using var relay = Relay.Start(folder, friend);
                Console.WriteLine($"{ServerProcess.Ready}{relay.Port}");
                await WaitForEnd(isChild, end);
                return 0;
            }
            server = await GameServer.Start(folder, port, TimeProvider.System, content, new ServerOptions(options.Has("network") || ServerFolder.HasFriends(folder), Saves: saves, Lessons: options.Has("lessons")));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            var fault = (error as ServerFaultException)?.Fault ?? new ServerFault(ServerTrouble.Other, error.Message, folder);
            Console.WriteLine(isChild ? ServerProcess.Failed + Serialization.Serialize(fault) : fault.Message);
            return 1;
        }

        await using (server)
        {
            Console.WriteLine($"{ServerProcess.Ready}{server.Port}");
            await server.Rehearse();
            if (options.Has("network") && !isChild) Console.WriteLine($"For friends: --join {GameServer.Invite(folder)}");
            await WaitForEnd(isChild, end);
        }
        return 0;
    }

    /// <summary>The game holds the other end of the input: when it is gone, so is its server.</summary>
    private static Task WaitForEnd(bool isChild, Task end) => isChild ? Task.WhenAny(end, Task.Run(Console.In.ReadToEnd)) : end;
}
