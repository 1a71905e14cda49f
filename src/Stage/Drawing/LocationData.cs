using System.Numerics;
using Newtonsoft.Json;

namespace Cowbell;

/// <summary>What is known of a painted place: its layers from back to front, and how the camera stands there in a battle.</summary>
public sealed record LocationData
{
    private static readonly Lazy<Dictionary<string, LocationData>> _all = new(Read);

    public static IReadOnlyCollection<LocationData> All => _all.Value.Values;

    [JsonIgnore]
    public string Name { get; private set; } = "";

    public float Width { get; init; }

    /// <summary>Several groups of the drawing may make one layer. The last one is nearer than the fighters.</summary>
    public IReadOnlyList<LocationLayer> Layers { get; init; } = [];

    /// <summary>What moves behind the fighters.</summary>
    public IReadOnlyList<LocationPasser> Passers { get; init; } = [];

    /// <summary>The upper left corner of what the camera sees before and after a battle, and how near it is.</summary>
    public CameraPlace Rest { get; init; } = new(0, 0, 1);

    /// <summary>The same in a battle; null where nobody fights.</summary>
    public CameraPlace? Battle { get; init; }

    public static LocationData Find(string name) => _all.Value.GetValueOrDefault(name)
        ?? throw new ArgumentException($"There is no location '{name}' in places.json. There are: {string.Join(", ", _all.Value.Keys)}");

    /// <summary>The address of one of its layers.</summary>
    public string Address(string art) => $"places/{Name}/{art}";

    private static Dictionary<string, LocationData> Read()
    {
        var places = JsonConvert.DeserializeObject<Dictionary<string, LocationData>>(File.ReadAllText(Path.Combine(ContentFolder.Written, "places", "places.json")))!;
        foreach (var (name, place) in places) place.Name = name;
        return places;
    }
}

/// <summary>Groups of a location's drawing that move together.</summary>
public sealed record LocationLayer
{
    /// <summary>Their names, joined by "+".</summary>
    public string Art { get; init; } = "";

    /// <summary>How far they go when the camera does: 1 with the ground, less what lies behind it, more what is nearer.</summary>
    public float Drift { get; init; } = 1;
}

/// <summary>How a camera stands: the upper left corner of what it sees, in the location's units, and its zoom.</summary>
public sealed record CameraPlace(float Left, float Top, float Zoom)
{
    /// <summary>The point in the middle of the window.</summary>
    public Vector2 Look => new Vector2(Left, Top) + new Vector2(1920, Camera.Height) / 2 / Zoom;
}
