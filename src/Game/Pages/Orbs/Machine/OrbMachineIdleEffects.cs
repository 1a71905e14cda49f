/*
 * Update drives the idle effects frame by frame, comparing the game clock with times at which each
 * is next due. StartIdle sets those times afresh when the component is enabled, the machine opens
 * or it reports idle; closing ends the idling. Flicker and clank need only an active idle state,
 * while gleam, badge and nudge also wait until an orb can be opened. Each effect sets its own next
 * time when it plays.
 */
using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>
/// The life of the idle machine: it hums and knocks, the lamp flickers, and as long as an orb can be opened the button for it gleams.
/// When nobody touches anything for a while, the machine calls for him.
/// </summary>
public sealed class OrbMachineIdleEffects : OrbMachineComponent
{
    // Seconds from an opening to the first of this, and without a touch until it calls.
    private const float ResumeDelay = 1.5f, NudgeDelay = 6;
    /// <summary>
    /// Scales the orb's own kick: 0.03 * 2.2 lets it grow by at most 0.066.
    /// </summary>
    private const float NudgeKick = 2.2f;
    /// <summary>
    /// X is the shortest wait in seconds, Y the longest.
    /// </summary>
    private static readonly Vector2 _flickerInterval = new(8, 15), _clankInterval = new(7, 14);

    private const float GleamWay = 320;
    private const double GleamInterval = 3.5, GleamDuration = 0.6, BadgeInterval = 3, BadgeDuration = 0.45;

    private Button? _openButton;
    private SceneObject? _badge, _gleam;
    private Sequence? _bounce;
    private bool _isIdle, _isLooping;
    private double _idleFrom, _lastInputTime, _nextFlickerTime, _nextClankTime, _nextGleamTime, _nextBadgeTime;

    public bool IsActive => _isIdle && Clock.Game.Time >= _idleFrom;

    /// <summary>Whether an orb could be opened now.</summary>
    public bool IsOpenReady => _openButton is { Active: true, Usable: true } && Machine.Effects.AreControlsShown;

    /// <summary>Names the button with which the player opens an orb, and the number on it.</summary>
    public void SetOpenButton(Button openButton, SceneObject badge)
    {
        (_openButton, _badge) = (openButton, badge);
        // IsOpenReady is false without a button, so Gleam, which needs this object, can't run
        // before this call.
        _gleam = Stage.Views.Make("ButtonGleam", openButton.Object).Children[0];
        _gleam.Position = new Vector2(-GleamWay, 0);
    }

    protected override void Enabled()
    {
        Machine.Closing += OnClosing;
        Machine.Opening += OnOpening;
        Machine.Idle += OnIdle;
        Stage.Input.Happened += OnInput;
        StartIdle(0);
    }

    protected override void Disabled()
    {
        Machine.Closing -= OnClosing;
        Machine.Opening -= OnOpening;
        Machine.Idle -= OnIdle;
        Stage.Input.Happened -= OnInput;
        _isIdle = false;
        // Stops the hum at once instead of leaving it to the next Update.
        SetLoops(false);
    }

    protected override void Update()
    {
        // Stands before the return, so that the hum also ends when idling does.
        SetLoops(IsActive);
        if (!IsActive) return;
        var now = Clock.Game.Time;
        if (now >= _nextFlickerTime) Flicker();
        if (now >= _nextClankTime) Clank();
        // Times below aren't moved on while no orb can be opened, so whatever is overdue plays as
        // soon as one can.
        if (!IsOpenReady) return;
        if (now >= _nextGleamTime) Gleam();
        if (now >= _nextBadgeTime) BounceBadge();
        if (now - _lastInputTime >= NudgeDelay) Nudge();
    }

    private void OnClosing() => _isIdle = false;

    private void OnOpening() => StartIdle(ResumeDelay);

    private void OnIdle() => StartIdle(0);

    private void OnInput(InputEvent happening)
    {
        if (happening.Kind == InputKind.Press) _lastInputTime = Clock.Game.Time;
    }

    private void StartIdle(float delay)
    {
        _isIdle = true;
        // With an opening at 100, idling begins at 101.5, the gleam is due at 102.5, the badge at
        // 104.5 and, without a press, the nudge at 107.5.
        _idleFrom = _lastInputTime = Clock.Game.Time + delay;
        (_nextGleamTime, _nextBadgeTime) = (_idleFrom + 1, _idleFrom + BadgeInterval);
        _nextFlickerTime = _idleFrom + Draw(_flickerInterval);
        _nextClankTime = _idleFrom + Draw(_clankInterval);
    }

    private void SetLoops(bool isOn)
    {
        // Update calls this each frame; only a change may start or stop the sound.
        if (isOn == _isLooping) return;
        _isLooping = isOn;
        if (isOn) AudioManager.TryGetInstance?.Play(AudioType.OrbIdleHum);
        else AudioManager.TryGetInstance?.Stop(AudioType.OrbIdleHum);
    }

    private void Flicker()
    {
        _nextFlickerTime = Clock.Game.Time + Draw(_flickerInterval);
        Machine.Light.Flicker();
    }

    private void Clank()
    {
        _nextClankTime = Clock.Game.Time + Draw(_clankInterval);
        AudioManager.TryGetInstance?.Play(AudioType.OrbIdleClank);
    }

    private void Gleam()
    {
        _nextGleamTime = Clock.Game.Time + GleamInterval;
        _gleam!.Tween(static (gleam, x) => gleam.Position = new Vector2(x, 0), -GleamWay, GleamWay, GleamDuration, Ease.SineInOut);
    }

    private void BounceBadge()
    {
        // Set before the check, so a hidden badge is tried again after three seconds, not every
        // frame.
        _nextBadgeTime = Clock.Game.Time + BadgeInterval;
        if (_badge is not { Active: true }) return;
        _bounce?.End();
        _bounce = new Sequence(this).PunchScale(0, BadgeDuration, _badge, new Vector2(0.1f), vibrato: 4, elasticity: 0.7f);
        _bounce.Play();
    }

    private void Nudge()
    {
        Gleam();
        // Counts as a touch, so the next call comes six seconds later rather than in the next
        // frame.
        _lastInputTime = Clock.Game.Time;
        Machine.Body.Strike("Rattle");
        Machine.Orb.Kick(NudgeKick);
        Effect.Play("orb-steam", Machine.Body.Object, new Vector2(500, 440));
        AudioManager.TryGetInstance?.Play(AudioType.OrbIdleClank);
    }

    /// <summary>
    /// Evenly spread: a roll of 0.5 on (8, 15) gives 11.5 seconds.
    /// </summary>
    private float Draw(Vector2 interval) => interval.X + (interval.Y - interval.X) * Stage.Dice.NextSingle();
}
