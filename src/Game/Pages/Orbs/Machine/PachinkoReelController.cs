using System.Numerics;
using Cowbell.Game.App.Audio;
using SkiaSharp;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>
/// One reel of the slot machine. It draws back, runs, brakes and falls into place, always over whole rounds, so that it stops on the sign
/// that it was given. Its place is counted in signs that have passed.
/// </summary>
public sealed class PachinkoReelController : Component
{
    private const float Pitch = 150, DrawBack = 0.32f, RunUp = 2, Speed = 15, TooFar = 0.33f, Fast = 9, Slow = 5;

    // From the lever to the first movement; and how it brakes, also when the others stand alike already.
    private const float StartDelay = 0.26f, Brake = 0.36f, SlowBrake = 1.3f;
    private const double DrawBackTime = 0.16, SettleTime = 0.2, HoldTime = 0.28, FallTime = 0.34;

    // As they follow each other on the strip that was drawn.
    private static readonly string[] _signs = ["bell", "pomegranate", "egg", "horseshoe", "tea", "wolf"];

    private readonly SceneObject _strip = new("strip"), _hurrying = new("strip-fast");
    private float _place, _speed;
    private bool _isSlow;

    /// <summary>Seconds from the lever to the brake, at the earliest.</summary>
    public float BrakeTime { get; set; } = 1.6f;

    /// <summary>Told when it stops, and when it falls over the edge to the sign behind the one that everybody hoped for.</summary>
    internal event Action? Stopped, Missed;

    /// <summary>The sign at rest hops for joy.</summary>
    public void PlayJackPot() => this.Tween((reel, u) => reel._strip.Scale = new Vector2(1 + 0.08f * MathF.Sin(u * 6 * MathF.PI) * (1 - u)), 0, 1, 1.2, Ease.Line, Clock.Game);

    /// <summary>Runs and ends on a sign. Nothing can stop it meanwhile.</summary>
    /// <param name="alike">The sign on which the other two stand, if they do: then it takes its time.</param>
    public async Task Roll(string resultId, string? alike = null)
    {
        var target = IndexOf(resultId);
        var misses = alike != null && resultId != alike && Modulo(IndexOf(alike) - target) == 1;
        await Clock.Game.Delay(StartDelay, Lifetime);
        var from = Place;
        await Go(from - DrawBack, DrawBackTime, Ease.QuadOut);
        await Go(from - DrawBack + RunUp, 2 * RunUp / Speed, Ease.QuadIn);

        var brake = alike is null ? Brake : SlowBrake;
        var braking = Speed * brake / 2;
        // It ends a little too far, or just before the edge over which it will fall.
        var end = misses ? 0.8f : -TooFar;
        var running = Speed * (BrakeTime - StartDelay - (float)DrawBackTime - 2 * RunUp / Speed);
        var least = Place + running + braking + end;
        var goal = least + Modulo(-target - least);
        var brakeFrom = goal - end - braking;
        await Go(brakeFrom, (brakeFrom - Place) / Speed, Ease.Line);
        _isSlow = alike != null;
        await Go(goal - end, brake, Ease.QuadOut);
        _isSlow = false;
        if (misses)
        {
            await Clock.Game.Delay(HoldTime, Lifetime);
            Missed?.Invoke();
            await Go(goal, FallTime, Ease.QuadIn);
            Stopped?.Invoke();
        }
        else
        {
            Stopped?.Invoke();
            await Go(goal, SettleTime, Ease.BackOut);
        }
        Place = -target;
        new AudioPlayer(new SoundName("hit-wood")).Play();
    }

    protected override void Created()
    {
        foreach (var strip in (SceneObject[])[_strip, _hurrying])
        {
            strip.Parent = Object;
            strip.Add(new Prop { Art = $"story/reel-strip/{strip.Name}", Zoom = 1 });
        }
        Place = -IndexOf(PachinkoDefinition.Instance.Items?.FirstOrDefault()?.Id);
    }

    protected override void Draw(Sheet sheet)
    {
        sheet.Canvas.Save();
        sheet.Canvas.ClipRect(new SKRect(-82, -152, 82, 152));
    }

    protected override void DrawOver(Sheet sheet) => sheet.Canvas.Restore();

    protected override void LateUpdate()
    {
        var blur = Math.Clamp((_speed - Slow) / (Fast - Slow), 0, 1);
        (_strip.Opacity, _hurrying.Opacity) = (blur < 1 ? 1 : 0, blur);
    }

    private float Place
    {
        get => _place;
        set
        {
            // Each sign is heard to pass while everybody looks at it.
            if (_isSlow && MathF.Floor(value) > MathF.Floor(_place)) new AudioPlayer(new SoundName("click")).Play();
            _speed = Stage.GameTime.Step > 0 ? (value - _place) / (float)Stage.GameTime.Step : 0;
            _place = value;
            // What passes comes from above, so the signs come in turned order.
            _strip.Position = _hurrying.Position = new Vector2(0, -Pitch * Modulo(-value));
        }
    }

    private Task<bool> Go(float to, double seconds, Ease ease) =>
        this.Tween(static (reel, place) => reel.Place = place, Place, to, Math.Max(0, seconds), ease, Clock.Game).AsTask();

    /// <summary>Which sign of the strip and which drawer belong to an id.</summary>
    internal static int IndexOf(string? id) =>
        Math.Max(0, Array.IndexOf(_signs, PachinkoDefinition.Instance.Items?.Find(item => item.Id == id)?.Value));

    private static float Modulo(float place) => (place % _signs.Length + _signs.Length) % _signs.Length;
}
