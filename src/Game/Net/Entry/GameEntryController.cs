using Cowbell.Game.Data;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Net.Entry;

/// <summary>
/// Decides when the game may speak to a server, and with which. Each connection has a number: whoever waits for the server
/// remembers it, and drops the answer when it has changed meanwhile.
/// </summary>
public sealed class GameEntryController : SceneSingleton<GameEntryController>
{
    private static readonly TimeSpan _probeLimit = TimeSpan.FromSeconds(7);

    private CancellationTokenSource? _connection;
    private int _generation;
    private bool _isRestarting;
    private bool _isResolving;
    private bool _isRestartRunning;
    private GameStatusResolution? _rejectedResolution;

    /// <summary>Ends with the connection.</summary>
    public static CancellationToken ConnectionToken => IsGameOver ? new CancellationToken(true) : Instance.Connection.Token;

    /// <summary>An answer that comes after the game's end belongs to no connection.</summary>
    public static int Generation => IsGameOver ? -1 : Instance._generation;

    /// <summary>From the order to begin anew until the login page is open.</summary>
    public static bool IsRestarting => !IsGameOver && Instance._isRestarting;

    /// <summary>What the resolver said last, also when it forbade to play.</summary>
    public GameStatusResolution? LastResolution { get; private set; }

    /// <summary>While it finds out whether the game may connect.</summary>
    public bool IsResolving => _isResolving;

    /// <summary>Finds out whether the game may connect, and makes everything ready for it. Errors of the resolver reach the caller.</summary>
    public async Task<bool> ResolveEntryAsync(CancellationToken token)
    {
        if (_isResolving) return false;
        _isResolving = true;
        using var both = CancellationTokenSource.CreateLinkedTokenSource(token, ConnectionToken);
        try
        {
            var mayEnter = AskResolver(both.Token);
            await Task.WhenAll(DataInstaller.Instance.CaptureEntryDefaults(), mayEnter);
            if (!await mayEnter) return false;
            StorageApi.Install();
            GameServerManager.Instance.ConfigureConnection();
            return true;
        }
        finally
        {
            _isResolving = false;
        }
    }

    /// <summary>Whether a lost connection may simply be opened again. Only the server's demands speak against it, never its silence.</summary>
    public async Task<bool> CheckReconnectAsync(CancellationToken token)
    {
        var generation = _generation;
        bool MayGoOn() => generation == _generation && !_isRestarting && !token.IsCancellationRequested;
        if (!MayGoOn() || IsUpdateDue()) return false;

        if (GameStatusService.IsEnabled)
        {
            GameStatusResolution? resolution = null;
            try
            {
                await Neighbour.WaitForServer(token);
                resolution = await GameStatusService.ResolveAsync(token);
            }
            catch (Exception error)
            {
                LogManager.Log($"Reconnect: {error.Message}");
            }
            if (!MayGoOn()) return false;
            // A server that came back with other definitions is entered anew, and so they are fetched.
            if (resolution is not null && (GameConnection.Resolution?.Matches(resolution) != true || GameConnection.Resolution.IsRevised(resolution)))
            {
                RestartEntry();
                return false;
            }
        }

        using var probe = CancellationTokenSource.CreateLinkedTokenSource(token, ConnectionToken);
        probe.CancelAfter(_probeLimit);
        try
        {
            if ((await ServerRPC.SyncTime(probe.Token)).IsEntryInterrupted)
            {
                SocketManager.TryGetInstance?.CancelRecovery();
                return false;
            }
        }
        catch (OperationCanceledException)
        {
            // Too slow an answer is no objection; whether the reason was another is asked below.
        }
        return MayGoOn() && !IsUpdateDue();
    }

    /// <summary>True when the server's error orders to begin at the login page anew, which then happens.</summary>
    public static bool ReceiveError(ApiError? error)
    {
        const int conflict = 409;
        if (error is not { StatusCode: conflict, RichMessage.Key: ErrorKeys.GameEntryRestartRequired }) return false;
        var entry = Instance;
        if (!entry._isRestartRunning && !entry._isRestarting)
        {
            entry._rejectedResolution = GameConnection.Resolution;
            entry.RestartEntry();
        }
        return true;
    }

    /// <summary>Ends the connection and goes back to the login page, which finds its way in anew.</summary>
    public void RestartEntry()
    {
        if (_isRestarting || _isRestartRunning) return;
        _isRestarting = _isRestartRunning = true;
        AdvanceGeneration();
        Restart().Go();
    }

    private static bool IsGameOver => Stage.Current.Root.Dead;

    private CancellationTokenSource Connection => _connection ??= CancellationTokenSource.CreateLinkedTokenSource(Lifetime);

    private async Task<bool> AskResolver(CancellationToken token)
    {
        await Neighbour.WaitForServer(token);
        return !GameStatusService.IsEnabled || await FollowResolver(token);
    }

    private async Task<bool> FollowResolver(CancellationToken token)
    {
        var resolution = LastResolution = await GameStatusService.ResolveAsync(token);
        var rejected = _rejectedResolution;
        _rejectedResolution = null;
        if (!resolution.CanConnect) return false;
        if (resolution.Matches(rejected)) throw new InvalidOperationException("Server and resolver policies need synchronization.");

        if (GameServerManager.Instance.Client is not null && GameConnection.Current != resolution.Connection)
        {
            AdvanceGeneration();
            await EndConnection();
            DataInstaller.Instance.ResetEntryStorages();
        }
        GameConnection.Apply(resolution);
        return true;
    }

    private void AdvanceGeneration()
    {
        _generation++;
        var ended = _connection;
        _connection = null;
        ended.CancelLastLoad();
    }

    private async Task Restart()
    {
        try
        {
            RefreshTokenManager.TryGetInstance?.CancelRefresh();
            await EndConnection();
            GameUpdateController.ResetState();
            GameConnection.Reset();
            DataInstaller.Instance.ResetEntryStorages();
            StorageApi.Install();
            _isRestarting = false;
            if (Neighbour.Screen is { } screen) await screen.OpenLogin(anew: true);
        }
        finally
        {
            _isRestarting = _isRestartRunning = false;
        }
    }

    private static async Task EndConnection()
    {
        SocketManager.TryGetInstance?.CancelRecovery();
        await GameServerManager.Instance.ResetConnectionAsync();
    }

    private static bool IsUpdateDue()
    {
        if (!GameUpdateController.IsMandatoryPending) return false;
        SocketManager.TryGetInstance?.CancelRecovery();
        return true;
    }
}
