using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using Cowbell.Rules.Core;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>Everybody who takes part when the machine opens an orb: the goat at the lever, the light, and the eye that watches.</summary>
public sealed class OrbMachineShow : OrbMachineComponent
{
    // So many seconds before a pad throws something rare, the goat and the light know.
    private const double Marvel = 0.62, Glow = 0.42, Mote = 0.3;

    private static readonly CameraPlace _home = new(0, 0, 1), _near = new(112, 20, 1.08f), _pads = new(52, 28, 1.05f);
    private static readonly Vector2 _orb = new(960, 560), _boiler = new(500, 440), _outlet = new(960, 880);

    private Figure _goat = null!;
    private OrbMachineLight _light = null!;
    private Prop _mote = null!;
    private Tween? _holding;
    private CancellationTokenSource? _run;

    public OrbMachineLight Light => _light;

    protected override void Created()
    {
        _goat.Character = "Goat";
        _goat.Actor.Show("weapon", false);
        _goat.PulledBy = new SceneObject("knob", Machine.Body["lever"]) { Position = new Vector2(92, -168) };
        _goat.PulledBone = Bone.ArmFarHand;
        _mote.Object.Opacity = 0;
    }

    protected override void Enabled()
    {
        _goat.PullWeight = 1;
        Machine.Closing += OnClosing;
        Machine.Impact += OnImpact;
        Machine.Opening += OnOpening;
        Machine.Idle += OnIdle;
        Machine.Body.Marked += OnMarked;
        Machine.Effects.Pulsed += OnPulse;
        foreach (var pad in Machine.Pads)
        {
            pad.Announced += Announce;
            pad.Thrown += Throw;
            pad.Landed += Land;
        }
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
        foreach (var pad in Machine.Pads)
        {
            pad.Announced -= Announce;
            pad.Thrown -= Throw;
            pad.Landed -= Land;
        }
    }

    private void OnClosing()
    {
        _run = _run.CancelLastLoad() ?? new CancellationTokenSource();
        _goat.Begin("Lever");
        _light.Color(OrbMachineLight.Violet, 0);
        _light.Dim(0.9f, 0.5);
        Machine.Camera.Travel(_near, 0.62);
    }

    private void OnImpact()
    {
        Effect.Play("orb-clash", Machine.Body["@light"], _orb);
        Effect.Play("orb-slam", _light.Object, Vector2.Transform(_orb, Machine.Body.Object.Local));
        Machine.Body.Strike("Jolt");
        _light.Shine(0.3f, 0);
        Strain(_run!.Token).Go();
    }

    private async Task Strain(CancellationToken token)
    {
        Machine.Camera.Zoom = 1.14f;
        _ = Machine.Camera.Travel(_near, 0.3);
        _goat.Actor.Speed = 0;
        await Clock.Frame.Delay(Machine.HitStopDuration, token);
        _goat.Actor.Speed = 1;
        _goat.Begin("Flinch");
        Hold(0, 0.1);
        _light.Shine(1, 3.5);
        await Clock.Game.Delay(0.3, token);
        _ = Machine.Camera.Travel(_near with { Left = 134, Top = 46, Zoom = 1.165f }, 2);
    }

    private void OnPulse() => Effect.Play("orb-pulse", _light.Object, Vector2.Transform(_orb, Machine.Body.Object.Local));

    private void OnOpening()
    {
        Effect.Play("orb-dawn", Machine.Body["@light"], _orb);
        Effect.Play("orb-release", _light.Object, Vector2.Transform(_orb, Machine.Body.Object.Local));
        _light.Dim(0, 0.6, Ease.QuadInOut);
        _light.Shine(0, 0.4);
        Machine.Camera.Travel(_home, 0.9);
        _goat.Begin("Cheer");
        Hold(1, 0.4, delay: 1.05);
    }

    private void OnIdle()
    {
        _run = _run.CancelLastLoad();
        _light.Dim(0, 0.6, Ease.QuadInOut);
        _light.Shine(0, 0.3);
        Machine.Camera.Travel(_home, 0.6);
        Hold(1, 0.3);
    }

    private void OnMarked(string marker)
    {
        if (marker is "Puff" or "Puff2" or "Steam") Effect.Play("orb-steam", Machine.Body.Object, _boiler);
        if (marker == "Note") new AudioPlayer(new SoundName("star-1")).Play();
    }

    private void Announce(OrbMachinePadItem pad, float delay)
    {
        var number = IndexOf(pad);
        foreach (var reward in pad.Rewards) pad.IsRare |= reward.Data is { } item && Machine.Tubes[number].IsRare(item.Id);
        Lead(pad, Clock.Game.Time + delay, _run?.Token ?? Showing).Go();
    }

    /// <summary>What can be seen of a gift before it comes.</summary>
    private async Task Lead(OrbMachinePadItem pad, double time, CancellationToken token)
    {
        if (pad.IsRare)
        {
            await Clock.Game.Until(Clock.Ticks(time - Marvel), token);
            _goat.Begin("Marvel");
            Machine.Body.Strike("Ring");
            await Clock.Game.Until(Clock.Ticks(time - Glow), token);
            _light.Color(OrbMachineLight.Gold, 0.2);
        }
        await Clock.Game.Until(Clock.Ticks(time - Mote), token);
        if (pad == Machine.Pads[0]) _ = Machine.Camera.Travel(_pads, 0.34);
        var from = Vector2.Transform(_outlet, Machine.Body.Object.Local);
        var to = pad.Object.Origin;
        (_mote.Object.Position, _mote.Object.Opacity, _mote.Object.Scale) = (from, 1, new Vector2(pad.IsRare ? 1.2f : 0.6f));
        await new Sequence(this).MoveAlong(0, Mote, _mote.Object, [new Vector2(float.Lerp(from.X, to.X, 0.6f), from.Y + 8), to], Ease.QuadIn).Play(Clock.Game).With(token);
        _mote.Object.Opacity = 0;
    }

    private void Throw(OrbMachinePadItem pad) => Machine.Body.Strike("Throw", IndexOf(pad) + 1);

    private void Land(OrbMachinePadItem pad) => Machine.Body.Strike("Land", IndexOf(pad) + 1);

    private int IndexOf(OrbMachinePadItem pad) => Machine.Pads.TakeWhile(other => other != pad).Count();

    /// <summary>Takes hold of the lever, or lets go of it.</summary>
    private void Hold(float weight, double seconds, double delay = 0)
    {
        _holding?.Stop();
        _holding = _goat.Tween((goat, pull) => goat.PullWeight = pull, _goat.PullWeight, weight, seconds, Ease.SineInOut, Clock.Game).After(delay);
    }
}
