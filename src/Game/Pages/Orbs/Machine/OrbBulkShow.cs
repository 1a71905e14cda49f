using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>Many orbs at once: the one that stands for them hops for each, sooner, higher and more askew every time. At last it bursts.</summary>
public sealed class OrbBulkShow : Component
{
    private const int MostHops = 10;
    private const float FirstHop = 0.38f, Hurry = 0.88f;

    private Image _orb = null!;
    private SceneObject _glow = null!;
    private Figure _pig = null!;
    private CancellationTokenSource? _run;

    /// <summary>Begins to hop.</summary>
    /// <param name="count">How many orbs there are.</param>
    public void Begin(int count, ArtName? orb)
    {
        Stop();
        _orb.Art = orb;
        (_orb.Object.Shown, _glow.Opacity) = (true, 0.3f);
        _run = _run.CancelLastLoad() ?? new CancellationTokenSource();
        Hop(Math.Min(count, MostHops), _run.Token).Go();
    }

    /// <summary>Comes to rest.</summary>
    public void Stop()
    {
        _run = _run.CancelLastLoad();
        Pose(0, 0, 0);
    }

    /// <summary>Bursts; over when there is room for what was in it.</summary>
    public async Task Burst()
    {
        Stop();
        (_orb.Object.Shown, _glow.Opacity) = (false, 0);
        Effect.Play("orb-star", Object, new Vector2(0, 100), scale: 1.5f);
        Effect.Play("orb-release", Object, Vector2.Zero);
        new AudioPlayer(new SoundName("orb-slam")).Play();
        _pig.Begin("Cheer");
        await new Sequence(this).ShakePosition(0, 0.4, Object, new Vector2(14), vibrato: 12).Play(Clock.Game);
    }

    protected override void Created() => _pig.Character = "Pig";

    protected override void Disabled() => Stop();

    private async Task Hop(int count, CancellationToken token)
    {
        var (length, height, tilt) = (FirstHop, 34f, 4f);
        for (var i = 0; i < count; i++)
        {
            var pitch = 1 + 0.05f * i;
            new AudioPlayer(new SoundName("orb-press")) { Pitch = (pitch, pitch) }.Play();
            var (up, side) = (height, i % 2 == 0 ? tilt : -tilt);
            await this.Tween((show, u) => show.Pose(u, up, side), 0, 1, length, Ease.Line, Clock.Game).With(token);
            _glow.Opacity = 0.3f + 0.7f * (i + 1) / count;
            (length, height, tilt) = (length * Hurry, height * 1.12f, tilt + 1.6f);
        }
        // Everybody holds his breath.
        _pig.Begin("Still");
    }

    private void Pose(float u, float height, float tilt)
    {
        var orb = _orb.Object;
        orb.Position = new Vector2(0, -4 * height * u * (1 - u));
        orb.Angle = tilt * MathF.Sin(u * MathF.PI);
        var squash = 0.1f * MathF.Max(0, 1 - 6 * MathF.Min(u, 1 - u)) * MathF.Min(1, height);
        orb.Scale = new Vector2(1 + squash, 1 - squash);
    }
}
