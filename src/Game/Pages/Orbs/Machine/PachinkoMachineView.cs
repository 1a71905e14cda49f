using System.Numerics;
using Cowbell.Game.App.Audio;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>
/// The slot machine in its corner of the bazaar, with the monkey who runs it. A page pulls the lever, lets each reel roll through
/// <see cref="Roll"/> and says in the end whether something was won.
/// </summary>
public sealed class PachinkoMachineView : Component
{
    private const int Lamps = 9, Hops = 5;
    private const float HopHeight = 46, Tilt = 2.4f;
    private const double HopTime = 0.42;

    private static readonly CameraPlace _home = new(0, 0, 1), _near = new(168, 66, 1.12f);

    private readonly List<string> _results = [];
    private readonly PachinkoReelController[] _reels = new PachinkoReelController[3];
    private readonly SceneObject[] _lit = new SceneObject[Lamps], _dark = new SceneObject[Lamps];
    private Camera _camera = null!;
    private SceneObject _paws = null!;
    private Clockwork _body = null!;
    private Prop _warmth = null!, _rays = null!;
    private Figure _monkey = null!;
    private Button _lever = null!;
    private Tween? _warming;
    private LampPlay _lamps;

    private enum LampPlay { Resting, Chasing, Blinking }

    /// <summary>From left to right.</summary>
    public IReadOnlyList<PachinkoReelController> Reels => _reels;

    /// <summary>After three of a kind it glows for as long as the player stays.</summary>
    public bool IsPayout
    {
        get;
        set
        {
            field = value;
            Rest();
        }
    }

    /// <summary>Whether the monkey stands beside it; whoever speaks in large isn't there twice.</summary>
    public bool IsAttended
    {
        get => _monkey.Object.Shown;
        set => _monkey.Object.Shown = value;
    }

    /// <summary>The player wants to pull the lever, by a tap or by a pull.</summary>
    public event Action? Wished;

    /// <summary>Pulls the lever; the reels begin with it.</summary>
    public void Pull()
    {
        _results.Clear();
        _body.Strike("Pull");
        _lamps = LampPlay.Chasing;
        if (_monkey.Actor.Playing != MotionLibrary.Rest) _monkey.Begin(MotionLibrary.Rest);
    }

    /// <summary>Lets a reel run until it stands on a sign. The last one takes its time when the others stand alike.</summary>
    public async Task Roll(int reel, string resultId)
    {
        _results.Add(resultId);
        var alike = reel == _reels.Length - 1 && _results.Distinct().Count() < _results.Count && _results[0] == _results[1] ? _results[0] : null;
        if (alike != null) Hope().Go();
        await _reels[reel].Roll(resultId, alike);
    }

    /// <summary>Shows how the turn ended, once all reels stand; over when the machine rests again.</summary>
    /// <param name="prize">What flies out of it; without a picture, coins.</param>
    public async Task Finish(bool hasWon, ArtName? prize = null)
    {
        var best = _results.GroupBy(static sign => sign).MaxBy(static signs => signs.Count());
        _ = _camera.Travel(_home, 0.5);
        if (best?.Count() == _reels.Length) await Celebrate(prize);
        else if (hasWon) await Pay(best!.Key, prize);
        _lamps = LampPlay.Resting;
        Rest();
    }

    protected override void Created()
    {
        _camera.Stand(_home);
        _lever.Tapped += () => Wished?.Invoke();
        _lever.Dragged += drag =>
        {
            if (drag.Step == DragStep.Begin) Wished?.Invoke();
        };
        _monkey.Character = "Monkey";
        for (var i = 0; i < _reels.Length; i++) _reels[i] = MakeReel(i);
        for (var lamp = 0; lamp < Lamps; lamp++) (_lit[lamp], _dark[lamp]) = (_body[$"lamp.{lamp + 1}.on"], _body[$"lamp.{lamp + 1}.off"]);
        _warmth.Object.Opacity = _rays.Object.Opacity = 0;
        _body.Marked += marker =>
        {
            if (marker == "Clack") AudioManager.TryGetInstance?.Play(AudioType.OrbMachineClose);
        };
    }

