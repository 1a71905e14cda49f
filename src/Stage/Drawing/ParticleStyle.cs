using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell;

/// <summary>
/// How one kind of particles looks, comes and flies. Times are milliseconds, lengths are units, angles are degrees clockwise from the right.
/// Where a <see cref="Spread"/> is asked for, each particle takes its own value between two.
/// </summary>
public sealed record ParticleStyle
{
    /// <summary>Addresses of its pictures; a "-" before one turns it upside down.</summary>
    public IReadOnlyList<string> Art { get; init; } = [];

    /// <summary>These are what somebody wins: where that isn't coins, its picture flies instead.</summary>
    public bool Prize { get; init; }

    /// <summary>Time for which each picture stands before the next comes; 0 gives each particle one of them for life, in turns.</summary>
    public float Swap { get; init; }

    /// <summary>When the first one comes, counted from the moment of contact.</summary>
    public float At { get; init; }

    /// <summary>How many come; 0 for as many as it emits until it is stopped.</summary>
    public Spread Count { get; init; } = new(1);

    /// <summary>Time from one to the next; 0 lets all come at once.</summary>
    public float Every { get; init; }

    /// <summary>The most that live at once.</summary>
    public int Limit { get; init; } = 32;

    /// <summary>So many need room: a blow has a dozen parts, and each keeps only what it can show.</summary>
    internal int Room => Count.From >= 1 ? Math.Min(Limit, (int)MathF.Ceiling(Count.To)) : Limit;

    public Spread Life { get; init; } = new(500);

    public Spread Size { get; init; } = new(1);

    /// <summary>Its size and its opacity while it lives, as pairs of time and value.</summary>
    public Curve Growth { get; init; } = Curve.One;

    /// <inheritdoc cref="Growth"/>
    public Curve Fade { get; init; } = Curve.One;

    /// <summary>Height as a share of the drawn one, for what lies on the ground. All of them lie at one <see cref="Angle"/>.</summary>
    public float Flat { get; init; } = 1;

    /// <summary>Where they come from, and the box around it in which each begins.</summary>
    [JsonConverter(typeof(PairConverter))]
    public Vector2 Place { get; init; }

    /// <inheritdoc cref="Place"/>
    [JsonConverter(typeof(PairConverter))]
    public Vector2 Area { get; init; }

    /// <summary>Lies below everything of its layer: light that shines from behind and hides nobody.</summary>
    public bool Behind { get; init; }

    /// <summary>Lies right behind whoever it happens to: so he stands out in the moment of the blow, instead of being hidden by it.</summary>
    public bool Halo { get; init; }

    /// <summary>Begins at the feet instead of where the blow lands.</summary>
    public bool Feet { get; init; }

    /// <summary>Flies so that it is at the target when its life ends.</summary>
    public bool Aim { get; init; }

    /// <summary>Units a second when it begins.</summary>
    public Spread Speed { get; init; }

    public float Direction { get; init; } = -90;

    /// <summary>The angle within which directions differ.</summary>
    public float Cone { get; init; }

    /// <summary>Units a second gained downwards in each second.</summary>
    public float Gravity { get; init; }

    public Spread Angle { get; init; }

    /// <summary>Degrees a second.</summary>
    public Spread Spin { get; init; }

    /// <summary>How far it swings to both sides.</summary>
    public float Sway { get; init; }

    public float SwayTime { get; init; } = 600;

    /// <summary>How large any of them ever gets.</summary>
    internal float LargestSize => Size.To * Growth.Largest;
}

/// <summary>Two numbers between which each one gets its own; one number for all is written as such.</summary>
[JsonConverter(typeof(SpreadConverter))]
public readonly record struct Spread(float From, float To)
{
    public Spread(float value) : this(value, value) { }

    public float Draw(Random dice) => From == To ? From : From + (To - From) * dice.NextSingle();

    private sealed class SpreadConverter : JsonConverter<Spread>
    {
        public override Spread ReadJson(JsonReader reader, Type objectType, Spread existingValue, bool hasExistingValue, JsonSerializer serializer) =>
            JToken.Load(reader) is var read && read is JArray pair ? new Spread((float)pair[0], (float)pair[1]) : new Spread((float)read);

        public override void WriteJson(JsonWriter writer, Spread value, JsonSerializer serializer) => serializer.Serialize(writer, new[] { value.From, value.To });
    }
}

/// <summary>Reads a place or a size from two numbers.</summary>
public sealed class PairConverter : JsonConverter<Vector2>
{
    public override Vector2 ReadJson(JsonReader reader, Type objectType, Vector2 existingValue, bool hasExistingValue, JsonSerializer serializer) =>
        new(serializer.Deserialize<float[]>(reader));

    public override void WriteJson(JsonWriter writer, Vector2 value, JsonSerializer serializer) => serializer.Serialize(writer, new[] { value.X, value.Y });
}

/// <summary>A value over time, straight from point to point.</summary>
[JsonConverter(typeof(CurveConverter))]
public sealed class Curve(params (float Time, float Value)[] points)
{
    public static readonly Curve One = new((0, 1));

    public float Largest { get; } = points.Max(point => point.Value);

    /// <summary>The time from which on nothing changes.</summary>
    public float End => points[^1].Time;

    public float At(float time)
    {
        for (var i = 0; i < points.Length; i++)
        {
            if (time >= points[i].Time) continue;
            if (i == 0) return points[0].Value;
            var (before, after) = (points[i - 1], points[i]);
            return before.Value + (after.Value - before.Value) * (time - before.Time) / (after.Time - before.Time);
        }
        return points[^1].Value;
    }

    private sealed class CurveConverter : JsonConverter<Curve>
    {
        public override Curve ReadJson(JsonReader reader, Type objectType, Curve? existingValue, bool hasExistingValue, JsonSerializer serializer) =>
            new([.. serializer.Deserialize<float[][]>(reader)!.Select(point => (point[0], point[1]))]);

        public override void WriteJson(JsonWriter writer, Curve? value, JsonSerializer serializer) => throw new NotSupportedException("Curves are only read.");
    }
}
