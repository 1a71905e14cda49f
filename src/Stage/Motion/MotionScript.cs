/*
 * Turns the JSON text of one motion into a record and stops at the first thing wrong with a
 * MotionException that names file and line. Read checks the duration first, since later times are
 * measured against it, and has the nested Reader convert and check each member. A script with Like
 * is complete only after MotionLibrary has read all files and called On with the script it names.
 * Motion then works in a Manner's stance and relies on the key order checked here. Manner reads
 * its own file through the same Reader and ReadTracks, so a changed rule here changes both
 * formats.
 */
using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell;

/// <summary>A point in a motion that the game waits for: the blow lands, the thing leaves the fist.</summary>
public readonly record struct Marker(string Name, float Time);

/// <summary>One motion as its file has it, before a body gives it its stance. `motions.md` describes the format.</summary>
public sealed record MotionScript
{
    /// <summary>
    /// Taken from the file's name without folder and ending; `like` and `next` of other motions
    /// refer to it by this.
    /// </summary>
    public required string Name { get; init; }
    public required string File { get; init; }
    public required float Duration { get; init; }

    /// <summary>Where it goes on from at its end; null where it ends.</summary>
    public float? Loop { get; init; }

    public string? Next { get; init; }

    /// <summary>The motion that it goes by: tracks, markers, features and what follows are as there, where this one names none.</summary>
    public string? Like { get; init; }

    /// <summary>Seconds in which it takes over from what was on the screen.</summary>
    public float Mix { get; init; } = 0.08f;

    /// <summary>He stays where the motion before had taken him.</summary>
    public bool Stays { get; init; }

    public IReadOnlyList<Marker> Markers { get; init; } = [];
    /// <summary>
    /// In time order within one feature, not across features. Motion applies them one after another
    /// and the last that is due wins, so that order must survive any regrouping.
    /// </summary>
    public IReadOnlyList<Change> Changes { get; init; } = [];
    public IReadOnlyList<Track> Tracks { get; init; } = [];

    /// <summary>From a time on another alternative of a feature shows.</summary>
    public readonly record struct Change(float Time, Feature Feature, byte Value);

    /// <summary>A value at a time; counted from the stance or, if not, from the drawing.</summary>
    public readonly record struct Key(float Time, float Value, bool FromStance, Ease Ease, int Line);

    /// <summary>
    /// Read from a file, it has at least one key and strictly rising times; Motion takes the first
    /// key unasked and divides by the time between neighbours.
    /// </summary>
    public sealed record Track(int Channel, IReadOnlyList<Key> Keys);

    public static MotionScript Read(string file, string text)
    {
        var read = new Reader(file);
        var root = read.Parse(text);
        var duration = read.Number(root["duration"] ?? throw read.Fault(root, "a \"duration\" in seconds", "none"));
        if (duration <= 0) throw read.Fault(root["duration"]!, "a duration above 0", duration.ToString(CultureInfo.InvariantCulture));
        // Time lets the duration itself pass, but a loop from there would have no length. With a
        // duration of 2, a loop from 0 or 1.5 is fine and one from 2 is refused.
        if (root["loop"] is { } from && read.Time(from, duration) == duration) throw read.Fault(from, "a time before the end", "the end");
        // A misspelt member is reported instead of silently ignored, so a new one must be added to
        // this list as well as read below.
        foreach (var property in root.Properties())
        {
            if (property.Name is not ("duration" or "like" or "loop" or "next" or "mix" or "stays" or "markers" or "show" or "tracks"))
                throw read.Fault(property, "duration, like, loop, next, mix, stays, markers, show or tracks", $"\"{property.Name}\"");
        }
        return new MotionScript
        {
            Name = Path.GetFileNameWithoutExtension(file),
            File = file,
            Duration = duration,
            Loop = root["loop"] is { } loop ? read.Time(loop, duration) : null,
            Next = (string?)root["next"],
            Like = (string?)root["like"],
            Mix = root["mix"] is { } mix ? read.Number(mix) : 0.08f,
            Stays = (bool?)root["stays"] ?? false,
            Markers = [.. read.Members(root["markers"]).Select(m => new Marker(m.Name, read.Time(m.Value, duration))).OrderBy(m => m.Time)],
            Changes = [.. read.Members(root["show"]).SelectMany(m => read.Changes(m, duration))],
            Tracks = ReadTracks(read, root["tracks"], duration),
        };
    }

    /// <summary>Fills in from another motion what this one leaves open: whole tracks, markers by name, and what shows by feature.</summary>
    internal MotionScript On(MotionScript other) => this with
    {
        Next = Next ?? other.Next,
        Markers = [.. other.Markers.Where(theirs => Markers.All(mine => mine.Name != theirs.Name)).Concat(Markers).OrderBy(marker => marker.Time)],
        Changes = [.. other.Changes.Where(theirs => Changes.All(mine => mine.Feature != theirs.Feature)), .. Changes],
        Tracks = [.. other.Tracks.Where(theirs => Tracks.All(mine => mine.Channel != theirs.Channel)), .. Tracks],
    };

    /// <summary>
    /// Manner passes float.MaxValue as duration, as it knows none for the motion it changes; then
    /// only the order of times and the lower bound 0 count.
    /// </summary>
    internal static Track[] ReadTracks(Reader read, JToken? tracks, float duration) =>
        [.. read.Members(tracks).Select(member => new Track(read.ChannelOf(member), read.Keys(member, duration)))];

