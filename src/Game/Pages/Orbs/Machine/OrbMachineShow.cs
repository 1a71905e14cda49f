/*
 * Turns the machine's events into what happens around it: camera travel, light, bursts and the
 * goat's motions. The handlers are hooked up in Enabled and taken off in Disabled, which also
 * cancels the current run. Closing starts a run, and the recoil after the impact takes its token,
 * so that going idle or being disabled cuts the recoil short. The goat's grip on the lever fades
 * through one shared tween, which a later call replaces.
 */
using System.Numerics;
using Cowbell.Game.App.Audio;
using SkiaSharp;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>Who takes part when the machine works: the goat at the lever, the light, and the eye that watches.</summary>
public sealed class OrbMachineShow : OrbMachineComponent
{
    private static readonly CameraPlace _home = new(0, 0, 1), _near = new(112, 20, 1.08f), _nearest = new(118, 38, 1.13f), _pads = new(52, 28, 1.05f);
    private static readonly Vector2 _orb = new(960, 560), _boiler = new(500, 440);

    private Figure _goat = null!;
    private OrbMachineLight _light = null!;
    private Tween? _holding;
    private CancellationTokenSource? _run;

    public OrbMachineLight Light => _light;

    /// <summary>Ends with the opening that goes on.</summary>
    internal CancellationToken Run => _run?.Token ?? Showing;

    /// <summary>Somebody new is expected: it stays half dark until he can be seen.</summary>
    internal bool IsExpecting { get; set; }

    /// <summary>Whether the machine stands open, and since when.</summary>
    internal bool IsOpen { get; private set; } = true;

    /// <inheritdoc cref="IsOpen"/>
    internal double OpenedTime { get; private set; }

    /// <summary>Where the orb is, for whatever bursts before it.</summary>
    internal Vector2 Middle => Vector2.Transform(_orb, Machine.Body.Object.Local);

    internal void LetGoatPlay(string motion) => _goat.Begin(motion);

    internal void ShadeGoat(SKColorFilter? shade) => _goat.Actor.Filter = shade;

    /// <summary>Looks down to the pads.</summary>
    internal void LookAtPads() => Machine.Camera.Travel(_pads, 0.34);

    protected override void Created()
    {
        _goat.Character = "Goat";
        _goat.Actor.Show("weapon", false);
        // A child of the lever, so the point that pulls the goat's hand moves along with the
        // lever.
        _goat.PulledBy = new SceneObject("knob", Machine.Body["lever"]) { Position = new Vector2(92, -168) };
        _goat.PulledBone = Bone.ArmFarHand;
    }

    protected override void Enabled()
    {
        // Whatever was under way when it was left.
        _light.Dim(0, 0);
        _light.Shine(0, 0);
        Machine.Camera.Stand(_home);
        _goat.PullWeight = 1;
        Machine.Closing += OnClosing;
        Machine.Impact += OnImpact;
        Machine.Opening += OnOpening;
        Machine.Idle += OnIdle;
        Machine.Body.Marked += OnMarked;
        Machine.Effects.Pulsed += OnPulse;
    }

    protected override void Disabled()
    {
        _run = _run.CancelLastLoad();
        Machine.Closing -= OnClosing;
        Machine.Impact -= OnImpact;
        Machine.Opening -= OnOpening;
        Machine.Idle -= OnIdle;
        Machine.Body.Marked -= OnMarked;
        Machine.Effects.Pulsed -= OnPulse;
    }

    private void OnClosing()
    {
        // Ends what the last opening left running and makes sure of a source for this one, before
        // the impact asks for Run.
        _run = _run.CancelLastLoad() ?? new CancellationTokenSource();
        (IsExpecting, IsOpen) = (false, false);
        _goat.Begin("Lever");
        _light.Color(_light.Plain, 0);
        _light.Dim(1, 0.5);
        Machine.Camera.Travel(_near, 0.62);
    }

    private void OnImpact()
    {
        Effect.Play("orb-clash", Machine.Body["@light"], _orb);
        Effect.Play("orb-slam", _light.Object, Middle);
        Machine.Body.Strike("Jolt");
        _light.Shine(0.3f, 0);
        Recoil(Run).Go();
    }

    // All stands still but the burst; then everybody feels it.
    private async Task Recoil(CancellationToken token)
    {
        // Set at once instead of by travelling, so the picture jumps in at the clash and then
        // eases back from 1.14 to the 1.08 of _near.
        Machine.Camera.Zoom = 1.14f;
        _ = Machine.Camera.Travel(_near, 0.3);
        _goat.Actor.Speed = 0;
        // Counted on the frame clock like the machine's own stop of 0.08 s, and bound to Lifetime
        // instead of the token: a cancelled run must still give the goat its speed back before it
        // gives up.
        await Clock.Frame.Delay(OrbMachineView.HitStop, Lifetime);
        _goat.Actor.Speed = 1;
        token.ThrowIfCancellationRequested();
        _goat.Begin("Flinch");
        Hold(0, 0.1);
        _light.Shine(1, 3.5);
        await Clock.Game.Delay(0.3, token);
        _ = Machine.Camera.Travel(_nearest, 2);
    }

    private void OnPulse()
    {
        Effect.Play("orb-pulse", _light.Object, Middle);
        _light.Flare();
    }

    private void OnOpening()
    {
        (IsOpen, OpenedTime) = (true, Clock.Game.Time);
        Effect.Play("orb-dawn", Machine.Body["@light"], _orb);
        Effect.Play("orb-release", _light.Object, Middle);
        // With somebody new expected, it stays dimmed at 0.55, keeps its colour, and the goat
        // doesn't cheer; otherwise the dark lifts wholly.
        _light.Dim(IsExpecting ? 0.55f : 0, 0.6, Ease.QuadInOut);
        _light.Shine(0, 0.4);
        Machine.Camera.Travel(_home, 0.9);
        if (!IsExpecting)
        {
            _light.Color(_light.Plain, 0.6);
            _goat.Begin("Cheer");
        }
        // The hand waits 1.05 s, which leaves it free for the cheer, and has the lever fully after
        // 1.45 s.
        Hold(1, 0.4, delay: 1.05);
    }

    private void OnIdle()
    {
        // The machine can go idle without an opening, as after a failed order, so the flag is set
        // here too; OpenedTime keeps its value.
        IsOpen = true;
        _run = _run.CancelLastLoad();
        _light.Dim(0, 0.6, Ease.QuadInOut);
        _light.Shine(0, 0.3);
        Machine.Camera.Travel(_home, 0.6);
        Hold(1, 0.3);
    }

    private void OnMarked(string marker)
    {
        if (marker is "Puff" or "Puff2" or "Steam") Effect.Play("orb-steam", Machine.Body.Object, _boiler);
        if (marker != "Lever") return;
        Machine.Camera.Shake(3, 0.15);
        AudioManager.TryGetInstance?.Play(AudioType.OrbMachineClose);
    }

    /// <summary>Takes hold of the lever, or lets go of it.</summary>
    private void Hold(float weight, double seconds, double delay = 0)
    {
        // Two tweens would both write PullWeight, so the older one stops first; the new one sets
        // out from the present weight.
        _holding?.Stop();
        _holding = _goat.Tween(static (goat, pull) => goat.PullWeight = pull, _goat.PullWeight, weight, seconds, Ease.SineInOut, Clock.Game).After(delay);
    }
}
