using Cowbell.Game.App.Timelines;
using Cowbell.Game.Core;
using Cowbell.Game.Pages.Home;
using Cowbell.Rules.Core;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>The orbs that come by themselves: one mark for each that the machine can hold, and how long the next one takes when none is there.</summary>
public sealed class TimedOrbButton : Component
{
    private const double CheckInterval = 0.25, ReadyPunchDuration = 0.45;
    private const float ReadyPunch = 0.18f;

    private SceneObject[] _slots = null!;
    private Label _txtTimer = null!;
    private TimedOrbStatus? _rendered;
    private double _nextCheckTime;

    private static IOrbs? Orbs => Current.Find<IOrbs>();

    protected override void Enabled()
    {
        base.Enabled();
        Listen<TimedOrbUpdated>(_ => Render());
        _rendered = null;
        Render();
        if (Orbs is { Timed: null } orbs) orbs.RefreshAsync().Go();
    }

    protected override void Update()
    {
        if (Clock.Frame.Time < _nextCheckTime) return;
        _nextCheckTime = Clock.Frame.Time + CheckInterval;
        if (Orbs?.Timed != _rendered) Render();
    }

    private void Render()
    {
        var now = Orbs?.Timed;
        for (var i = 0; i < _slots.Length; i++)
        {
            _slots[i].Shown = i < (now?.MaxCharges ?? 0);
            var isReady = i < now?.Charges;
            _slots[i].Get<Image>()!.Grey = !isReady;
            // A full one is noticed when it has just become so, not whenever the player comes home.
            if (isReady && i >= _rendered?.Charges) new Sequence(this).PunchScale(0, ReadyPunchDuration, _slots[i], new(ReadyPunch), vibrato: 6, elasticity: 0.6f).Play();
        }
        _txtTimer.Object.Shown = now is { Charges: 0 };
        if (now is not null) _txtTimer.Text = TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(now.SecondsUntilNext));
        _rendered = now;
    }
}