    /// <summary>Reads values out of a JSON file and says where one is wrong.</summary>
    internal sealed class Reader(string file)
    {
        private static readonly Dictionary<string, Ease> _eases = new()
        {
            ["in-out"] = Ease.SineInOut, ["line"] = Ease.Line, ["hold"] = Ease.Hold, ["in"] = Ease.QuadIn, ["out"] = Ease.QuadOut,
            ["back-out"] = Ease.BackOut, ["elastic-out"] = Ease.ElasticOut,
        };

        public JObject Parse(string text)
        {
            // Without the line info Fault could name no line. A name given twice counts as an
            // error, since otherwise the later one would quietly replace the earlier. Both kinds
            // of failure leave as MotionException, the only one that MotionLibrary catches for a
            // file.
            try { return JObject.Parse(text, new JsonLoadSettings { LineInfoHandling = LineInfoHandling.Load, DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error }); }
            catch (JsonReaderException error) { throw new MotionException(file, error.LineNumber, "sound JSON", error.Message); }
        }

        /// <summary>
        /// Only makes the exception; the caller throws it, which lets it stand behind `??` and in
        /// switch arms.
        /// </summary>
        public MotionException Fault(JToken at, string expected, string found) => new(file, ((IJsonLineInfo)at).LineNumber, expected, found);

        /// <summary>
        /// Text such as "5" is refused although the cast could convert it.
        /// </summary>
        public float Number(JToken value) => value.Type is JTokenType.Integer or JTokenType.Float ? (float)value : throw Fault(value, "a number", Text(value));

        /// <summary>
        /// Both ends are allowed. NaN fails the comparisons and so is refused too.
        /// </summary>
        public float Time(JToken value, float duration) =>
            Number(value) is var time && time >= 0 && time <= duration ? time : throw Fault(value, $"a time from 0 to {duration.ToString(CultureInfo.InvariantCulture)}", Text(value));

        /// <summary>
        /// A member that is absent counts as empty, but one written as null in the file is a token
        /// of its own and is refused.
        /// </summary>
        public IEnumerable<JProperty> Members(JToken? value) => value switch
        {
            null => [],
            JObject all => all.Properties(),
            _ => throw Fault(value, "an object", Text(value)),
        };

        public int ChannelOf(JProperty member) => Channel.Find(member.Name) ?? throw Fault(member, "a track named after a bone, foot or root", $"\"{member.Name}\"");

        public Key[] Keys(JProperty track, float duration)
        {
            var keys = new List<Key>();
            foreach (var entry in Rows(track))
            {
                if (entry is not JArray { Count: 2 or 3 } key) throw Fault(entry, "[time, value, easing]", Text(entry));
                // The -1 before the first key lets a time of 0 pass. After a key at 0.5 another at
                // 0.5 is refused.
                var time = Ordered(key[0], duration, keys.Count > 0 ? keys[^1].Time : -1);
                var (value, relative) = Value(key[1]);
                var ease = Ease.SineInOut;
                if (key.Count == 3 && !_eases.TryGetValue((string?)key[2] ?? "", out ease)) throw Fault(key[2], $"one of {string.Join(", ", _eases.Keys)}", Text(key[2]));
                keys.Add(new Key(time, value, relative, ease, ((IJsonLineInfo)key).LineNumber));
            }
            return keys.Count > 0 ? [.. keys] : throw Fault(track, "at least one key", "none");
        }

        /// <summary>
        /// Runs only while somebody enumerates it; Read does so at once, so faults appear there.
        /// Times must rise within one feature, as `last` starts anew for each member.
        /// </summary>
        public IEnumerable<Change> Changes(JProperty member, float duration)
        {
            var feature = Guise.Find(member.Name) ?? throw Fault(member, "eye, mouth, hand_near, hand_far or weapon", $"\"{member.Name}\"");
            var last = -1f;
            foreach (var entry in Rows(member))
            {
                if (entry is not JArray { Count: 2 } change) throw Fault(entry, "[time, what shows]", Text(entry));
                last = Ordered(change[0], duration, last);
                var value = Guise.Find(feature, (string?)change[1] ?? "") ?? throw Fault(change[1], $"one of {string.Join(", ", Guise.ValuesOf(feature))}", Text(change[1]));
                yield return new Change(last, feature, value);
            }
        }

        private JArray Rows(JProperty member) => member.Value as JArray ?? throw Fault(member, "a list", Text(member.Value));

        private float Ordered(JToken value, float duration, float last) =>
            Time(value, duration) is var time && time > last ? time : throw Fault(value, $"a time after {last.ToString(CultureInfo.InvariantCulture)}", Text(value));

        /// <summary>
        /// 5 gives (5, false), "+5" gives (5, true) and "-5" gives (-5, true), while "5" and "+"
        /// are refused. On a stance of 10 with a scale of 2, Motion makes 10 + (15 - 10) * 2 = 20
        /// of "+5".
        /// </summary>
        private (float Value, bool FromStance) Value(JToken value)
        {
            if (value.Type != JTokenType.String) return (Number(value), false);
            var text = (string)value!;
            if (text.Length > 1 && text[0] is '+' or '-' && float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)) return (number, true);
            throw Fault(value, "a number, or text like \"+5\" counted from the stance", Text(value));
        }

        private static string Text(JToken value) => value.ToString(Formatting.None);
    }
}
