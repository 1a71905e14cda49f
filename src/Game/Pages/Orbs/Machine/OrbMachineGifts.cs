using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using SkiaSharp;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>What happens round a gift: a spark runs to its pad, and whatever is rare or new is told before it is seen.</summary>
public sealed class OrbMachineGifts : OrbMachineComponent
{
    // So many seconds before the pad throws.
    private const double Warning = 0.62, Glow = 0.42, Look = 0.4, Spark = 0.3;
    private const double StrokeGap = 0.31, LeapGap = 0.09;

    // And so many after he has risen, or after the machine has opened, a new friend is recognized.
    private const double Recognition = 0.62, Surprise = 0.53;

    private static readonly Vector2 _outlet = new(960, 822);

    // The three notes of the game's name, and the light that goes with each.
    private static readonly (string Note, SKColor Light)[] _strokes = [("star-1", OrbMachineLight.Turquoise), ("star-2", OrbMachineLight.Gold), ("star-3", OrbMachineLight.Rose)];

    private Prop _mote = null!;

    /// <summary>All gifts leap off their pads into the middle, where the player is shown them one by one; over when they are there.</summary>
    public async Task Gather(CancellationToken token)
    {
        var middle = Vector2.Transform(Machine.Show.Middle, Machine.Camera.Object.ToScreen);
        Tween? last = null;
        foreach (var pad in Machine.Pads.Where(static pad => pad.Rewards.Any()))
        {
            last = pad.Leap(middle, IndexOf(pad) * LeapGap);
            AudioManager.TryGetInstance?.Play(AudioType.CoinSpawn);
        }
        if (last is null) return;
        await last.With(token);
        Effect.Play("orb-rare", Object, Machine.Show.Middle);
        AudioManager.TryGetInstance?.Play(AudioType.CoinCollect);
    }

    protected override void Created() => _mote.Object.Opacity = 0;

    protected override void Enabled()
    {
        foreach (var pad in Machine.Pads)
        {
            pad.Announced += Announce;
            pad.Thrown += Throw;
            pad.Landed += Land;
        }
    }

    protected override void Disabled()
    {
        _mote.Object.Opacity = 0;
        foreach (var pad in Machine.Pads)
        {
            pad.Announced -= Announce;
            pad.Thrown -= Throw;
            pad.Landed -= Land;
        }
    }

    private void Announce(OrbMachinePadItem pad, float delay)
    {
        CharacterData? friend = null;
        foreach (var reward in pad.Rewards)
        {
            if (reward.Data is not { } item) continue;
            friend ??= OrbMachineGuest.Find(item);
            pad.IsRare |= friend != null || Machine.Tubes[IndexOf(pad)].IsRare(item.Id);
        }
        var (time, token) = (Clock.Game.Time + delay, Machine.Show.Run);
        Send(pad, time, token).Go();
        if (friend != null) Introduce(pad, friend, time, token).Go();
        else if (pad.IsRare) Foretell(time, token).Go();
    }

    private async Task Send(OrbMachinePadItem pad, double time, CancellationToken token)
    {
        // Where the goat knows already, he is to be seen.
        await Until(time - (pad.IsRare ? Warning + Look : Look), token);
        if (pad == Machine.Pads[0] && !Machine.Show.IsOpen) Machine.Show.LookAtPads();
        await Until(time - Spark, token);
        // Where the answer came late, the gift doesn't wait for its spark.
        if (Clock.Game.Time > time - Spark / 2) return;
        var (mote, from, to) = (_mote.Object, _outlet, pad.Object.Origin);
        (mote.Position, mote.Opacity, mote.Scale) = (from - mote.Origin, 1, new Vector2(pad.IsRare ? 1.2f : 0.6f));
        var bend = new Vector2(float.Lerp(from.X, to.X, 0.6f), from.Y + 20);
        await new Sequence(this).MoveAlong(0, Spark, mote, [bend, to], Ease.QuadIn).Play(Clock.Game).With(token);
        mote.Opacity = 0;
    }

    private async Task Foretell(double time, CancellationToken token)
    {
        await Until(time - Warning, token);
        Machine.Show.LetGoatPlay("Marvel");
        Machine.Body.Strike("Ring");
        await Until(time - Glow, token);
        Machine.Light.Color(OrbMachineLight.Gold, 0.2);
        Sound("star-1");
    }

    /// <summary>Three strokes say the game's name, then he stands there.</summary>
    private async Task Introduce(OrbMachinePadItem pad, CharacterData friend, double time, CancellationToken token)
    {
        Machine.Show.IsExpecting = true;
        // An opening that the player hasn't seen yet is told anew, and then nothing has gone before.
        var first = Math.Max(Clock.Game.Time, time - Warning);
        for (var i = 0; i < _strokes.Length; i++)
        {
            await Until(first + i * StrokeGap, token);
            if (i == 0) Machine.Show.LetGoatPlay("Marvel");
            Machine.Body.Strike("Ring");
            Machine.Light.Color(_strokes[i].Light, 0.15);
            Sound(_strokes[i].Note);
        }
        await Until(time + OrbMachinePadItem.FlightDuration, token);
        var risen = Clock.Game.Time;
        _ = pad.Guest.Rise(friend, looksLeft: pad.Number == 3);
        // Nobody looks at him before the machine stands open.
        await Frames.Until(() => Machine.Show.IsOpen, token);
        await Until(Math.Max(risen + Recognition, Machine.Show.OpenedTime + Surprise), token);
        pad.Celebrate();
        pad.Guest.Reveal();
        Machine.Show.IsExpecting = false;
        Machine.Light.Dim(0, 0.25);
        Machine.Light.Color(Machine.Light.Plain, 0.6);
        Machine.Show.LetGoatPlay("Cheer");
    }

    private void Throw(OrbMachinePadItem pad) => Machine.Body.Strike("Throw", pad.Number);

    private void Land(OrbMachinePadItem pad)
    {
        Machine.Body.Strike("Land", pad.Number);
        if (pad.IsRare) VibrationController.Instance.PlayMediumVibrate();
        else VibrationController.Instance.PlayLightVibrate();
    }

    private int IndexOf(OrbMachinePadItem pad) => Machine.Pads.TakeWhile(other => other != pad).Count();

    private static ValueTask Until(double time, CancellationToken token) => Clock.Game.Until(Clock.Ticks(time), token);

    private static void Sound(string name) => new AudioPlayer(new SoundName(name)).Play();
}
