using System.Numerics;

namespace Cowbell;

/// <summary>
/// One living figure: it plays motions by name, goes between its place and a target, tells its markers, blinks and yawns by itself.
/// Time comes only from <see cref="Advance"/>.
/// </summary>
public sealed partial class Actor
{
    /// <summary>Seconds in which it raises or lowers its fists.</summary>
    private const float EaseTime = 0.16f;

    /// <summary>And so many in which it comes back to what it was interrupted in: nobody shall see that blow again.</summary>
    private const float BackTime = 0.3f;

    /// <summary>Whoever was interrupted has made room by so much: one sees the two apart.</summary>
    private const float Room = 80;

    // Arms that hang, as angles of the drawing.
    private static readonly (int Channel, float Angle)[] _hanging =
        [(Channel.Angle(Bone.ArmNearUpper), 4), (Channel.Angle(Bone.ArmNearLower), -18), (Channel.Angle(Bone.ArmFarUpper), 0), (Channel.Angle(Bone.ArmFarLower), -26)];

    // The last one turns round.
    private static readonly string[] _habits = ["Idle1", "Idle3", "Idle2"];

    private readonly float[] _pose = new float[Channel.Count];
    private readonly float[] _before = new float[Channel.Count];
    private readonly Posture _posture;
    private readonly Random _dice;
    private Motion _motion;
    private Motion? _meanwhile;
    private Guise _guise;
    private float _time, _age, _mix, _stayedAway, _waited;
    private float? _standsTo;
    private int _nextMarker;
    private bool _again, _posed;
    private float _untilBlink, _untilHabit, _ease;

    /// <summary>`dice` decides when it blinks, yawns and looks round.</summary>
    public Actor(Species species, Random dice)
    {
        Species = species;
        _dice = dice;
        _posture = new Posture(species);
        _parts = species.Parts;
        _wears = new bool[_parts.Length];
        _shows = new bool[_parts.Length];
        _slots = [.. species.Slots.Select(slot => new Slot { Off = Array.TrueForAll(_parts, part => part.Slot != slot || part.Off) })];
        _sources = new SkiaSharp.SKRect[_parts.Length];
        _transforms = new SkiaSharp.SKRotationScaleMatrix[_parts.Length];
        species.Stance.CopyTo(_pose);
        _motion = species[MotionLibrary.Rest];
        // A team that breathes in step looks like one animal printed five times.
        _time = (float)dice.NextDouble() * _motion.Duration;
        _age = _mix = _motion.Mix;
        _again = true;
        _untilBlink = 2 + 3 * (float)dice.NextDouble();
        _untilHabit = 6 + 6 * (float)dice.NextDouble();
    }

    public Species Species { get; }

    /// <summary>The motion that it is in.</summary>
    public string Playing => _motion.Name;

    /// <summary>Whether it does nothing new: it breathes, does what it does now and then by itself, or the same again and again.</summary>
    public bool Rests => _again || _motion.Name == MotionLibrary.Rest || Array.IndexOf(_habits, _motion.Name) >= 0;

    /// <summary>Seconds since the motion began, on the motion's own clock.</summary>
    public float Time => _time;

    /// <summary>It stands on the last picture of a motion that nothing follows.</summary>
    public bool Over { get; private set; }

    /// <summary>How fast it moves, markers too; 0 holds it.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Yawns, looks round and blinks by itself.</summary>
    public bool Idles { get; set; } = true;

    /// <summary>Blinks, but neither yawns nor looks round: it has somebody before it.</summary>
    public bool Attends { get; set; }

    /// <summary>Yawns, but never turns its back: it has an opponent before it.</summary>
    public bool Faces { get; set; }

    /// <summary>While it rests, its arms hang: nobody takes it for one who strikes.</summary>
    public bool AtEase { get; set; }

    /// <summary>Told of each marker once, in order, at the moment it is reached.</summary>
    public event Action<string>? Marked;

    /// <summary>Told when a motion has been played to its end.</summary>
    public event Action<string>? Ended;

    /// <summary>Starts a motion. It takes over smoothly from whatever is on the screen.</summary>
    public void Play(string name)
    {
        Change(Species[name].Mix);
        _meanwhile = null;
        _motion = Species[name];
        _stayedAway = _motion.Stays ? _pose[Channel.Go] : 0;
        _time = 0;
        _nextMarker = 0;
        _again = Over = false;
    }

    /// <summary>Its motion waits, wherever that has taken it, and it does something else there until <see cref="GoOn"/> or a new motion. Nobody hears markers of this one, and then it rests with hanging arms.</summary>
    public void Interrupt(string name = MotionLibrary.Rest)
    {
        Change(Species[name].Mix);
        _meanwhile = Species[name];
        (_waited, _standsTo) = (0, null);
    }

    /// <summary>It does something else meanwhile: see <see cref="Interrupt"/>.</summary>
    public bool IsInterrupted => _meanwhile != null;

    /// <summary>Its own motion goes on where it was interrupted.</summary>
    /// <param name="isDone">It has nothing left to do there: one sees that motion again only when it turns back.</param>
    public void GoOn(bool isDone = false)
    {
        if (_meanwhile is null) return;
        if (isDone)
        {
            _standsTo = Way;
            return;
        }
        Change(BackTime);
        _meanwhile = null;
    }

