/*
 * Follows the orb machine through its events and adds shaking, sound and vibration, while the
 * page's controls slide out of the way and back. Closing sends the controls off; Impact starts the
 * closed phase, in which Update makes the shell tremble and fires ever quicker pulses. Opening or
 * Idle ends that phase through Release, and Idle also returns the controls. _closedTime is the
 * switch between these parts: while it is negative, Update does nothing.
 */
using System.Numerics;
using Cowbell.Game.App.Audio;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>What makes the machine heavy: the page's controls give way to it, its blows are felt, and the closed shell works harder and harder.</summary>
public sealed class OrbMachineEffects : OrbMachineComponent
{
    private const float ShakeStrength = 14, ShakeDuration = 0.4f;
    private const float TrembleAmplitude = 3, TrembleRampDuration = 3;
    private const float FirstPulseDelay = 0.75f, PulseInterval = 0.95f, MinPulseInterval = 0.42f, PulseAcceleration = 0.86f;
    private const float PulseShakeStrength = 5, PulseShakeDuration = 0.2f, CreakChance = 0.4f;

    private static readonly Vector2 _controlsOffset = new(0, 320), _sideControlsOffset = new(-260, 0);

    /// <summary>
    /// Slides that were started and not yet cleared; they are stopped before new ones begin, or two
    /// would pull the same controls in opposite directions.
    /// </summary>
    private readonly List<Tween> _sequence = [];
    private SceneObject? _controls, _sideControls;
    /// <summary>
    /// The game time of the impact, or -1 while the machine isn't closed.
    /// </summary>
    private double _closedTime = -1, _nextPulseTime;
    private float _currentPulseInterval;

    /// <summary>Seconds in which the controls go away.</summary>
    public float ControlsDuration { get; set; } = 0.35f;

    /// <summary>Told of each pulse of the closed machine.</summary>
    internal event Action? Pulsed;

    /// <summary>Whether the player can use what lies over the machine.</summary>
    internal bool AreControlsShown => _controls is { Active: true, Opacity: > 0.95f };

    /// <summary>Names what the page lays over the machine: the buttons below, which go down, and those at the side.</summary>
    public void SetControls(SceneObject controls, SceneObject sideControls) => (_controls, _sideControls) = (controls, sideControls);

    /// <summary>Brings the controls back; they can be used once they stand.</summary>
    public void ShowControls()
    {
        StopSequence();
        Slide(_controls, _controlsOffset, shown: true);
        Slide(_sideControls, _sideControlsOffset, shown: true);
    }

    protected override void Enabled()
    {
        Machine.Closing += OnClosing;
        Machine.Impact += OnImpact;
        Machine.Opening += OnOpening;
        Machine.Idle += OnIdle;
    }

    protected override void Disabled()
    {
        Machine.Closing -= OnClosing;
        Machine.Impact -= OnImpact;
        Machine.Opening -= OnOpening;
        Machine.Idle -= OnIdle;
        Release();
        // Must come before the reset below, or a running slide could move the controls again. The
        // reset leaves them in place, visible and usable even if the machine is disabled halfway.
        StopSequence();
        foreach (var controls in (SceneObject?[])[_controls, _sideControls])
            if (controls.Alive()) (controls.Position, controls.Opacity, Element.Of(controls)!.Input) = (default, 1, true);
    }

    protected override void Update()
    {
        if (_closedTime < 0) return;
        // Grows evenly and then holds: 1.5 seconds after the impact the amplitude is 1.5, from 3
        // seconds on it is 3.
        Machine.Body.Tremble = TrembleAmplitude * (float)Math.Min(1, (Clock.Game.Time - _closedTime) / TrembleRampDuration);
        if (Clock.Game.Time >= _nextPulseTime) Pulse();
    }

    private void OnClosing()
    {
        StopSequence();
        Slide(_controls, _controlsOffset, shown: false);
        Slide(_sideControls, _sideControlsOffset, shown: false);
    }

    private void OnImpact()
    {
        Machine.Camera.Shake(ShakeStrength, ShakeDuration);
        // From here on Update is at work; the pulse times are set in the same call, so it doesn't
        // meet those of an earlier run.
        _closedTime = Clock.Game.Time;
        _currentPulseInterval = PulseInterval;
        _nextPulseTime = _closedTime + FirstPulseDelay;
        AudioManager.TryGetInstance?.Play(AudioType.OrbMachineSlam);
        AudioManager.TryGetInstance?.Play(AudioType.OrbMachineCharge);
        VibrationController.TryGetInstance?.PlayHeavyVibrate();
    }

    private void Pulse()
    {
        Machine.Camera.Shake(PulseShakeStrength, PulseShakeDuration);
        Machine.Body.Strike("Pulse");
        Pulsed?.Invoke();
        AudioManager.TryGetInstance?.Play(AudioType.OrbMachinePress);
        if (Stage.Dice.NextSingle() < CreakChance) AudioManager.TryGetInstance?.Play(AudioType.OrbMachineCreak);
        // Shortened before it is used, so the gap after the first pulse is 0.95 * 0.86 = 0.817
        // seconds, then about 0.70, 0.60, 0.52 and 0.45, until the floor of 0.42 holds.
        _currentPulseInterval = Math.Max(MinPulseInterval, _currentPulseInterval * PulseAcceleration);
        // Counted from now and not from the time that was due, so a long frame delays the pulses
        // instead of letting several follow at once.
        _nextPulseTime = Clock.Game.Time + _currentPulseInterval;
    }

    private void OnOpening()
    {
        Release();
        AudioManager.TryGetInstance?.Play(AudioType.OrbMachineRelease);
    }

    private void OnIdle()
    {
        // Can follow a Release from OnOpening; repeating it only sets the same state of rest.
        Release();
        ShowControls();
    }

    private void Release()
    {
        _closedTime = -1;
        Machine.Body.Tremble = 0;
        AudioManager.TryGetInstance?.Stop(AudioType.OrbMachineCharge);
    }

    // What goes can't be tapped any more; what comes, only when it stands.
    private void Slide(SceneObject? controls, Vector2 offset, bool shown)
    {
        if (!controls.Alive()) return;
        Element.Of(controls)!.Input = false;
        // Starts from where the controls are at this moment, so a slide that was broken off turns
        // round without a jump.
        var (from, opacity) = (controls.Position, controls.Opacity);
        _sequence.Add(controls.Tween((thing, u) =>
        {
            thing.Position = Vector2.Lerp(from, shown ? default : offset, (shown ? Ease.BackOut : Ease.BackIn).At(u));
            // Runs evenly from the present opacity, while the position follows a Back curve:
            // coming in from 0.4, it is 0.7 halfway.
            thing.Opacity = opacity + ((shown ? 1 : 0) - opacity) * u;
            // Input returns only at the end of a slide in. If that slide is stopped earlier, the
            // controls stay locked until another one finishes or the component is disabled.
            if (shown && u >= 1) Element.Of(thing)!.Input = true;
        }, 0, 1, ControlsDuration, Ease.Line));
    }

    private void StopSequence()
    {
        foreach (var tween in _sequence) tween.Stop();
        _sequence.Clear();
    }
}
