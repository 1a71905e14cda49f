/*
 * Opens the socket to the game's server on demand and passes on what happens to it.
 * InitializeSocket builds and wires it, EnsureSocket lets Connect open it, CloseSocket ends the
 * line, and ForgetSocket drops the object too. SetStatus and Connect note
 * GameEntryController.Generation before they wait; if it has moved by the time the server answers,
 * the answer belongs to an earlier entry and doesn't count as success. Connect reports failure as
 * false, except for an invalid session, where it throws SessionInvalidException.
 */
using System.Globalization;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Net.Transport;

namespace Cowbell.Game.Net;

/// <summary>The socket: opened when it is needed, and again after a loss.</summary>
public sealed partial class GameServerManager
{
    /// <summary>
    /// The attempt that is being waited for, or null. Everyone who shares it gets the same outcome,
    /// a thrown exception included.
    /// </summary>
    private Task<bool>? _connecting;

    public GameServerSocket? Socket { get; private set; }

    /// <summary>How long opening the socket may take.</summary>
    public TimeSpan ConnectLimit { get; set; } = TimeSpan.FromSeconds(10);

    public bool IsConnectingSocket => _connecting is not null;

    public event Action? OnSocketInitialized;
    public event Action? OnSocketConnected;

    /// <summary>The server hung up.</summary>
    public event Action? SocketClosedCallback;

    /// <summary>The line broke.</summary>
    public event Action? SocketErrorCallback;

    public bool IsSocketConnected() => Socket is { IsConnected: true };

    /// <summary>Whether the socket is open now, or could be opened. Whoever asks while it is being opened shares that attempt.</summary>
    public async Task<bool> EnsureSocket()
    {
        if (_connecting is { } shared) return await shared;
        var connecting = Connect();
        // Connect runs up to its first real wait before it returns, so an open socket or an early
        // refusal is known here and never shows in IsConnectingSocket.
        if (connecting.IsCompleted) return await connecting;
        _connecting = connecting;
        try
        {
            return await connecting;
        }
        finally
        {
            if (_connecting == connecting) _connecting = null;
        }
    }

    /// <summary>Tells others whether the player is here.</summary>
    public async Task<ApiResponse> SetStatus(string status)
    {
        var generation = GameEntryController.Generation;
        try
        {
            if (!await EnsureSocket()) return GetOfflineError();
            await Socket!.Ask(RemoteCalls.UpdateStatus, new StatusUpdate(status), GameEntryController.ConnectionToken);
            return generation == GameEntryController.Generation ? ApiResponse.Success() : ApiResponse.Interrupted();
        }
        catch (Exception error)
        {
            if (generation != GameEntryController.Generation) return ApiResponse.Interrupted();
            LogManager.Log($"SetStatusError: {error.Message}");
            // A SessionInvalidException from EnsureSocket ends here as well, so the caller gets a
            // response and not the exception.
            return GetOfflineError();
        }
    }

    public Task CloseSocket() => CloseSocket(_closingLimit);

    /// <summary>
    /// Leaves Socket in place, so that EnsureSocket can open the same object again; a closing that
    /// throws is only logged.
    /// </summary>
    private async Task CloseSocket(TimeSpan limit)
    {
        if (Socket is not { } socket) return;
        using var patience = new CancellationTokenSource(limit);
        try
        {
            await socket.CloseAsync(patience.Token);
        }
        catch (Exception error)
        {
            LogManager.Log($"CloseSocketError: {error.Message}");
        }
    }

    private void InitializeSocket(GameStatusConnectionData server)
    {
        Socket = new GameServerSocket(server);
        Socket.Closed += SocketClosed;
        Socket.Failed += SocketError;
        Socket.Demanded += SocketDemanded;
        Socket.ReceivedMatchmakerMatched += SocketMatchmakerMatched;
        Socket.ReceivedMatchState += SocketMatchState;
        // Comes last, because listeners such as NotificationManager read Socket at once to attach
        // themselves to the new one.
        OnSocketInitialized?.Invoke();
    }

    private void ForgetSocket()
    {
        if (Socket is not { } socket) return;
        // Cleared before Dispose, so that whatever runs during it already finds no socket.
        Socket = null;
        socket.Dispose();
        (_ticket, _match) = (null, null);
    }

    private async Task<bool> Connect()
    {
        if (Socket is not { } socket || GameEntryController.IsRestarting) return false;
        var generation = GameEntryController.Generation;
        if (socket.IsConnected)
        {
            // Raised at every check of an open line too, so listeners must bear hearing it
            // repeatedly.
            OnSocketConnected?.Invoke();
            return true;
        }
        if (!EnsureSession())
        {
            LogManager.Log("EnsureSocket Session is invalid");
            return false;
        }
        // A session that an older build began can't open a socket; its calls go over HTTP until it is renewed.
        if (!IsMadeFor(SessionToken.BuildVariable, GameVersion.Instance.Version) || !IsMadeFor(SessionToken.StoreVariable, (int)GameVersion.Instance.Store)) return false;

        try
        {
            await socket.ConnectAsync(Session!, ConnectLimit, GameEntryController.ConnectionToken);
            if (generation != GameEntryController.Generation) return false;
            LogManager.Log($"SocketConnected: {socket.IsConnected}");
            OnSocketConnected?.Invoke();
            return socket.IsConnected;
        }
        catch (Exception error)
        {
            // Asked before CheckInvalidAuth, so that a late failure from an earlier entry can't
            // declare the present session invalid.
            if (generation != GameEntryController.Generation) return false;
            LogManager.Log($"{error.GetType().Name}: {error.Message}");
            return CheckInvalidAuth(error) ? throw new SessionInvalidException() : false;
        }
    }

    /// <summary>
    /// Compares as text: 12 matches "12" but not "012". Without a session the left side is null,
    /// which equals no number.
    /// </summary>
    private bool IsMadeFor(string variable, int value) => Session?.Variable(variable) == value.ToString(CultureInfo.InvariantCulture);

    private void SocketClosed(string reason)
    {
        LogManager.Log($"SocketClosed: {reason}");
        SocketClosedCallback?.Invoke();
    }

    private void SocketError(Exception error)
    {
        LogManager.Log($"SocketError: {error.Message}");
        SocketErrorCallback?.Invoke();
    }

    private void SocketDemanded(ApiError error) => GameUpdateController.ReceiveError(error);
}
