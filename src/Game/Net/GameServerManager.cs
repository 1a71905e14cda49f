using Cowbell.Game.Net.Entry;
using Cowbell.Game.Net.Transport;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Net;

/// <summary>
/// The player's connection with the game's server: his session, his account, the socket, and every call.
/// Only this class changes them; an answer that belongs to an earlier connection is dropped.
/// </summary>
[Kept("A lost line is noticed by what it should have brought.", nameof(PingServer))]
[Kept("For calls without an answer.", nameof(GetOfflineError))]
public sealed partial class GameServerManager : SceneSingleton<GameServerManager>
{
    /// <summary>Null until the entry has found a server.</summary>
    public GameServerClient? Client { get; private set; }

    /// <summary>How long one request over HTTP may take.</summary>
    public TimeSpan RequestLimit { get; set; } = TimeSpan.FromSeconds(7);

    /// <summary>How long a call may take, whichever way it goes.</summary>
    public TimeSpan CallLimit { get; set; } = TimeSpan.FromSeconds(10);

    /// <summary>The connection is over, and the next one may lead elsewhere.</summary>
    public event Action? OnConnectionReset;

    /// <summary>Makes the client and the socket for the current server, unless they are there.</summary>
    public void ConfigureConnection()
    {
        if (Client is not null) return;
        Client = new GameServerClient(GameConnection.Current, RequestLimit);
        StampRequests();
        InitializeSocket(Client.Server);
    }

    /// <summary>Ends session, socket and client, and forgets everything about the player.</summary>
    public async Task ResetConnectionAsync()
    {
        ForgetSocket();
        await ClearSession();
        ResetUser();
        OnConnectionReset?.Invoke();
        Client = null;
        _invalidating = false;
    }

    /// <summary>What every call without an answer ends with.</summary>
    public static ApiResponse GetOfflineError() => GetOfflineError<object>();

    public static ApiResponse<T> GetOfflineError<T>() => ApiResponse.Error<T>(DynamicTexts.GetText(ErrorKeys.Network));

    protected override void Destroyed()
    {
        base.Destroyed();
        Socket?.Dispose();
    }

    /// <summary>From now on every request says who asks.</summary>
    private void StampRequests() => GameContext.Instance.Put(
        new RequestStamp(LocalPlayIdentity.DeviceId, GameVersion.Instance.Version, GameVersion.Instance.Store, UserMetadata?.ABTestGroup ?? ABTestGroup.A));
}
