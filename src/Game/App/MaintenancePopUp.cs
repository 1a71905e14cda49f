/*
 * Shows a closed game's status from the resolution it was opened with, then asks for a new one
 * after each wait. Every answer that keeps the game closed passes through the same method as the
 * first, which sets the end time that the per-frame countdown reads. An answer that lets the
 * player in, or names other rules, restarts the entry and ends the watch.
 */
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.App;

/// <summary>The game is closed for a while. It looks every minute whether it may open, and then begins anew.</summary>
public sealed class MaintenancePopUp : UIView<GameStatusResolution>
{
    private const double StatusCheckInterval = 60;

    private SceneObject _currentVersionMessage = null!, _kettle = null!;
    private Label _timerInput = null!, _outdatedVersionMessage = null!;
    private Button _timerButton = null!, _updateButton = null!;
    private long _estimatedEndTime;

    public override void Init()
    {
        ApplyResolution(Data);
        Watch(Showing).Go();
    }

    /// <summary>Nothing leads out of here but the end of the pause.</summary>
    public override void RequestNavigateBack() { }

    public override void RequestNavigateHome() { }

    protected override void Created()
    {
        // Whoever helps a player asks him for it.
        _timerButton.Tapped += () => Stage.Clipboard.Text = LocalPlayIdentity.DeviceId;
        _updateButton.Tapped += () => IStoreIntent.Instance.OpenAppPage();
    }

    protected override void Update()
    {
        // Counted anew from the clock each frame; once less than a second is left, or the end has
        // passed, a text replaces the countdown.
        var rest = TimeSpan.FromSeconds(_estimatedEndTime - DateTimePro.UnixNow);
        _timerInput.Text = rest.TotalSeconds < 1 ? DynamicTexts.GetText("GameStatus_MaintenanceInProgress") : TimeHelper.GetRemainingTimeShort(rest);
    }

    private void ApplyResolution(GameStatusResolution resolution)
    {
        Data = resolution;
        _estimatedEndTime = resolution.EstimatedEndTime;
        // Both must hold: an older version alone doesn't count as outdated under another status.
        var isOutdated = resolution.Status == GameStatusResolution.Maintenance && GameVersion.Instance.Version < resolution.LatestVersion;
        _currentVersionMessage.Shown = !isOutdated;
        _outdatedVersionMessage.Object.Shown = isOutdated;
        _outdatedVersionMessage.Text = DynamicTexts.GetText("GameUpdate_Mandatory");
        _updateButton.Object.Shown = isOutdated && IStoreIntent.Instance.IsSupported;
        // Follows the button, not the version: an outdated game without store support still shows
        // it.
        _kettle.Shown = !_updateButton.Object.Shown;
    }

    private async Task Watch(CancellationToken showing)
    {
        using var ended = CancellationTokenSource.CreateLinkedTokenSource(showing, GameEntryController.ConnectionToken);
        // Navigation stays shut until this method exits or the linked token ends.
        using var closed = NavigationController.Instance.Close(ended.Token);
        while (true)
        {
            // Stands outside the try, so cancelling during the wait ends the loop.
            await Clock.Frame.Delay(StatusCheckInterval, ended.Token);
            try
            {
                var resolution = await GameStatusService.ResolveAsync(ended.Token);
                // An answer that comes after cancellation must neither restart the entry nor
                // change the view.
                ended.Token.ThrowIfCancellationRequested();
                if (resolution.CanConnect || resolution.HasOtherRules)
                {
                    GameEntryController.Instance.RestartEntry();
                    return;
                }
                ApplyResolution(resolution);
            }
            catch (Exception error) when (!ended.IsCancellationRequested)
            {
                // The next minute may bring an answer.
                LogManager.Log($"Maintenance: {error.Message}");
            }
        }
    }
}
