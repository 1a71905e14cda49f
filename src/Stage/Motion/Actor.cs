using System.Numerics;

namespace Cowbell;

/// <summary>
/// One living figure: it plays motions by name, goes between its place and a target, tells its markers, blinks and yawns by itself.
/// Time comes only from <see cref="Advance"/>.
/// </summary>
public sealed partial class Actor
{
    private static readonly string[] habits = ["Idle1", "Idle2", "Idle3"];

    private readonly float[] pose = new float[Channel.Count];
    private readonly float[] before = new float[Channel.Count];
    private readonly Posture posture;
    private readonly Random dice;
    private Motion motion;
    private Guise guise;
    private float time, age, stayedAway;
    private int nextMarker;
    private bool again, posed, still;
    private float untilBlink, untilHabit;

    /// <summary>`dice` decides when it blinks, yawns and looks round.</summary>
    public Actor(Species species, Random dice)
    {
        Species = species;
        this.dice = dice;
        posture = new Posture(species);
        parts = species.Parts;
        wears = new bool[parts.Length];
        shows = new bool[parts.Length];
        slots = new Slot[species.Slots.Count];
        sources = new SkiaSharp.SKRect[parts.Length];
        transforms = new SkiaSharp.SKRotationScaleMatrix[parts.Length];
        species.Stance.CopyTo(pose);
        motion = species[MotionLibrary.Rest];
        // A team that breathes in step looks like one animal printed five times.
        time = (float)dice.NextDouble() * motion.Duration;
        age = motion.Mix;
        again = true;
        untilBlink = 2 + 3 * (float)dice.NextDouble();
        untilHabit = 6 + 6 * (float)dice.NextDouble();
        Reset();
    }

    public Species Species { get; }

    /// <summary>The motion that it is in.</summary>
    public string Playing => motion.Name;

    /// <summary>Seconds since the motion began, on the motion's own clock.</summary>
    public float Time => time;

    /// <summary>It stands on the last picture of a motion that nothing follows.</summary>
    public bool Over { get; private set; }

    /// <summary>How fast it moves, markers too; 0 holds it.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Yawns, looks round and blinks by itself.</summary>
    public bool Idles { get; set; } = true;

    /// <summary>Told of each marker once, in order, at the moment it is reached.</summary>
    public event Action<string>? Marked;

    /// <summary>Told when a motion has been played to its end.</summary>
    public event Action<string>? Ended;

    /// <summary>Starts a motion. It takes over smoothly from whatever is on the screen.</summary>
    public void Play(string name)
    {
        Pose();
        pose.CopyTo(before, 0);
        motion = Species[name];
        stayedAway = motion.Stays ? pose[Channel.Go] : 0;
        time = age = 0;
        nextMarker = 0;
        again = posed = Over = false;
    }

    /// <summary>Shows a motion at a time, without markers, for whoever moves the figure by hand; with <see cref="Speed"/> 0 it stays there.</summary>
    public void Seek(string name, float to)
    {
        motion = Species[name];
        time = Math.Clamp(to, 0, motion.Duration);
        age = float.MaxValue;
        again = false;
        nextMarker = motion.Markers.Count;
        Over = motion.Loop is null && time >= motion.Duration;
        posed = false;
    }

    /// <summary>Lets time pass. Each marker up to the new time is told; a motion that ends hands the rest of the time to the next one.</summary>
    public void Advance(float seconds)
    {
        Fade(seconds);
        Live(seconds);
        var left = seconds * Speed * Species.Speed;
        while (true)
        {
            var to = time + left;
            if (nextMarker < motion.Markers.Count && motion.Markers[nextMarker].Time <= to)
            {
                var marker = motion.Markers[nextMarker++];
                left = to - Math.Max(marker.Time, time);
                Pass(Math.Max(marker.Time, time) - time);
                // Whoever listens may start another motion: then the rest of the time is that one's.
                Marked?.Invoke(marker.Name);
                continue;
            }
            if (to < motion.Duration)
            {
                Pass(left);
                return;
            }
            left = to - motion.Duration;
            if (motion.Loop is { } loop)
            {
                Pass(motion.Duration - time);
                time = loop;
                again = true;
                continue;
            }
            Pass(motion.Duration - time);
            if (Over) return;
            Over = true;
            var ended = motion;
            if (ended.Next is { } next) Play(next);
            Ended?.Invoke(ended.Name);
        }
    }

    /// <summary>Back to a calm, whole figure at its own place: resting, nothing hidden, tinted or held.</summary>
    public void Reset()
    {
        for (var i = 0; i < slots.Length; i++) slots[i] = new Slot { Off = IsOffInDrawing(i), Tint = SkiaSharp.SKColors.White };
        Held = null;
        Look = Look.Plain;
        pull = default;
        if (motion.Name != MotionLibrary.Rest) Play(MotionLibrary.Rest);
        posed = false;
    }

    private void Pass(float seconds)
    {
        time += seconds;
        age += seconds;
        posed = false;
    }

    private void Live(float seconds)
    {
        untilBlink -= seconds;
        if (untilBlink < -0.12f) untilBlink = 2 + 3 * (float)dice.NextDouble();
        if (!Idles || motion.Name != MotionLibrary.Rest) return;
        untilHabit -= seconds;
        if (untilHabit > 0) return;
        untilHabit = 6 + 6 * (float)dice.NextDouble();
        Play(habits[dice.Next(habits.Length)]);
    }

    /// <summary>Works out where all bones are. Drawing and asking for places do it when needed.</summary>
    public void Pose()
    {
        if (posed || Look == Look.Frozen && still) return;
        posed = still = true;
        Species.Stance.CopyTo(pose);
        pose[Channel.Go] = stayedAway;
        motion.Read(time, again, pose);
        guise = motion.ReadGuise(time, again);
        if (Idles && untilBlink < 0 && guise[Feature.Eye] == 0) guise[Feature.Eye] = Guise.Shut;
        Mix();
        Dress();
        posture.Take(pose, wears, Species.Anatomy.WeaponHangs && guise[Feature.Weapon] != Guise.Held, pull.Weight > 0 ? new Pull(pull.Bone, ToDrawing(pull.To), pull.Weight) : default);
    }

    // The way and the side change at once: half way between two places is none.
    private void Mix()
    {
        if (age >= motion.Mix) return;
        var share = Ease.QuadOut.At(age / motion.Mix);
        for (var i = 0; i < pose.Length; i++)
        {
            if (i is Channel.Go or Channel.Side) continue;
            var way = pose[i] - before[i];
            if (Channel.IsAngle(i)) way = MathF.IEEERemainder(way, 360);
            pose[i] = before[i] + way * share;
        }
    }
}
