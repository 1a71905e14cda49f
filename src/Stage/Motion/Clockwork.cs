using System.Numerics;
using SkiaSharp;
using static Cowbell.ClockworkScore;

namespace Cowbell;

/// <summary>
/// A machine drawn in parts that move by a score: one motion at a time, and blows on top of it.
/// Whoever owns it lets its time pass with <see cref="Advance"/>, and may so hold it or let it go slowly.
/// </summary>
public sealed class Clockwork : Component
{
    private const float Mix = 0.12f;

    private ClockworkScore _score = null!;
    private SceneObject[] _parts = [];
    private SKPoint[] _joints = [];
    private float[] _values = [], _before = [], _blown = [], _pose = [];
    private readonly List<(Passage Blow, float Time)> _blows = [];
    private Passage? _motion;
    private float _turned;
    private bool _again, _follows;

    /// <summary>Its name in `content/story`.</summary>
    public string Art { get; set; } = "";

    /// <summary>How much all of it trembles, in units.</summary>
    public float Tremble { get; set; }

    /// <summary>The motion that plays.</summary>
    public string Playing => _motion?.Name ?? "";

    /// <summary>Where in it.</summary>
    public float Time { get; private set; }

    /// <summary>Told of each marker that is reached, in its moment.</summary>
    public event Action<string>? Marked;

    /// <summary>A part, or an empty place that the score keeps between them, for whatever shall hang there.</summary>
    public SceneObject this[string part]
    {
        get
        {
            Build();
            return _parts[_score.Find(part)];
        }
    }

    /// <summary>Seconds that a motion takes.</summary>
    public float LengthOf(string motion) => _score.Motions[motion].Duration;

    /// <summary>Changes over to a motion from whatever is seen now.</summary>
    public void Play(string motion) => Begin(_score.Motions[motion], follows: false);

    /// <summary>Adds a blow; several may go on at once.</summary>
    /// <param name="number">Which part it hits, where there are several alike.</param>
    public void Strike(string blow, int number = 0) => _blows.Add((_score.Blows[(blow, number)], 0));

    /// <summary>Lets a time pass.</summary>
    public void Advance(double seconds)
    {
        var step = (float)seconds;
        for (var i = _blows.Count - 1; i >= 0; i--) MoveBlow(i, step);
        while (_motion is { } motion)
        {
            var end = Math.Min(Time + step, motion.Duration);
            step -= end - Time;
            Tell(motion, Time, end);
            if (_motion != motion) return;
            Turn(end - Time);
            Time = end;
            if (end < motion.Duration) return;
            if (motion.Loop is { } loop) (Time, _again) = (loop, true);
            else if (motion.Next is { } next) Begin(_score.Motions[next], follows: true);
            else return;
            if (step <= 0) return;
        }
    }

    protected override void Created() => Build();

    // Whoever owns it is created first, and may want to hang something on it already.
    private void Build()
    {
        if (_parts.Length > 0) return;
        _score = ClockworkScore.Of(Art);
        _parts = new SceneObject[_score.Parts.Count];
        _joints = new SKPoint[_parts.Length];
        _values = new float[_score.Voices.Count];
        _before = new float[_values.Length];
        _blown = new float[_values.Length];
        _pose = new float[_parts.Length * 6];
        var moving = _score.Voices.SelectMany(pulls => pulls).Select(pull => pull.Part).Concat(_score.Wheels.Select(wheel => wheel.Part)).ToHashSet();
        for (var i = 0; i < _parts.Length; i++) MakePart(i, moving.Contains(i));
        foreach (var (part, to) in _score.Reaches) PointDown(part, to);
    }

    // After whoever owns it has moved it on.
    protected override void AfterPose()
    {
        // Whatever trembles as a whole is drawn anew as a whole.
        if (_motion is null || (Tremble > 0 && !Stage.MayGlide())) return;
        Read(_motion);
        Array.Clear(_pose);
        for (var voice = 0; voice < _values.Length; voice++)
            foreach (var (part, aspect, factor) in _score.Voices[voice]) _pose[part * 6 + (int)aspect] += factor * (_values[voice] + _blown[voice]);
        foreach (var (part, ratio) in _score.Wheels) _pose[part * 6] += _turned * ratio;
        foreach (var (part, degrees) in _score.Nervous) _pose[part * 6] += degrees * Noise(part);
        for (var i = 0; i < _parts.Length; i++) Put(i);
        foreach (var (part, on) in _score.Hangs) _parts[part].Position = Vector2.Transform(Joint(part) - Joint(on), _parts[on].Local);
        foreach (var (part, to) in _score.Reaches) Reach(part, to);
        Object.Position = Tremble > 0 ? Tremble * new Vector2(Noise(1), Noise(2)) : default;
    }

    private void MakePart(int i, bool moves)
    {
        var name = _score.Parts[i];
        _parts[i] = new SceneObject(name, Object);
        if (name.StartsWith('@')) return;
        var art = $"story/{Art}/{name}";
        var joined = name.Contains('+', StringComparison.Ordinal);
        if (!joined && PictureIndex.Default[art] is [var entry]) _joints[i] = entry.Origin;
        _parts[i].Position = Joint(i);
        // What turns or grows is painted a little finer, what stands exactly as it is seen.
        _parts[i].Add(new Prop { Art = art, Pivot = _joints[i], Zoom = moves ? 1 : Object.Scale.Y });
    }

