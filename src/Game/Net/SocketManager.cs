using Cowbell.Game.Data;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Net;

/// <summary>What the player is told about a lost connection.</summary>
public enum SocketTrouble
{
    None,
    Connecting,

    /// <summary>With a button for <see cref="SocketManager.TryOpenSocket"/>.</summary>
    Lost,

    /// <summary>With <see cref="SocketManager.Progress"/>.</summary>
    Syncing,

    /// <summary>With a button for <see cref="SocketManager.RetrySync"/>.</summary>
    SyncFailed,
}

/// <summary>
/// Opens a lost socket again and brings the player's records up to date. Short losses pass unseen; of a longer one
/// the player is told, and it goes on trying.
/// </summary>
public sealed class SocketManager : SceneSingleton<SocketManager>
{
    private const int Attempts = 3;
    private const double PauseSeconds = 3;
    private const double PatienceSeconds = 10;

    /// <summary>A server that has died is back by then, and nobody needs to hear of it.</summary>
    private const double ShortLossSeconds = 2;

    private readonly List<StorageObject> _allObjects = [];
    private readonly List<StorageObject> _loadedObjects = [];
    private CancellationTokenSource? _cts;
    private CancellationTokenSource? _syncTokenSource;
    private bool _connecting;
    private bool _wasConnected;

    /// <summary>Tells the panels that <see cref="Trouble"/> or <see cref="Progress"/> has changed.</summary>
    public event Action? Changed;

    /// <summary>A lost connection stands again, whether or not the player has heard of the loss.</summary>
    public event Action? Restored;

    public SocketTrouble Trouble { get; private set; }

    /// <summary>The player is told of it over everything else, and nothing below that may move.</summary>
    public static bool IsLineLost => TryGetInstance is { Trouble: not SocketTrouble.None };

    /// <summary>How much of the player's records is there again, 0 to 1.</summary>
    public double Progress => _loadedObjects.Count / (double)Math.Max(1, _loadedObjects.Count + _allObjects.Count);

    /// <summary>A loss is left alone: the player is leaving, or must not be disturbed.</summary>
    public bool IsIgnored { get; set; }

    /// <summary>A call has found the socket closed.</summary>
    public void CheckConnection()
    {
        if (!_connecting) TryReconnect(silent: false);
    }

    /// <summary>The player doesn't want to wait for the next attempt.</summary>
    public void TryOpenSocket()
    {
        _connecting = false;
        TryReconnect(silent: false);
    }

    public void TryReconnect(bool silent)
    {
        if (_connecting || GameEntryController.IsRestarting) return;
        _connecting = true;
        _syncTokenSource = _syncTokenSource.CancelLastLoad();
        _cts.CancelLastLoad();
        _cts = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        // The first connection of a session is no loss: nobody is told of it.
        if (Trouble != SocketTrouble.None || !silent && _wasConnected) Show(SocketTrouble.Connecting);
        Reconnect(_cts).Go();
    }

    /// <summary>A call for which the player waits wasn't answered. Where the line is to blame, he reads that here and nowhere else.</summary>
    /// <returns>Whether the line was lost and stands again: then the call may be made once more.</returns>
    public async Task<bool> Restore(bool silent, CancellationToken token)
    {
        if (!_wasConnected || IsIgnored) return false;
        try
        {
            // A call hears of the end a moment before the line does.
            if (!_connecting && Trouble == SocketTrouble.None) await Frames.Next(token);
            if (!_connecting && Trouble == SocketTrouble.None) return false;
            var end = Clock.Real.Time + ShortLossSeconds;
            using (silent || Trouble != SocketTrouble.None ? null : Neighbour.Screen?.ShowWaiting()) await Frames.Until(() => !_connecting || Clock.Real.Time > end, token);
            if (_connecting && Trouble == SocketTrouble.None) Show(SocketTrouble.Connecting);
            await Frames.Until(() => !_connecting && Trouble == SocketTrouble.None, token);
            return true;
        }
        catch (OperationCanceledException)
        {
            return false;
        }
    }

