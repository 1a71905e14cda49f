/*
 * Mirrors the state of SocketManager on screen. While enabled it listens to Changed, and each
 * change hands the current Trouble and Progress to Show, which brings the root panel in or out and
 * picks the one inner panel that fits. The two buttons lead back to SocketManager, whose next
 * change then updates the panel.
 */
using System.Globalization;
using Cowbell.Game.Net;

namespace Cowbell.Game.App;

/// <summary>Tells of a lost connection, how far the way back is, and lets the player hurry it.</summary>
public sealed class ConnectionPanel : Component
{
    private Canvas _canvas = null!;
    private AnimatedPopUp _rootPanel = null!;
    private SceneObject _line = null!, _tornLine = null!;
    private SceneObject _connectingPanel = null!, _connectionLostPanel = null!, _syncPanel = null!, _syncRetryPanel = null!;
    private Button _btnReconnect = null!, _btnRetrySync = null!;
    private Slider _syncProgress = null!;
    private Label _txtProgress = null!, _txtLost = null!;

    /// <param name="progress">0 to 1, while the player's things are fetched again.</param>
    public void Show(SocketTrouble trouble, double progress)
    {
        (trouble == SocketTrouble.None ? _rootPanel.Disable() : _rootPanel.Enable()).Go();
        // While it goes, it shows what it showed.
        if (trouble == SocketTrouble.None) return;
        // Lost and SyncFailed tear the line; Connecting and Syncing leave it whole.
        var isTorn = trouble is SocketTrouble.Lost or SocketTrouble.SyncFailed;
        (_line.Shown, _tornLine.Shown) = (!isTorn, isTorn);
        _connectingPanel.Shown = trouble == SocketTrouble.Connecting;
        _connectionLostPanel.Shown = trouble == SocketTrouble.Lost;
        _syncPanel.Shown = trouble == SocketTrouble.Syncing;
        _syncRetryPanel.Shown = trouble == SocketTrouble.SyncFailed;
        _syncProgress.SetSilently((float)progress);
        // The percent format multiplies by 100, so 0.42 reads "42%" whatever the device's culture.
        _txtProgress.Text = progress.ToString("0%", CultureInfo.InvariantCulture);
    }

    protected override void Created()
    {
        _canvas.PutOn(UILayer.Overlay, -2);
        if (Current.Find<IOwnServer>() is { IsFriends: true }) _txtLost.Text = DynamicTexts.GetText("FriendIsLost");
        _btnReconnect.Tapped += static () => SocketManager.Instance.TryOpenSocket();
        _btnRetrySync.Tapped += static () => SocketManager.Instance.RetrySync();
    }

    protected override void Enabled()
    {
        SocketManager.Instance.Changed += Follow;
        // Changed tells only of later changes, so trouble that already exists must be fetched
        // here.
        Follow();
    }

    protected override void Disabled()
    {
        // The manager may be gone before this panel; then there is nothing to unsubscribe from.
        if (SocketManager.TryGetInstance is { } socket) socket.Changed -= Follow;
    }

    private void Follow() => Show(SocketManager.Instance.Trouble, SocketManager.Instance.Progress);
}