    private Vector2 Joint(int part) => new(_joints[part].X, _joints[part].Y);

    /// <summary>A rope is drawn aslant; turned upright on an object of its own, it can be stretched along itself.</summary>
    private void PointDown(int part, int to)
    {
        var prop = _parts[part].Get<Prop>()!;
        var way = Joint(to) - Joint(part);
        new SceneObject("rope", _parts[part]) { Angle = 90 - AngleOf(way) }.Add(new Prop { Art = prop.Art, Pivot = _joints[part], Zoom = 1 });
        prop.Destroy();
    }

    private void Reach(int part, int to)
    {
        var way = _parts[to].Position - _parts[part].Position;
        _parts[part].Angle = AngleOf(way) - 90;
        _parts[part].Scale = new Vector2(1, way.Length() / (Joint(to) - Joint(part)).Length());
    }

    private static float AngleOf(Vector2 way) => MathF.Atan2(way.Y, way.X) * (180 / MathF.PI);

    private void Put(int i)
    {
        if (_score.Parts[i].StartsWith('@')) return;
        var pose = _pose.AsSpan(i * 6, 6);
        var part = _parts[i];
        part.Angle = pose[(int)Aspect.Angle];
        part.Position = Joint(i) + new Vector2(pose[(int)Aspect.X], pose[(int)Aspect.Y]);
        part.Scale = (1 + pose[(int)Aspect.Scale]) * new Vector2(1, 1 + pose[(int)Aspect.Height]);
        part.Opacity = Math.Clamp(1 + pose[(int)Aspect.Alpha], 0, 1);
    }

    /// <summary>From −1 to 1, never twice the same way.</summary>
    private float Noise(int seed)
    {
        var time = Stage.GameTime.Time;
        return (float)(0.6 * Math.Sin(time * 41 + seed * 2.1) + 0.4 * Math.Sin(time * 67.3 + seed * 4.7));
    }

    private void Begin(Passage motion, bool follows)
    {
        if (_motion != null) Read(_motion);
        _values.CopyTo(_before, 0);
        (_motion, _follows, _again, Time) = (motion, follows, false, 0);
    }

    /// <summary>What the motion leaves open goes home, unless the motion only follows another: then it stays.</summary>
    private void Read(Passage motion)
    {
        var kept = Time < Mix && !_again ? 1 - Ease.QuadOut.At(Time / Mix) : 0;
        for (var i = 0; i < _values.Length; i++) _values[i] = _follows ? _before[i] : _before[i] * kept;
        foreach (var (voice, keys) in motion.Tracks)
        {
            _values[voice] = Value(keys, Time, motion, _before[voice]);
            if (kept > 0 && keys[0].Time == 0) _values[voice] += kept * (_before[voice] - keys[0].Value);
        }
        Array.Clear(_blown);
        foreach (var (blow, time) in _blows)
            foreach (var (voice, keys) in blow.Tracks) _blown[voice] += Value(keys, time, blow, 0);
    }

    private float Value(MotionScript.Key[] keys, float time, Passage passage, float start)
    {
        ref readonly var first = ref keys[0];
        ref readonly var last = ref keys[^1];
        if (time >= last.Time || (_again && time < first.Time && passage.Loop != null))
        {
            if (passage.Loop is not { } loop) return last.Value;
            // Round the loop, from the last key on to the first one.
            var way = passage.Duration - last.Time + first.Time - loop;
            var gone = time >= last.Time ? time - last.Time : passage.Duration - last.Time + time - loop;
            return way <= 0 ? first.Value : Between(last.Value, first, gone / way);
        }
        if (time < first.Time) return Between(start, first, time / first.Time);
        var next = 1;
        while (keys[next].Time <= time) next++;
        return Between(keys[next - 1].Value, keys[next], (time - keys[next - 1].Time) / (keys[next].Time - keys[next - 1].Time));
    }

    private static float Between(float from, in MotionScript.Key to, float share) => from + (to.Value - from) * to.Ease.At(share);

    // Its speed is summed up, so no wheel jumps when another motion begins.
    private void Turn(float seconds)
    {
        if (_score.Speed < 0) return;
        foreach (var (voice, keys) in _motion!.Tracks)
            if (voice == _score.Speed) _turned = (_turned + seconds * Value(keys, Time + seconds / 2, _motion, _before[voice])) % 360_000;
    }

    private void MoveBlow(int i, float step)
    {
        var (blow, time) = _blows[i];
        _blows[i] = (blow, time + step);
        if (time + step >= blow.Duration) _blows.RemoveAt(i);
        Tell(blow, time, time + step);
    }

    private void Tell(Passage passage, float from, float to)
    {
        foreach (var marker in passage.Markers)
            if (marker.Time > from && marker.Time <= to) Marked?.Invoke(marker.Name);
    }
}