    /// <summary>Shows a motion at a time, without markers, for whoever moves the figure by hand; with <see cref="Speed"/> 0 it stays there.</summary>
    public void Seek(string name, float to)
    {
        _meanwhile = null;
        _motion = Species[name];
        _time = Math.Clamp(to, 0, _motion.Duration);
        _age = float.MaxValue;
        _again = false;
        _nextMarker = _motion.Markers.Count;
        Over = _motion.Loop is null && _time >= _motion.Duration;
        _posed = false;
    }

    /// <summary>Lets time pass. Each marker up to the new time is told; a motion that ends hands the rest of the time to the next one.</summary>
    public void Advance(float seconds)
    {
        Fade(seconds);
        Live(seconds);
        if (_meanwhile != null && Way < _standsTo) GoOn();
        if (_meanwhile != null)
        {
            Linger(seconds * Species.Speed);
            if (_standsTo is null) return;
        }
        var left = seconds * Speed * Species.Speed;
        while (true)
        {
            var to = _time + left;
            if (_nextMarker < _motion.Markers.Count && _motion.Markers[_nextMarker].Time <= to)
            {
                var marker = _motion.Markers[_nextMarker++];
                left = to - Math.Max(marker.Time, _time);
                Pass(Math.Max(marker.Time, _time) - _time);
                // Whoever listens may start another motion: then the rest of the time is that one's.
                Marked?.Invoke(marker.Name);
                continue;
            }
            if (to < _motion.Duration)
            {
                Pass(left);
                return;
            }
            left = to - _motion.Duration;
            if (_motion.Loop is { } loop)
            {
                Pass(_motion.Duration - _time);
                _time = loop;
                _again = true;
                continue;
            }
            Pass(_motion.Duration - _time);
            if (Over) return;
            Over = true;
            var ended = _motion;
            if (ended.Next is { } next) Play(next);
            Ended?.Invoke(ended.Name);
        }
    }

    private void Linger(float seconds)
    {
        _waited += seconds;
        _age += seconds;
        _posed = false;
        if (_meanwhile is not { Loop: null, Duration: var duration } || _waited < duration) return;
        var standsTo = _standsTo;
        Interrupt();
        _standsTo = standsTo;
    }

    // From what is on the screen to something else, in so many seconds.
    private void Change(float seconds)
    {
        Pose();
        _pose.CopyTo(_before, 0);
        (_age, _mix, _posed) = (0, seconds, false);
    }

    private void Pass(float seconds)
    {
        _time += seconds;
        _age += seconds;
        _posed = false;
    }

    private void Live(float seconds)
    {
        _ease = Math.Clamp(AtEase || _meanwhile != null ? 1 : 0, _ease - seconds / EaseTime, _ease + seconds / EaseTime);
        _untilBlink -= seconds;
        if (_untilBlink < -0.12f) _untilBlink = 2 + 3 * (float)_dice.NextDouble();
        if (!Idles || Attends || _motion.Name != MotionLibrary.Rest) return;
        _untilHabit -= seconds;
        if (_untilHabit > 0) return;
        _untilHabit = 6 + 6 * (float)_dice.NextDouble();
        Play(_habits[_dice.Next(_habits.Length - (Faces ? 1 : 0))]);
    }

    /// <summary>Works out where all bones are. Drawing and asking for places do it when needed.</summary>
    public void Pose()
    {
        if (_posed) return;
        _posed = true;
        Species.Stance.CopyTo(_pose);
        _pose[Channel.Go] = _stayedAway;
        _motion.Read(_time, _again, _pose);
        if (_ease > 0 && _motion.Name == MotionLibrary.Rest) LowerArms();
        _guise = _motion.ReadGuise(_time, _again);
        if (_meanwhile != null) PoseMeanwhile(_meanwhile);
        if (Idles && _untilBlink < 0 && _guise[Feature.Eye] == 0) _guise[Feature.Eye] = Guise.Shut;
        Mix();
        Dress();
        _posture.Take(_pose, _wears, Species.Anatomy.WeaponHangs && _guise[Feature.Weapon] != Guise.Held, _pull.Weight > 0 ? new Pull(_pull.Bone, ToDrawing(_pull.To), _pull.Weight) : default);
    }

    // It stays where its own motion has taken it, and looks the same way.
    private void PoseMeanwhile(Motion motion)
    {
        var (way, side) = (_pose[Channel.Go], _pose[Channel.Side]);
        Species.Stance.CopyTo(_pose);
        var again = motion.Loop != null && _waited >= motion.Duration;
        var time = again ? motion.Loop!.Value + (_waited - motion.Duration) % (motion.Duration - motion.Loop.Value) : _waited;
        motion.Read(time, again, _pose);
        if (motion.Name == MotionLibrary.Rest) LowerArms();
        _pose[Channel.RootX] -= Room * Ease.QuadInOut.At(_ease);
        (_pose[Channel.Go], _pose[Channel.Side]) = (way, side);
        _guise = motion.ReadGuise(time, again);
    }

    // They go on swinging as it breathes.
    private void LowerArms()
    {
        foreach (var (arm, angle) in _hanging) _pose[arm] += (angle - Species.Stance[arm]) * Ease.QuadInOut.At(_ease);
    }

    // The way and the side change at once: half way between two places is none.
    private void Mix()
    {
        if (_age >= _mix) return;
        var share = Ease.QuadOut.At(_age / _mix);
        for (var i = 0; i < _pose.Length; i++)
        {
            if (i is Channel.Go or Channel.Side) continue;
            var way = _pose[i] - _before[i];
            if (Channel.IsAngle(i)) way = MathF.IEEERemainder(way, 360);
            _pose[i] = _before[i] + way * share;
        }
    }
}
