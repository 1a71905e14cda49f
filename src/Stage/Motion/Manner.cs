using Newtonsoft.Json.Linq;

namespace Cowbell;

/// <summary>How one character stands and what it does its own way; `stances.json` has them all.</summary>
public sealed class Manner
{
    private static readonly string[] body = ["hip", "torso", "head", "jaw", "brow", "ear_near", "ear_far", "charm", "tail"];

    private readonly float[] stance = [.. Enumerable.Range(0, Channel.Count).Select(Channel.Rest)];
    private readonly float[] scale = [.. Enumerable.Repeat(1f, Channel.Count)];
    private readonly Dictionary<string, IReadOnlyList<MotionScript.Track>> motions = [];

    /// <summary>Stands as drawn.</summary>
    public static Manner Plain { get; } = new();

    public float Speed { get; private init; } = 1;

    public ReadOnlySpan<float> Stance => stance;

    /// <summary>How much further from the stance than the shared motion it goes, by channel.</summary>
    public ReadOnlySpan<float> Scale => scale;

    /// <summary>Tracks that replace those of a shared motion.</summary>
    public IReadOnlyList<MotionScript.Track> TracksFor(string motion) => motions.TryGetValue(motion, out var tracks) ? tracks : [];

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
        Fill(stance, read, stances["common"].Value);
        if (entry["stance"] is { } name)
            Fill(stance, read, stances.TryGetValue((string)name!, out var own) ? own.Value : throw read.Fault(name, $"one of {string.Join(", ", stances.Keys)}", (string)name!));
        if (entry["speed"] is { } speed) Speed = read.Number(speed);
        foreach (var member in read.Members(entry["scale"]))
        {
            if (member.Name != "body") scale[read.ChannelOf(member)] = read.Number(member.Value);
            else foreach (var bone in body) scale[Channel.Find(bone)!.Value] = read.Number(member.Value);
        }
        foreach (var motion in read.Members(entry["motions"])) motions[motion.Name] = MotionScript.ReadTracks(read, motion.Value, float.MaxValue);
    }

    private static void Fill(float[] values, MotionScript.Reader read, JToken from)
    {
        foreach (var member in read.Members(from)) values[read.ChannelOf(member)] = read.Number(member.Value);
    }
}