    protected override void Enabled() => _body.Play("Idle");

    protected override void Move() => _body.Advance(Stage.GameTime.Step);

    protected override void LateUpdate()
    {
        var step = (int)(Clock.Game.Time * (_lamps == LampPlay.Chasing ? 14 : _lamps == LampPlay.Blinking ? 8 : 1.6));
        for (var lamp = 0; lamp < Lamps; lamp++)
        {
            var isOn = _lamps switch { LampPlay.Chasing => (lamp + Lamps * 100 - step) % 3 == 0, LampPlay.Blinking => step % 2 == 0, _ when IsPayout => (lamp + step) % 3 != 0, _ => (lamp + step) % 2 == 0 };
            (_lit[lamp].Shown, _dark[lamp].Shown) = (isOn, !isOn);
        }
        _rays.Object.Angle = (float)(Clock.Game.Time * 30 % 360);
    }

    private PachinkoReelController MakeReel(int index)
    {
        var reel = new PachinkoReelController { BrakeTime = 1.6f + 0.6f * index - 0.1f * index };
        reel.Stopped += Squash;
        reel.Missed += () => _monkey.Begin("Weep");
        new SceneObject($"reel.{index + 1}", _body["@reels"]) { Position = new Vector2(258 + 174 * index, 452) }.Add(reel);
        return reel;
    }

    /// <summary>Two stand alike: everybody looks at the third.</summary>
    private async Task Hope()
    {
        await Clock.Game.Delay(_reels[^1].BrakeTime, Lifetime);
        _monkey.Begin("Marvel");
        Warm(0.3f);
        _ = _camera.Travel(_near, 1);
    }

    private async Task Pay(string sign, ArtName? prize)
    {
        _lamps = LampPlay.Blinking;
        _body.Strike("Open", PachinkoReelController.IndexOf(sign) + 1);
        _body.Strike("Coins");
        Effect.Play("win", _body.Object, new Vector2(432, 850), prize: prize);
        _monkey.Begin("Cheer");
        new AudioPlayer(new SoundName("prize")).Play();
        await Clock.Game.Delay(1, Lifetime);
    }

    private async Task Celebrate(ArtName? prize)
    {
        _lamps = LampPlay.Blinking;
        foreach (var reel in _reels) reel.PlayJackPot();
        _monkey.Begin("Victory");
        new AudioPlayer(new SoundName("levelup-slam")).Play();
        VibrationController.Instance.PlayHeavyVibrate();
        new AudioPlayer(new SoundName("cheer")).Play();
        Effect.Play("jackpot", _warmth.Object.Parent!, new Vector2(930, 640), prize: prize);
        Shine(0.7f);
        for (var hop = 0; hop < Hops; hop++)
        {
            var tilt = hop % 2 == 0 ? Tilt : -Tilt;
            await this.Tween((machine, u) => machine.Hop(u, tilt), 0, 1, HopTime, Ease.Line, Clock.Game);
            Squash();
        }
    }

    private void Shine(float share) =>
        this.Tween(static (machine, light) => machine._rays.Object.Opacity = light, _rays.Object.Opacity, share, 0.4, Ease.QuadOut, Clock.Game);

    private void Hop(float u, float tilt)
    {
        _paws.Position = new Vector2(0, -4 * HopHeight * u * (1 - u));
        _paws.Angle = tilt * MathF.Sin(u * MathF.PI);
    }

    /// <summary>A reel that stops shakes the whole cabinet down on its paws.</summary>
    private void Squash() => this.Tween(static (machine, left) => machine._paws.Scale = new Vector2(1 + 0.4f * left, 1 - left), 0.025f, 0, 0.24, Ease.BackOut, Clock.Game);

    private void Rest()
    {
        Warm(IsPayout ? 0.35f : 0);
        Shine(IsPayout ? 0.4f : 0);
    }

    private void Warm(float share)
    {
        _warming?.Stop();
        _warming = this.Tween(static (machine, warmth) => machine._warmth.Object.Opacity = warmth, _warmth.Object.Opacity, share, 0.5, Ease.SineInOut, Clock.Game);
    }
}
