/*
 * Turns the JSON of a machine into tables of indices that Clockwork can play without looking up
 * names in every frame. The constructor does all the reading, and its order matters: parts and
 * groups come first, because wheels, hangs and tracks are resolved against them. Motions and blows
 * then pass through ReadPassage, where each new track name gets the next voice number. Clockwork
 * keeps one value per voice and spreads it over the parts by that voice's pulls.
 */
using System.Collections.Concurrent;
using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Cowbell;

/// <summary>
/// How a machine is put together and moves: `content/story/machines.md` tells how it is written. A voice is whatever has keys of its own;
/// it pulls one part of the machine or several.
/// </summary>
public sealed class ClockworkScore
{
    private static readonly string[] _known = ["parts", "together", "wheels", "hangs", "reaches", "nervous", "motions", "blows"];
    /// <summary>
    /// Machines of the same name share one score, so nothing may change it after reading. A file
    /// edited later is not read again by Of.
    /// </summary>
    private static readonly ConcurrentDictionary<string, ClockworkScore> _read = new();

    private readonly Dictionary<string, int> _numbers = [];
    private readonly List<Pull[]> _voices = [];
    private readonly Dictionary<string, JToken> _together;
    private readonly MotionScript.Reader _reader;

    private ClockworkScore(string file, string text)
    {
        _reader = new MotionScript.Reader(file);
        var root = _reader.Parse(text);
        // A misspelt section is refused here instead of being silently ignored.
        if (root.Properties().FirstOrDefault(property => !_known.Contains(property.Name)) is { } odd) throw _reader.Fault(odd, string.Join(", ", _known), $"\"{odd.Name}\"");
        Parts = [.. (root["parts"] ?? throw _reader.Fault(root, "\"parts\"", "none")).Select(part => (string)part!)];
        _together = _reader.Members(root["together"]).ToDictionary(member => member.Name, member => member.Value);
        Wheels = [.. _reader.Members(root["wheels"]).Select(member => (PartOf(member, member.Name), _reader.Number(member.Value)))];
        Nervous = [.. _reader.Members(root["nervous"]).Select(member => (PartOf(member, member.Name), _reader.Number(member.Value)))];
        Hangs = [.. _reader.Members(root["hangs"]).Select(member => (PartOf(member, member.Name), PartOf(member, (string)member.Value!)))];
        Reaches = [.. _reader.Members(root["reaches"]).Select(member => (PartOf(member, member.Name), PartOf(member, (string)member.Value!)))];
        Motions = _reader.Members(root["motions"]).ToDictionary(member => member.Name, member => ReadPassage(member));
        // Checked only when all motions are read, since one may name another that stands further
        // down.
        foreach (var motion in Motions.Values)
            if (motion.Next is { } next && !Motions.ContainsKey(next)) throw _reader.Fault(root["motions"]![motion.Name]!, "\"next\" to name a motion", $"\"{next}\"");
        foreach (var member in _reader.Members(root["blows"]))
            foreach (var number in NumbersOf(member)) Blows[(member.Name, number)] = ReadPassage(member, number);
    }

    /// <summary>What a voice moves: a side of a part, so much for each unit.</summary>
    internal readonly record struct Pull(int Part, Aspect Aspect, float Factor);

    /// <summary>
    /// The number of each aspect is its place in the six floats that Clockwork keeps per part; a
    /// new one needs a wider row there.
    /// </summary>
    internal enum Aspect { Angle, X, Y, Scale, Height, Alpha }

    internal readonly record struct Track(int Voice, MotionScript.Key[] Keys);

    /// <summary>A motion or a blow.</summary>
    internal sealed record Passage(string Name, float Duration, float? Loop, string? Next, Marker[] Markers, Track[] Tracks);

    /// <summary>From back to front; `a+b` is one picture, `@name` an empty place.</summary>
    public IReadOnlyList<string> Parts { get; }

    /// <summary>
    /// Degrees added per unit of summed speed: at speed 90 for one second, a ratio of -2 turns the
    /// wheel by -180.
    /// </summary>
    internal (int Part, float Ratio)[] Wheels { get; }
    internal (int Part, float Degrees)[] Nervous { get; }
    /// <summary>
    /// Clockwork places these in array order, so a part hanging on another hanging part must come
    /// after it.
    /// </summary>
    internal (int Part, int On)[] Hangs { get; }
    internal (int Part, int To)[] Reaches { get; }
    internal Dictionary<string, Passage> Motions { get; }
    internal Dictionary<(string Name, int Number), Passage> Blows { get; } = [];
    internal IReadOnlyList<Pull[]> Voices => _voices;