    /// <summary>Fetches what is still missing.</summary>
    public void RetrySync()
    {
        _syncTokenSource.CancelLastLoad();
        _syncTokenSource = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        Reload(_syncTokenSource.Token).Go();
    }

    /// <summary>Gives up, and takes everything from the screen.</summary>
    public void CancelRecovery()
    {
        _cts = _cts.CancelLastLoad();
        _syncTokenSource = _syncTokenSource.CancelLastLoad();
        _connecting = _wasConnected = false;
        Show(SocketTrouble.None);
    }

    protected override void Enabled()
    {
        base.Enabled();
        if (Dead) return;
        var server = GameServerManager.Instance;
        server.SocketClosedCallback += Lose;
        server.SocketErrorCallback += Lose;
        server.OnSocketConnected += NoteConnection;
    }

    protected override void Disabled()
    {
        if (GameServerManager.TryGetInstance is { } server)
        {
            server.SocketClosedCallback -= Lose;
            server.SocketErrorCallback -= Lose;
            server.OnSocketConnected -= NoteConnection;
        }
        CancelRecovery();
    }

    private void NoteConnection() => _wasConnected = true;

    private void Lose()
    {
        if (!IsIgnored && GameServerManager.Instance.Session is not null) TryReconnect(silent: true);
    }

    private async Task Reconnect(CancellationTokenSource run)
    {
        var token = run.Token;
        var start = Clock.Real.Time;
        try
        {
            for (var attempt = 1; ; attempt++)
            {
                if (!await GameEntryController.Instance.CheckReconnectAsync(token)) return;
                var isOpen = await GameServerManager.Instance.EnsureSocket();
                token.ThrowIfCancellationRequested();
                if (GameUpdateController.IsMandatoryPending || GameEntryController.IsRestarting)
                {
                    CancelRecovery();
                    return;
                }
                if (isOpen) break;
                if (attempt >= Attempts || Clock.Real.Time - start > PatienceSeconds) Show(SocketTrouble.Lost);
                await Clock.Real.Delay(PauseSeconds, token);
            }
            IsIgnored = false;
            SyncUserStorages();
            RefreshTokenManager.Instance.Execute(Lifetime).Go();
        }
        finally
        {
            // A later run has its own mark.
            if (_cts == run) _connecting = false;
        }
    }

    private void SyncUserStorages()
    {
        _allObjects.Clear();
        _loadedObjects.Clear();
        _allObjects.AddRange(DataInstaller.Instance.StorageObjects.Where(record => record is not IDefinitionObject));
        RetrySync();
    }

    private async Task Reload(CancellationToken token)
    {
        if (Trouble != SocketTrouble.None) Show(SocketTrouble.Syncing);
        await Task.WhenAll(_allObjects.ToArray().Select(record => Reload(record, token)));
        if (token.IsCancellationRequested) return;
        if (_allObjects.Count == 0) Restored?.Invoke();
        Show(_allObjects.Count == 0 ? SocketTrouble.None : SocketTrouble.SyncFailed);
        // Much may have happened meanwhile, and the pages still show what was before.
        if (Trouble == SocketTrouble.None) Stage.Messages.Send(new NotifUpdated());
    }

    private async Task Reload(StorageObject record, CancellationToken token)
    {
        var response = await Current.Get<IStorageApi>().Get(record);
        if (token.IsCancellationRequested) return;
        if (!response.IsSuccessful)
        {
            LogManager.LogError($"response: {record.ObjectName} {response.StatusCode} {response.ErrorMessage}");
            return;
        }
        _allObjects.Remove(record);
        _loadedObjects.Add(record);
        Changed?.Invoke();
    }

    private void Show(SocketTrouble trouble)
    {
        if (Trouble == trouble) return;
        Trouble = trouble;
        Changed?.Invoke();
    }
}
