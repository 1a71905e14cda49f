/*
 * Runs a countdown with a charging sound, then sends the request for many orbs, plays the burst
 * and reports Completed. Init starts Run; Cancel can break in until the countdown ends, and then
 * closes the view and reports Cancelled. The cancel button's Usable flag is the state both share:
 * whichever clears it first wins, and the other path then does nothing.
 */
using System.Globalization;
using Cowbell.Game.App.Audio;
using Cowbell.Game.Pages.Orbs.Machine;

namespace Cowbell.Game.Pages.Orbs;

public enum OrbOpeningResult { Cancelled = 0, Completed = 1 }

/// <param name="SendRequest">Orders them; true when they are open.</param>
public sealed record OrbOpeningPopUpData(OrbData Orb, int Count, Func<Task<bool>> SendRequest);

/// <summary>
/// Counts down to the opening of many orbs. Until then the player can change his mind; afterwards the page that has opened this takes it
/// away, whatever the answer is.
/// </summary>
public sealed class OrbOpeningPopUp : UIView<OrbOpeningPopUpData>
{
    private OrbBulkShow _show = null!;
    private Slider _progress = null!;
    private Label _txtStatus = null!;
    private Button _btnCancel = null!;
    private PlayingSound _chargeHandle;
    private Tween? _countdown;

    public double CountdownDuration { get; set; } = 3;

    public override void Init()
    {
        _show.Begin(Data.Count, AssetCollection.GetOrbArt(Data.Orb.Id));
        _txtStatus.Text = DynamicTexts.GetText("OrbChamber_OpeningCount").WithParams(Data.Count.ToString("N0", CultureInfo.InvariantCulture));
        _btnCancel.Text = DynamicTexts.GetText("OrbChamber_Cancel");
        _btnCancel.Usable = true;
        NavigationController.Instance.Stay(Showing);
        Run(Showing).Go();
    }

    public override void RequestNavigateBack()
    {
        // Covers the button and every other way back, so neither works once the flag is cleared.
        if (_btnCancel.Usable) Actions.Run(Cancel).Go();
    }

    protected override void Created() => _btnCancel.Tapped += RequestNavigateBack;

    protected override void Disabled()
    {
        // Stops tween and sound however the view goes away, not just after a cancel.
        base.Disabled();
        _countdown?.Stop();
        _chargeHandle.Stop(0.04);
    }

    private async Task Run(CancellationToken showing)
    {
        _chargeHandle = AudioManager.Instance.Play(AudioType.OrbBulkCharge);
        _countdown = this.Tween(static (popUp, progress) => popUp._progress.SetSilently(progress), 0, 1, CountdownDuration, Ease.Line);
        // A countdown that was broken off, or a cancel already under way, must not order any orbs.
        if (!await _countdown.With(showing) || !_btnCancel.Usable) return;
        // Cleared before the request is sent: from here on the orbs may be opened, so there is no
        // way back.
        _btnCancel.Usable = false;
        _chargeHandle.Stop(0.03);
        var told = Callback;
        // When the request fails, no burst is played and Completed isn't reported.
        if (!await Data.SendRequest() || showing.IsCancellationRequested) return;
        await _show.Burst();
        if (!showing.IsCancellationRequested) told?.Invoke(OrbOpeningResult.Completed);
    }

    private async Task Cancel()
    {
        // Comes first, so that a second tap is ignored and Run stops at its check even if the
        // countdown has just ended.
        _btnCancel.Usable = false;
        _show.Stop();
        _countdown?.Stop();
        _chargeHandle.Stop(0.04);
        var told = Callback;
        if (await NavigationController.Instance.NavigateBackFrom(this)) told?.Invoke(OrbOpeningResult.Cancelled);
    }
}
