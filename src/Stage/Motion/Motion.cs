using System.Globalization;

namespace Cowbell;

/// <summary>One motion as one kind of animal does it: stance, size of gestures and own tracks are worked in, ready to be read at any time.</summary>
public sealed class Motion
{
    /// <summary>Degrees a second; whatever turns faster was written past a half turn by mistake.</summary>
    private const float FastestTurn = 3000;

    // Each animal has more than a hundred motions, and a battle brings a dozen animals.
    [ThreadStatic] private static (List<Key> Keys, List<Track> Tracks) _room;

    private readonly MotionScript _script;
    private readonly Key[] _keys;
    private readonly Track[] _tracks;
    private readonly Guise _last;

    private readonly record struct Key(float Time, float Value, Ease Ease);

    // `Loop` is the key that follows the last one when the motion goes round, -1 where the track then stands still.
    private readonly record struct Track(int Channel, int First, int Count, int Loop);

    internal Motion(MotionScript script, Manner manner, Action<MotionProblem>? doubt = null)
    {
        _script = script;
        var own = manner.TracksFor(script.Name);
        var (allKeys, allTracks) = _room.Keys is null ? _room = ([], []) : _room;
        allKeys.Clear();
        allTracks.Clear();
        foreach (var track in own.Count == 0 ? script.Tracks : script.Tracks.Where(t => own.All(o => o.Channel != t.Channel)).Concat(own))
        {
            var channel = track.Channel;
            var rest = manner.Stance[channel];
            var scale = own.Contains(track) ? 1 : manner.Scale[channel];
            var first = allKeys.Count;
            if (track.Keys[0].Time > 0) allKeys.Add(new Key(0, rest, Ease.Line));
            var loop = 0;
            while (loop < track.Keys.Count && !(track.Keys[loop].Time >= script.Loop)) loop++;
            loop = loop == track.Keys.Count ? -1 : loop + allKeys.Count;
            foreach (var key in track.Keys)
            {
                var value = key.FromStance ? rest + key.Value : key.Value;
                value = rest + (value - rest) * scale;
                if (allKeys.Count > first && Channel.IsAngle(channel) && key.Ease != Ease.Hold
                    && Math.Abs(value - allKeys[^1].Value) / (key.Time - allKeys[^1].Time) is var speed and > FastestTurn)
                    doubt?.Invoke(new(script.File, key.Line, $"{Channel.NameOf(channel)} to turn at most {FastestTurn}° a second", speed.ToString("0", CultureInfo.InvariantCulture)));
                allKeys.Add(new Key(key.Time, value, key.Ease));
            }
            // Who comes in ends at his own place: there the way counts as none.
            if (channel == Channel.Go && allKeys[^1].Value == 1)
                for (var i = first; i < allKeys.Count; i++) allKeys[i] = allKeys[i] with { Value = 1 - allKeys[i].Value };
            allTracks.Add(new Track(channel, first, allKeys.Count - first, loop));
        }
        _keys = [.. allKeys];
        _tracks = [.. allTracks];
        _last = Apply(default, script.Duration);
    }

    public string Name => _script.Name;
    public float Duration => _script.Duration;
    public float? Loop => _script.Loop;
    public string? Next => _script.Next;
    public float Mix => _script.Mix;
    public bool Stays => _script.Stays;
    public IReadOnlyList<Marker> Markers => _script.Markers;

    /// <summary>Writes its tracks over the values of the stance. `again`: it has gone round before.</summary>
    public void Read(float time, bool again, Span<float> channels)
    {
        foreach (ref readonly var track in _tracks.AsSpan()) channels[track.Channel] = Read(track, time, again);
    }

    /// <summary>Which eyes, mouth, hands and weapon show.</summary>
    public Guise ReadGuise(float time, bool again) => Apply(again ? _last : default, time);

    private Guise Apply(Guise guise, float time)
    {
        var changes = _script.Changes;
        for (var i = 0; i < changes.Count; i++)
            if (changes[i].Time <= time) guise[changes[i].Feature] = changes[i].Value;
        return guise;
    }

    private float Read(in Track track, float time, bool again)
    {
        var own = _keys.AsSpan(track.First, track.Count);
        ref readonly var end = ref own[^1];
        if (track.Loop >= 0)
        {
            ref readonly var start = ref _keys[track.Loop];
            var back = again && time < start.Time;
            if (back || time >= end.Time)
            {
                var span = Duration - end.Time + start.Time - Loop!.Value;
                var passed = back ? Duration - end.Time + time - Loop.Value : time - end.Time;
                return span <= 0 ? start.Value : Between(end.Value, start, passed / span);
            }
        }
        if (time >= end.Time) return end.Value;
        var next = 1;
        while (own[next].Time <= time) next++;
        ref readonly var before = ref own[next - 1];
        return Between(before.Value, own[next], (time - before.Time) / (own[next].Time - before.Time));
    }

    private static float Between(float from, in Key to, float share) =>
        from + (to.Value - from) * (to.Ease == Ease.ElasticOut ? Spring(share) : to.Ease.At(share));

    // In so short a move the usual elastic swings out and back within one picture; this one is seen.
    private static float Spring(float u) => u >= 1 ? 1 : 1 - MathF.Pow(1 - u, 4) * MathF.Cos(4 * MathF.PI * u);
}
