using System.Globalization;

namespace Cowbell;

/// <summary>
/// The numbers that make a pose, in one flat row: angle, x, y and scale of each bone, then tilt, x and y of each foot, then seven of the root.
/// Motion files name them (`hip.y`, `foot_near`, `root.go`); everything else uses their index.
/// </summary>
public static class Channel
{
    public const int FootNear = Skeleton.Count * 4, FootFar = FootNear + 3;
    public const int Go = FootFar + 3, RootX = Go + 1, RootY = Go + 2, Spin = Go + 3, Stretch = Go + 4, Side = Go + 5, Alpha = Go + 6;
    public const int Count = Alpha + 1;

    private static readonly string[] _names = MakeNames();
    private static readonly Dictionary<string, int> _indices = _names.Select((name, i) => (name, i)).ToDictionary(x => x.name, x => x.i);
    private static readonly bool[] _angles = [.. Enumerable.Range(0, Count).Select(i => i < FootNear ? i % 4 == 0 : i is FootNear or FootFar or Spin)];

    public static int Angle(Bone bone) => (int)bone * 4;

    public static int? Find(string name) => _indices.TryGetValue(name, out var i) ? i : null;

    public static string NameOf(int channel) => _names[channel];

    public static bool IsAngle(int channel) => _angles[channel];

    /// <summary>What a channel is where neither stance nor motion name it.</summary>
    public static float Rest(int channel) => channel is Side or Alpha ? 1 : 0;

    private static string[] MakeNames()
    {
        var all = new List<string>(Count);
        for (var bone = Bone.Hip; bone < Bone.Root; bone++)
            foreach (var part in new[] { "", ".x", ".y", ".scale" }) all.Add(Skeleton.NameOf(bone) + part);
        foreach (var foot in new[] { "foot_near", "foot_far" })
            foreach (var part in new[] { "", ".x", ".y" }) all.Add(foot + part);
        foreach (var part in new[] { "go", "x", "y", "spin", "stretch", "side", "alpha" }) all.Add(string.Create(CultureInfo.InvariantCulture, $"root.{part}"));
        return [.. all];
    }
}
