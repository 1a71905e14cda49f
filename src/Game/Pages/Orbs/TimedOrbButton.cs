using Cowbell.Game.App.Timelines;
using Cowbell.Game.Services.Orbs;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>The orbs that come by themselves: one mark for each that the machine can hold, and how long the next one takes when none is there.</summary>
public sealed class TimedOrbButton : Component
{
    private const double CheckInterval = 0.25, ReadyPunchDuration = 0.45;
    private const float ReadyPunch = 0.18f;

    private SceneObject[] _slots = null!;
    private Label _txtTimer = null!;
    private (int Charges, long Seconds)? _rendered;
    private double _nextCheckTime;

    private static OrbController Orbs => OrbController.Instance;

    /// <summary>The time until the next one matters only while there is none.</summary>
    private static (int Charges, long Seconds) Now => Orbs.TimedCharges is > 0 and var charges ? (charges, 0) : (0, Orbs.TimedSecondsUntilNext);

    protected override void Enabled()
    {
        base.Enabled();
        Listen<TimedOrbUpdated>(_ => Render());
        _rendered = null;
        Render();
        if (!Orbs.HasTimedStatus) Orbs.RefreshAsync().Go();
    }

    protected override void Update()
    {
        if (Clock.Frame.Time < _nextCheckTime) return;
        _nextCheckTime = Clock.Frame.Time + CheckInterval;
        if (Now == _rendered) return;
        if (Now.Charges != _rendered?.Charges) Door.Refresh();
        Render();
    }

    private void Render()
    {
        var now = Now;
        for (var i = 0; i < _slots.Length; i++)
        {
            _slots[i].Shown = i < Orbs.TimedMaxCharges;
            var isReady = i < now.Charges;
            _slots[i].Get<Image>()!.Grey = !isReady;
            // A full one is noticed when it has just become so, not whenever the player comes home.
            if (isReady && i >= _rendered?.Charges) new Sequence(this).PunchScale(0, ReadyPunchDuration, _slots[i], new(ReadyPunch), vibrato: 6, elasticity: 0.6f).Play();
        }
        _txtTimer.Object.Shown = Orbs.HasTimedStatus && now.Charges == 0;
        _txtTimer.Text = TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(now.Seconds));
        _rendered = now;
    }
}
