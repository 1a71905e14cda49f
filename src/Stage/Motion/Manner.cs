using Newtonsoft.Json.Linq;

namespace Cowbell;

/// <summary>How one character stands and what it does its own way; `stances.json` has them all.</summary>
public sealed class Manner
{
    private static readonly string[] _body = ["hip", "torso", "head", "jaw", "brow", "ear_near", "ear_far", "charm", "tail"];

    private readonly float[] _stance = [.. Enumerable.Range(0, Channel.Count).Select(Channel.Rest)];
    private readonly float[] _scale = [.. Enumerable.Repeat(1f, Channel.Count)];
    private readonly Dictionary<string, IReadOnlyList<MotionScript.Track>> _motions = [];

    /// <summary>Stands as drawn.</summary>
    public static Manner Plain { get; } = new();

    public float Speed { get; private init; } = 1;

    public ReadOnlySpan<float> Stance => _stance;

    /// <summary>How much further from the stance than the shared motion it goes, by channel.</summary>
    public ReadOnlySpan<float> Scale => _scale;

    /// <summary>Shared motions that it does its own way.</summary>
    public IEnumerable<string> Motions => _motions.Keys;

    /// <summary>Tracks that replace those of a shared motion.</summary>
    public IReadOnlyList<MotionScript.Track> TracksFor(string motion) => _motions.TryGetValue(motion, out var tracks) ? tracks : [];

    /// <summary>Reads all characters' manners; who has no entry stands like the one named "".</summary>
    public static Dictionary<string, Manner> ReadAll(string file, string text)
    {
        var read = new MotionScript.Reader(file);
        var root = read.Parse(text);
        var stances = read.Members(root["stances"]).ToDictionary(s => s.Name);
        if (!stances.ContainsKey("common")) throw read.Fault(root, "a stance \"common\"", "none");
        var all = read.Members(root["characters"]).ToDictionary(c => c.Name, c => new Manner(read, stances, c));
        all[""] = new Manner(read, stances, new JProperty("", new JObject()));
        return all;
    }

    private Manner() { }

    private Manner(MotionScript.Reader read, Dictionary<string, JProperty> stances, JProperty character)
    {
        var entry = character.Value;
        Fill(_stance, read, stances["common"].Value);
        if (entry["stance"] is { } name)
            Fill(_stance, read, stances.TryGetValue((string)name!, out var own) ? own.Value : throw read.Fault(name, $"one of {string.Join(", ", stances.Keys)}", (string)name!));
        if (entry["speed"] is { } speed) Speed = read.Number(speed);
        foreach (var member in read.Members(entry["scale"]))
        {
            if (member.Name != "body") _scale[read.ChannelOf(member)] = read.Number(member.Value);
            else foreach (var bone in _body) _scale[Channel.Find(bone)!.Value] = read.Number(member.Value);
        }
        foreach (var motion in read.Members(entry["motions"])) _motions[motion.Name] = MotionScript.ReadTracks(read, motion.Value, float.MaxValue);
    }

    private static void Fill(float[] values, MotionScript.Reader read, JToken from)
    {
        foreach (var member in read.Members(from)) values[read.ChannelOf(member)] = read.Number(member.Value);
    }
}