    /// <summary>The voice that turns the wheels; it has no part of its own.</summary>
    internal int Speed => _numbers.GetValueOrDefault("speed", -1);

    /// <summary>The score of a machine in `content/story`, read once.</summary>
    /// <exception cref="MotionException">Something in it can't be played.</exception>
    public static ClockworkScore Of(string machine) => _read.GetOrAdd(machine, static name => Read(Path.Combine(ContentFolder.Written, "story", name + ".json")));

    /// <inheritdoc cref="Of"/>
    public static ClockworkScore Read(string file) => new($"story/{Path.GetFileName(file)}", File.ReadAllText(file));

    /// <summary>A blow whose tracks are written with "#" is there once for each part of such a number.</summary>
    private IEnumerable<int> NumbersOf(JProperty blow)
    {
        var tracks = _reader.Members(blow.Value["tracks"]).Select(track => track.Name).ToArray();
        if (!tracks.Any(track => track.Contains('#', StringComparison.Ordinal))) return [0];
        // With `arm1` and `arm2` among the parts, a track `arm#` gives 1 and 2. The first number
        // that any track can't resolve ends the count, so a gap hides the later ones.
        return Enumerable.Range(1, 9).TakeWhile(number => tracks.All(track => PullsOf(Numbered(track, number)) != null));
    }

    private static string Numbered(string track, int number) => track.Replace("#", number.ToString(CultureInfo.InvariantCulture), StringComparison.Ordinal);

    private Passage ReadPassage(JProperty member, int number = 0)
    {
        var value = member.Value;
        var duration = _reader.Number(value["duration"] ?? throw _reader.Fault(value, "a \"duration\" in seconds", "none"));
        // Markers are sorted so that several passed in one step are told in order of time.
        return new Passage(member.Name, duration, value["loop"] is { } loop ? _reader.Time(loop, duration) : null, (string?)value["next"],
            [.. _reader.Members(value["markers"]).Select(marker => new Marker(marker.Name, _reader.Time(marker.Value, duration))).OrderBy(marker => marker.Time)],
            [.. _reader.Members(value["tracks"]).Select(track => new Track(VoiceOf(track, Numbered(track.Name, number)), _reader.Keys(track, duration)))]);
    }

    private int VoiceOf(JToken at, string name)
    {
        // The same name gives the same voice in all motions and blows; this lets one motion blend
        // into another and blows add to it.
        if (_numbers.TryGetValue(name, out var known)) return known;
        _voices.Add(PullsOf(name) ?? throw _reader.Fault(at, "a track named after a part or a group of them", $"\"{name}\""));
        return _numbers[name] = _voices.Count - 1;
    }

    private Pull[]? PullsOf(string name)
    {
        // An empty array, unlike null, is a valid voice: it moves no part itself, and the wheels
        // read it through Speed.
        if (name == "speed") return [];
        // The factor scales the shared value: with `arm.y` at 0.5, a key of 10 moves the arm by 5.
        if (_together.TryGetValue(name, out var group))
            return [.. _reader.Members(group).Select(member => (PullOf(member.Name) ?? throw _reader.Fault(member, "a part", $"\"{member.Name}\"")) with { Factor = _reader.Number(member.Value) })];
        return PullOf(name) is { } one ? [one] : null;
    }

    private Pull? PullOf(string name)
    {
        var (part, aspect) = (name, Aspect.Angle);
        var dot = name.LastIndexOf('.');
        // `arm.y` is the y of `arm`. Enum.TryParse also accepts numbers, so the digit check keeps
        // `arm.2` whole as a part's name, meaning its angle. An empty ending fails to parse before
        // the character after the dot is read.
        if (dot > 0 && Enum.TryParse<Aspect>(name[(dot + 1)..], ignoreCase: true, out var named) && !char.IsDigit(name[dot + 1])) (part, aspect) = (name[..dot], named);
        var index = Find(part);
        return index < 0 ? null : new Pull(index, aspect, 1);
    }

    private int PartOf(JToken at, string name) => Find(name) is >= 0 and var found ? found : throw _reader.Fault(at, "a part", $"\"{name}\"");

    internal int Find(string part)
    {
        for (var i = 0; i < Parts.Count; i++)
            if (Parts[i] == part) return i;
        return -1;
    }
}
