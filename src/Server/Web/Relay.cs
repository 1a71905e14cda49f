using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;

namespace Cowbell.Server.Web;

/// <summary>Stands where a game has its own server, and carries every byte to that of a friend. The game notices nothing of it.</summary>
public sealed class Relay : IAsyncDisposable
{
    private readonly ServerFolder _folder;
    private readonly TcpListener _listener;
    private readonly Invitation _friend;
    private readonly CancellationTokenSource _closing = new();
    private readonly Task _serving;

    private Relay(ServerFolder folder, TcpListener listener, Invitation friend)
    {
        (_folder, _listener, _friend) = (folder, listener, friend);
        _serving = Serve();
    }

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    /// <exception cref="ServerFaultException">Another server holds the folder, or it belongs to another invitation.</exception>
    public static Relay Start(string folder, Invitation friend)
    {
        var held = ServerFolder.Take(folder);
        try
        {
            ServerFolder.KeepInvitation(folder, friend);
            return new Relay(held, Listen(ServerFolder.ReadPort(folder)) ?? Listen(ServerFolder.ReadPort(folder, anew: true)) ?? throw new IOException("No port is free."), friend);
        }
        catch
        {
            held.Dispose();
            throw;
        }
    }

    public async ValueTask DisposeAsync()
    {
        await _closing.CancelAsync();
        _listener.Dispose();
        await _serving;
        _closing.Dispose();
        _folder.Dispose();
    }

    /// <summary>Null where another program holds the port.</summary>
    private static TcpListener? Listen(int port)
    {
        var listener = new TcpListener(IPAddress.Loopback, port);
        try
        {
            listener.Start();
            return listener;
        }
        catch (SocketException)
        {
            listener.Dispose();
            return null;
        }
    }

    private async Task Serve()
    {
        var lines = new List<Task>();
        while (!_closing.IsCancellationRequested)
            try
            {
                var game = await _listener.AcceptTcpClientAsync(_closing.Token);
                lines.RemoveAll(static line => line.IsCompleted);
                lines.Add(Carry(game));
            }
            catch (Exception error) when (error is OperationCanceledException or SocketException or ObjectDisposedException)
            {
                // It ends, or somebody hung up before he was heard.
            }
        await Task.WhenAll(lines);
    }

    private async Task Carry(TcpClient game)
    {
        using var _ = game;
        try
        {
            using var friend = new TcpClient { NoDelay = true };
            game.NoDelay = true;
            await using var line = await _friend.Call(friend, _closing.Token);
            var own = game.GetStream();
            await Task.WhenAny(own.CopyToAsync(line, _closing.Token), line.CopyToAsync(own, _closing.Token));
        }
        catch (Exception error) when (error is IOException or SocketException or AuthenticationException or OperationCanceledException)
        {
            // The game sees a line that breaks, and says so to the player.
        }
    }
}
