using System.Globalization;
using Cowbell.Game.App;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Texts;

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
    private const int Hops = 8;
    private const float HopHeight = 34;

    private Image _imgOrb = null!;
    private Slider _progress = null!;
    private Label _txtStatus = null!;
    private Button _btnCancel = null!;
    private PlayingSound _chargeHandle;
    private Tween? _countdown;
    private int _hops;

    public double CountdownDuration { get; set; } = 3;

    public override void Init()
    {
        _imgOrb.Art = AssetCollection.GetOrbArt(Data.Orb.Id);
        _txtStatus.Text = DynamicTexts.GetText("OrbChamber_OpeningCount").WithParams(Data.Count.ToString("N0", CultureInfo.InvariantCulture));
        _btnCancel.Text = DynamicTexts.GetText("OrbChamber_Cancel");
        _btnCancel.Usable = true;
        NavigationController.Instance.Stay(Showing);
        Run(Showing).Go();
    }

    public override void RequestNavigateBack()
    {
        if (_btnCancel.Usable) Actions.Run(Cancel).Go();
    }

    protected override void Created() => _btnCancel.Tapped += RequestNavigateBack;

    protected override void Disabled()
    {
        base.Disabled();
        _countdown?.Stop();
        _chargeHandle.Stop(0.04);
    }

    private async Task Run(CancellationToken showing)
    {
        _chargeHandle = AudioManager.Instance.Play(AudioType.OrbBulkCharge);
        _countdown = this.Tween(static (popUp, progress) => popUp.Show(progress), 0, 1, CountdownDuration, Ease.Line);
        if (!await _countdown.With(showing) || !_btnCancel.Usable) return;
        _btnCancel.Usable = false;
        _chargeHandle.Stop(0.03);
        var told = Callback;
        if (await Data.SendRequest() && !showing.IsCancellationRequested) told?.Invoke(OrbOpeningResult.Completed);
    }

    /// <summary>Each hop is higher, more askew and sooner over than the last.</summary>
    private void Show(float progress)
    {
        _progress.SetSilently(progress);
        var hop = MathF.Pow(progress, 1.3f) * Hops;
        var (number, phase) = ((int)hop, hop - (int)hop);
        if (number > _hops) AudioManager.Instance.Play(AudioType.OrbMachinePress);
        _hops = number;
        var strength = 0.4f + progress;
        var orb = _imgOrb.Object;
        orb.Position = new(0, -HopHeight * strength * MathF.Sin(phase * MathF.PI));
        orb.Angle = (number % 2 == 0 ? 1 : -1) * 7 * strength * MathF.Sin(phase * MathF.PI);
        orb.Scale = new(1 + 0.12f * progress);
    }

    private async Task Cancel()
    {
        _btnCancel.Usable = false;
        _countdown?.Stop();
        _chargeHandle.Stop(0.04);
        var told = Callback;
        if (await NavigationController.Instance.NavigateBackFrom(this)) told?.Invoke(OrbOpeningResult.Cancelled);
    }
}
